/*
 * Draws the player's body in the ghost material and gives it its own look back. EnablePowerUp runs
 * the whole power-up with the isGhost flag, while EnableBlinkMaterial changes the look alone. Both
 * keep the original materials and sorting orders in ownLooks, which must hold them until the look
 * is restored.
 */
#include "game/features/powerups/effects/PowerUpGhostController.h"

#include "engine/picture/Material.h"
#include "engine/picture/Renderer.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpGhostController, ghostMaterial, ghostActivationFxPrefab, ghostSortingOrder)
METHODS(PowerUpGhostController, EnableBlinkMaterial)

void PowerUpGhostController::EnablePowerUp() {
    isDisabled = false;
    // A Run or Blink left from an earlier activation would otherwise end this one early or switch
    // its look.
    StopAllRoutines();
    StartRoutine(Run());
}

Routine PowerUpGhostController::Run() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Instance();
    const Ref<CharController> rider = PlayerController::Rider();
    powers->ActivateRoulette(PowerUpType::Ghost, powers->GetGhostDuration());
    co_await RaceDeterminism::WaitSeconds(PowerUpView::EffectDelay());
    PlayerController::Instance()->isGhost = true;
    if (rider->charTrails) rider->charTrails->SetActive(false);
    SaveAndSetPlayerRenderersToGhostMaterial(*rider);
    // The effect is copied once and then only shown and hidden.
    if (!ghostActivationFxObject)
        ghostActivationFxObject = &Copy(*ghostActivationFxPrefab, rider->CharVisualContainer.Get());
    ghostActivationFxObject->SetActive(true);
    // With a duration of 5, the look changes at 4, 4.25, 4.5, 4.75 and 5 seconds. Max covers
    // durations under a second.
    StartRoutine(Blink(Max(0, powers->GetGhostDuration() - 1), false));
    co_await RaceDeterminism::WaitSeconds(powers->GetGhostDuration());
    DisablePowerUp();
}

void PowerUpGhostController::EnableBlinkMaterial() {
    Owner().SetActive(true);
    isDisabled = false;  // so the race's end gives the look back too
    SaveAndSetPlayerRenderersToGhostMaterial(*PlayerController::Rider());
    StartRoutine(Blink(BlinkWait, true));
}

// Even turns show the player's own look and odd ones the ghost, so the number of turns must be odd
// to finish on the own look. The 9 turns end 2.25 seconds after EnableBlinkMaterial; the store is
// then cleared, as no DisablePowerUp need follow.
Routine PowerUpGhostController::Blink(float delay, bool clearsItself) {
    for (int turn = 0; turn < (clearsItself ? 9 : 5); ++turn) {
        co_await Seconds(turn == 0 ? delay : BlinkWait);
        SetGhostLook(turn % 2 == 1);
    }
    if (clearsItself) ownLooks.clear();
}

// Bodies alone: spray and trails would turn into clear squares.
void PowerUpGhostController::SaveAndSetPlayerRenderersToGhostMaterial(const CharController& rider) {
    // The real looks go back on before they are saved. Otherwise a second start in mid-ghost would
    // store the ghost material as the player's own.
    SetGhostLook(false);
    ownLooks.clear();
    for (const Ref<Renderer>& renderer : rider.CharVisualContainer->FindAllBelow<Renderer>(true))
        if (dynamic_cast<MeshRenderer*>(renderer.Get()) || dynamic_cast<SkinnedMeshRenderer*>(renderer.Get()))
            ownLooks.push_back({renderer, renderer->materials, renderer->sortingOrder});
    SetGhostLook(true);
}

void PowerUpGhostController::SetGhostLook(bool isGhost) {
    for (const OwnLook& own : ownLooks) {
        if (!own.renderer) continue;
        // Every material slot is filled, so no part of a body with several materials keeps its old
        // look.
        if (isGhost) own.renderer->materials.assign(own.materials.size(), ghostMaterial);
        else own.renderer->materials = own.materials;
        own.renderer->sortingOrder = isGhost ? ghostSortingOrder : own.sortingOrder;
    }
}

void PowerUpGhostController::DisablePowerUp() {
    if (!TryDisable()) return;
    PlayerController::Instance()->isGhost = false;
    SetGhostLook(false);
    ownLooks.clear();
    if (ghostActivationFxObject) ghostActivationFxObject->SetActive(false);
    const Ref<SceneObject> plainTrail = PlayerController::Rider()->charTrails;
    // Run hides the plain trail in any case, but it comes back only where the new trails do not
    // replace it.
    if (plainTrail && !FeatureManager::Configuration().NewVFX.Config().IsNewTrailsEnabled())
        plainTrail->SetActive(true);
    Owner().SetActive(false);
}

}  // namespace flumeway
