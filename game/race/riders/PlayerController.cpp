#include "game/race/riders/PlayerController.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/foundation/interface/IpadScaler.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceTimingTracker.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterVisualContainer.h"
#include "game/race/riders/GameInputManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerInputSettings.h"
#include "game/race/riders/TouchManager.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerController, characterController, inputSettings, Sensitivity, Speed, humanoidDeathPosOffset,
       ControlBringToCenterSpeed, ControlBringToCenterReaction, maxDeltaRot, _crowdDistance,
       m_PerfectLandingBoostDuration)

namespace {

Static<Event<float>> onLanding;

// Of the crash reports.
constexpr std::string_view KEY_START_NRE_REF = "start_nre_ref", KEY_START_NRE_DUP = "start_nre_dup",
                           KEY_START_NRE_FOCUSED = "start_nre_focused", KEY_START_NRE_SCENES = "start_nre_scenes",
                           KEY_START_NRE_FOUND = "start_nre_found", START_NRE_FLAG_TRUE = "1",
                           START_NRE_FLAG_FALSE = "0", START_NRE_SCENES_EMPTY = "-";
constexpr char START_NRE_SCENES_SEPARATOR = ',';
constexpr size_t START_NRE_SCENES_MAX_CHARS = 80;

}  // namespace

Event<float>& PlayerController::OnLanding() { return *onLanding; }

void PlayerController::OnCreate() {
    SingletonMB::OnCreate();
    _stepInput.reserve(16);
}

void PlayerController::OnStart() {
    if (IsDuplicateInstance()) return;
    RefreshScreenK();
    TryBindGameplayManagers();
    RaceDeterminism::StepStarted().Add(this, &PlayerController::ApplyStepInput);
    RaceDeterminism::RaceClockStarted().Add(this, &PlayerController::ResetStepState);
    for (Event<>* const event :
         {static_cast<Event<>*>(&EventBus::OnFinishJumpStart), static_cast<Event<>*>(&EventBus::OnEnterPool),
          static_cast<Event<>*>(&EventBus::OnGameCompleted), static_cast<Event<>*>(&EventBus::OnDie)})
        event->Add(this, &PlayerController::ResetSharkMode);
    IsCameraControlConfigApplied();
    if (!characterController) ReportStartNullRef("characterController");
}

// Managers of other scenes may come later than the player.
void PlayerController::TryBindGameplayManagers() {
    if (!scoreManager) scoreManager = ScoreManager::Registered();
    if (!touchManager) touchManager = TouchManager::Registered();
    if (!touchManager || std::exchange(_hasTouchSubscribed, true)) return;
    touchManager->OnTouchDown.Add(this, &PlayerController::TouchDown);
    touchManager->OnTouchDrag.Add(this, &PlayerController::ControlPlayer);
    touchManager->OnTouchUp.Add(this, &PlayerController::TouchUp);
}

bool PlayerController::IsScoringReady() {
    if (!scoreManager) TryBindGameplayManagers();
    return bool(scoreManager);
}

bool PlayerController::IsCameraControlConfigApplied() {
    isNewControlEnabled = false;
    airControlMultiplier = 1;
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    if (!remote) return false;
    isNewControlEnabled = remote->GetCameraPositionRemoteConfig().NewControlEnabled;
    airControlMultiplier = remote->GetCameraPositionRemoteConfig().AirControlMultiplier;
    return true;
}

// A race.

