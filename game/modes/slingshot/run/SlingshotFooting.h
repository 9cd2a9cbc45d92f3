// Boxes end a flight that comes down on land, some a step too early or too late. This puts the rider on the ground
// that is seen there.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

enum class SlingshotPhase;

// On the finish island; it looks after all others as well.
class SlingshotFooting : public engine::Component {
    COMPONENT_TYPE(SlingshotFooting, engine::Component)

protected:
    void OnEnable() override;

private:
    void OnPhaseChanged(SlingshotPhase phase);
};

}  // namespace flumeway
