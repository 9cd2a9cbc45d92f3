#include "game/meta/cups/SeasonManager.h"

#include "engine/core/Log.h"

namespace flumeway {

void SeasonManager::Initialize(const SeasonsRemoteConfig&) { NOT_BUILT_YET(); }
std::string SeasonManager::currentSeasonId() {
    NOT_BUILT_YET();
    return "default";
}
void SeasonManager::StartForegroundRolloverWatch(engine::CancelToken) { NOT_BUILT_YET(); }
void SeasonManager::StopForegroundRolloverWatch() { NOT_BUILT_YET(); }
void SeasonManager::RecomputeOnApplicationResume() { NOT_BUILT_YET(); }

}  // namespace flumeway