void PlayerController::InitPlayer() {
    TryBindGameplayManagers();
    if (!_hasReportedGameplayManagersUnavailable && (!scoreManager || !touchManager)) {
        _hasReportedGameplayManagersUnavailable = true;
        if (!scoreManager) ReportStartNullRef("ScoreManager");
        if (!touchManager) ReportStartNullRef("TouchManager");
    }
    if (!IsCameraControlConfigApplied() && !std::exchange(_hasReportedCameraControlConfigUnavailable, true))
        ReportStartNullRef("RemoteConfigsManager");
    ResetSharkMode();

    CharController& rider = *characterController;
    rider.InitCharacter();
    rider.SetDefaultSpeed(Speed);
    rider.SetDisableControlCallback([this] { DisableControl(); });
    rider.SetEnableControlCallback([this] { EnableControl(); });
    rider.SetJumpedCallback([this](bool isSuicide, Ref<CharController> killer, bool playerBumpedBot, bool isTrampJump) {
        CharacterJumped(isSuicide, killer, playerBumpedBot, isTrampJump);
    });
    rider.SetLandedCallback([this] { CharacterLanded(true, true); });
    rider.SetKilledCallback([this](Ref<CharController> dead) { KilledSomeone(dead); });
    rider.SetImpactCallback([this] { ImpactCallback(); });
    rider.SetFinishJumpCallback([this] { FinishJump(); });
    isFinishedWithCollider = isFinishedLineReached = false;
}

void PlayerController::StartPlayer(float playerOffset) {
    controlEnabled = true;
    RaceStartOffset = playerOffset;
    CharController& rider = *characterController;
    rider.SetCameraTarget();
    rider.SetFollowOffset(playerOffset);
    rider.StartCharacter();
    rider.ForceLand();
    ControlPlayer({});
    rider.charVisualController->characterVisualContainer->ResetOffset();
    rider.CharVisualContainer->SetLocalPosition(CharacterVisualContainer::TransportElevation());
}

void PlayerController::SetTransports() {
    if (const Ref<PlayerProfile> profile = characterController->GetProfile())
        TransportView::Dress(*characterController, *profile);
}

void PlayerController::OnFrame() {
    if (characterController && scoreManager)
        scoreManager->RaceTiming.Tick(Time::Delta(),
                                      characterController->GetCharacterStatus() == CharacterStatus::OnTube);
}

// A long flight charges the powers. The leap into the pool is none, however long ago the last jump was.
void PlayerController::OnPhysicsStep() {
    if (!characterController) return;
    const CharacterStatus status = characterController->GetCharacterStatus();
    if (status == CharacterStatus::OnTube || status == CharacterStatus::InSlingshot) return;
    charFloatingTime += Time::FixedStep();
    if (scoreManager && !characterController->isFinishJump())
        scoreManager->TryAddAirTimeBonus(float(Time::PhysicsNow() - charJumpedTime));
}

void PlayerController::OnApplicationPause(bool paused) {
    if (!paused) StartRoutine(ReassertSdkPause());
}
void PlayerController::OnApplicationFocus(bool focused) {
    if (focused) StartRoutine(ReassertSdkPause());
}

Routine PlayerController::ReassertSdkPause() {
    co_await NextFrame();
    if (scoreManager) scoreManager->RaceTiming.ReassertSdkPause();
}

// Tells the crash reports what the game looked like when something that must be there was not.
void PlayerController::ReportStartNullRef(std::string_view missing) {
    const bool hasScore = bool(Scenes::FindComponent<ScoreManager>(true)),
               hasTouch = bool(Scenes::FindComponent<TouchManager>(true));
    std::string scenes;
    for (const Scene* scene : Scenes::All()) {
        if (scenes.size() + (scenes.empty() ? 0 : 1) + scene->Name().size() > START_NRE_SCENES_MAX_CHARS) break;
        if (!scenes.empty()) scenes += START_NRE_SCENES_SEPARATOR;
        scenes += scene->Name();
    }
    if (scenes.empty()) scenes = START_NRE_SCENES_EMPTY;
    const auto flag = [](bool value) { return value ? START_NRE_FLAG_TRUE : START_NRE_FLAG_FALSE; };
    TolvexBrume::SetCrashReportingCustomData(KEY_START_NRE_REF, missing);
    TolvexBrume::SetCrashReportingCustomData(KEY_START_NRE_DUP, flag(IsDuplicateInstance()));
    TolvexBrume::SetCrashReportingCustomData(KEY_START_NRE_FOCUSED, flag(Loop::HasFocus()));
    TolvexBrume::SetCrashReportingCustomData(KEY_START_NRE_FOUND, Format("S{0}T{1}", int(hasScore), int(hasTouch)));
    TolvexBrume::SetCrashReportingCustomData(KEY_START_NRE_SCENES, scenes);
    AnalyticsController::PlayerStartNullRef(missing, IsDuplicateInstance(), Loop::HasFocus(), hasScore, hasTouch,
                                            scenes);
    TolvexBrume::LogException(std::logic_error("PlayerController.Start null: " + std::string(missing)));
}

