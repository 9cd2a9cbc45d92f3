// Decides an event's final reward, once, so that what is previewed, worn by rivals and granted is the same: the
// record's card while the player lacks it, else a locked epic one, else epic packs.
#pragma once

#include "engine/core/Object.h"

#include <optional>

namespace flumeway {

class CardData;

enum class SpecialMissionRewardGrantType {
    SpecificCard = 0,
    RandomLockedCard = 1,
    EpicCardPacks = 2,
    GemsFallback = 3
};

struct SpecialMissionResolvedReward {
    SpecialMissionRewardGrantType GrantType = SpecialMissionRewardGrantType::SpecificCard;
    engine::Ref<CardData> Card;  // none: it is packs
    int CardPackCount = 0;
};

struct SpecialMissionsRewardResolver {
    static constexpr const char* ExcludedRandomEpicCardIdKey = "SpecialMissionsReward_ExcludedRandomEpicCardId";
    static constexpr int UnresolvedGrantType = -1;

    static bool IsCardCatalogReady();
    static std::optional<SpecialMissionResolvedReward> TryResolveFinalReward();  // none until then
    static engine::Ref<CardData> TryGetPreviewCard();                            // none where it is no item
    static std::optional<int> TryGetEpicCardPackFallbackReward();                // how many, where it is packs
    static std::optional<std::string> TryGetKnownEventRewardCardId();  // never decides, so draws of cards may ask

    static void ClearPersistedFinalReward(std::string_view eventId);
    static void ApplyRandomEpicExclusionFromPreviousEvent(
        std::string_view previousEventId);  // the next draw avoids its card
};

}  // namespace flumeway
