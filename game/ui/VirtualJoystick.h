// A stick that appears under the finger.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class VirtualJoystick : public SingletonMB<VirtualJoystick> {
    COMPONENT_TYPE(VirtualJoystick, SingletonMB<VirtualJoystick>)

public:
    engine::Vector2 InputDirection;  // -1 to 1
    void SetEnabled(bool on);
};

}  // namespace flumeway
