// What the score, the missions and the race flow learn of the player's race. The order of the calls at a death and in
// the pool is what others rely on.
#include "engine/core/Time.h"
#include "game/features/powerups/rider/PlayerShark.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/cups/tutorials/ContextualTutorials.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/KoOnScreenPresenter.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterVisualContainer.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/RubberBandingManager.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"

namespace flumeway {

using namespace engine;

namespace {

void StopRubberBanding() {
    const bool isSmart = FeatureManager::IsOn(&FeatureConfiguration::SmartBots);
    const Ref<SmartBotRubberBanding> smart = SmartBotRubberBanding::Registered();
    const Ref<RubberBandingManager> plain = RubberBandingManager::Registered();
    if (isSmart && smart) smart->Deactivate();
    if (!isSmart && plain) plain->StopRace();
}

}  // namespace

void PlayerController::TryApplyPlayerHaptic(HapticEvent event) { HapticManager::Apply(event); }

void PlayerController::CharacterJumped(bool isSuicide, Ref<CharController> killerChar, bool, bool) {
    if (!IsScoringReady()) return;
    TryApplyPlayerHaptic(HapticEvent::PlayerStartJump);
    charJumpedTime = Time::PhysicsNow();
    _flightCoinCount = 0;
    if (const Ref<RaceManager> race = RaceManager::Registered()) race->RecordGameStatus();
    if (isSuicide) TutorialEvents::PlayerJumped();
    if (isSuicide) scoreManager->PlayerJumped();
    else if (killerChar) scoreManager->PlayerHit();
    MissionsReportController::ReportMission(MissionsType::Floating, RoundToInt(charFloatingTime));
    charFloatingTime = 0;
    Jumped.Raise();
}

void PlayerController::CharacterLanded(bool showNotification, bool landedOnTube) {
    _flightCoinCount = 0;
    if (!IsScoringReady() || !characterController) return;
    if (GameManager::GameStarted()) TryApplyPlayerHaptic(HapticEvent::PlayerLanded);  // not when put at the start
    if (!characterController->WasGameplayJump()) return;
    const float airTime = float(Time::PhysicsNow() - charJumpedTime);
    scoreManager->BonusAirCoins(airTime, showNotification, landedOnTube);
    if (landedOnTube) {
        scoreManager->PlayerLandedOnTube();
        OnLanding().Raise(airTime);
    }
    MissionsReportController::ReportMission(MissionsType::Landing);
    MissionsReportController::ReportMission(MissionsType::Gliding, RoundToInt(airTime));
}

void PlayerController::PerfectLand() {
    StartRoutine(BoostAfterPerfectLanding());
    if (IsScoringReady() && characterController && characterController->WasGameplayJump()) {
        scoreManager->BonusPerfectLandCoin();
        MissionsReportController::ReportMission(MissionsType::Landing_Perfect);
    }
    OnPerfectLanding.Raise();
}

Routine PlayerController::BoostAfterPerfectLanding() {
    co_await RaceDeterminism::NextStep();
    if (m_PerfectLandingBoostDuration > 0)
        characterController->Boost(nullptr, m_PerfectLandingBoostDuration, true, false, true);
}

void PlayerController::KilledSomeone(Ref<CharController> deadChar) {
    if (!IsScoringReady() || !characterController) return;
    scoreManager->PlayerKilledSomeone();
    EventBus::OnPlayerKill.Raise(characterController->Tally().killedAmount, deadChar);
    const Ref<CameraController> camera = CameraController::Registered();
    const bool isShownOnLens = FeatureManager::HasConfiguration() &&
                               FeatureManager::Configuration().NewVFX.Config().IsNewKoOnScreenEnabled() && camera &&
                               camera->koOnScreenPresenterRef &&
                               camera->koOnScreenPresenterRef->IsTrackingSpecialKo(deadChar);
    if (!isShownOnLens) TryApplyPlayerHaptic(HapticEvent::PlayerKilledSomeone);
    MissionsReportController::ReportMission(MissionsType::Kill);
}

void PlayerController::ImpactCallback() { TryApplyPlayerHaptic(HapticEvent::PlayerImpact); }

void PlayerController::FinishJump() {
    TryApplyPlayerHaptic(HapticEvent::PlayerFinishJump);
    if (const Ref<CameraController> camera = CameraController::Registered()) camera->FinishJump();
}

void PlayerController::Boost() {
    if (!IsScoringReady()) return;
    scoreManager->SpeedBoostUsed();
    Boosted.Raise();
}

void PlayerController::OnAirDiveLanded() {
    if (const Ref<CameraController> camera = CameraController::Registered())
        camera->ShakeCameraOnImpact(PowerTierAirDive::ShakeSeconds, PowerTierAirDive::ShakeStrength,
                                    PowerTierAirDive::ShakeVibrato);
    TryApplyPlayerHaptic(HapticEvent::PlayerImpact);
}

// Pickups.

// Coins count and sound also while there is nobody to show them.
void PlayerController::CoinCollect(int count, bool isSkyRouteCoin) {
    if (SlingshotModeManager::IsRunOver()) return;
    CoinCollected.Raise(count);
    if (const Ref<VictoryScreenReworkManager> victory = VictoryScreenReworkManager::Registered())
        victory->AddCollectedGold(count);
    SoundEffect::PlayKeySpawn();
    CreateCoinNotification(count, isSkyRouteCoin);
    TryApplyPlayerHaptic(HapticEvent::PlayerImpact);
}

void PlayerController::CreateCoinNotification(int count, bool isSkyRouteCoin) {
    constexpr std::string_view FLIGHT_COINS_KEY = "FLIGHT_COINS", FLIGHT_COINS_FALLBACK_TEXT = "FLIGHT COINS";
    constexpr float Height = 0.6f;
    constexpr int CoinIcon = 0, SlingCoinIcon = 1;
    if (isSkyRouteCoin) _flightCoinCount += count;
    const Ref<InGameNotificationManager> notifications = InGameNotificationManager::Registered();
    const Ref<NotificationViewBase> view = notifications ? notifications->NotificationView() : nullptr;
    if (!view) return;
    if (!isSkyRouteCoin) {
        const bool isSlingCoin =
            LevelManager::CurrentMode() == LevelMode::Slingshot && SlingshotCurrency::IsNewActive();
        return view->NewNotif(NotifInfoCoin(NotificationType::Coin, count)
                                  .SetIconID(isSlingCoin ? SlingCoinIcon : CoinIcon)
                                  .SetHeight(Height)
                                  .SetIsBig(true));
    }
    view->NewNotif(NotifInfoFlightCoins(_flightCoinCount, count)
                       .SetIconID(CoinIcon)
                       .SetHeight(Height)
                       .SetText(Localization::TranslationOr(FLIGHT_COINS_KEY, FLIGHT_COINS_FALLBACK_TEXT)));
}

void PlayerController::KeyCollectableTriggered(SceneObject& object) {
    const Ref<CollectablePickupController> pickup = object.FindAbove<CollectablePickupController>();
    if (pickup) pickup->Collect(characterController->charRigidController->Owner());
}

void PlayerController::PoolCollectableHit() {
    if (IsScoringReady()) scoreManager->PoolCollectableHit();
}

// Race position and speed.

void PlayerController::SetRacePosition(int newRacePosition) {
    if (newRacePosition == CurrentRacePosition) return;
    EventBus::OnRacePositionChange.Raise(CurrentRacePosition, newRacePosition);
    CurrentRacePosition = newRacePosition;
    characterController->RacePositionUpdated(newRacePosition);
    OnRacePositionChanged.Raise(newRacePosition);
}

void PlayerController::SetRaceSpeed(float speed) { characterController->SetRaceSpeed(speed); }

// The finish is counted once, whichever way it comes.

void PlayerController::ReachedLastTubeEnd() {
    if (!GameManager::GameStarted() || std::exchange(isFinishedLineReached, true)) return;
    if (const Ref<GameManager> game = GameManager::Registered()) game->RaceFinished(false);
}

void PlayerController::TriggeredFinishCollider() {
    if (!GameManager::GameStarted() || characterController->IsOnTube() || std::exchange(isFinishedLineReached, true))
        return;
    characterController->charRigidController->StickToTube();
    isFinishedWithCollider = true;
    if (const Ref<GameManager> game = GameManager::Registered()) game->RaceFinished(true);
    if (const Ref<CameraController> camera = CameraController::Registered()) camera->FinishJump();
}

void PlayerController::GameOver(bool isFloor) {
    CharController& rider = *characterController;
    CharacterVisualContainer& visual = *rider.charVisualController->characterVisualContainer;
    const Ref<GameManager> game = GameManager::Registered();
    rider.SetCharacterAlive(false);
    rider.SetTubeCollisionCheckingEnabled(false);
    rider.EnableOuterTubeCollision(false);
    if (const Ref<RaceManager> race = RaceManager::Registered()) race->RecordGameStatus();
    CharacterLanded(false, false);
    ResetSharkMode();
    if (game) game->DisableTouch();
    const Ref<LevelManager> level = LevelManager::Registered();
    if (game && !(level && level->IsSlingshotMode())) game->PreGameOver();
    rider.pathFollower->StopFollow();
    rider.StopCharacter();
    StopRubberBanding();
    visual.ResetOffset();
    visual.GiveOffset(humanoidDeathPosOffset);
    rider.StandUp(true, isFloor);
    rider.charRigidController->SetFlyControllerEnabled(false);
    if (game) game->GameOver();
}

bool PlayerController::IsJustRevived() const { return RaceDeterminism::Time() < justRevivedUntil; }

void PlayerController::ReviveCharacter(float raceDistance) {
    constexpr float JustRevived = 1;  // second
    justRevivedUntil = RaceDeterminism::Time() + JustRevived;
    characterController->charVisualController->characterVisualContainer->ResetOffset();
    characterController->ReviveCharacter(raceDistance, false);
    if (const Ref<CameraController> camera = CameraController::Registered()) {
        camera->ReviveCamera();
        camera->SetPlayView();
    }
    characterController->Boost(nullptr, -1, true, false, false);
    EventBus::OnRevive.Raise();
}

// The shark.

void PlayerController::ActivateSharkMode(bool isPowerUp) { GetComponent<PlayerShark>()->ActivateSharkMode(isPowerUp); }
void PlayerController::EnableSharkVisuals() { GetComponent<PlayerShark>()->EnableSharkVisuals(); }
void PlayerController::ResetSharkMode() { GetComponent<PlayerShark>()->ResetSharkMode(); }
void PlayerController::StopSharkMode() { GetComponent<PlayerShark>()->StopSharkMode(); }
bool PlayerController::IsSharkPowerUpActive() const { return GetComponent<PlayerShark>()->IsSharkPowerUpActive(); }

}  // namespace flumeway
