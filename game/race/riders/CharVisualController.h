// What the rider's rules tell its looks: plays an animation on the current skin, and on the shark.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/SeenPlace.h"

namespace flumeway {

class CharacterVisualContainer;
class CharController;
class PlayerProfile;

class CharVisualController : public engine::Component {
    COMPONENT_TYPE(CharVisualController, engine::Component)

public:
    engine::Ref<CharacterVisualContainer> characterVisualContainer;
    engine::Ref<CharController> charController;
    engine::Ref<HumanoidController> humanoidController;  // of the current skin

    void SetVisual(bool isPlayer, engine::Ref<PlayerProfile> profile, bool isInitialization);

    // On the slide.
    void CharacterAnimationIdle();
    void IdleAnimation();
    void RollAnimation() {
        if (humanoidController) humanoidController->RollAnimation();
    }
    void BoostAnimation();
    void StopBoostAnimation();
    void StopBoostAnimationInAir();
    void HitObstacle() {
        if (humanoidController) humanoidController->HitObstacle();
    }
    void SpinOnObstacleHit(int turns, float seconds);
    void CancelObstacleHitSpin() {
        if (humanoidController) humanoidController->CancelObstacleHitSpin();
    }
    void SharkKill();
    void StopMeteor();

    // In the air.
    void CharacterAnimationFall();
    void CharacterAnimationGlider();
    void CharacterAnimationDiveJump(bool direct);
    void CharacterAnimationDiveDashStart() {
        if (humanoidController) humanoidController->DiveDashStart();
    }
    void CharacterAnimationDiveDashStop() {
        if (humanoidController) humanoidController->DiveDashStop();
    }
    void ForceLanding() {
        if (humanoidController) humanoidController->ForceLanding();
    }

    // In the pool, and after a fall.
    void CharacterAnimationSwim();
    void CharacterAnimationIdleSwim();
    void CharacterAnimationStandUp(bool stars);
    void ExitPoolDivePose() {
        if (humanoidController) humanoidController->ExitPoolDivePose();
    }

    void UpdateFirst3Effects(int racePosition);               // the leader wears a crown
    bool IsSeenAside() const { return seenPlace.IsAside(); }  // on the way to his place

protected:
    void OnEnable() override { seenPlace.BeginOnSlide(); }
    void OnLateFrame() override;

private:
    bool IsPlayer() const;
    void ShowCameraSpeed(bool on);
    void SharkLand();

    SeenPlace seenPlace;
};

}  // namespace flumeway
