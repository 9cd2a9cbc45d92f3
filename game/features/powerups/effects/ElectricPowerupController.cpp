/*
 * Times the shock and moves the sparks that strike the rivals. Activate starts a routine that
 * shows the roulette, waits, lets the rider begin its electric work and ends in DisablePowerUp.
 * Each spark runs along the track on a follower of its own, and hands the rivals between itself
 * and the rider to Strike. The controller lists those it struck, so their effect can be taken off
 * after the sparks are gone.
 */
#include "game/features/powerups/effects/ElectricPowerupController.h"

#include "engine/picture/Lines.h"
#include "engine/space/SplineFollower.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/features/powerups/rider/RiderPowerUps.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/ILevelGenerator.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ElectricSpark, pathFollower, lineRenderer)
FIELDS(ElectricPowerupController::SettingsClass, affectArea, electricSpeedMultiplier, ElectrickLineOffset,
       ElectricSparkPrefab)
FIELDS(ElectricPowerupController, Settings)

void ElectricPowerupController::Activate(CharController& owner) {
    isDisabled = false;
    rider = owner.GetComponent<RiderPowerUps>();
    StartRoutine(Run());
}

// The delay comes on top of the shock's own time: with a delay of 1 second and an amount of 5, it
// ends 6 seconds after activation.
Routine ElectricPowerupController::Run() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    powers->ActivateRoulette(PowerUpType::Shock, powers->GetElectricAmount());
    co_await RaceDeterminism::WaitSeconds(PowerUpView::HybridMetaEffectDelay());
    if (rider) rider->StartElectricPowerUp(*this);
    co_await RaceDeterminism::WaitSeconds(powers->GetElectricAmount());
    DisablePowerUp();
}

// A spark calls this on every update while the rival is in reach, so the list is searched first to
// hold each rival once.
void ElectricPowerupController::Strike(CharController& bot) {
    CharsIteractionManager::Instance()->ElectricBotCollided(*bot.charRigidController);
    SoundEffect::PLayeElectrocutedEnemy();
    bot.charRigidController->SetElectricVFX(true);
    if (std::ranges::count(shockedBots, Ref(&bot)) == 0) shockedBots.push_back(&bot);
}

void ElectricPowerupController::DisablePowerUp() {
    if (!TryDisable()) return;
    if (rider) rider->CancelElectricPowerUpWork();
    // A rival may have been destroyed since it was struck, hence the test.
    for (const Ref<CharController>& bot : shockedBots)
        if (bot) bot->charRigidController->SetElectricVFX(false);
    shockedBots.clear();
    Owner().SetActive(false);
}

void ElectricSpark::Set(bool isForward, CharController& rider, ElectricPowerupController& shock) {
    currentCharController = &rider;
    source = &shock;
    lineRenderer->points.clear();
    // Reserves room so that the line need not reallocate while it grows: an amount of 5 gives
    // about 258 points. The clamp bounds the memory, not the length of the line.
    lineRenderer->points.reserve(size_t(Clamp(PowerUpsManager::Instance()->GetElectricAmount(), 0, 60) / 0.02f) +
                                 8);  // one a step
    // The spark is placed from the follower's position, so a follower left below it would be
    // dragged along by each move. Being detached, it must be destroyed separately in OnDestroy.
    pathFollower->Owner().SetParent(nullptr);
    pathFollower->InitFollower();
    pathFollower->FollowBraidStrandOf(*rider.pathFollower);
    pathFollower->SetFollowOffsetDistance(rider.pathFollower->FollowerDistancePassed);
    // The rider's speed is read once, at the start: at 10 and a multiplier of 2, the spark is set
    // to 20.
    pathFollower->SetSpeed(rider.followSpeed * shock.Settings.electricSpeedMultiplier);
    pathFollower->SetFollowerUpdateCallback([this] { FollowerUpdate(); });
    pathFollower->StartFollow();
    pathFollower->splineFollower->direction = isForward ? SplineDirection::Forward : SplineDirection::Backward;
}

// The follower is taken off the level's listener before it is destroyed. The level itself may
// already be gone.
void ElectricSpark::OnDestroy() {
    if (!pathFollower) return;
    const Ref<LevelManager> level = LevelManager::Registered();
    if (level && level->PathFallowListener) level->PathFallowListener->RemoveFollower(pathFollower);
    Destroy(&pathFollower->Owner());
}

void ElectricSpark::FollowerUpdate() {
    Owner().SetPosition(pathFollower->Owner().Position() + source->Settings.ElectrickLineOffset);
    lineRenderer->points.push_back(Owner().Position());
    const float spark = pathFollower->FollowerDistancePassed;
    const float rider = currentCharController->pathFollower->FollowerDistancePassed;
    // Further out, the spark still moves and draws its line, but strikes nobody.
    if (Abs(spark - rider) > source->Settings.affectArea) return;
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        CharController& rival = *bot->characterController;
        const float at = rival.pathFollower->FollowerDistancePassed;
        // Min and Max let one test serve both directions. With the rider at 100 and a spark at
        // 108, a rival at 104 is struck, but one at exactly 100 is not.
        if (rival.IsOnWater() && at > Min(spark, rider) && at < Max(spark, rider)) source->Strike(rival);
    }
}

}  // namespace flumeway