// Steering.

void PlayerController::RefreshScreenK() {
    const Vector2 size = Screen::Size();
    if (NearlyEqual(size, _screenKScreenSize)) return;
    _screenKScreenSize = size;
    screenK = GameInputManager::PortraitSize() / (Sensitivity * IpadScaler::IpadScreenK);
}

bool PlayerController::QueueStepInput(StepInputKind kind, Vector2 delta) {
    if (_isApplyingStepInput) return false;
    if (kind == StepInputKind::Drag && Time::Delta() == 0) return true;  // the game is paused
    _stepInput.push_back({kind, delta, Time::Delta(), Time::Now()});
    return true;
}

// The finger is taken to have moved evenly.
PlayerController::StepInput PlayerController::StepInput::TakeUntil(double time) {
    const float left = Max(0.0f, float(end - time)), part = duration > 0 ? 1 - Min(1.0f, left / duration) : 1;
    StepInput taken = *this;
    taken.delta *= part;
    taken.duration *= part;
    delta -= taken.delta;
    duration -= taken.duration;
    return taken;
}

void PlayerController::ApplyStepInput() {
    if (!characterController) return _stepInput.clear();
    if (const float now = RaceDeterminism::Time(); now >= _nextCrowdCountTime) {
        constexpr float CrowdCountUpdateInterval = 0.25f;
        _nextCrowdCountTime = now + CrowdCountUpdateInterval;
        UpdateCrowdCount();
    }
    UpdateAirControlBlock(std::exchange(_stepPreviousCharacterStatus, characterController->GetCharacterStatus()));

    TakeDueInput(Time::PhysicsNow());
    struct Applying {  // however it ends, the queue is open again
        PlayerController& player;
        explicit Applying(PlayerController& player) : player(player) { player._isApplyingStepInput = true; }
        ~Applying() { player._isApplyingStepInput = false; }
    } applying(*this);
    for (const StepInput& input : dueInput) Replay(input);
}

// Drags that follow each other act as one.
void PlayerController::TakeDueInput(double time) {
    dueInput.clear();
    auto next = _stepInput.begin();
    for (; next != _stepInput.end(); ++next) {
        const bool isDue = next->end <= time;
        if (!isDue && next->kind != StepInputKind::Drag) break;
        const StepInput taken = next->TakeUntil(time);
        if (!dueInput.empty() && taken.kind == StepInputKind::Drag && dueInput.back().kind == taken.kind) {
            dueInput.back().delta += taken.delta;
            dueInput.back().duration += taken.duration;
        } else {
            dueInput.push_back(taken);
        }
        if (!isDue) break;
    }
    _stepInput.erase(_stepInput.begin(), next);
}

void PlayerController::Replay(const StepInput& input) {
    switch (input.kind) {
        case StepInputKind::TouchDown: return TouchDown(input.delta);
        case StepInputKind::TouchUp: return TouchUp(input.delta);
        case StepInputKind::Drag: _appliedDragDuration = input.duration; return ControlPlayer(input.delta);
    }
}

void PlayerController::ResetStepState() {
    _nextCrowdCountTime = _airControlBlockedUntil = justRevivedUntil = 0;
    _stepInput.clear();
    if (characterController) _stepPreviousCharacterStatus = characterController->GetCharacterStatus();
}

bool PlayerController::IsAirControlOn() const {
    return characterController->GetCharacterStatus() == CharacterStatus::ControlJumped &&
           FeatureManager::IsOn(&FeatureConfiguration::AirControlAbConfig);
}

