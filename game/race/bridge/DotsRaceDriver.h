// The two ends of every physics step: the race world's first half runs before, its second after all other components.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class DotsRaceDriver : public engine::Component {
    COMPONENT_TYPE(DotsRaceDriver, engine::Component)

public:
    static constexpr int ExecutionOrder = -1000;

protected:
    void OnPhysicsStep() override;
    void OnDestroy() override;
};

class DotsRaceLateDriver : public engine::Component {
    COMPONENT_TYPE(DotsRaceLateDriver, engine::Component)

public:
    static constexpr int ExecutionOrder = 32000;

protected:
    void OnPhysicsStep() override;
};

}  // namespace flumeway
