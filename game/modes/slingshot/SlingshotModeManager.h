// The mode in which riders are shot into pools.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CharController;

class SlingshotModeManager : public SingletonMB<SlingshotModeManager> {
    COMPONENT_TYPE(SlingshotModeManager, SingletonMB<SlingshotModeManager>)

public:
    int NumBots() const;
    int CoinsMultiplier() const;
    float CameraRotationOffset() const;      // degrees
    float CameraTransitionDuration() const;  // seconds, into the air
    void BotFinished(engine::Ref<CharController> bot);
};

}  // namespace flumeway
