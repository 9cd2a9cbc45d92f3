#include "game/race/riders/PlayerCharController.h"

#include "game/features/powerups/rider/RiderPowerUps.h"
#include "game/foundation/MissionsReportController.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/shop/chests/ChestRoomManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/flow/profiles/PlayerProfileGenerator.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/ViewPulse.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerCharController)

Ref<PlayerProfile> PlayerCharController::GetProfile() const {
    const Ref<PlayerProfileGenerator> profiles = PlayerProfileGenerator::Registered();
    return profiles ? profiles->PlayersProfile() : nullptr;
}

void PlayerCharController::InitCharacter() {
    CharController::InitCharacter();
    if (const Ref<RiderPowerUps> powers = GetComponent<RiderPowerUps>()) powers->Tracker.Reset();
    if (const Ref<GameManager> game = GameManager::Registered()) {
        game->SetPlayerSkin(true);
        game->SetPlayerFloatie(true, true);
        game->SetPlayerGlider(true);
    }
    rotationUnlocked = true;
}

void PlayerCharController::ReachedLastTube() {
    CharController::ReachedLastTube();
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!player) return;
    player->ReachedLastTubeEnd();
    player->StopSharkMode();
}

void PlayerCharController::CheckPassedDistance() {
    CharController::CheckPassedDistance();
    if (const Ref<ScoreManager> score = ScoreManager::Registered()) score->UpdatePlayerSliderPos();
}

void PlayerCharController::PoolWaterEntered() {
    CharController::PoolWaterEntered();
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!GameManager::GameStarted() || !player) return;
    player->CharacterLanded(false, false);
    if (isFinishJump()) player->ReachedLastTubeEnd();
    player->TriggeredFinishCollider();
    EventBus::OnEnterPool.Raise();
    if (const Ref<GameManager> game = GameManager::Registered()) game->EnteredPool();
    const Ref<VictoryScreenReworkManager> victory = VictoryScreenReworkManager::Registered();
    if (victory && victory->IsAvailable()) EventBus::OnLandedPoolDirectly.Raise();
    charVisualController->CharacterAnimationDiveJump(true);
    AudioLibrary::PlaySFX(SFXAudioType::finishWaterSplashV2, 1);  // however soft the slingshot's shot was
    ViewPulse::Stop();
}

void PlayerCharController::ObstacleTriggered(Transform obstacle) {
    if (!CharacterAlive()) return;
    MissionsReportController::ReportMission(MissionsType::Obstacles);
    if (CharacterInteractionStatus() != CharInteractionStatus::Boosting && IsOnTube())
        ViewPulse::Start(AnimatedFOVType::Obstacles);
    if (const Ref<ScoreManager> score = ScoreManager::Registered()) score->ObstacleHit();
    HapticManager::Apply(HapticEvent::PlayerImpact);
    AudioLibrary::PlayFromPoolSFX(SFXAudioType::bumpBoxV2);
    SoundEffect::Play_PlayerObstacleHitPain();
    CharController::ObstacleTriggered(obstacle);
}

void PlayerCharController::BoosterTriggered(Ref<BoosterController> booster) {
    CharController::BoosterTriggered(booster);
    if (!CharacterAlive()) return;
    EventBus::OnBoosterPick.Raise();
    HapticManager::Apply(HapticEvent::BoosterPickUp);
    SoundEffect::Play_SpeedBoostPickup();
    MissionsReportController::ReportMission(MissionsType::Speed_Boost);
}

int PlayerCharController::CoinsMultiplier() {
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered();
    return level && level->IsSlingshotMode() && slingshot ? slingshot->CoinsMultiplier() : 1;
}

void PlayerCharController::CoinTriggered(Ref<ICollectable> coin) {
    tally.CoinsCollected += CoinsMultiplier();
    const auto* const collectable = dynamic_cast<CollectableController*>(coin.Get());
    const bool isSkyRouteCoin = collectable && collectable->isSkyRouteItem;
    if (coin) coin->Collect();
    if (const Ref<PlayerController> player = PlayerController::Registered())
        player->CoinCollect(CoinsMultiplier(), isSkyRouteCoin);
}

void PlayerCharController::GemTriggered(Ref<ICollectable> gem) {
    if (!CharacterAlive()) return;
    PickupGem(gem, 1);
    HapticManager::Apply(HapticEvent::PlayerImpact);
}

void PlayerCharController::ChestKeyTrackTriggered(Ref<ICollectable> key) {
    if (!CharacterAlive()) return;
    if (const Ref<ChestRoomManager> chests = ChestRoomManager::Registered()) chests->CollectKey();
    key->Collect();
    HapticManager::Apply(HapticEvent::PlayerImpact);
}

}  // namespace flumeway
