// Adds up the gold of a race, by what it was earned with, for the screens that come after it. Each countdown clears it.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class VictoryScreenReworkCanvasSetup;

class VictoryScreenReworkManager : public SingletonMB<VictoryScreenReworkManager> {
    COMPONENT_TYPE(VictoryScreenReworkManager, SingletonMB<VictoryScreenReworkManager>)

public:
    int earnedKillGold = 0;
    int earnedGlideGold = 0;
    int earnedLandingGold = 0;
    int earnedPositionGold = 0;
    int collectedGold = 0;                                         // picked up on the way
    engine::Ref<VictoryScreenReworkCanvasSetup> registeredCanvas;  // may be none

    bool IsAvailable() const { return true; }
    int EarnedGold() const { return earnedKillGold + earnedGlideGold + earnedLandingGold + earnedPositionGold; }
    // What a round pays. A video multiplies what was earned; a coin that was picked up is always one coin.
    int PaidGold(int multiplier = 1) const { return EarnedGold() * multiplier + collectedGold; }
    void AddKillGold(int amount) { earnedKillGold += amount; }
    void AddGlideGold(int amount) { earnedGlideGold += amount; }
    void AddLandingGold(int amount) { earnedLandingGold += amount; }
    void AddPositionGold(int amount) { earnedPositionGold += amount; }
    void AddCollectedGold(int amount) { collectedGold += amount; }

    // At once: no video multiplies it.
    void PayCollectedGold(engine::Ref<engine::SceneObject> origin = nullptr);

    void CreateCanvas();
    void CollectAndContinue();  // as the canvas's button does

protected:
    void OnEnable() override;

private:
    void Clear();
    void TakePositionGold();
    void OnFinishPosition(int) { TakePositionGold(); }
    void OnVictoryScreenShow();
};

}  // namespace flumeway
