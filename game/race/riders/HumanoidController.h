// Drives a character model: its animator's parameters by name, its spins, and its looks in the menu. It stands on every
// model, in races, menus and shops.
#pragma once

#include "engine/async/Tween.h"
#include "engine/picture/Animator.h"
#include "engine/scene/Component.h"

namespace engine {
class Material;
class SkinnedMeshRenderer;
}  // namespace engine

namespace flumeway {

class CharVisualController;
class LeaderCrownView;

struct MenuMaterialSwap {
    engine::Ref<engine::Material> GameplayMaterial, MainMenuMaterial;
    static const engine::FieldTable& Fields();
};

class HumanoidController : public engine::Component {
    COMPONENT_TYPE(HumanoidController, engine::Component)

public:
    engine::Ref<engine::Animator> animator;
    engine::Ref<engine::AnimatorController> newCharacterAnimationController;  // takes the place of the model's own
    engine::Ref<engine::Material> _newMainMenuMaterial;                       // in place of the body's
    engine::Ref<engine::SkinnedMeshRenderer> _skinnedMeshRenderer;
    std::vector<MenuMaterialSwap> _extraMenuSwaps;
    engine::Ref<CharVisualController> charVisualController;  // of the rider that wears it; none in menus
    engine::Ref<engine::SceneObject> Crown, FloatieInHand, HeadStarEffects;
    bool isPlayer = false;
    struct GiantShieldClass {
        float ScaleUpSize = 2;
        float ScaleUpDownDuration = 2;  // seconds
        static const engine::FieldTable& Fields();
    } GiantShield;  // what the giant power-up makes of it

    // On the slide.
    void Idle();
    void IdleAnimation();
    void RollAnimation();
    void BoostAnimation();
    void StopBoostAnimation();
    void StopBoostAnimationInAir();
    void Surf();
    void HitObstacle();
    void SetCrownShown(bool shown);
    void CatchUp();  // with what carries it: a hidden figure hears nothing of what its rider does

    // In the air.
    void Fall();
    void Glider();
    enum class DivePose { Stretched, Curled, Star, Running };
    void DiveJump(bool direct);
    void SetDivePose(DivePose pose);  // for this and later jumps
    void DiveDashStart();
    void DiveDashStop();
    void ForceLanding();
    void SetFallSpeedMult(float value);

    // In the pool, and after a fall.
    void Swim();
    void IdleSwim();
    void ExitPoolDivePose();
    void StandUp(bool stars);

    // Turns. The obstacle's ends where it began, also when another begins meanwhile.
    void RotateCharacter(float seconds);
    void SpinOnObstacleHit(int turns, float seconds);
    void CancelObstacleHitSpin();
    bool IsSpinning() const { return obstacleSpin.has_value(); }
    engine::Quaternion ObstacleSpin() const;  // what it is turned by at the moment

    // Showcases.
    void ExitShowcaseIdle();
    void PodiumShowcase(int position);
    void PodiumShowcaseNoSad(int position);
    void PowerAnimation();
    void SpeedAnimation();
    void PassiveIncomeAnimation();
    engine::Task<> SkinChangeAnimation();
    void ApplyRootMotion(bool on);
    void ApplyNewMainMenuMaterial();
    void StartMeteor();  // blackened
    void StopMeteor();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnLateFrame() override;

private:
    void Set(std::initializer_list<engine::NameId> flags, bool on);
    void Trigger(engine::NameId trigger);
    bool IsActive() const { return animator && Owner().IsActiveInTree(); }
    void ClearRollBools();
    void StartPodium(engine::NameId trigger);
    bool IsOnPodium() const;
    void FinishObstacleSpin();
    void CountDownStarted() { countDownFinished = false; }
    void CountDownFinished() { countDownFinished = true; }

    enum class RollState { None, Center, Left };
    RollState _appliedRollState = RollState::None;
    bool RollAnimationEnabled = false;
    bool countDownFinished = false;

    struct Spin {
        engine::Quaternion base;  // where the series of spins began
        float angle = 0;
        engine::TweenHandle tween;
    };
    std::optional<Spin> obstacleSpin;
    int _obstacleSpinId = 0;  // only the latest spin may end the series
    engine::TweenHandle _rotateHandle, _punchHandle;
    std::optional<engine::Color> colorBeforeMeteor;
    engine::Ref<LeaderCrownView> _crownView;
};

}  // namespace flumeway
