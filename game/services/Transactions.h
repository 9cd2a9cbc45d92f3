// What changes hands in the game's economy, and where: the names that analytics reports with every change.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

enum class TransactionItem { coins = 0, gems = 1, skipits = 2, xp = 3, slingshotTickets = 4, slingCoins = 5 };
ENUM_NAMES(TransactionItem, coins, gems, skipits, xp, slingshotTickets, slingCoins)

enum class TransactionPlacement {
    Null = 0,   // "NULL": nowhere in particular, reported without a place
    cheat = 1,  // never reported
    shop = 2,
    shop_free_deal = 3,
    shop_rv = 4,
    shop_special_offer = 5,
    skins_shop = 6,
    Default = 7,  // "default"
    level_end = 8,
    level_end_rv = 9,
    chestroom = 10,
    in_game = 11,
    gem_revive = 12,
    card_upgrade = 13,
    powerup_upgrade = 14,
    powerup_v2_upgrade = 15,
    reward_bubble = 18,
    missions = 20,
    leagues_reward = 21,
    card_screen_unlocking_top_off = 24,
    cardPack = 26,
    card_deal = 27,
    shop_bundle = 28,
    slingshot_end = 31,
    slingshot_release = 32,
    slingshot_ticket_rv = 33,
    slingshot_velocity_upgrade = 34,
    slingshot_height_upgrade = 35,
    slingshot_scoremultiplier_upgrade = 36,
    progression_map = 38,
    power_level_up = 39,
    shark_upgrade = 40,
    slingshot_pool_reward = 41,
    slingshot_event_reset = 42,
};
const engine::EnumTable& EnumTableOf(TransactionPlacement);

enum class TransactionSubPlacement {
    Null = 0,  // "NULL"
    shopSkinsCommon = 1,
    shopSkinsRare = 2,
    shopSkinsLegendary = 3,
    glider_shop = 4,
    buoy_shop = 5,
};
const engine::EnumTable& EnumTableOf(TransactionSubPlacement);

}  // namespace flumeway
