#include "game/presentation/effects/RideWater.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Projector.h"
#include "engine/picture/SlideMesh.h"
#include "engine/space/SlideGenerator.h"
#include "engine/space/SplineFollower.h"
#include "game/race/braids/JunctionSurface.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(RideWater, decal, leftSpray, rightSpray, wallDrops, fullSpeed, fullSteering, slide)

constexpr float RimHeight = 1.4f;  // of a slide, over its course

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
    if (decal) strength = decal->color, place = decal->Owner().LocalPosition();
    const Ref<CharRigidController> body = FindAbove<CharRigidController>();
    racer = body ? body->charController : nullptr;
}

void RideWater::OnEnable() {
    hasLast = false;
    speed = steering = 0;
    tubeNow = tubeBefore = nullptr;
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
    constexpr float Closely = 40;  // metres; further off nobody sees how the foam lies
    const Ref<Camera> camera = racer ? Camera::Main() : nullptr;
    const bool isClose = camera && (camera->Owner().Position() - position).LengthSquared() < Closely * Closely;
    const bool isWet = !racer || (isClose ? IsInWater() : racer->IsOnWater());
    wetness = MoveTowards(wetness, isWet ? 1.0f : 0.0f, 5 * seconds);
    const float fast = isOnSlide ? Clamp01(speed / fullSpeed) : 0, turn = Clamp(steering / fullSteering, -1.0f, 1.0f);
    SetRate(leftSpray, leftRate * fast * Clamp01(0.16f - turn));
    SetRate(rightSpray, rightRate * fast * Clamp01(0.16f + turn));
    SetRate(wallDrops, dropRate * fast * (1 - wetness));
    if (!decal) return;
    decal->SetEnabled(isOnSlide);
    constexpr float OnWave = 0.6f;  // metres over the slide, on which a wave throws only its shadow
    const float foam = racer && racer->CharVisualContainer->LocalPosition().y > OnWave ? 0 : wetness;
    const Ref<HumanoidController> humanoid = racer ? racer->charVisualController->humanoidController : nullptr;
    const bool hasRing = !racer || (!racer->IsBotSharkRiding() && humanoid && humanoid->Owner().IsActive());
    decal->color = {strength.r * InverseLerp(0.1f, 0.6f, fast) * foam, hasRing ? strength.g * foam : 0, strength.b, 1};
    if (slide.x <= 0) return;
    if (!isClose) tubeNow = nullptr;
    else if (isOnSlide) LieOnSlide();
    const float lean = decal->Owner().Right().y;
    BendAcross(Sqrt(Max(1 - lean * lean, 0.0f)));
    decal->rises.clear();
    if (isClose && isOnSlide) LieOnJunction();
}

// In a bend the water climbs the outer wall, and leaves the inner one dry.
bool RideWater::IsInWater() const {
    constexpr float Ring = 0.1f;  // that must be over water, of the way to the rim
    const Ref<TubeSceneController> tube = racer->pathFollower->CurrentSpline();
    const SceneObject& course = racer->pathFollower->Owner();
    const Vector3 from = Owner().Position() - course.Position();
    const bool hasShape = racer->IsOnTube() && slide.x > 0 && tube && tube->splineComputer;
    if (!hasShape || tube->BraidJunctionSurface()) return racer->IsOnWater();
    if (tube->RideTubeType() == TubeType::Closed && Dot(from, course.Up()) > RimHeight) return racer->IsOnWater();
    const SplineCurve& curve = tube->splineComputer->Curve();
    const float bend = WaterBendAt(curve, curve.Evaluate(racer->pathFollower->FollowerPercent()));
    const float half = slide.x * WideTubeLateral::PlacementScale();
    const float t = Asin(Clamp(Dot(from, course.Right()) / half, -1.0f, 1.0f));
    const float share = (t + (half - slide.y) / (half + slide.y) / 2 * Sin(2 * t)) / (Pi / 2);  // of the way to the rim
    const SlideLook look;
    return Abs(share - look.WaterAt(0, tube->IsBackward() ? -bend : bend)) < look.waterFrom - Ring;
}

// A rider begins to lean a moment after the slide below him does. His foam would dip into the water meanwhile.
void RideWater::LieOnSlide() {
    const SceneObject& course = racer->pathFollower->Owner();
    const Vector3 from = Owner().Position() - course.Position();
    const float half = slide.x * WideTubeLateral::PlacementScale();
    const float x = Clamp(Dot(from, course.Right()) / half, -0.95f, 0.95f), steep = Sqrt(1 - x * x);
    const float above = Dot(from, course.Up()) - (RimHeight - slide.y * steep);  // on a wall between lanes, say
    const Vector3 up = course.Up() - course.Right() * (slide.y / half * x / steep);
    const float turn = SignedAngle(Owner().Up(), up, Owner().Forward()) * Clamp01(1.5f - 5 * Abs(above));
    BendAlong(Quaternion::AngleAxis(Clamp(turn, -13.0f, 13.0f), Vector3::Forward()));
}

static float WayIn(const TubeSceneController& tube, double percent) {
    const SplineCurve& curve = tube.splineComputer->Curve();
    const float distance = curve.DistanceAt(percent);
    return tube.IsBackward() ? curve.Length() - distance : distance;
}

