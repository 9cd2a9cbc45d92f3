#include "game/presentation/ChaseCamera.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/FeatureConfiguration.h"

namespace flumeway {

void ChaseCamera::BeginRace(CameraController&) {
    if (FeatureManager::Configuration().ChaseCamera) NOT_BUILT_YET();  // no race is chased yet
}

}  // namespace flumeway
