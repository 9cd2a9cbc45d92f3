// The looks of a flight from the slingshot.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class SlingshotFlyController : public engine::Component {
    COMPONENT_TYPE(SlingshotFlyController, engine::Component)

public:
    void SetEnabled(bool on);  // turns on in its own mode alone
    void ForceDisable();
    bool IsOn() const;
};

}  // namespace flumeway
