// The mode in which riders are shot into pools.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CharController;

enum class SlingshotPhase { Disabled = 0, Idle = 1, Flying = 2, Landed = 3, Aiming = 4 };
ENUM_NAMES(SlingshotPhase, Disabled, Idle, Flying, Landed, Aiming)

enum class SlingshotObjective { None = 0, ReachDistance = 1, BeatOpponents = 2, ReachPool = 3 };

class SlingshotModeManager : public SingletonMB<SlingshotModeManager> {
    COMPONENT_TYPE(SlingshotModeManager, SingletonMB<SlingshotModeManager>)

public:
    SlingshotPhase CurrentPhase = SlingshotPhase::Disabled;
    engine::Event<SlingshotPhase> OnPhaseChanged;
    static bool IsFlying();  // in this mode, between the shot and the landing

    bool CanStartSlingshotModeAfterCup() const;
    bool StartSlingshotModeAfterCup();  // false: it may not
    void StartRace();
    void OnLandedOnGround();
    std::string CurrentWorldId() const;
    SlingshotObjective CurrentObjective() const;
    int NumBots() const;
    bool CanReachPoolTimes(int times) const;  // so many pools are still ahead
    int CoinsMultiplier() const;
    float CameraRotationOffset() const;      // degrees
    float CameraTransitionDuration() const;  // seconds, into the air
    void BotFinished(engine::Ref<CharController> bot);
};

}  // namespace flumeway
