// The powers on the race's screen.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class PowerUpView : public engine::Component {
    COMPONENT_TYPE(PowerUpView, engine::Component)

public:
    static bool IsSharkMomentShowing();              // it takes the whole screen
    bool TryGetSharkBarBottom(float& worldY) const;  // false: there is none across the top
    void RefreshGaugeVisibility();
};

}  // namespace flumeway
