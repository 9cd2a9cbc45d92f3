/*
 * Decides whether skin missions are on, and gives access to their remote configuration. Both the
 * feature switch and the configuration's own flag have to agree.
 */
#include "game/meta/missions/SkinMissionsService.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"

namespace flumeway {

using namespace engine;

int SkinMissionProgress::Goal() const {
    NOT_BUILT_YET();
    return 1;
}
int SkinMissionProgress::GetProgress() const {
    NOT_BUILT_YET();
    return 0;
}
float SkinMissionProgress::GetFillAmount() const {
    NOT_BUILT_YET();
    return 0;
}
std::string SkinMissionProgress::GetDescription() const {
    NOT_BUILT_YET();
    return {};
}

bool SkinMissionsService::IsSkinMissionsActive() {
    // The switch is asked first, so while it is off the configuration's flag is not read at all.
    return FeatureManager::IsOn(&FeatureConfiguration::SkinMissions) && Config().SkinMissionsActive;
}
// Returned by reference: a change made by a caller reaches the feature's own configuration.
SkinMissionsRemoteConfig& SkinMissionsService::Config() {
    return FeatureManager::Configuration().SkinMissions.Config();
}
void SkinMissionsService::InitializeCardMissions() { NOT_BUILT_YET(); }
void SkinMissionsService::TryGrantMaxedSlingshotReachPoolSkinRewards() { NOT_BUILT_YET(); }

bool SkinMissionsRewardService::HasPendingRewards() {
    NOT_BUILT_YET();
    return false;
}
std::vector<Ref<CardData>> SkinMissionsRewardService::ConsumePendingRewardCards() {
    NOT_BUILT_YET();
    return {};
}

}  // namespace flumeway
