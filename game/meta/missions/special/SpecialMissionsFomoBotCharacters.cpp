#include "game/meta/missions/special/SpecialMissionsFomoBotCharacters.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardResolver.h"
#include "game/race/flow/profiles/PlayerProfile.h"

namespace flumeway {

using namespace engine;

bool SpecialMissionsFomoBotCharacters::IsFomoPhaseActive() {
    const Ref<SpecialMissionsManager> event = SpecialMissionsManager::Registered();
    if (!event || !FeatureManager::IsOn(&FeatureConfiguration::SpecialMissions)) return false;
    const int percent = SpecialMissionsManager::Config().StartFomoCharacterAfterEventDurationPercentage;
    return percent > 0 && event->IsEventActive() && event->GetEventElapsedPercent() >= float(percent);
}

int SpecialMissionsFomoBotCharacters::GetFomoBotsLimit() {
    return FeatureManager::HasConfiguration() ? Max(SpecialMissionsManager::Config().FomoBotsNumber, 0) : 0;
}

Ref<CardData> SpecialMissionsFomoBotCharacters::TryGetFomoCharacterCard() {
    const Ref<CardData> card = IsFomoPhaseActive() ? SpecialMissionsRewardResolver::TryGetPreviewCard() : nullptr;
    return card && card->Type() == CardType::Character ? card : nullptr;
}

void SpecialMissionsFomoBotCharacters::ApplyFomoCharacterToProfile(PlayerProfile& profile,
                                                                   const Ref<CardData>& fomoCharacter) {
    if (fomoCharacter) profile.Update(fomoCharacter);
}

}  // namespace flumeway
