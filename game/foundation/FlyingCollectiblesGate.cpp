#include "game/foundation/FlyingCollectiblesGate.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

namespace {

engine::Static<bool> isActive{false};

}  // namespace

void FlyingCollectiblesGate::CacheForRace() {
    isActive = FeatureManager::IsOn(&FeatureConfiguration::FlyingCollectibles) && LevelManager::HasNormalLevel();
    if (*isActive) FlyingRouteRules::StartLoad();
}
bool FlyingCollectiblesGate::IsActiveThisRace() { return *isActive; }
bool FlyingCollectiblesGate::IsBonusRaceCoinRewardBlocked() {
    return !FeatureManager::Configuration().FlyingCollectibles.Config().BonusRaceCoinsEnabled;
}

}  // namespace flumeway
