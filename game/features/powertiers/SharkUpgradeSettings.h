// The steps of the shark's upgrades, and the shark levels at which its next form begins.
#pragma once

#include <vector>

namespace flumeway {

struct SharkUpgradeSettings {
    static std::vector<int> BuildDefaultPrices() {  // of the step from level n to n + 1, at n
        return {65,   90,   120,  165,  220,  300,  405,  550,  740,  1000,
                1135, 1180, 1245, 1330, 1445, 1600, 1810, 2095, 2480, 3000};
    }
};

struct SharkLevelSettings {
    static std::vector<int> BuildDefaultFormLevels() { return {5, 15}; }
};

}  // namespace flumeway
