/*
 * Registers the component without fields; both calls are placeholders, and the type is ignored.
 */
#include "game/presentation/FovManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(FovManager)

void FovManager::DoAnimatedFOV(AnimatedFOVType) { NOT_BUILT_YET(); }
void FovManager::StopAnimatedFOV() { NOT_BUILT_YET(); }

}  // namespace flumeway
