#include "game/services/Transactions.h"

namespace flumeway {

const engine::EnumTable& EnumTableOf(TransactionPlacement) {
    using EnumOwner = TransactionPlacement;
    static const engine::EnumTable table{
        {0, "NULL"},
        {int64_t(EnumOwner::Default), "default"},
        FLUME_EACH(FLUME_ENUM_ENTRY, cheat, shop, shop_free_deal, shop_rv, shop_special_offer, skins_shop, level_end,
                   level_end_rv, chestroom, in_game, gem_revive, card_upgrade, powerup_upgrade, powerup_v2_upgrade,
                   reward_bubble, missions, leagues_reward, card_screen_unlocking_top_off, cardPack, card_deal,
                   shop_bundle, slingshot_end, slingshot_release, slingshot_ticket_rv, slingshot_velocity_upgrade,
                   slingshot_height_upgrade, slingshot_scoremultiplier_upgrade, progression_map, power_level_up,
                   shark_upgrade, slingshot_pool_reward, slingshot_event_reset)};
    return table;
}

const engine::EnumTable& EnumTableOf(TransactionSubPlacement) {
    using EnumOwner = TransactionSubPlacement;
    static const engine::EnumTable table{
        {0, "NULL"},
        FLUME_EACH(FLUME_ENUM_ENTRY, shopSkinsCommon, shopSkinsRare, shopSkinsLegendary, glider_shop, buoy_shop)};
    return table;
}

}  // namespace flumeway
