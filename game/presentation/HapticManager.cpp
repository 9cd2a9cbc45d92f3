/*
 * Gives Apply a placeholder body that ignores the event.
 */
#include "game/presentation/HapticManager.h"

#include "engine/core/Log.h"

namespace flumeway {

void HapticManager::Apply(HapticEvent) { NOT_BUILT_YET(); }

}  // namespace flumeway
