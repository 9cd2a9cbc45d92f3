#include "game/meta/cups/SkylineCupRuntime.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/cups/cups/CupManager.h"

namespace flumeway {

std::string SkylineCityDirector::ResolveWorldId(std::string_view worldId) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
    return std::string(worldId);
}
void SkylineCityDirector::OnTrackComplete(SceneManager&) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
}

void SkylineCupRuntime::AddRaceStartContext(engine::Json&) { NOT_BUILT_YET(); }
void SkylineCupRuntime::AddRaceFinishContext(engine::Json&) { NOT_BUILT_YET(); }
void SkylineCupRuntime::ResetRace() { NOT_BUILT_YET(); }
uint32_t SkylineCupRuntime::PinnedSeed() {
    NOT_BUILT_YET();
    return 0;
}

std::string SkylineCupRuntime::CupName(const CupData&, std::string liveName) {
    if (FeatureManager::IsOn(&FeatureConfiguration::SkylineCup)) NOT_BUILT_YET();
    return liveName;
}
std::string SkylineCupRuntime::CupWorldId(const CupData& cup) {
    if (FeatureManager::IsOn(&FeatureConfiguration::SkylineCup)) NOT_BUILT_YET();
    return cup.GetWorldId();
}
std::string SkylineCupRuntime::RouletteWorldId(std::string worldId) {
    const engine::Ref<CupManager> cups = CupManager::Registered();
    const bool isFirst = cups && cups->CupCount() > 0 && cups->Cups().front().GetWorldId() == worldId;
    return isFirst ? CupWorldId(cups->Cups().front()) : worldId;
}

}  // namespace flumeway
