#include "game/features/powerups/rider/RiderPowerUps.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/effects/ElectricPowerupController.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/foundation/MissionsReportController.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"

#include <numeric>

namespace flumeway {

using namespace engine;

FIELDS(RiderPowerUps, rider)

void PowerupTracker::AddCount(PowerUpType type, int count) {
    if (IsRealPowerUp(type)) _powerups[size_t(type) - 1] += count;
}

int PowerupTracker::GetTotalCount() const { return std::accumulate(_powerups.begin(), _powerups.end(), 0); }

std::string PowerupTracker::ToString() const {
    std::string text;
    for (const int count : _powerups) text += (text.empty() ? "[" : ", ") + std::to_string(count);
    return text + "]";
}

void RiderPowerUps::OnCreate() {
    for (Event<>* const end : Powerup::RaceEnds()) end->Add(this, &RiderPowerUps::CancelPowerUpWork);
}

void RiderPowerUps::PowerUp(PowerUpType forcedType) {
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    if (powers.isPowerupCollected || !rider->CharacterAlive()) return;
    powers.CleanPowerUps();
    const PowerUpType type = forcedType == PowerUpType::None ? powers.GetPowerUpOnCollection() : forcedType;
    if (type == PowerUpType::None) return;
    CancelPowerUpWork();
    powers.isPowerupCollected = true;
    powers.canSpawnPowerup = false;
    Tracker.AddCount(type, 1);
    if (type == PowerUpType::Wave) PlayerController::Instance()->isOnWave = true;
    unstarted = type;
    if (!powers.HasPowerUpController(type)) GiveUp();
    else if (type == PowerUpType::RubberDuck) work = StartRoutine(PowerUpRocketAsync());
    else if (type == PowerUpType::Giant) work = StartRoutine(PowerUpShieldAsync());
    else work = StartRoutine(RunPowerUpAsync(type));
    powers.ReportMission(MissionsType::Use_Powerup, type);
}

void RiderPowerUps::CancelPowerUpWork() {
    work.Stop();
    GiveUp();
    CancelElectricPowerUpWork();
}

// Takes back what was done for a power-up that will never start. Else nothing would let the next one come.
void RiderPowerUps::GiveUp() {
    const PowerUpType type = std::exchange(unstarted, PowerUpType::None);
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    if (type == PowerUpType::None || !powers) return;
    if (type == PowerUpType::Wave) PlayerController::Instance()->isOnWave = false;
    if (const Ref<CameraController> camera = CameraController::Registered(); camera && type == PowerUpType::Giant)
        camera->SetPowerUpOffset(false);
    if (const Ref<PowerUpView> view = PowerUpView::Registered()) view->StopPowerUp();
    else powers->ReleasePowerUp();
}

Routine RiderPowerUps::RunPowerUpAsync(PowerUpType type) {
    co_await RaceDeterminism::NextStep();
    if (!rider->CharacterAlive()) co_return GiveUp();
    unstarted = PowerUpType::None;
    PowerUpsManager::Instance()->StartPowerUp(type, *rider);
}

Routine RiderPowerUps::PowerUpShieldAsync() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    powers->ActivateRoulette(PowerUpType::Giant, powers->GetGiantTime());
    CameraController::Instance()->SetPowerUpOffset(true);
    co_await RaceDeterminism::WaitSeconds(PowerUpView::HybridMetaEffectDelay());
    if (!rider->CharacterAlive()) co_return GiveUp();
    unstarted = PowerUpType::None;
    powers->EnableShield();
    powers->ShieldSpawn(*rider);
}

Routine RiderPowerUps::PowerUpRocketAsync() {
    constexpr float ShownSeconds = 4;
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    powers->ActivateRoulette(PowerUpType::RubberDuck, ShownSeconds);
    co_await RaceDeterminism::WaitSeconds(PowerUpView::HybridMetaEffectDelay());
    if (!rider->CharacterAlive()) co_return GiveUp();
    unstarted = PowerUpType::None;

    if (!PowerUpsManager::IsEnabled()) {
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
            if (bot->RacePosition + 1 == rider->CurrentRacePos()) co_return powers->StartRocketPowerUp(*rider, bot, -1);
        co_return;
    }
    // A copy: the ducks ask the same question while the volley goes on.
    const std::vector<Ref<BotController>> targets =
        GameManager::Instance()->FindAvailableEnemies(powers->GetRubberDuckAmount(), *rider->pathFollower);
    for (size_t i = 0; i < targets.size() && rider->CharacterAlive(); ++i) {
        powers->StartRocketPowerUp(*rider, targets[i], int(i));
        co_await RaceDeterminism::WaitSeconds(ROCKET_STAGGER_DELAY_SECONDS);
    }
}

void RiderPowerUps::StartMagnetPowerUpAsync(bool immediate) {
    CancelPowerUpWork();
    work = StartRoutine(RunMagnetPowerUpAsync(immediate));
}

Routine RiderPowerUps::RunMagnetPowerUpAsync(bool immediate) {
    co_await RaceDeterminism::NextStep();
    if (rider->CharacterAlive()) PowerUpsManager::Instance()->StartMagnetPowerUp(immediate);
}

// The shock.

void RiderPowerUps::StartElectricPowerUp(ElectricPowerupController& shock) {
    CancelElectricPowerUpWork();
    electricWork = StartRoutine(RunElectricPowerUpAsync(&shock));
}

void RiderPowerUps::CancelElectricPowerUpWork() {
    electricWork.Stop();
    DisableSparks();
    if (rider->charRigidController) rider->charRigidController->SetElectricVFX(false);
}

Routine RiderPowerUps::RunElectricPowerUpAsync(Ref<ElectricPowerupController> shock) {
    rider->charRigidController->SetElectricVFX(true);
    for (;;) {
        while (!rider->IsOnWater() || !rider->CharacterAlive()) co_await RaceDeterminism::NextStep();
        SoundEffect::PlayElectricPowerupActivated();
        for (size_t i = 0; i < sparks.size(); ++i) {
            sparks[i] = &CopyOf(*shock->Settings.ElectricSparkPrefab, &Owner());
            sparks[i]->Set(i == 0, *rider, *shock);
        }
        while (rider->IsOnWater()) co_await RaceDeterminism::NextStep();
        DisableSparks();
    }
}

void RiderPowerUps::DisableSparks() {
    for (const Ref<ElectricSpark>& spark : sparks)
        if (spark) spark->DisableSpark();
}

}  // namespace flumeway
