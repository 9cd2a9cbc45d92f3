/*
 * Turns what happens to a rider into animator flags and triggers, and also handles its spins,
 * crown, stars and materials. The poses are flags that stay on until another method clears them,
 * so each pose method has to switch off those that would compete with it. RollAnimationEnabled and
 * `_appliedRollState` guard the rolling pose: boosts, dives and swimming lock it, IdleAnimation
 * unlocks it. Obstacle spins run beside the animator, from a tween that records an angle and
 * OnLateFrame that applies it.
 */
#include "game/race/riders/HumanoidController.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/picture/Renderer.h"
#include "game/foundation/motion/Vibration.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/ui/indicators/LeaderCrownView.h"

namespace flumeway {

using namespace engine;

FIELDS(MenuMaterialSwap, GameplayMaterial, MainMenuMaterial)
FIELDS(HumanoidController::GiantShieldClass, ScaleUpSize, ScaleUpDownDuration)
FIELDS(HumanoidController, GiantShield, animator, newCharacterAnimationController, _newMainMenuMaterial,
       _skinnedMeshRenderer, _extraMenuSwaps, charVisualController, Crown, FloatieInHand, HeadStarEffects, isPlayer)

namespace {

// The animator's parameters and states.
const NameId ShowcaseIdle("ShowcaseIdle"), Idle_("idle"), Left("left"), Center("center"), Right("right"),
    Boost("boost"), Glider_("glider"), Fall_("fall"), FallSpeedMult("fallSpeedMult"), StandUp_("standup"),
    DiveJump_("diveJump"), Swim_("swim"), IdleSwim_("idleSwim"), Surf_("surf"), DiveFromSky("DiveFromSky"),
    UpgradePower("upgradePower"), UpgradeSpeed("upgradeSpeed"), UpgradeIncome("UpgradeIncome"),
    HitObstacle_("HitObstacle"), NewStandUp("newStandUp"), SkinChange("SkinChange"), PodiumWin("PodiumWin"),
    PodiumNeutral("PodiumNeutral"), PodiumLose("PodiumLose"), IsDiving("isDiving"), Hit("Hit"), DivePose_("DivePose");

}  // namespace

void HumanoidController::OnCreate() {
    if (newCharacterAnimationController && animator && animator->Controller() != newCharacterAnimationController)
        animator->SetController(newCharacterAnimationController);
    // Without such a view, SetCrownShown switches the crown object itself.
    if (Crown) _crownView = Crown->FindBelow<LeaderCrownView>(true);
}

void HumanoidController::OnEnable() {
    Listen(EventBus::OnCountDownStart, &HumanoidController::CountDownStarted);
    Listen(EventBus::OnCountDownFinish, &HumanoidController::CountDownFinished);
}

void HumanoidController::Set(std::initializer_list<NameId> flags, bool on) {
    if (animator)
        for (const NameId flag : flags) animator->SetBool(flag, on);
}

void HumanoidController::Trigger(NameId trigger) {
    if (animator) animator->SetTrigger(trigger);
}

// The remembered state must go together with the flags; otherwise RollAnimation would take the
// pose as applied and not set it again.
void HumanoidController::ClearRollBools() {
    _appliedRollState = RollState::None;
    Set({Left, Center, Right}, false);
}

// On the slide.

void HumanoidController::Idle() {
    if (!IsActive()) return;
    IdleAnimation();
    // IdleAnimation returns early without a living rider, so the stars are put out here for that
    // case too.
    if (HeadStarEffects) HeadStarEffects->SetActive(false);
    // The player's showcase flag stays on until ExitShowcaseIdle or a podium clears it; the others
    // jump straight to the idle state.
    if (isPlayer) Set({ShowcaseIdle}, true);
    else animator->Play(Idle_);
}

// The common way back to a neutral pose: it clears the flags of the other poses before it sets
// idle. A dead rider is left as it is.
void HumanoidController::IdleAnimation() {
    if (!charVisualController || !charVisualController->charController ||
        !charVisualController->charController->CharacterAlive())
        return;
    RollAnimationEnabled = true;
    if (HeadStarEffects) HeadStarEffects->SetActive(false);  // also when it comes back from a fall
    if (!IsActive()) return;
    Set({Fall_}, false);
    ClearRollBools();
    Set({Boost, StandUp_, DiveJump_, Swim_, IdleSwim_, Glider_, Surf_}, false);
    Set({Idle_}, true);
}

// Before the start the rider sits upright; from then on one flag stays on, whichever way it rolls.
void HumanoidController::RollAnimation() {
    if (!RollAnimationEnabled) return;
    if (!animator || !animator->IsActiveAndEnabled()) {
        // Forgotten while the animator is off, so that the first call after its return writes the
        // flags again.
        _appliedRollState = RollState::None;
        return;
    }
    const RollState wanted = countDownFinished ? RollState::Left : RollState::Center;
    // Repeated calls with the same wish stop here and leave the animator alone.
    if (std::exchange(_appliedRollState, wanted) == wanted) return;
    Set({Left, Center, Right}, false);
    Set({countDownFinished ? Left : Center}, true);
}

// Locks the rolling pose, as a RollAnimation call during the boost would otherwise set its flag
// beside the boost's.
void HumanoidController::BoostAnimation() {
    RollAnimationEnabled = false;
    Set({Boost}, true);
    Set({Fall_}, false);
    ClearRollBools();
    Set({Idle_}, false);
}

void HumanoidController::StopBoostAnimation() {
    RollAnimationEnabled = true;
    Set({Boost}, false);
}

// Unlike StopBoostAnimation this leaves rolling locked, since the rider goes over to falling;
// IdleAnimation unlocks it later.
void HumanoidController::StopBoostAnimationInAir() {
    Set({Boost}, false);
    Set({Fall_}, true);
}

void HumanoidController::Surf() {
    Set({Idle_}, false);
    Set({Surf_}, true);
}

void HumanoidController::HitObstacle() { Trigger(HitObstacle_); }

void HumanoidController::SetCrownShown(bool shown) {
    if (!Crown) return;
    if (!_crownView) return Crown->SetActive(shown);
    // A crown that is already off isn't woken just to be hidden. In the other cases the object has
    // to be active first, as its view does the showing and hiding.
    if (!Crown->IsActive() && !shown) return;
    Crown->SetActive(true);
    _crownView->SetShown(shown);
}

// Rebuilds the pose from the rider's present state instead of from the events that led to it. The
// checks go by precedence: pool, finish jump, air, boost, and rolling as the rest. IdleAnimation
// comes first, so that no flag of an older pose remains.
void HumanoidController::CatchUp() {
    constexpr float BlendSeconds = 0.25f;
    if (const Ref<TransportView> transports = GetComponent<TransportView>()) transports->SyncWithCharacter();
    const Ref<CharController> rider = charVisualController ? charVisualController->charController : nullptr;
    if (!IsActive() || !rider || !rider->CharacterAlive()) return;
    IdleAnimation();
    if (rider->enteredPool()) Swim();
    else if (rider->isFinishJump()) DiveJump(false);
    else if (!rider->IsOnTube()) rider->isGliderOpened() ? Glider() : Fall();
    else if (rider->IsBoosting()) BoostAnimation();
    else RollAnimation();
    animator->Advance(0);  // takes the transition
    // Skips the blend, so the rider appears in the pose at once.
    animator->Advance(BlendSeconds);
}

// In the air.

void HumanoidController::Fall() {
    Set({Idle_}, false);
    ClearRollBools();
    Set({Boost, Glider_}, false);
    Set({Fall_}, true);
}

void HumanoidController::Glider() {
    Set({Fall_}, false);
    Set({Glider_}, true);
}

// A direct dive starts by a trigger, the other by a flag that stays on. ExitPoolDivePose has to
// undo both kinds.
void HumanoidController::DiveJump(bool direct) {
    if (!IsActive()) return;
    RollAnimationEnabled = false;
    Set({Idle_}, false);
    ClearRollBools();
    Set({Boost, Fall_}, false);
    if (direct) Trigger(DiveFromSky);
    else Set({DiveJump_}, true);
    Set({Swim_}, false);
}

void HumanoidController::SetDivePose(DivePose pose) {
    if (animator) animator->SetFloat(DivePose_, float(pose));
}

void HumanoidController::DiveDashStart() {
    if (IsActive()) Set({IsDiving}, true);
}
void HumanoidController::DiveDashStop() {
    if (IsActive()) Set({IsDiving}, false);
}

// Acts only in the state of the flagged dive jump; a rider in another state keeps its animation.
void HumanoidController::ForceLanding() {
    if (animator && animator->CurrentState().Is(DiveJump_)) animator->Play(Hit);
}

void HumanoidController::SetFallSpeedMult(float value) {
    if (animator) animator->SetFloat(FallSpeedMult, value);
}

// In the pool, and after a fall.

void HumanoidController::Swim() {
    // A late call from the pool must not pull a rider out of its podium pose.
    if (IsOnPodium()) return;
    RollAnimationEnabled = false;
    Set({DiveJump_, IdleSwim_}, false);
    Set({Swim_}, true);
}

void HumanoidController::IdleSwim() {
    constexpr float CrossFadeSeconds = 0.2f;
    if (!IsActive() || IsOnPodium()) return;
    RollAnimationEnabled = false;
    Set({Idle_, Fall_}, false);
    ClearRollBools();
    Set({Boost, StandUp_, DiveJump_, Glider_, Surf_, Swim_}, false);
    Set({IdleSwim_}, true);
    // The flags alone would wait for a transition; the cross-fade starts the state directly.
    animator->CrossFade(IdleSwim_, CrossFadeSeconds);
}

void HumanoidController::ExitPoolDivePose() {
    if (!IsActive()) return;
    // A trigger that no transition has used yet would otherwise start the dive after the rider has
    // left the pool.
    animator->ResetTrigger(DiveFromSky);
    Set({DiveJump_}, false);
    DiveDashStop();
    // During a blend the dive may be only the next state, so both are looked at.
    const bool isDiving = animator->CurrentState().Is(DiveFromSky) ||
                          (animator->IsInTransition() && animator->NextState().Is(DiveFromSky));
    if (isDiving) animator->Play(Idle_);
}

void HumanoidController::StandUp(bool stars) {
    Trigger(NewStandUp);
    if (stars && HeadStarEffects) HeadStarEffects->SetActive(true);
}

// Turns.

void HumanoidController::RotateCharacter(float seconds) {
    // The obstacle spin ends first, which puts its base rotation back. Otherwise `from` would be a
    // rotation in mid-spin, and OnLateFrame would write over this turn.
    CancelObstacleHitSpin();
    _rotateHandle.Cancel();
    const Quaternion from = Owner().LocalRotation();
    const Ref<SceneObject> model = &Owner();
    _rotateHandle =
        Tween(0.0f, 360.0f, seconds,
              [=](float angle) { model->SetLocalRotation(from * Quaternion::AngleAxis(angle, Vector3::Up())); })
            .Link(Owner())
            .Start();
}

// Starts a spin of whole turns to a random side: 2 turns give 720 or -720 degrees. As the angle
// ends on a multiple of 360, a completed spin returns to the base rotation without a jump.
void HumanoidController::SpinOnObstacleHit(int turns, float seconds) {
    if (turns <= 0 || seconds <= 0) return;
    _rotateHandle.Cancel();
    // Raised before the old tween is cancelled: its `finish` then finds a newer number and leaves
    // `obstacleSpin` in place, with the base from before the first hit. A second hit thus doesn't
    // take a half-turned model as its base.
    const int id = ++_obstacleSpinId;
    if (obstacleSpin) obstacleSpin->tween.Cancel();
    else obstacleSpin = Spin{Owner().LocalRotation()};
    const float angle = 360 * float(Random::Range(0, 2) == 0 ? turns : -turns);
    const auto finish = [this, id] {
        if (id == _obstacleSpinId) FinishObstacleSpin();
    };
    obstacleSpin->angle = 0;
    obstacleSpin->tween = Tween(0.0f, angle, seconds,
                                [this](float now) {
                                    if (obstacleSpin) obstacleSpin->angle = now;
                                })
                              .Ease(Ease::OutCubic)
                              .Link(*this)
                              .OnComplete(finish)
                              .OnCancel(finish)
                              .Start();
}

void HumanoidController::CancelObstacleHitSpin() {
    if (!obstacleSpin) return;
    // The handle is copied because cancelling leads through `finish` to FinishObstacleSpin, which
    // empties `obstacleSpin`.
    if (const TweenHandle tween = obstacleSpin->tween; tween.IsActive()) tween.Cancel();
    else FinishObstacleSpin();
}

void HumanoidController::FinishObstacleSpin() {
    if (!IsAlive()) return;
    // Emptied before the rotation is written, so a second call does nothing.
    if (const auto spin = std::exchange(obstacleSpin, std::nullopt)) Owner().SetLocalRotation(spin->base);
}

Quaternion HumanoidController::ObstacleSpin() const {
    return obstacleSpin ? Quaternion::AngleAxis(obstacleSpin->angle, Vector3::Up()) : Quaternion::Identity();
}

void HumanoidController::OnLateFrame() {
    // Computed from the base each frame, not added to the current rotation, so errors can't build
    // up.
    if (obstacleSpin) Owner().SetLocalRotation(obstacleSpin->base * ObstacleSpin());
}

// Showcases.

void HumanoidController::ExitShowcaseIdle() { Set({ShowcaseIdle}, false); }
void HumanoidController::PowerAnimation() { Trigger(UpgradePower); }
void HumanoidController::SpeedAnimation() { Trigger(UpgradeSpeed); }
void HumanoidController::PassiveIncomeAnimation() { Trigger(UpgradeIncome); }

// Clears the race poses and sets idle before the trigger, so no flag left from the race competes
// with the podium state.
void HumanoidController::StartPodium(NameId trigger) {
    ClearRollBools();
    Set({Boost, Glider_, DiveJump_, Fall_, Swim_, IdleSwim_, Surf_, ShowcaseIdle}, false);
    Set({Idle_}, true);
    Trigger(trigger);
}

// A state that is still blending in counts as well, so Swim and IdleSwim hold back from the first
// moment of the transition.
bool HumanoidController::IsOnPodium() const {
    if (!IsActive()) return false;
    const auto is = [this](NameId state) {
        return animator->CurrentState().Is(state) || (animator->IsInTransition() && animator->NextState().Is(state));
    };
    return is(PodiumWin) || is(PodiumNeutral) || is(PodiumLose);
}

void HumanoidController::PodiumShowcase(int position) {
    StartPodium(position == 0 ? PodiumWin : position == 1 ? PodiumNeutral : PodiumLose);
}
// Here everyone but the winner gets the neutral pose. The animator is switched on first, since it
// may have been disabled.
void HumanoidController::PodiumShowcaseNoSad(int position) {
    if (animator) animator->SetEnabled(true);
    StartPodium(position == 0 ? PodiumWin : PodiumNeutral);
}

Task<> HumanoidController::SkinChangeAnimation() {
    constexpr float DelaySeconds = 0.1f, SKIN_CHANGE_PUNCH_SCALE = 0.3f, SKIN_CHANGE_PUNCH_DURATION = 0.5f;
    constexpr int SKIN_CHANGE_PUNCH_VIBRATO = 1;
    co_await Seconds(DelaySeconds);
    // The object may have been destroyed during the wait.
    if (!IsAlive()) co_return;
    ApplyRootMotion(true);
    _punchHandle.Cancel();
    // The punch is relative to the model's size: a scale of 2 gives a strength of 0.6.
    _punchHandle = Vibration::PunchScale(&Owner(), Owner().LocalScale() * SKIN_CHANGE_PUNCH_SCALE,
                                         SKIN_CHANGE_PUNCH_DURATION, SKIN_CHANGE_PUNCH_VIBRATO);
    Trigger(SkinChange);
}

void HumanoidController::ApplyRootMotion(bool on) {
    if (animator) animator->applyRootMotion = on;
}

void HumanoidController::ApplyNewMainMenuMaterial() {
    // Read before the loop, which may replace this very material; later renderers are still
    // compared with the old one.
    const Ref<Material> body =
        _newMainMenuMaterial && _skinnedMeshRenderer ? _skinnedMeshRenderer->GetMaterial() : nullptr;
    // The extra swaps go before the body's material. A null result means that the material stays,
    // also when a matching swap has no menu material.
    const auto resolve = [&](const Ref<Material>& material) -> Ref<Material> {
        for (const MenuMaterialSwap& swap : _extraMenuSwaps)
            if (swap.GameplayMaterial == material) return swap.MainMenuMaterial;
        return body && material == body ? _newMainMenuMaterial : nullptr;
    };
    for (const Ref<SkinnedMeshRenderer>& renderer : Owner().FindAllBelow<SkinnedMeshRenderer>(true))
        for (Ref<Material>& material : renderer->materials)
            if (const Ref<Material> other = material ? resolve(material) : nullptr) material = other;
}

void HumanoidController::StartMeteor() {
    const Ref<SkinnedMeshRenderer> renderer = Owner().FindBelow<SkinnedMeshRenderer>();
    if (!renderer || !renderer->GetMaterial()) return;
    // Stored only once: a second start before StopMeteor would otherwise remember black as the
    // rider's own colour.
    if (!colorBeforeMeteor) colorBeforeMeteor = renderer->OwnMaterial().MainColor();
    renderer->OwnMaterial().SetMainColor(Color::Black());
}

void HumanoidController::StopMeteor() {
    // Taking the colour out makes a stop without a start do nothing and lets the next meteor store
    // a fresh one.
    const auto color = std::exchange(colorBeforeMeteor, std::nullopt);
    const Ref<SkinnedMeshRenderer> renderer = color ? Owner().FindBelow<SkinnedMeshRenderer>() : nullptr;
    if (renderer) renderer->OwnMaterial().SetMainColor(*color);
}

}  // namespace flumeway
