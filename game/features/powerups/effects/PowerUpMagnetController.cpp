/*
 * Lays a row of coins ahead of the rider, then hangs two objects on the rider's visual container
 * for the magnet's duration: one that collects and one that is seen. EnablePowerUp starts Run,
 * which waits out the announcement, shows both and ends in DisablePowerUp; a race end heard
 * through Powerup leads there too. Both objects are made on first use and only switched on and off
 * after that.
 */
#include "game/features/powerups/effects/PowerUpMagnetController.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CollectableSpawnManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpMagnetController, magnetVisualPrefab, magnetColliderPrefab)

void PowerUpMagnetController::OnEnable() {
    Listen(EventBus::OnGameCompleted, &PowerUpMagnetController::HideVisual);
    // The base ties DisablePowerUp to the race ends; without this call the magnet would outlast
    // them.
    Powerup::OnEnable();
}

// A shot that has missed its pool folds the glider at once, and the magnet hangs on it.
void PowerUpMagnetController::HideVisual() {
    if (magnetVisualObject) magnetVisualObject->SetActive(false);
}

void PowerUpMagnetController::EnablePowerUp(bool immediate) {
    isDisabled = false;
    // A second use while the magnet is on starts the full duration again. If the older run went
    // on, its DisablePowerUp would end the new one early.
    run.Stop();
    run = StartRoutine(Run(immediate));
}

Routine PowerUpMagnetController::Run(bool immediate) {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    if (!immediate) {
        powers->ActivateRoulette(PowerUpType::Magnet, powers->GetMagnetDuration());
        if (const float delay = PowerUpView::EffectDelay(); delay > 0) co_await RaceDeterminism::WaitSeconds(delay);
    }
    const Ref<CharController> rider = PlayerController::Rider();
    LayCoins(*rider);
    if (!magnetColliderObject) magnetColliderObject = &Copy(*magnetColliderPrefab, rider->CharVisualContainer.Get());
    if (!magnetVisualObject) magnetVisualObject = &Copy(*magnetVisualPrefab, rider->CharVisualContainer.Get());
    magnetColliderObject->SetActive(true);
    magnetVisualObject->SetActive(true);
    ScaleVisual(Vector3::Zero(), Vector3::One());
    co_await RaceDeterminism::WaitSeconds(powers->GetMagnetDuration());
    DisablePowerUp();
}

void PowerUpMagnetController::LayCoins(const CharController& rider) {
    constexpr float Ahead = 30, Spacing = 10;
    constexpr int Count = 6, SharedTubes = 3;
    float along = 0;
    // On a braid strand the call also sets along. Elsewhere the list is empty and the distance
    // passed is used: at 200 the row begins at 230.
    const TubeList strand = rider.pathFollower->GetBraidStrandTubesAhead(SharedTubes, along);
    if (strand.empty()) along = rider.pathFollower->FollowerDistancePassed;
    CoinSpawnManager::Instance()->SpawnCoins(along + Ahead, Count, Spacing, strand.empty() ? nullptr : &strand);
}

void PowerUpMagnetController::ScaleVisual(Vector3 from, Vector3 to) {
    const Ref<SceneObject> visual = magnetVisualObject;
    // An older shrink left running would write the same scale, and would switch the visual off at
    // its end.
    _visualMotions.Kill();
    visual->SetLocalScale(from);
    _visualMotions.Track(
        Tween(from, to, MagnetVisualScaleDuration, [=](Vector3 scale) { visual->SetLocalScale(scale); })
            .OnComplete([=] { visual->SetActive(to != Vector3::Zero()); })
            .Link(visual)
            .Start());
}

void PowerUpMagnetController::DisablePowerUp() {
    if (!TryDisable()) return;
    if (magnetColliderObject) magnetColliderObject->SetActive(false);
    // It shrinks from the scale it has now, so a magnet that ends while still growing does not
    // jump to full size first.
    if (magnetVisualObject) ScaleVisual(magnetVisualObject->LocalScale(), Vector3::Zero());
    Owner().SetActive(false);
}

}  // namespace flumeway
