#include "game/race/riders/CharVisualController.h"

#include "engine/core/Time.h"
#include "engine/space/SplineFollower.h"
#include "game/foundation/FeatureManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharacterVisualContainer.h"
#include "game/race/riders/GroundHit.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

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
    constexpr float SettleSeconds = 0.3f, ThroughRoofSeconds = 0.08f, Hop = 0.3f;
    constexpr float Least = 0.3f, Most = 10;  // units: further off it was put there by others
    constexpr double PutWithin = 0.08;        // seconds: the race world puts a rival there a step or two after it lands
    constexpr float Leap = 1.5f;              // in a frame, onto the far wall: the one between two lanes has ended
    constexpr float LeapSeconds = 0.3f, SoftSeconds = 0.12f;  // until he has slid down there; to follow that
    if (!charController || !charController->CharVisualContainer || !humanoidController) return;
    SceneObject& container = *charController->CharVisualContainer;
    SceneObject& model = humanoidController->Owner();
    const bool isOnTube = charController->IsOnTube(), hasLanded = !std::exchange(wasOnTube, isOnTube) && isOnTube;
    const Vector3 moved = container.Position() - std::exchange(lastSeen, container.Position()),
                  course = charController->pathFollower->Owner().Forward();
    if (hasLanded) {
        RestartGroundHit(charController->groundHitFx, true);
        landed = Time::Now();
    }
    // The camera goes along the slide with the player. A rival is seen to leap there, too.
    const float ridden = IsPlayer() ? Dot(moved, course)
                                    : Abs(charController->pathFollower->splineFollower->followSpeed) * Time::Delta();
    if (const Vector3 aside = course * ridden - moved; isOnTube && aside.Length() < Most) {
        const bool isPut = Time::Now() - landed <= PutWithin;
        if (aside.Length() > Leap && !isPut) leapt = Time::Now();
        if (Time::Now() - leapt <= LeapSeconds) Settle(aside, Exp(-Time::Delta() / SoftSeconds));
        else if (isPut && aside.Length() > Least) Settle(aside);
    }
    if (!settling) return;
    const bool isRoofed = charController->GetCurrentTubeType() == TubeType::Closed;  // the camera is inside at once
    const float seconds = isRoofed ? ThroughRoofSeconds : SettleSeconds;
    const float part = SmoothStep(0, 1, Clamp01(float(Time::Now() - settling->since) / seconds));
    const float hop = isRoofed ? 0 : 4 * part * (1 - part) * Hop * settling->aside.Length();  // over the rim
    settling->left = settling->aside * (1 - part) + Vector3::Up() * hop;
    model.SetLocalPosition(settling->modelPlace + container.DirectionToLocal(settling->left));
    if (part >= 1 || !isOnTube) {
        model.SetLocalPosition(settling->modelPlace);
        settling.reset();
    }
}

// It may be put aside once more while it settles: then what is left of the first way counts, too.
void CharVisualController::Settle(Vector3 aside, float kept) {
    if (!settling) settling = Settling{.modelPlace = humanoidController->Owner().LocalPosition()};
    settling->aside = (settling->left + aside) * kept;
    settling->since = Time::Now();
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
