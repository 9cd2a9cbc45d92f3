/*
 * Both methods pass straight to NOT_BUILT_YET, without reading the tube or the flag.
 */
#include "game/race/flow/FtueLevelAnalyticsTracker.h"

#include "engine/core/Log.h"

namespace flumeway {

void FtueLevelAnalyticsTracker::OnCustomLevelCleared() { NOT_BUILT_YET(); }
void FtueLevelAnalyticsTracker::RecordPlayerJump(engine::Ref<TubeSceneController>, bool) { NOT_BUILT_YET(); }

}  // namespace flumeway
