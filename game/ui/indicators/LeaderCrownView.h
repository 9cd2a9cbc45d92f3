// The leader's crown.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class LeaderCrownView : public engine::Component {
    COMPONENT_TYPE(LeaderCrownView, engine::Component)

public:
    void SetShown(bool shown);
};

}  // namespace flumeway
