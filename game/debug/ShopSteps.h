// Script steps for the shop:
//
//     {"keys": 3}  the player holds so many      {"races": 18}  and has passed so many      {"gems": 500}  and has these
#pragma once

namespace flumeway {

struct ShopSteps {
    static void Add();
};

}  // namespace flumeway
