// Adds up the gold of a race for its last screen.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class VictoryScreenReworkManager : public SingletonMB<VictoryScreenReworkManager> {
    COMPONENT_TYPE(VictoryScreenReworkManager, SingletonMB<VictoryScreenReworkManager>)

public:
    bool IsAvailable() const;
    void AddKillGold(int amount);
    void AddGlideGold(int amount);
    void AddLandingGold(int amount);
    void AddCollectedGold(int amount);
    void CollectAndContinue();  // as its button does
};

}  // namespace flumeway
