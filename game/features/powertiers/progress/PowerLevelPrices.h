// What a step between power levels costs, for those who offer it: by currency, and with its name for the analytics.
#pragma once

#include "game/features/powertiers/cards/PowerCard.h"

#include <span>

namespace flumeway {

// Looks at tables that others own. Without any: the default prices.
struct PowerLevelPrices {
    std::span<const int> Coins;
    std::span<const int> Rvs;
    std::span<const int> Gems;

    int Get(PowerCardCurrency currency, int level) const;
};

struct PowerLevelPayMethods {  // for the analytics
    static constexpr std::string_view Coins = "coins";
    static constexpr std::string_view Rv = "rv";
    static constexpr std::string_view Gems = "gems";
    static constexpr std::string_view Free = "free";

    static std::string_view Get(PowerCardCurrency currency, int price);
};

}  // namespace flumeway
