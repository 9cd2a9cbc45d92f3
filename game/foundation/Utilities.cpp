/*
 * Offers helpers that keep no state between calls. Invoke(), InvokeAfterFrame() and AnimateCurve()
 * start a coroutine on the component passed in and move the callback into it, so the caller need
 * not keep it alive. The functions for numbers, dates, places and objects finish within the call.
 * Those for the canvas all end in ViewportToCanvasPosition(), which sets the centre as the origin.
 */
#include "game/foundation/Utilities.h"

#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/RectTransform.h"
#include "engine/picture/Camera.h"

#include <random>

namespace flumeway {

using namespace engine;

RoutineHandle Utilities::Invoke(Component& mb, Action f, float delay) {
    return mb.StartRoutine(InvokeRoutine(std::move(f), delay));
}
RoutineHandle Utilities::Invoke(Component& mb, Action f, std::function<bool()> predicate) {
    return mb.StartRoutine(InvokeRoutine(std::move(f), std::move(predicate)));
}
RoutineHandle Utilities::Invoke(Component& mb, Action f, TweenHandle motionHandle) {
    return mb.StartRoutine(InvokeRoutine(std::move(f), std::move(motionHandle)));
}
RoutineHandle Utilities::InvokeAfterFrame(Component& mb, Action f, int framesToWait) {
    return mb.StartRoutine(InvokeAfterFrameRoutine(std::move(f), framesToWait));
}

Routine Utilities::InvokeRoutine(Action f, float delay) {
    co_await Seconds(delay);
    f();
}
Routine Utilities::InvokeRoutine(Action f, std::function<bool()> predicate) {
    while (!predicate()) co_await NextFrame();
    f();
}
Routine Utilities::InvokeRoutine(Action f, TweenHandle motionHandle) {
    while (motionHandle.IsActive()) co_await NextFrame();
    f();
}
Routine Utilities::InvokeAfterFrameRoutine(Action f, int framesToWait) {
    // A count of 0 or less skips the loop, and the action runs without any wait.
    for (int i = 0; i < framesToWait; ++i) co_await EndOfFrame();
    f();
}

RoutineHandle Utilities::AnimateCurve(Component& mb, std::function<void(float)> setter, Curve curve, float multiplier,
                                      float duration) {
    return mb.StartRoutine(AnimateCurveRoutine(std::move(setter), std::move(curve), multiplier, duration));
}
Routine Utilities::AnimateCurveRoutine(std::function<void(float)> setter, Curve curve, float multiplier,
                                       float duration) {
    const double start = Time::Now();
    for (float t = 0; t < 1;) {
        // The last t can pass 1: with a duration of 0.5 and 0.52 seconds gone, the curve is
        // evaluated at 1.04. A duration of 0 or less calls the setter just once, at 1.
        t = duration > 0 ? float((Time::Now() - start) / double(duration)) : 1;
        setter(curve.Evaluate(t) * multiplier);
        co_await NextFrame();
    }
}

int Utilities::RandomExceptList(int min, int max, const std::vector<int>& exceptions) {
    constexpr int limit = 1000;
    // Drawing is repeated until a number is allowed. The limit turns a range that the exceptions
    // cover fully into an exception instead of an endless loop.
    for (int i = 0; i <= limit; ++i) {
        const int drawn = Random::Range(min, max);
        if (!std::ranges::count(exceptions, drawn)) return drawn;
    }
    throw std::runtime_error("The number of iterations for finding non-matching random integer for list exceeded 1000");
}

double Utilities::GetRandomDouble(double minimum, double maximum) {
    // Dividing a 32-bit draw by 2 to the power of 32 gives a fraction from 0 to just below 1.
    return minimum + (maximum - minimum) * (double(std::random_device{}()) / 4294967296.0);
}

float Utilities::RoundToNearest(float value, float toNearest) {
    // Rounds in units of toNearest, with halves going to the even unit: 7.5 to 5 is 1.5 units and
    // gives 10, but 2.5 to 5 is half a unit and gives 0. A toNearest of 0 rounds to whole numbers.
    const float multiplier = toNearest == 0 ? 1 : 1 / toNearest;
    return float(std::nearbyint(double(value * multiplier)) / double(multiplier));
}
float Utilities::RoundWithPrecision(float value, int digits) {
    // Negative digits round to the left of the point: 1234 with -1 gives 1230.
    const float multiplier = Pow(10, float(digits));
    return float(std::nearbyint(double(value * multiplier)) / double(multiplier));
}
int Utilities::CheckPowerAmount(float value, float divider) {
    // The loop divides at least once, so the count starts one below. 1,500,000 by 1000 becomes
    // 1500 (count 0), then 1.5 (count 1). A divider of 1 or less stops after the first pass, as
    // the value might never fall below 1000.
    int count = -1;
    do {
        value /= divider;
        ++count;
    } while (value >= 1000 && divider > 1);
    return count;
}
// Zero and negative numbers count as having no digits; 120 has 3.
int Utilities::GetDigitAmount(int number) { return number <= 0 ? 0 : int(std::to_string(number).size()); }
int Utilities::GetFloatLength(double value) {
    const std::string text = ToText(value);
    // Cutting at the e leaves the exponent's digits out. Without an exponent the search gives
    // npos, and substr keeps the whole text.
    return int(
        std::ranges::count_if(text.substr(0, text.find_first_of("eE")), [](char c) { return c >= '0' && c <= '9'; }));
}
// The mask of layer n has the value 2 to the power of n, so 256 gives layer 8.
int Utilities::LayerMaskToLayer(LayerMask layer) { return int(std::lround(std::log2(double(layer.bits)))); }

DateTime Utilities::Truncate(DateTime dateTime, TimeSpan timeSpan) {
    // A zero span would divide by zero. The two extreme dates pass through unchanged, so
    // comparisons with them still hold afterwards.
    if (timeSpan.ticks == 0 || dateTime == DateTime::Minimum() || dateTime == DateTime::Maximum()) return dateTime;
    return dateTime - TimeSpan{dateTime.ticks % timeSpan.ticks};
}
// The remainder has the sign of the time, so this cuts towards zero: -1.5 seconds become -1.
TimeSpan Utilities::StripMilliseconds(TimeSpan time) { return {time.ticks - time.ticks % TimeSpan::TicksPerSecond}; }

// The z of v has no part in the result.
Vector3 Utilities::RotateBy(Vector3 v, float a, bool bUseRadians) { return Vector3(RotateBy(v.XY(), a, bUseRadians)); }
Vector2 Utilities::RotateBy(Vector2 v, float a, bool bUseRadians) {
    const float angle = bUseRadians ? a : a * DegreesToRadians;
    // Positive angles turn x towards y: (1, 0) by 90 degrees gives (0, 1).
    return {v.x * Cos(angle) - v.y * Sin(angle), v.x * Sin(angle) + v.y * Cos(angle)};
}
// The counterpart of GetAngleFromPosition(): radius 2 at 90 degrees lies at z = 2, and that
// position gives 90 again.
Vector3 Utilities::GetPositionOnCircle(float radius, float degree) {
    return Vector3(Cos(degree * DegreesToRadians), 0, Sin(degree * DegreesToRadians)) * radius;
}
float Utilities::GetAngleFromPosition(Vector3 position) {
    const float angle = Atan2(position.z, position.x) * RadiansToDegrees;
    // Atan2 answers between -180 and 180; a position at z = -1 gives -90 and so 270.
    return angle < 0 ? angle + 360 : angle;
}
Vector3 Utilities::SnapDirection(Vector3 direction, float snapAngle) {
    const float turn = SignedAngle(Vector3::Forward(), direction, Vector3::Up());
    // With steps of 45, a turn of 50 is rounded to one step and gives 45. The result is rebuilt
    // from Forward(), so the length and height of the direction are lost. snapAngle must not be 0.
    return Quaternion::AngleAxis(Round(turn / snapAngle) * snapAngle, Vector3::Up()) * Vector3::Forward();
}
Vector3 Utilities::CalculateCenterOfObjects(const SceneObjects& objects) {
    Vector3 sum;
    for (const Ref<SceneObject>& object : objects) sum += object->Position();
    return sum / float(objects.size());
}
Vector3 Utilities::CalculateCenterPoint(const SceneObjects& transforms) {
    Bounds box;
    // Since the box starts at the origin, objects at x = 4 and x = 6 have their centre at 3, where
    // CalculateCenterOfObjects() gives 5.
    for (const Ref<SceneObject>& object : transforms) box.Encapsulate(object->Position());
    return box.center;
}
Ref<SceneObject> Utilities::GetClosestTransform(const SceneObjects& transforms, const SceneObject& target) {
    Ref<SceneObject> closest;
    float distance = Infinity;
    for (const Ref<SceneObject>& object : transforms) {
        const float other = Distance(object->Position(), target.Position());
        // Testing closest first lets the first object in whatever its distance. Among equally near
        // ones the earlier stays, and an empty list gives null.
        if (closest && other >= distance) continue;
        closest = object;
        distance = other;
    }
    return closest;
}

Vector3 Utilities::WorldToCanvasPosition(const Canvas& canvas, Vector3 worldPosition, Ref<Camera> camera) {
    return ViewportToCanvasPosition(canvas, (camera ? camera : Camera::Main())->WorldToViewport(worldPosition));
}
Vector3 Utilities::ViewportToCanvasPosition(const Canvas& canvas, Vector3 viewportPosition) {
    const Vector2 size = canvas.GetComponent<RectTransform>()->Size();
    // On a canvas 1920 wide, a viewport x of 0.5 gives 0 and an x of 1 gives 960. The depth in z
    // is not passed on.
    return {(viewportPosition.x - 0.5f) * size.x, (viewportPosition.y - 0.5f) * size.y};
}
Vector3 Utilities::ScreenToCanvasPosition(const Canvas& canvas, Vector3 screenPosition) {
    return ViewportToCanvasPosition(canvas, {screenPosition.x / Screen::Size().x, screenPosition.y / Screen::Size().y});
}

void Utilities::SetLayerRecursively(Ref<SceneObject> obj, int newLayer) {
    if (obj) obj->SetLayerOfTree(newLayer);
}

EventTrigger::Entry* Utilities::GetEntryWithEventID(EventTrigger& trigger, PointerEventKind eventID) {
    const auto entry = std::ranges::find(trigger.entries, eventID, &EventTrigger::Entry::eventID);
    // The pointer leads into the trigger's own entries, so a change made through it changes the
    // trigger. The first match wins, and null means there is none.
    return entry == trigger.entries.end() ? nullptr : &*entry;
}

}  // namespace flumeway
