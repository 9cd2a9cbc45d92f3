#include "game/modes/slingshot/SlingshotModeManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/modes/slingshot/rules/SlingshotReachModel.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/MovingObstacles.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/CustomLevelData.h"
#include "game/race/track/LevelElementsRepository.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotModeManager, _slingshotInstance, _elementsRepository, _config, _slingshotNewCurrencyConfig,
       _obstacleBladePrefab, _slingshotAreaIndicatorInstance)

void SlingshotModeManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    if (!_slingshotNewCurrencyConfig)
        Log::Warning("[SlingshotModeManager] _slingshotNewCurrencyConfig is not assigned, falling back to _config.");
    _deeplink.HandleLaunchLink();
}

void SlingshotModeManager::OnEnable() {
    Listen(EventBus::OnGameCompleted, &SlingshotModeManager::OnGameFinished);
    Listen(EventBus::OnEnterPool, &SlingshotModeManager::OnEnteredPool);
    _deeplink.Listen();
}

void SlingshotModeManager::OnDisable() { _deeplink.StopListening(); }

// Settings.

const SlingshotRemoteConfig& SlingshotModeManager::RemoteConfig() {
    return FeatureManager::Configuration().SlingshotConfig.Config();
}

Ref<SlingshotModeConfig> SlingshotModeManager::ActiveConfig() const {
    return SlingshotCurrency::IsNewActive() && _slingshotNewCurrencyConfig ? _slingshotNewCurrencyConfig : _config;
}

bool SlingshotModeManager::IsModeEnabled() { return FeatureManager::IsOn(&FeatureConfiguration::SlingshotConfig); }

bool SlingshotModeManager::IsInSlingshotMode() { return LevelManager::CurrentMode() == LevelMode::Slingshot; }

bool SlingshotModeManager::IsFlying() {
    const Ref<SlingshotModeManager> mode = Registered();
    return mode && mode->CurrentPhase == SlingshotPhase::Flying && IsInSlingshotMode();
}

bool SlingshotModeManager::IsRunOver() {
    const Ref<SlingshotModeManager> mode = Registered();
    return mode && mode->run.gold && IsInSlingshotMode();
}

bool SlingshotModeManager::IsEndgameEnabled() {
    return FeatureManager::HasConfiguration() && RemoteConfig().LastReachablePoolLevel > 0;
}

bool SlingshotModeManager::EnableGlideDiveForSlingshot() const {
    return IsModeEnabled() && ActiveConfig()->EnableGlideDive;
}

int SlingshotModeManager::CoinsMultiplier() const {
    return IsModeEnabled() ? ActiveConfig()->CollectedCoinsBaseMultiplier : 1;
}

// The player's progress.

SlingshotStatsManager& SlingshotModeManager::Stats() {
    if (!_slingshotStatsManager) {
        const int cap = IsEndgameEnabled() ? SlingshotReachModel::GetStatMaxLevel(*ActiveConfig(),
                                                                                  RemoteConfig().LastReachablePoolLevel)
                                           : 0;
        _slingshotStatsManager.emplace(ActiveConfig(), cap)
            .Height.OnLevelChanged.Add(this, &SlingshotModeManager::OnHeightUpdated);
    }
    return *_slingshotStatsManager;
}

SlingshotDifficultyManager& SlingshotModeManager::Difficulty() {
    if (!_slingshotDifficultyManager)
        _slingshotDifficultyManager.emplace(ActiveConfig(), IsEndgameEnabled()
                                                                ? RemoteConfig().LastReachablePoolLevel - 1
                                                                : SlingshotDifficultyManager::HighestWithoutEnd);
    return *_slingshotDifficultyManager;
}

SlingshotEventsTracker& SlingshotModeManager::Events() {
    return _eventsTracker ? *_eventsTracker : _eventsTracker.emplace(Difficulty());
}

SlingshotFtueController& SlingshotModeManager::Ftue() {
    if (!_ftue) {
        _ftue.emplace(std::make_unique<SlingshotFtueHost>(Difficulty(), Events()), RemoteConfig().HasNewSlingshotFtue,
                      SlingshotFtueController::STEP_KEY);
        _ftue->onStepChanged.Add(this, &SlingshotModeManager::RefreshInput);
    }
    return *_ftue;
}

bool SlingshotModeManager::HasMaxedSpeedAndHeight() {
    return Stats().Velocity.HasReachedMaxLevel() && Stats().Height.HasReachedMaxLevel();
}

bool SlingshotModeManager::HasMaxedAllStarts() {
    return HasMaxedSpeedAndHeight() && Stats().ScoreMultiplier.HasReachedMaxLevel();
}

bool SlingshotModeManager::CanReachPoolTimes(int times) {
    if (!IsModeEnabled()) return false;
    if (!IsEndgameEnabled()) return !HasMaxedSpeedAndHeight();
    return RemoteConfig().LastReachablePoolLevel >= CurrentLevel() + Max(times, 1);
}

bool SlingshotModeManager::IsLastReachablePool() {
    return IsEndgameEnabled() && CurrentLevel() + 1 >= RemoteConfig().LastReachablePoolLevel;
}

TimeSpan SlingshotModeManager::EventCooldownRemaining() const {
    return IsEndgameEnabled() ? _eventCooldown.GetRemaining(RemoteConfig().SlingshotEventCooldownHours) : TimeSpan();
}

