// A pack as it is shown and reported, and the places where one is earned.
#pragma once

#include "game/meta/cards/CardSettings.h"

namespace flumeway {

enum class ScreenPlacement {  // in the order of their numbers, from 0; analytics is told their names
    shop,
    endLevel,
    chestRoom,
    special_offer,
    special_offer_popup,
    bundle,
    bundle_popup,
    missions,
    special_missions,
    leagues,
    eliminationRace,
    collectToWinEvent,
    cardPackScreen,
    shop_popup,
    weeklyEvent,
    skins_shop
};
ENUM_NAMES(ScreenPlacement, shop, endLevel, chestRoom, special_offer, special_offer_popup, bundle, bundle_popup,
           missions, special_missions, leagues, eliminationRace, collectToWinEvent, cardPackScreen, shop_popup,
           weeklyEvent, skins_shop)

class CardPack {
public:
    CardPack(std::string id, int quantity, CardRarity rarity)
        : cardRarity(rarity), id(std::move(id)), quantity(quantity) {}

    CardRarity cardRarity;
    const std::string& Id() const { return id; }  // of the store's product, in a bundle
    int Quantity() const { return quantity; }     // its cards while it is opened; in a bundle, the packs

private:
    std::string id;
    int quantity;
};

}  // namespace flumeway
