#include "game/meta/cards/drops/BasicCardDropEngine.h"

#include "game/foundation/ListUtils.h"
#include "game/meta/missions/special/SpecialMissionsCardPackExclusions.h"

namespace flumeway {

using namespace engine;

CardDrop BasicCardDropEngine::DropCards(int count, CardRarity) {
    constexpr float NewShare = 0.33f;
    const int newCards = Random::Range(1, Max(RoundToInt(float(count) * NewShare), 1) + 1);
    CardDrop drop;
    for (int i = 0; i < count; ++i) {
        Card card = i < newCards ? Draw(false) : nullptr;
        if (!card) card = Draw(true);
        if (card) drop.push_back({card});
    }
    Shuffle(drop);
    return drop;
}

CardType BasicCardDropEngine::GetRandomCardType() {
    const float roll = Random::Range(0.0f, 100.0f);
    return roll < 33.3f ? CardType::Character : roll < 66.6f ? CardType::Floatie : CardType::Glider;
}

ICardDropEngine::Card BasicCardDropEngine::Draw(bool isUnlocked) const {
    const CardType type = GetRandomCardType();
    Cards candidates;
    for (const Card& card : _cards)
        if (card->Type() == type && card->IsUnlocked() == isUnlocked && !card->IsEffectivelyOnlyGivenInEvents() &&
            (isUnlocked || !SpecialMissionsCardPackExclusions::IsExcludedDuringActiveEvent(card)))
            candidates.push_back(card);
    if (candidates.empty()) Log::Warning("Cannot drop card, no available cards found with type {0}.", EnumName(type));
    return ExtensionMethodsList::GetRandomValue(candidates);
}

}  // namespace flumeway
