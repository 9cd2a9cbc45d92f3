// The player's power level, and what the next one offers. It
// changes the record alone: paying and saving are the shop's.
#pragma once

#include "game/features/powertiers/PowerTierUnlocks.h"
#include "game/features/powertiers/progress/PowerLevelPrices.h"
#include "game/features/powertiers/progress/PowerLevelStore.h"
#include "game/foundation/records/PowerLevelPricing.h"

namespace flumeway {

struct PowerOfferedCard {
    PowerCard Card;
    int Price = 0;  // in the card's currency
    bool IsReused = false;
};

class PowerLevelProgress {
public:
    using Offered = std::vector<PowerOfferedCard>;
    static constexpr int MaxLevel = PowerLevelPricing::LevelCount;

    explicit PowerLevelProgress(PowerLevelSaveData data = {});  // brings it into range

    PowerLevelSaveData Data;
    int Level() const { return Data.Level; }
    int NextLevel() const { return Data.Level + 1; }
    bool IsMaxLevel() const { return Data.Level >= MaxLevel; }
    int RvBank() const { return Data.RvBank; }
    const LearnedCardIds& LearnedCards() const { return Data.Cards; }

    int GetPrice(PowerCardCurrency currency, const PowerLevelPrices& prices) const {
        return prices.Get(currency, Level());
    }
    Offered GetOfferedCards(const PowerLevelPrices& prices, const PowerCardCatalogData& catalog,
                            PowerTierUnlockLevels unlockLevels) const;
    static const PowerOfferedCard* TryFind(const Offered& offered,
                                           std::string_view id);  // null where it is not among them

    // Videos that are not spent stay for later levels.
    bool HasEnoughRvs(const PowerLevelPrices& prices) const { return !IsMaxLevel() && !CanBankRv(prices); }
    bool CanBankRv(const PowerLevelPrices& prices) const;
    bool TryBankRv(const PowerLevelPrices& prices);

    // `balance`: of the card's currency; videos come from the bank.
    bool TryBuy(std::string_view cardId, int balance, const PowerLevelPrices& prices,
                const PowerCardCatalogData& catalog, PowerTierUnlockLevels unlockLevels);
};

// The next level as pages and badges see it, at one moment.
struct PowerLevelOffer {
    bool IsMaxLevel = false;
    PowerLevelProgress::Offered Cards;
    int CoinPrice = 0;
    int GemPrice = 0;
    int RvCount = 0;
    int RvBank = 0;
    int CoinBalance = 0;
    int GemBalance = 0;
    bool CanAffordCoins = false;  // a card that costs them, as the next two
    bool CanAffordGems = false;
    bool HasEnoughRvs = false;

    static PowerLevelOffer Compute(const PowerLevelProgress& progress, int coinBalance, int gemBalance,
                                   const PowerLevelPrices& prices, PowerLevelProgress::Offered cards);
    bool ShowBadge() const { return CanAffordCoins || CanAffordGems || HasEnoughRvs; }
    int GetPrice(PowerCardCurrency currency) const;  // of the level; a reused card has its own
    bool CanAfford(PowerCardCurrency currency) const;
    bool CanAfford(const PowerOfferedCard& offered) const;
};

}  // namespace flumeway
