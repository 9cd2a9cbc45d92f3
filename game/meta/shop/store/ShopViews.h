// What the shop's views have in common: ways back into the menus, and the answer to a price that is too high.
#pragma once

#include "game/foundation/CurrencyType.h"

#include <string>

namespace flumeway {

struct ShopViews {
    // Also where that tab was the active one before a pack or a popup took its place.
    static void GoToShop();
    static void ReturnToShop();  // to where the player had scrolled
    static void GoToMainMenu();

    static std::string NotEnough(CurrencyType lacking);
};

}  // namespace flumeway
