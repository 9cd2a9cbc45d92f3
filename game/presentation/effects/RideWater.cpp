#include "game/presentation/effects/RideWater.h"

#include "engine/core/Time.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Projector.h"
#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PathFollower.h"

namespace flumeway {

using namespace engine;

FIELDS(RideWater, decal, leftSpray, rightSpray, wallDrops, fullSpeed, fullSteering, slide)

static float RateOf(const Ref<ParticleSystem>& particles) { return particles ? particles->rateOverTime : 0; }
static void SetRate(const Ref<ParticleSystem>& particles, float rate) {
    if (particles) particles->rateOverTime = rate;
}

void RideWater::OnCreate() {
    if (!Graphics::HasDevice()) {  // nobody will ever see it
        for (SceneObject* const part : Owner().Children()) part->SetActive(false);
        return SetEnabled(false);
    }
    leftRate = RateOf(leftSpray);
    rightRate = RateOf(rightSpray);
    dropRate = RateOf(wallDrops);
    if (decal) strength = decal->color;
    const Ref<CharRigidController> body = FindAbove<CharRigidController>();
    racer = body ? body->charController : nullptr;
}

void RideWater::OnEnable() {
    hasLast = false;
    speed = steering = rise = 0;
    wetness = 1;
}

void RideWater::OnLateFrame() {
    const float seconds = Time::Delta();
    if (seconds <= 0) return;
    const Vector3 position = Owner().Position();
    const Vector3 velocity = hasLast ? (position - lastPosition) / seconds : Vector3();
    lastPosition = position;
    hasLast = true;
    const float follow = 1 - Exp(-9 * seconds);
    speed = Lerp(speed, Min(velocity.Length(), fullSpeed * 1.5f), follow);
    steering = Lerp(steering, Clamp(Dot(velocity, Owner().Right()), -2 * fullSteering, 2 * fullSteering), follow);

    const bool isOnSlide = !racer || (racer->IsOnTube() && !racer->charVisualController->IsSeenAside());
    wetness = MoveTowards(wetness, racer && !racer->IsOnWater() ? 0.0f : 1.0f, 5 * seconds);
    const float fast = isOnSlide ? Clamp01(speed / fullSpeed) : 0, turn = Clamp(steering / fullSteering, -1.0f, 1.0f);
    SetRate(leftSpray, leftRate * fast * Clamp01(0.16f - turn));
    SetRate(rightSpray, rightRate * fast * Clamp01(0.16f + turn));
    SetRate(wallDrops, dropRate * fast * (1 - wetness));
    if (!decal) return;
    decal->SetEnabled(isOnSlide);
    const Ref<HumanoidController> humanoid = racer ? racer->charVisualController->humanoidController : nullptr;
    const bool hasRing = !racer || (!racer->IsBotSharkRiding() && humanoid && humanoid->Owner().IsActive());
    decal->color = {strength.r * InverseLerp(0.1f, 0.6f, fast) * wetness, hasRing ? strength.g * wetness : 0,
                    strength.b, 1};
    if (slide.x <= 0) return;
    if (racer && isOnSlide) LieOnSlide();
    const float lean = decal->Owner().Right().y;
    Bend(Sqrt(Max(1 - lean * lean, 0.0f)), velocity.Length() * seconds);
}

// A rider begins to lean a moment after the slide below him does. His foam would dip into the water meanwhile.
void RideWater::LieOnSlide() {
    constexpr float RimHeight = 1.4f;  // over the course
    const SceneObject& course = racer->pathFollower->Owner();
    const Vector3 from = Owner().Position() - course.Position();
    const float half = slide.x * WideTubeLateral::PlacementScale();
    const float x = Clamp(Dot(from, course.Right()) / half, -0.95f, 0.95f), steep = Sqrt(1 - x * x);
    const float above = Dot(from, course.Up()) - (RimHeight - slide.y * steep);  // on a wall between lanes, say
    const Vector3 up = course.Up() - course.Right() * (slide.y / half * x / steep);
    const float turn = SignedAngle(Owner().Up(), up, Owner().Forward()) * Clamp01(1.5f - 5 * Abs(above));
    decal->Owner().SetLocalRotation(Quaternion::AngleAxis(Clamp(turn, -13.0f, 13.0f), Vector3::Forward()));
}

// The slide is half an ellipse, flat at its floor and narrow at its rims, and along its way it rises and falls.
void RideWater::Bend(float upright, float metres) {
    constexpr float LeastWay = 0.05f, Flat = 0.002f;
    const float tilt = Acos(upright);
    const float across = Sin(tilt) * slide.x, up = upright * slide.y,
                length = Max(Sqrt(across * across + up * up), 1e-4f);
    const float s = across / length * slide.y, c = up / length * slide.x;  // at the place that leans so far
    decal->radius.x = Pow(s * s + c * c, 1.5f) / (slide.x * slide.y);
    const Vector3 forward = Owner().Forward(), turned = forward - std::exchange(lastForward, forward);
    if (metres > LeastWay) rise = Lerp(rise, Clamp(Dot(turned, Owner().Up()) / metres, -0.05f, 0.05f), 0.2f);
    decal->radius.y = Abs(rise) > Flat ? 1 / rise : 0;
}

}  // namespace flumeway