void PlayerController::UpdateAirControlBlock(CharacterStatus previousStatus) {
    if (previousStatus != CharacterStatus::OnTube || !IsAirControlOn()) return;
    _airControlBlockedUntil =
        RaceDeterminism::Time() +
        Max(0.0f, FeatureManager::Configuration().AirControlAbConfig.Config().ControlActivationDelaySeconds);
}

void PlayerController::ControlPlayer(Vector2 delta) {
    RefreshScreenK();
    if (TutorialSlowMotion::IsActive() || NearlyEqual(delta, {}) || QueueStepInput(StepInputKind::Drag, delta)) return;
    if (!GameManager::GameStarted() && FtueRaceHelper::IsDirectRaceStartCupRace()) return;
    const bool isAirControl = IsAirControlOn();
    if (isAirControl && RaceDeterminism::Time() < _airControlBlockedUntil) return;
    CharController& rider = *characterController;
    const CharacterStatus status = rider.GetCharacterStatus();
    if (isNewControlEnabled && (status == CharacterStatus::BumpedJump || status == CharacterStatus::ControlJumped ||
                                status == CharacterStatus::CutTubeJumped))
        delta *= airControlMultiplier;
    if (!controlEnabled || rider.SharkModeEnabled()) return;

    const float degrees = delta.x / screenK.x, rotation = rider.GetCurrentRotation() + degrees;
    if (rider.isGliderOpened()) {
        if (Abs(delta.x) > Abs(delta.y)) rider.ControlCharacter(rotation, degrees, 0);
        else if (Abs(delta.y) > Abs(delta.x)) rider.RotateGlider(delta.y / screenK.y);
        return;
    }
    float turn = degrees;
    if (isAirControl) {
        const float limit = FeatureManager::Configuration().AirControlAbConfig.Config().MaxAirYawDegreesPerSecond *
                            _appliedDragDuration / Max(rider.charRigidController->AirControlSensitivity, 0.0001f);
        turn = Clamp(turn, -limit, limit);
    }
    rider.ControlCharacter(rotation, turn, 0);
}

void PlayerController::TouchDown(Vector2 delta) {
    if (!QueueStepInput(StepInputKind::TouchDown, delta)) bringToCenter.Stop();
}

void PlayerController::TouchUp(Vector2 delta) {
    if (QueueStepInput(StepInputKind::TouchUp, delta)) return;
    bringToCenter.Stop();
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    const bool staysThere = remote && remote->GetCameraPositionRemoteConfig().NewControlEnabled &&
                            !remote->GetCameraPositionRemoteConfig().BackToCenter;
    if (!staysThere) bringToCenter = StartRoutine(BringToCenter());
}

// Without a finger the water carries the rider back to the bottom of the slide.
Routine PlayerController::BringToCenter() {
    float smoothed = characterController->GetCurrentRotation();
    for (;;) {
        const float step = Time::FixedStep(), rotation = characterController->GetCurrentRotation();
        smoothed += (rotation - smoothed) * Clamp01(step * ControlBringToCenterReaction);
        const float rate = Clamp(ControlBringToCenterSpeed * smoothed, -maxDeltaRot, maxDeltaRot);
        if (controlEnabled) characterController->ControlCharacter(rotation - rate * step, 0, 0);
        co_await NextPhysicsStep();
    }
}

void PlayerController::UpdateCrowdCount() {
    const Ref<BotManager> bots = BotManager::Registered();
    if (!bots || !characterController->charRigidController) return;
    const Vector3 at = characterController->GetCurrentPosition();
    CrowdCount = 0;
    for (const Ref<BotController>& bot : bots->Bots)
        if (bot && bot->characterController && bot->characterController->charRigidController &&
            (bot->characterController->GetCurrentPosition() - at).LengthSquared() < _crowdDistance * _crowdDistance)
            ++CrowdCount;
}

Ref<CharController> PlayerController::Rider() {
    const Ref<PlayerController> player = Registered();
    return player ? player->characterController : nullptr;
}

}  // namespace flumeway
