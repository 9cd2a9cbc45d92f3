// Script steps for the shop:
//
//     {"keys": 3}  the player holds so many for the chest room      {"print": "keys"}
#pragma once

namespace flumeway {

struct ShopSteps {
    static void Add();
};

}  // namespace flumeway
