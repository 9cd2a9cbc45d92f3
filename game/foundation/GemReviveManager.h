// Counts a race's revives and says what the next one costs in gems.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class GemReviveManager : public SingletonMB<GemReviveManager> {
    COMPONENT_TYPE(GemReviveManager, SingletonMB<GemReviveManager>)

public:
    int NumberOfReviveUsed() const { return numberOfReviveUsed; }
    int NumberOfGemReviveUsed() const { return numberOfGemReviveUsed; }
    void IncrementNumberOfReviveUsed();
    int GetGemCost() const;  // grows with each paid revive, up to a cap

protected:
    void OnStart() override;

private:
    void OnRaceStart();
    int numberOfReviveUsed = 0;
    int numberOfGemReviveUsed = 0;  // the first revive of a race is usually not paid with gems
};

}  // namespace flumeway