bool SlingshotModeManager::IsEventOnCooldown() const { return EventCooldownRemaining().ticks > 0; }

bool SlingshotModeManager::IsEventCompletionPending() const {
    return IsEndgameEnabled() && _eventCooldown.isResetPending();
}

void SlingshotModeManager::ApplyPendingEventReset() {
    if (!IsEventCompletionPending() || CurrentPhase != SlingshotPhase::Disabled) return;
    Difficulty().SetCurrentDifficultyLevel(0);
    Stats().ResetStats();
    for (const OwedReward& owed : OwedRewards::All())  // none of them outlives its event
        if (owed.kind == EnumName(CurrencyType::SlingCoin)) OwedRewards::Credit(owed.entry);
    CurrencyManager& currencies = *CurrencyManager::Instance();
    if (const int left = currencies.GetBalance(CurrencyType::SlingCoin); left > 0)
        currencies.RemoveBalance(CurrencyType::SlingCoin, left, TransactionPlacement::slingshot_event_reset);
    _eventCooldown.MarkResetDone();
}

// The level.

Ref<TubeSceneController> SlingshotModeManager::StartingTube() const {
    return Tubes().empty() ? nullptr : Tubes().front();
}

Ref<TubeSceneController> SlingshotModeManager::FinishTube() const { return Tubes().empty() ? nullptr : Tubes().back(); }

void SlingshotModeManager::Generate() {
    const SlingshotModeConfig& config = *ActiveConfig();
    if (!config.LevelData || config.LevelData->Elements.empty()) return;
    Clear();
    track.Build(config.LevelData->Elements, config.DifficultyConfig.GetExtraTubeCount(CurrentLevel()),
                *_elementsRepository, Owner());
    SetupSlingShot();
    GameManager::Instance()->AllTubesAreLoaded();
    EventBus::OnLevelGenerated.Raise();
    track.Finish(config.ShowTubes);
}

void SlingshotModeManager::Clear() {
    if (std::exchange(CurrentPhase, SlingshotPhase::Disabled) != SlingshotPhase::Disabled)
        OnPhaseChanged.Raise(SlingshotPhase::Disabled);
    completing.Stop();
    if (launcher) Destroy(&launcher->Owner());
    Destroy(areaIndicator);
    track.Clear();
    if (bots) bots->ReleaseBots();
    if (obstacles) obstacles->DeleteObstacles();
    if (collectables) collectables->DeleteCollectables();
}

void SlingshotModeManager::InitializeSlingshot() {
    launcher = &CopyOf(*_slingshotInstance, &Owner());
    areaIndicator = &Copy(*_slingshotAreaIndicatorInstance, &Owner());
    launcher->SetStatsManager(Stats());
    launcher->OnSlingshotReleased.Add(this, &SlingshotModeManager::OnSlingshotReleased);
    launcher->OnSlingshotAimStarted.Add(this, &SlingshotModeManager::OnSlingshotAimStarted);
    launcher->OnSlingshotReleasedFail.Add(this, &SlingshotModeManager::OnSlingshotReleaseFail);
    bots.emplace(ActiveConfig(), launcher, Stats());
    collectables.emplace(ActiveConfig(), Difficulty(), launcher, Stats());
    obstacles.emplace(ActiveConfig(), Difficulty(), launcher, _obstacleBladePrefab);
}

void SlingshotModeManager::SetupSlingShot() {
    if (!launcher) InitializeSlingshot();
    launcher->Owner().SetPlace({}, StartingTube()->Owner().Rotation());
    launcher->SetupSlingshotStats(ActiveConfig()->PlaneRotation);
    SetupAreaIndicator();
}

// A ring round the launcher, as far out as the aim or the best shot.
void SlingshotModeManager::SetupAreaIndicator() {
    const bool isGoal = CurrentObjective() == SlingshotObjective::ReachDistance;
    const float radius = isGoal ? float(Difficulty().CurrentObjectiveDistance()) : Difficulty().BestDistance.Value();
    areaIndicator->SetActive(radius > 0 && (isGoal || CurrentObjective() == SlingshotObjective::ReachPool));
    if (!areaIndicator->IsActive()) return;
    areaIndicator->SetPosition(launcher->Owner().Position());
    areaIndicator->SetLocalScale({2 * radius, areaIndicator->LocalScale().y, 2 * radius});
    areaIndicator->FindBelow("Sign")->SetActive(!isGoal);  // it names the best shot
}

void SlingshotModeManager::RefreshSlingshotView() {
    const Ref<CharController> rider = PlayerController::Rider();
    CameraController& camera = *CameraController::Instance();
    rider->ActivateSlingshotMode(launcher->SpawnPosition(), ActiveConfig()->AirDrag, ActiveConfig()->Mass);
    camera.FocusOnTarget(launcher->SpawnPosition());
    launcher->Initialize(camera.MainCamera(), rider);
    launcher->Reset();
}

// The rivals keep level with the player.
void SlingshotModeManager::OnHeightUpdated(bool) {
    if (CurrentPhase != SlingshotPhase::Idle && CurrentPhase != SlingshotPhase::Aiming) return;
    SetupSlingShot();
    RefreshSlingshotView();
    bots->SetupBots(CurrentLevel());
}

}  // namespace flumeway