// The slide rises and falls: it is measured at both ends of the decal and at its middle.
void RideWater::BendAlong(Quaternion lying) {
    constexpr float Flat = 0.002f;  // radians a metre
    const Ref<TubeSceneController> tube = racer->pathFollower->CurrentSpline();
    if (!tube || !tube->splineComputer) return;
    if (tube != tubeNow) {  // he may have leapt there: then nothing lies behind its start
        const bool isJoined = tubeNow && Distance(tubeNow->LastPoint().position, tube->FirstPoint().position) < 1;
        tubeBefore = isJoined ? tubeNow : nullptr;
        tubeNow = tube;
    }
    const SceneObject& course = racer->pathFollower->Owner();
    const Vector3 from = Owner().Position() - course.Position(), up = Owner().Rotation() * lying * Vector3::Up();
    const float aside = Dot(from, course.Right()), above = Dot(from, course.Up());
    const float way = WayIn(*tube, racer->pathFollower->FollowerPercent()) + Dot(from, course.Forward());
    const auto rise = [&](float metres) {
        const Pose there = CourseAt(way + metres);
        const Vector3 place = there.position + there.rotation * Vector3(aside, above, 0);
        return Dot(place - Owner().Position(), up);
    };
    const float half = decal->size.y / 2, middle = rise(place.z), front = rise(place.z + half),
                back = rise(place.z - half);
    const float bend = (front + back - 2 * middle) / (half * half);
    decal->radius.y = Abs(bend) > Flat ? 1 / bend : 0;
    decal->Owner().SetLocalPosition(place + lying * Vector3(0, middle, 0));
    decal->Owner().SetLocalRotation(
        lying * Quaternion::AngleAxis(-Atan2(front - back, 2 * half) * RadiansToDegrees, Vector3::Right()));
}

// So far from the start of his tube. Behind that lies the one that he came from.
Pose RideWater::CourseAt(float way) const {
    const bool isBefore = way < 0 && tubeBefore && tubeBefore->splineComputer;
    const TubeSceneController& tube = isBefore ? *tubeBefore : *tubeNow;
    const SplineCurve& curve = tube.splineComputer->Curve();
    if (isBefore) way += curve.Length();
    const float within = Clamp(way, 0.0f, curve.Length());
    Pose pose =
        PoseOn(curve, curve.PercentAt(tube.IsBackward() ? curve.Length() - within : within), tube.followDirection);
    pose.position += pose.rotation * Vector3::Forward() * (way - within);
    return pose;
}

// The slide is half an ellipse, flat at its floor and narrow at its rims.
void RideWater::BendAcross(float upright) {
    const float tilt = Acos(upright);
    const float across = Sin(tilt) * slide.x, up = upright * slide.y,
                length = Max(Sqrt(across * across + up * up), 1e-4f);
    const float s = across / length * slide.y, c = up / length * slide.x;  // at the place that leans so far
    decal->radius.x = Pow(s * s + c * c, 1.5f) / (slide.x * slide.y);
}

// Where lanes part or join, the next lane's water begins halfway to it. Up on a wall between them he leaves it.
void RideWater::LieOnJunction() {
    const Ref<TubeSceneController> tube = racer->pathFollower->CurrentSpline();
    if (!tube || !tube->BraidJunctionSurface()) return;
    const Vector3 up = racer->pathFollower->Owner().Up();
    RaceHit below;
    if (!RacePhysics::Raycast(Owner().Position() + up, -up, below, 3, racer->SlideLayerMask(), TriggerRule::Ignore))
        return;
    const Ref<JunctionSurface> junction = below.collider ? below.collider->GetComponent<JunctionSurface>() : nullptr;
    if (!junction) return;
    const JunctionShape& shape = *junction->shape;
    const Matrix4 toJunction = junction->Owner().World().AffineInverse(), ringToJunction = toJunction * Owner().World(),
                  decalToJunction = toJunction * decal->Owner().World();
    const auto heightOver = [&](Vector3 at) { return at.y - shape.FloorAt(at.x, at.z); };
    const auto ringOver = [&](float aside) { return heightOver(ringToJunction.Point({aside, 0, 0})); };
    const bool isOnDivider = Abs(ringOver(0)) > 0.1f || Abs(ringOver(0.6f) - ringOver(-0.6f)) > 0.4f;
    const float front = decalToJunction.Point({0, 0, decal->size.y / 2}).z,
                back = decalToJunction.Point({0, 0, -decal->size.y / 2}).z;
    if (isOnDivider || back < 0 || front > shape.length) return;
    const Vector3 away = decalToJunction.Direction(Vector3::Up());  // longer than 1 for a giant
    const float upright = Max(away.y, 0.1f);
    for (int row = 0; row <= SurfaceDecal::MostSteps; ++row)
        for (int column = 0; column <= SurfaceDecal::MostSteps; ++column) {
            const Vector2 corner = decal->CornerAt(column, row);
            const Vector3 from = decalToJunction.Point({corner.x, 0, corner.y});
            float rise = 0, height = heightOver(from), slope = away.LengthSquared() / upright;
            for (int round = 0; round < 4 && Abs(height) > 0.01f; ++round) {
                const float step = -height / slope, before = height;
                height = heightOver(from + away * (rise += step));
                slope = Max((height - before) / step, upright);  // a wall is steeper than what the ring lies on
            }
            decal->rises.push_back(rise + place.y);
        }
}

}  // namespace flumeway
