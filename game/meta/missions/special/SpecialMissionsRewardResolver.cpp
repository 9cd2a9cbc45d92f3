#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"

namespace flumeway {

using namespace engine;

namespace {

using GrantType = SpecialMissionRewardGrantType;
using FinalReward = std::optional<SpecialMissionResolvedReward>;

struct PersistedFinalReward {
    explicit PersistedFinalReward(std::string_view eventId)
        : grantType(SpecialMissionsRewardManager::KeyOf(eventId, "FinalReward_GrantType"),
                    SpecialMissionsRewardResolver::UnresolvedGrantType),
          cardId(SpecialMissionsRewardManager::KeyOf(eventId, "FinalReward_CardId")),
          packCount(SpecialMissionsRewardManager::KeyOf(eventId, "FinalReward_CardPackCount")) {}

    void Save(int type, const std::string& card, int packs) const {
        grantType.SetValue(type);
        cardId.SetValue(card);
        packCount.SetValue(packs);
    }

    PlayerPrefsInt grantType;
    PlayerPrefsString cardId;
    PlayerPrefsInt packCount;
};

Ref<CardData> FindRewardCard(std::string_view id) {
    const Ref<CardManager> cards = CardManager::Registered();
    return cards && !PlainText::IsBlank(id) ? cards->GetCardData(id) : nullptr;
}

FinalReward EpicPacks(int count) {
    return SpecialMissionResolvedReward{GrantType::EpicCardPacks, nullptr, Max(count, 1)};
}

FinalReward TryLoadPersistedReward(std::string_view eventId) {
    const PersistedFinalReward saved(eventId);
    switch (const GrantType type = GrantType(saved.grantType.Value())) {
        case GrantType::SpecificCard:
        case GrantType::RandomLockedCard:
            if (const Ref<CardData> card = FindRewardCard(saved.cardId.Value()))
                return SpecialMissionResolvedReward{type, card};
            break;
        case GrantType::EpicCardPacks: return EpicPacks(saved.packCount.Value());
        case GrantType::GemsFallback: return EpicPacks(SpecialMissionsManager::Config().EpicCardPackFallbackAmount);
    }
    return std::nullopt;
}

FinalReward TryResolveConfiguredRewardCard() {
    const Ref<CardData> card = FindRewardCard(SpecialMissionsManager::Config().RewardCardId);
    return card && !card->IsUnlocked() ? FinalReward({GrantType::SpecificCard, card}) : std::nullopt;
}

FinalReward TryResolveRandomLockedEpicCard() {
    const std::string excluded = PlayerPrefsString(SpecialMissionsRewardResolver::ExcludedRandomEpicCardIdKey).Value();
    for (const CardType type : {CardType::Character, CardType::Glider, CardType::Floatie})
        if (const Ref<CardData> card =
                CardManager::Instance()->GetRandomLockedItemCard(type, CardRarity::Epic, excluded))
            return SpecialMissionResolvedReward{GrantType::RandomLockedCard, card};
    return std::nullopt;
}

}  // namespace

bool SpecialMissionsRewardResolver::IsCardCatalogReady() {
    return CardManager::Registered() && !CardManager::Registered()->ItemCards().empty();
}

FinalReward SpecialMissionsRewardResolver::TryResolveFinalReward() {
    if (!IsCardCatalogReady()) return std::nullopt;
    const std::string eventId = SpecialMissionsRewardManager::CurrentEventId();
    const FinalReward saved = TryLoadPersistedReward(eventId);
    if (saved && saved->Card) return saved;
    FinalReward reward = TryResolveConfiguredRewardCard();  // it also takes the place of packs
    if (!reward && saved) return saved;
    if (!reward) reward = TryResolveRandomLockedEpicCard();
    if (!reward) reward = EpicPacks(SpecialMissionsManager::Config().EpicCardPackFallbackAmount);
    PersistedFinalReward(eventId).Save(int(reward->GrantType), reward->Card ? reward->Card->Id() : "",
                                       reward->CardPackCount);
    return reward;
}

Ref<CardData> SpecialMissionsRewardResolver::TryGetPreviewCard() {
    const FinalReward reward = TryResolveFinalReward();
    return reward && reward->Card && reward->Card->IsItem() ? reward->Card : nullptr;
}

std::optional<int> SpecialMissionsRewardResolver::TryGetEpicCardPackFallbackReward() {
    const FinalReward reward = TryResolveFinalReward();
    return reward && !reward->Card ? std::optional(reward->CardPackCount) : std::nullopt;
}

std::optional<std::string> SpecialMissionsRewardResolver::TryGetKnownEventRewardCardId() {
    FinalReward reward = TryLoadPersistedReward(SpecialMissionsRewardManager::CurrentEventId());
    if (!reward || !reward->Card) reward = TryResolveConfiguredRewardCard();
    return reward ? std::optional(reward->Card->Id()) : std::nullopt;
}

void SpecialMissionsRewardResolver::ClearPersistedFinalReward(std::string_view eventId) {
    PersistedFinalReward(eventId.empty() ? SpecialMissionsRewardManager::CurrentEventId() : std::string(eventId))
        .Save(UnresolvedGrantType, "", 0);
}

void SpecialMissionsRewardResolver::ApplyRandomEpicExclusionFromPreviousEvent(std::string_view previousEventId) {
    const FinalReward previous =
        PlainText::IsBlank(previousEventId) ? std::nullopt : TryLoadPersistedReward(previousEventId);
    PlayerPrefsString(ExcludedRandomEpicCardIdKey)
        .SetValue(previous && previous->GrantType == GrantType::RandomLockedCard ? previous->Card->Id() : "");
}

}  // namespace flumeway
