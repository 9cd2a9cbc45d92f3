/*
 * Looks up a step's price in the table of its currency and names the way it was paid; in both, a
 * currency that is neither gems nor videos counts as coins.
 */
#include "game/features/powertiers/progress/PowerLevelPrices.h"

#include "game/foundation/records/PowerLevelPricing.h"

namespace flumeway {

int PowerLevelPrices::Get(PowerCardCurrency currency, int level) const {
    if (currency == PowerCardCurrency::Gems) return PowerLevelPricing::GetGemPrice(Gems, level);
    if (currency == PowerCardCurrency::Rv) return PowerLevelPricing::GetRvCount(Rvs, level);
    return PowerLevelPricing::GetCoinPrice(Coins, level);
}

std::string_view PowerLevelPayMethods::Get(PowerCardCurrency currency, int price) {
    // The price is tested first, so a gem card at price 0 is reported as free.
    return price <= 0                            ? Free
           : currency == PowerCardCurrency::Rv   ? Rv
           : currency == PowerCardCurrency::Gems ? Gems
                                                 : Coins;
}

}  // namespace flumeway
