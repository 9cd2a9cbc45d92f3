// The rider of a bot. It has no step of its own: the race world moves it.
#pragma once

#include "game/race/riders/CharController.h"

namespace flumeway {

class BotController;

class BotCharController : public CharController {
    COMPONENT_TYPE(BotCharController, CharController)

public:
    engine::Ref<BotController> botController;

    CharType charType() const override { return CharType::Bot; }

    // For the race world, once in each step.
    virtual bool DotsMovementTicking();  // whether the bot moves in this step
    virtual void DotsMovementStep();     // after its pose: reports its progress, may change lanes
};

}  // namespace flumeway
