// Keeps smart bots near the player.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class BotController;

class SmartBotRubberBanding : public SingletonMB<SmartBotRubberBanding> {
    COMPONENT_TYPE(SmartBotRubberBanding, SingletonMB<SmartBotRubberBanding>)

public:
    void Activate();
    void Deactivate();
    void RecordRaceResult(bool won);
    float GetBumpForceMultiplier(engine::Ref<BotController> bot) const;  // of bumps that it gives the player
    bool IsStreakChaser(engine::Ref<BotController> bot) const;  // sent after a player who wins too often
};

}  // namespace flumeway
