// The player's side of a race: turns touches into steering, and passes on what happens to the rider to the score, the
// missions and the race flow.
//
// Touches are kept until the race steps reach the time at which the finger was there. So a finger steers alike at every
// frame rate, and a race depends on its steps alone.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"

#include <functional>

namespace flumeway {

class CameraController;
class CharController;
class PlayerInputSettings;
class ScoreManager;
class TouchManager;
enum class CharacterStatus;
enum class HapticEvent;

class PlayerController : public SingletonMB<PlayerController> {
    COMPONENT_TYPE(PlayerController, SingletonMB<PlayerController>)

public:
    static engine::Ref<CharController> Rider();  // the player's; none where there is no player
    // What its template sets.
    engine::Ref<CharController> characterController;
    engine::Ref<PlayerInputSettings> inputSettings;
    float Sensitivity = 100;  // degrees of roll for a finger that crosses the whole screen
    float Speed = 0;          // metres per second, the rider's own
    float humanoidDeathPosOffset = -0.8f;
    float ControlBringToCenterSpeed = 0;     // degrees per second for each degree of roll, once the finger is lifted
    float ControlBringToCenterReaction = 0;  // per second
    float maxDeltaRot = 400;                 // degrees per second
    float _crowdDistance = 50;
    float m_PerfectLandingBoostDuration = 0.75f;  // seconds

    // A race.
    void InitPlayer();
    void StartPlayer(float playerOffset);
    void SetTransports();  // the chosen floatie and glider
    void EnableControl() { controlEnabled = true; }
    void DisableControl() { controlEnabled = false; }
    bool IsControlEnabled() const { return controlEnabled; }
    float RaceStartOffset = 0;

    // Touches, in pixels since the last frame.
    void TouchDown(engine::Vector2 delta);
    void ControlPlayer(engine::Vector2 delta);
    void TouchUp(engine::Vector2 delta);

    // What happens to the rider.
    void CharacterJumped(bool isSuicide, engine::Ref<CharController> killerChar, bool playerBumpedBot,
                         bool isTrampJump);
    void CharacterLanded(bool showNotification, bool landedOnTube);
    void PerfectLand();
    void KilledSomeone(engine::Ref<CharController> deadChar);
    void ImpactCallback();
    void FinishJump();
    void Boost();
    void CoinCollect(int count, bool isSkyRouteCoin);
    void KeyCollectableTriggered(engine::SceneObject& object);
    void PoolCollectableHit();
    void ReachedLastTubeEnd();
    void TriggeredFinishCollider();
    void GameOver(bool isFloor);
    void OnAirDiveLanded();

    // What the race flow wants of it.
    void SetRacePosition(int newRacePosition);
    void ReviveCharacter(float raceDistance);
    bool IsJustRevived() const;  // he may be back inside the jet stream that threw him
    void SetRaceSpeed(float speed);
    int CurrentRacePosition = -1;  // 0 is first
    int CrowdCount = 0;            // bots around the player
    bool isFinishedLineReached = false, isFinishedWithCollider = false;

    // The shark.
    void ActivateSharkMode(bool isPowerUp);
    void EnableSharkVisuals();
    void ResetSharkMode();
    void StopSharkMode();
    bool IsSharkPowerUpActive() const;
    int killsWhileShark = 0;

    bool isGhost = false, isOnWave = false;  // set by power-ups
    bool IsInvisible = false;

    engine::Event<> Jumped, Boosted, OnPerfectLanding;
    engine::Event<int> OnRacePositionChanged, CoinCollected;
    static engine::Event<float>& OnLanding();  // seconds in the air

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationFocus(bool focused) override;

private:
    enum class StepInputKind { TouchDown = 0, Drag = 1, TouchUp = 2 };
    struct StepInput {
        StepInputKind kind;
        engine::Vector2 delta;
        float duration;                    // seconds
        double end;                        // on the clock of the frames
        StepInput TakeUntil(double time);  // the rest stays
    };
    bool QueueStepInput(StepInputKind kind, engine::Vector2 delta);
    void ApplyStepInput();
    void TakeDueInput(double time);
    void ResetStepState();
    void Replay(const StepInput& input);
    bool IsAirControlOn() const;
    void UpdateAirControlBlock(CharacterStatus previousStatus);
    void RefreshScreenK();
    engine::Routine BringToCenter();
    void UpdateCrowdCount();

    void TryBindGameplayManagers();
    bool IsScoringReady();
    bool IsCameraControlConfigApplied();
    void ReportStartNullRef(std::string_view missing);
    engine::Routine ReassertSdkPause();
    engine::Routine BoostAfterPerfectLanding();
    void CreateCoinNotification(int count, bool isSkyRouteCoin);
    void TryApplyPlayerHaptic(HapticEvent event);

    engine::Ref<ScoreManager> scoreManager;
    engine::Ref<TouchManager> touchManager;
    bool _hasTouchSubscribed = false;
    bool _hasReportedGameplayManagersUnavailable = false, _hasReportedCameraControlConfigUnavailable = false;
    bool controlEnabled = false;
    bool isNewControlEnabled = false;
    float airControlMultiplier = 1;
    engine::Vector2 screenK, _screenKScreenSize;  // pixels for a degree, on a screen of that size

    std::vector<StepInput> _stepInput;  // by time
    std::vector<StepInput> dueInput;    // of the running step; keeps its memory
    bool _isApplyingStepInput = false;
    float _appliedDragDuration = 0;
    CharacterStatus _stepPreviousCharacterStatus{};
    engine::RoutineHandle bringToCenter;
    float _airControlBlockedUntil = 0, _nextCrowdCountTime = 0, justRevivedUntil = 0;  // race times

    double charJumpedTime = 0;   // of the steps
    float charFloatingTime = 0;  // seconds in the air since the last jump
    int _flightCoinCount = 0;    // from sky routes, in this flight
};

}  // namespace flumeway
