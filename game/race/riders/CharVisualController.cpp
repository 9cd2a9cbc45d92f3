#include "game/race/riders/CharVisualController.h"

#include "game/foundation/FeatureManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharacterVisualContainer.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CharVisualController, characterVisualContainer, charController, humanoidController)

bool CharVisualController::IsPlayer() const { return charController && charController->IsPlayer(); }

void CharVisualController::SetVisual(bool isPlayer, Ref<PlayerProfile> profile, bool isInitialization) {
    characterVisualContainer->SetSkin(isPlayer, profile, isInitialization);
    humanoidController = characterVisualContainer->humanoidController;
    if (isPlayer && FeatureManager::IsOn(&FeatureConfiguration::HybridMeta)) CharacterAnimationIdle();
}

void CharVisualController::SharkLand() {
    if (characterVisualContainer) characterVisualContainer->SharkLand();
}

void CharVisualController::CharacterAnimationIdle() {
    if (!charController || !charController->CharacterAlive()) return;
    if (humanoidController) humanoidController->Idle();
    SharkLand();
}

void CharVisualController::IdleAnimation() {
    if (!charController || !charController->CharacterAlive()) return;
    if (humanoidController) humanoidController->IdleAnimation();
    SharkLand();
}

void CharVisualController::CharacterAnimationFall() {
    if (humanoidController) humanoidController->Fall();
    if (characterVisualContainer) characterVisualContainer->SharkFall();
}

void CharVisualController::CharacterAnimationGlider() {
    if (humanoidController) humanoidController->Glider();
    SharkLand();
}

void CharVisualController::CharacterAnimationDiveJump(bool direct) {
    if (humanoidController) humanoidController->DiveJump(direct);
    SharkLand();
}

void CharVisualController::CharacterAnimationSwim() {
    if (humanoidController) humanoidController->Swim();
    SharkLand();
}

void CharVisualController::CharacterAnimationIdleSwim() {
    if (humanoidController) humanoidController->IdleSwim();
    SharkLand();
}

void CharVisualController::CharacterAnimationStandUp(bool stars) {
    if (humanoidController) humanoidController->StandUp(stars);
    SharkLand();
}

void CharVisualController::SpinOnObstacleHit(int turns, float seconds) {
    if (!humanoidController) return;
    charController->charRigidController->TurnHumanoidBack();
    humanoidController->SpinOnObstacleHit(turns, seconds);
}

void CharVisualController::ShowCameraSpeed(bool on) {
    const Ref<CameraController> camera = CameraController::Registered();
    if (!IsPlayer() || !camera) return;
    if (on) camera->CamSpeedParticles();
    else camera->StopCamSpeedParticles();
}

void CharVisualController::BoostAnimation() {
    ShowCameraSpeed(true);
    if (humanoidController) humanoidController->BoostAnimation();
}

void CharVisualController::StopBoostAnimation() {
    if (humanoidController) humanoidController->StopBoostAnimation();
    ShowCameraSpeed(false);
}

void CharVisualController::StopBoostAnimationInAir() {
    if (humanoidController) humanoidController->StopBoostAnimationInAir();
    ShowCameraSpeed(false);
}

void CharVisualController::UpdateFirst3Effects(int racePosition) {
    const Ref<LevelManager> level = LevelManager::Registered();
    const bool isShown = racePosition == 0 && !(IsPlayer() && level && level->IsSlingshotMode());
    if (humanoidController) humanoidController->SetCrownShown(isShown);
}

void CharVisualController::OnLateFrame() {
    if (charController && charController->CharVisualContainer && humanoidController)
        seenPlace.Follow(*charController, humanoidController->Owner());
}

void CharVisualController::SharkKill() {
    if (characterVisualContainer) characterVisualContainer->SharkKill();
}

void CharVisualController::StopMeteor() {
    if (humanoidController) humanoidController->StopMeteor();
    if (charController && charController->charRigidController) charController->charRigidController->StopBumpTrail();
    ShowCameraSpeed(false);
    if (characterVisualContainer) characterVisualContainer->StopMeteor();
}

}  // namespace flumeway
