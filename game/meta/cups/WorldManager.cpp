#include "game/meta/cups/WorldManager.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"

namespace flumeway {

FIELDS(WorldEnvironment)
FIELDS(WorldManager)

namespace {

engine::Static<bool> isInitialized;

}  // namespace

bool WorldManager::IsInitialized() { return *isInitialized; }
void WorldManager::OnStart() {
    NOT_BUILT_YET();  // there is no world to load: the boot goes on
    isInitialized = true;
}

void WorldEnvironment::UpdateFinishPosition() { NOT_BUILT_YET(); }
void WorldEnvironment::HideIslandPropsOnTrack() { NOT_BUILT_YET(); }
void SkylineCityDirector::OnTrackComplete(SceneManager&) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
}

}  // namespace flumeway
