#include "game/meta/missions/special/SpecialMissionsCardPackExclusions.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"

namespace flumeway {

using namespace engine;

std::string SpecialMissionsCardPackExclusions::GetSpecialMissionsEventRewardId() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered();
    if (!event || !FeatureManager::IsOn(&FeatureConfiguration::SpecialMissions) || !event->IsEventActive()) return {};
    return SpecialMissionsRewardResolver::TryGetKnownEventRewardCardId().value_or("");
}

bool SpecialMissionsCardPackExclusions::IsExcludedDuringActiveEvent(const Ref<CardData>& card) {
    return card && IsCardIdExcludedDuringActiveEvent(card->Id());
}

bool SpecialMissionsCardPackExclusions::IsCardIdExcludedDuringActiveEvent(std::string_view id) {
    return !PlainText::IsBlank(id) && PlainText::EqualsIgnoringCase(id, GetSpecialMissionsEventRewardId());
}

}  // namespace flumeway
