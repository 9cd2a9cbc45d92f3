#include "game/ui/VirtualJoystick.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(VirtualJoystick)

void VirtualJoystick::SetEnabled(bool) { NOT_BUILT_YET(); }

}  // namespace flumeway
