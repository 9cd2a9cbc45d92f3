/*
 * Works out the cards of the next power level with their prices, banks watched videos and buys one
 * of the cards, all on the record it holds. TryBuy builds the offer again from the same prices and
 * catalogue that GetOfferedCards takes, so a caller names a card by its id and cannot bring its
 * own price. PowerLevelOffer puts such an offer together with balances into a plain value, whose
 * answers do not follow later changes of the record.
 */
#include "game/features/powertiers/progress/PowerLevelProgress.h"

#include <algorithm>

namespace flumeway {

PowerLevelProgress::PowerLevelProgress(PowerLevelSaveData data) : Data(std::move(data)) {
    Data.Level = std::clamp(Data.Level, 0, MaxLevel);
    Data.RvBank = std::max(Data.RvBank, 0);
}

PowerLevelProgress::Offered PowerLevelProgress::GetOfferedCards(const PowerLevelPrices& prices,
                                                                const PowerCardCatalogData& catalog,
                                                                PowerTierUnlockLevels unlockLevels) const {
    if (IsMaxLevel()) return {};
    // An unlock card is offered alone, for coins, and keeps the catalogue's cards of that level
    // out.
    if (const auto unlock = PowerTierUnlockCards::ForLevel(NextLevel(), unlockLevels, Data.Cards))
        return {{*unlock, GetPrice(PowerCardCurrency::Coins, prices)}};
    const PowerCardLevel* const level = catalog.GetLevel(NextLevel());
    if (!level) return {};
    Offered offered;
    for (const PowerCard& card : level->cards) offered.push_back({card, GetPrice(card.currency, prices)});
    PowerCard reused;
    // The reused card takes the second place, so the level needs at least two cards here. It costs
    // what the step to its own level cost: for a card from level 5 the price is read at 4, in
    // coins, whatever the next level costs.
    if (int origin = 0; PowerCardReuse::TryPick(catalog, Data.Cards, *level, reused, origin))
        offered[1] = {reused, prices.Get(PowerCardCurrency::Coins, origin - 1), true};
    return offered;
}

const PowerOfferedCard* PowerLevelProgress::TryFind(const Offered& offered, std::string_view id) {
    for (const PowerOfferedCard& one : offered)
        if (one.Card.id == id) return &one;
    return nullptr;
}

bool PowerLevelProgress::CanBankRv(const PowerLevelPrices& prices) const {
    // The bank fills up to the current step's price and no further: with a price of 3, a bank of 2
    // takes one more video and a bank of 3 none.
    return !IsMaxLevel() && Data.RvBank < GetPrice(PowerCardCurrency::Rv, prices);
}

bool PowerLevelProgress::TryBankRv(const PowerLevelPrices& prices) {
    if (!CanBankRv(prices)) return false;
    ++Data.RvBank;
    return true;
}

bool PowerLevelProgress::TryBuy(std::string_view cardId, int balance, const PowerLevelPrices& prices,
                                const PowerCardCatalogData& catalog, PowerTierUnlockLevels unlockLevels) {
    const Offered cards = GetOfferedCards(prices, catalog, unlockLevels);
    const PowerOfferedCard* const offered = TryFind(cards, cardId);
    if (!offered) return false;
    const bool costsVideos = offered->Card.currency == PowerCardCurrency::Rv;
    // A video card is measured against the bank, and the balance passed in is ignored for it.
    if ((costsVideos ? Data.RvBank : balance) < offered->Price) return false;
    // Videos are paid here, as the bank is part of the record; coins and gems are left to the
    // caller. With 3 banked and a price of 2, one stays.
    if (costsVideos) Data.RvBank -= offered->Price;
    Data.Cards.push_back(offered->Card.id);
    ++Data.Level;
    return true;
}

PowerLevelOffer PowerLevelOffer::Compute(const PowerLevelProgress& progress, int coinBalance, int gemBalance,
                                         const PowerLevelPrices& prices, PowerLevelProgress::Offered cards) {
    using enum PowerCardCurrency;
    PowerLevelOffer offer;
    offer.IsMaxLevel = progress.IsMaxLevel();
    offer.RvBank = progress.RvBank();
    // At the top there is no next step to price, so cards, prices and balances stay empty and
    // CanAfford is false.
    if (offer.IsMaxLevel) return offer;
    offer.Cards = std::move(cards);
    offer.CoinPrice = progress.GetPrice(Coins, prices);
    offer.GemPrice = progress.GetPrice(Gems, prices);
    offer.RvCount = progress.GetPrice(Rv, prices);
    offer.CoinBalance = coinBalance;
    offer.GemBalance = gemBalance;
    // Asks card by card, not by the level's price, as a reused card can cost less. It reads the
    // offer's own cards and balances, which must be filled in before.
    const auto canAffordOne = [&](PowerCardCurrency currency) {
        return std::ranges::any_of(offer.Cards, [&](const PowerOfferedCard& one) {
            return one.Card.currency == currency && offer.CanAfford(one);
        });
    };
    offer.CanAffordCoins = canAffordOne(Coins);
    offer.CanAffordGems = canAffordOne(Gems);
    // Needs a video card among those offered, unlike the progress's HasEnoughRvs, which compares
    // the bank with the level's price alone.
    offer.HasEnoughRvs = canAffordOne(Rv);
    return offer;
}

bool PowerLevelOffer::CanAfford(const PowerOfferedCard& offered) const {
    using enum PowerCardCurrency;
    const PowerCardCurrency currency = offered.Card.currency;
    return !IsMaxLevel && (currency == Gems ? GemBalance : currency == Rv ? RvBank : CoinBalance) >= offered.Price;
}

int PowerLevelOffer::GetPrice(PowerCardCurrency currency) const {
    return currency == PowerCardCurrency::Gems ? GemPrice : currency == PowerCardCurrency::Rv ? RvCount : CoinPrice;
}

bool PowerLevelOffer::CanAfford(PowerCardCurrency currency) const {
    using enum PowerCardCurrency;
    return currency == Gems ? CanAffordGems : currency == Rv ? HasEnoughRvs : CanAffordCoins;
}

}  // namespace flumeway
