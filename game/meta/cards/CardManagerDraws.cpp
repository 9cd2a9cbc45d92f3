// Counting cards, and drawing them for deals, rewards and rivals.
#include "game/foundation/ListUtils.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/special/SpecialMissionsCardPackExclusions.h"

#include <numeric>

namespace flumeway {

using namespace engine;

namespace {

// Of those that not only events give.
template <class Test>
CardManager::Cards Drawable(const CardManager::Cards& cards, Test test) {
    CardManager::Cards found;
    for (const CardManager::Card& card : cards)
        if (test(*card) && !card->IsEffectivelyOnlyGivenInEvents()) found.push_back(card);
    return found;
}

CardManager::Card AnyOf(const CardManager::Cards& cards, CardType type) {
    if (cards.empty()) Log::Warning("Cannot get random card, no available {0} cards found.", EnumName(type));
    return ExtensionMethodsList::GetRandomValue(cards);
}

bool IsToBeWon(const CardData& card) {
    return !card.IsUnlocked() && !SpecialMissionsCardPackExclusions::IsCardIdExcludedDuringActiveEvent(card.Id());
}

}  // namespace

int CardManager::LockedItemCardCount() const {
    return int(Drawable(itemCards, [](const CardData& card) { return !card.IsUnlocked(); }).size());
}
int CardManager::LockedItemCardCount(CardRarity rarity) const {
    const auto counts = [=](const CardData& card) { return card.Rarity() == rarity && !card.IsUnlocked(); };
    return int(Drawable(itemCards, counts).size());
}
int CardManager::LockedItemCardCount(CardType type) const {
    const auto counts = [=](const CardData& card) { return card.Type() == type && !card.IsUnlocked(); };
    return int(Drawable(itemCards, counts).size());
}
int CardManager::UnlockedItemCardCount(CardType type) const {
    return int(
        std::ranges::count_if(itemCards, [=](const Card& card) { return card->Type() == type && card->IsUnlocked(); }));
}

bool CardManager::IsAnyCardUpgradable(CardType type) const {
    return std::ranges::any_of(itemCards, [=](const Card& card) {
        return card->Type() == type && card->CanUpgrade() && card->IsEnoughCurrencyToUpgrade();
    });
}

int CardManager::PossibleUpgrades() const {
    return std::accumulate(itemCards.begin(), itemCards.end(), 0, [](int sum, const Card& card) {
        return sum + (card->IsUnlocked() ? card->PossibleUpgrades() : 0);
    });
}

bool CardManager::IsExcludedCard(const Card& card, std::string_view excludedId) {
    return card && !PlainText::IsBlank(excludedId) && PlainText::EqualsIgnoringCase(card->Id(), excludedId);
}

CardManager::Card CardManager::GetRandomLockedItemCard(CardType type, CardRarity rarity,
                                                       std::string_view excludedId) const {
    const Cards cards = Drawable(itemCards, [=](CardData& card) {
        return card.Type() == type && card.Rarity() == rarity && IsToBeWon(card) && !IsExcludedCard(&card, excludedId);
    });
    if (cards.empty())
        Log::Warning("Random locked card data of type {0} and rarity {1} not found.", EnumName(type), EnumName(rarity));
    return ExtensionMethodsList::GetRandomValue(cards);
}

CardManager::Card CardManager::GetRandomLockedItemCard(CardRarity rarity) const {
    const Cards cards =
        Drawable(itemCards, [=](const CardData& card) { return card.Rarity() == rarity && IsToBeWon(card); });
    if (cards.empty()) Log::Warning("Random locked card data of rarity {0} not found.", EnumName(rarity));
    return ExtensionMethodsList::GetRandomValue(cards);
}

CardManager::Card CardManager::GetRandomCard(CardType type) const {
    if (type == CardType::Currency) return AnyOf(currencyCards, type);
    return AnyOf(Drawable(itemCards, [=](const CardData& card) { return card.Type() == type; }), type);
}

CardManager::Card CardManager::GetRandomUnlockedCard(CardType type, std::string_view excludedName) const {
    const Cards all = Drawable(itemCards, [=](const CardData& card) { return card.Type() == type; });
    const Cards unlocked = Drawable(all, [](const CardData& card) { return card.IsUnlocked(); });
    const Cards others = Drawable(unlocked, [=](const CardData& card) {
        return !PlainText::EqualsIgnoringCase(card.Settings->Name(), excludedName);
    });
    return AnyOf(!others.empty() ? others : !unlocked.empty() ? unlocked : all, type);
}

CardManager::Card CardManager::GetRandomCardExclude(CardType type, Card excluded) const {
    Cards cards = Drawable(itemCards, [=](const CardData& card) { return card.Type() == type; });
    if (cards.size() > 1) std::erase(cards, excluded);
    return AnyOf(cards, type);
}

CardManager::Card CardManager::GetHighestLevelUnlockedCard(CardType type, bool ignoreType) const {
    const Cards all = Drawable(itemCards, [=](const CardData& card) { return ignoreType || card.Type() == type; });
    const Cards unlocked = Drawable(all, [](const CardData& card) { return card.IsUnlocked(); });
    if (!all.empty())
        return std::ranges::max(unlocked.empty() ? all : unlocked, {},
                                [](const Card& card) { return card->Level.Value(); });
    Log::Warning("Cannot get random card with the highest level, no available {0} cards found.", EnumName(type));
    return nullptr;
}

const CardManager::Cards& CardManager::GetAllCardsExclude(const Cards& excluded) const {
    _cachedExcludeCards.clear();
    for (const Card& card : itemCards)
        if (!std::ranges::count(excluded, card) && !card->IsEffectivelyOnlyGivenInEvents())
            _cachedExcludeCards.push_back(card);
    if (_cachedExcludeCards.empty()) Log::Warning("Cannot get random card, no available cards found.");
    return _cachedExcludeCards;
}

const CardManager::Cards& CardManager::GetAllCardsExclude(CardType type, const Cards& excluded) const {
    _cachedExcludeCardsByType.clear();
    for (const Card& card : itemCards)
        if (card->Type() == type && !std::ranges::count(excluded, card) && !card->IsEffectivelyOnlyGivenInEvents())
            _cachedExcludeCardsByType.push_back(card);
    if (_cachedExcludeCardsByType.empty())
        Log::Warning("Cannot get random card, no available {0} cards found.", EnumName(type));
    return _cachedExcludeCardsByType;
}

}  // namespace flumeway
