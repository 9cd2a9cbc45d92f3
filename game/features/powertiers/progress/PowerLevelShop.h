// Sells power levels. It keeps nothing of its own: every call reads progress, prices and balances anew. A purchase
// changes record and balance in one call, so both are stored together.
#pragma once

#include "game/features/powertiers/progress/PowerLevelProgress.h"
#include "game/foundation/CurrencyType.h"

#include <functional>

namespace flumeway {

class PowerTiersRuntime;

class PowerLevelShop {
public:
    static constexpr std::string_view RvPlacement = "power_level_rv";

    explicit PowerLevelShop(PowerTiersRuntime& runtime) : _runtime(runtime) {}

    static PowerLevelPrices Prices();
    static PowerTierUnlockLevels UnlockLevels();
    static int GetBalance(CurrencyType type);
    static CurrencyType ToBalanceType(PowerCardCurrency currency);  // None for videos

    PowerLevelOffer GetOffer() const;
    bool TryBuy(std::string_view cardId);
    // False: no video began, and `done` never comes. Else it is told whether one was banked; the card is bought as soon
    // as the bank covers it.
    bool TryWatchRv(std::string cardId, std::function<void(bool)> done);

    // What follows every purchase for the shark, here or in its own shop.
    static void ReportMissions(bool isFirst);

private:
    void OnBought(const PowerCard& card, std::string_view payMethod);

    PowerTiersRuntime& _runtime;
};

}  // namespace flumeway
