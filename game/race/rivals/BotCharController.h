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
    engine::Ref<PlayerProfile> GetProfile() const override;
    bool IsRotationClamped() const override;
    void InitCharacter() override;
    void ExpireRaceTimers() override;
    void ReachedLastTube() override;
    void ReachedLaneFinish() override;
    void ObstacleTriggered(Transform obstacle) override;
    void Impact() override;

    // Whoever is far from the player may cost less.
    bool IsVisibleByGameCamera() const override;
    bool IsNearPlayer() const;
    static float CalculateNearPlayerThreshold();  // metres

    // For the race world, once in each step.
    virtual bool DotsMovementTicking();  // whether the bot moves in this step
    virtual void DotsMovementStep();     // after its pose: reports its progress, may change lanes

protected:
    void OnEnable() override;
    void OnDisable() override;
    void FollowSplineUpdate() override {}

private:
    void OnCountDownFinish();
    void TryLaneHop();

    bool _dotsMovementActive = false;   // the countdown is over
    bool _dotsMovementStarted = false;  // its follower has moved since then
    float _nextLaneHopTime = 0;         // race time; 0: not planned
};

}  // namespace flumeway
