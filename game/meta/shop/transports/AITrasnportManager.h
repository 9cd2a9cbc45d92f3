// Gives the bots their floaties and gliders at a race's first countdown. No bot wears what the player has selected.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class BotController;

class AITrasnportManager : public SingletonMB<AITrasnportManager> {
    COMPONENT_TYPE(AITrasnportManager, SingletonMB<AITrasnportManager>)

public:
    void DressBots();  // once a race

protected:
    void OnEnable() override;

private:
    void OnReadyToRace() { _dressed = false; }
    static void ValidateProfile(BotController& bot);
    bool _dressed = false;
};

}  // namespace flumeway
