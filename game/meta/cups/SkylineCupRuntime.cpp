#include "game/meta/cups/SkylineCupRuntime.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"

namespace flumeway {

std::string SkylineCityDirector::ResolveWorldId(std::string_view worldId) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
    return std::string(worldId);
}
void SkylineCityDirector::OnTrackComplete(SceneManager&) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
}

void SkylineCupRuntime::ResetRace() { NOT_BUILT_YET(); }
uint32_t SkylineCupRuntime::PinnedSeed() {
    NOT_BUILT_YET();
    return 0;
}

}  // namespace flumeway
