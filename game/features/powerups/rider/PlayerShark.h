// The player as a shark: no steering, a contact box ten times as wide and long, and more speed. It comes from the
// start boost, for a fixed time, or from the power-up, which ends with an animation. It stands beside PlayerController,
// whose functions for the shark lead here.
#pragma once

#include "engine/async/Routine.h"
#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class Animator;
class BoxCollider;
class Collider;
}  // namespace engine

namespace flumeway {

class CharController;
class PlayerController;
class PowerUpSharkController;

struct PowerTierAirDive {  // with power tiers, a shark that starts in the air comes down hard
    static constexpr float SpeedMultiplier = 1.5f;
    static constexpr float MaxSeconds = 1;
    static constexpr engine::Ease FlightEase = engine::Ease::InQuad;
    static constexpr float ShakeSeconds = 0.28f;  // of the camera, at the landing
    static constexpr float ShakeStrength = 0.5f;
    static constexpr int ShakeVibrato = 12;
};

class PlayerShark : public engine::Component {
    COMPONENT_TYPE(PlayerShark, engine::Component)

public:
    static constexpr float SHARK_MODE_DURATION = 5;  // seconds, of the start boost
    static constexpr float SHARK_POWER_UP_EXIT_MAX_DURATION = 2;
    static engine::Ref<PlayerShark> Instance();  // of the player; none without one

    engine::Ref<PlayerController> player;
    engine::Ref<engine::BoxCollider> playerCollider;
    engine::Ref<engine::SceneObject> m_sharkVisuals;  // of the start boost; may be the same as the next
    engine::Ref<engine::SceneObject> m_sharkVisualsPowerUp;
    engine::Ref<engine::SceneObject> m_sharkCharAnchor;  // where the rider sits
    // With the state "Exit" and the trigger "Bite"; may be none.
    engine::Ref<engine::Animator> m_sharkVisualsPowerUpAnimator;
    engine::Ref<engine::SceneObject> m_sharkV2FXObject;  // shown when it leaves on the slide

    engine::Ref<PowerUpSharkController> m_sharkPowerUpController;  // ends with the shark
    float SharkPowerUpSizeMultiplier = 1;                          // of the contact box
    engine::Event<> SharkPowerUpTimerEnded;                        // the ride ran its full time

    void ActivateSharkMode(bool isPowerUp);
    bool ExtendSharkPowerUp(float seconds);  // false once it leaves
    void StopSharkMode();
    void ResetSharkMode();       // at once
    void DisableSharkPowerUp();  // the same, but it spares the start boost
    void EnableSharkVisuals();   // for the countdown
    bool IsSharkPowerUpActive() const;
    bool IsExiting() const { return isSharkPowerUpExiting; }
    float ExitShare() const;  // of its way out

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    CharController& Rider() const;
    engine::Ref<engine::SceneObject> Humanoid() const;
    engine::Routine SharkRoutine();
    void StartSharkMode();
    void Surface();
    void TakeAboard();
    void BiteWhoIsBeside();
    void SetSharkModeEnabled(bool value);
    bool TryDiveToTrack();
    bool CanPlayExit() const;
    engine::Routine ExitRoutine();
    void KeepLeaving();
    void HideVisuals();

    engine::RoutineHandle sharkRoutine;
    engine::Vector3 colliderSize;  // without the shark
    bool isSharkPowerUp = false;
    bool isSharkPowerUpExiting = false;
    float exitStart = 0, exitSeconds = 1;        // race time
    engine::Ref<engine::SceneObject> passenger;  // of the start boost; the power-up has its own
    std::vector<engine::Ref<engine::Collider>> beside;
    float sharkPowerUpActivationTime = 0;  // race time
    float sharkPowerUpExtension = 0;       // seconds
    double sharkModeStartTime = 0;         // of the frame clock
};

}  // namespace flumeway
