// Small functions that any part of the game may call: actions that run later, random picks that leave something
// out, numbers, dates, places on screens and in the world.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/DateTime.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/interface/EventSystem.h"
#include "engine/scene/Component.h"

#include <list>

namespace engine {
class Camera;
class Canvas;
}  // namespace engine

namespace flumeway {

struct Utilities {
    using Action = std::function<void()>;
    using SceneObjects = std::vector<engine::Ref<engine::SceneObject>>;

    // Later, on a component: it ends when that component's object is deactivated or destroyed. A condition that
    // holds already runs the action inside the call; a delay of 0 still waits a frame.
    static engine::RoutineHandle Invoke(engine::Component& mb, Action f, float delay);
    static engine::RoutineHandle Invoke(engine::Component& mb, Action f, std::function<bool()> predicate);
    static engine::RoutineHandle Invoke(engine::Component& mb, Action f, engine::TweenHandle motionHandle);
    static engine::RoutineHandle InvokeAfterFrame(engine::Component& mb, Action f, int framesToWait);
    static engine::Routine InvokeRoutine(Action f, float delay);
    static engine::Routine InvokeRoutine(Action f, std::function<bool()> predicate);
    static engine::Routine InvokeRoutine(Action f, engine::TweenHandle motionHandle);
    static engine::Routine InvokeAfterFrameRoutine(Action f, int framesToWait);

    // The curve from 0 to 1 over the duration, times the multiplier.
    static engine::RoutineHandle AnimateCurve(engine::Component& mb, std::function<void(float)> setter,
                                              engine::Curve curve, float multiplier, float duration);
    static engine::Routine AnimateCurveRoutine(std::function<void(float)> setter, engine::Curve curve, float multiplier,
                                               float duration);
    // There, a pause, and back; once.
    template <class T>
    static engine::RoutineHandle LerpCycle(engine::Component& mb, std::function<void(T)> setter, T startValue,
                                           T endValue, float startTime, float endTime, float inBetweenDelay) {
        return mb.StartRoutine(
            LerpCycleRoutine<T>(std::move(setter), startValue, endValue, startTime, endTime, inBetweenDelay));
    }
    template <class T>
    static engine::Routine LerpCycleRoutine(std::function<void(T)> setter, T startValue, T endValue,
                                            float startTransitionTime, float endTransitionTime, float inBetweenDelay);

    // Chance. They throw when 1000 draws gave nothing but exceptions.
    static int RandomExcept(int min, int max, int exception) { return RandomExceptList(min, max, {exception}); }
    static int RandomExceptList(int min, int max, const std::vector<int>& exceptions);
    static double GetRandomDouble(double minimum, double maximum);  // not from the engine's source
    template <class T>
    static std::vector<T> ShuffleList(std::vector<T> list);  // a new list

    // Numbers.
    template <std::floating_point T>
    static T Remap(T value, T from1, T to1, T from2, T to2) {
        return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
    }
    template <engine::Arithmetic T>
    static bool IsWithinRange(T value, T min, T max, bool isInclusive) {
        return (value > min && value < max) || (isInclusive && (value == min || value == max));
    }
    static float RoundToNearest(float value, float toNearest);  // 7.5 to 5: 10
    static float RoundWithPrecision(float value, int digits);
    static int CheckPowerAmount(float value, float divider);  // 1,500,000 by 1000: 1
    static int GetDigitAmount(int number);
    static int GetFloatLength(double value);  // written digits, without sign and exponent
    template <engine::Arithmetic T>
    static T Lerp(T start, T end, double t) {
        const double value = double(start) + (double(end) - double(start)) * engine::Clamp(t, 0.0, 1.0);
        if constexpr (std::is_integral_v<T>) return T(std::nearbyint(value));  // halves to even
        else return T(value);
    }
    static int LayerMaskToLayer(engine::LayerMask layer);  // of a mask with one layer
    static bool Includes(engine::LayerMask mask, int layer) { return mask.Has(layer); }
    template <class E>
    static int GetEnumLength() {
        return int(EnumTableOf(E{}).Entries().size());
    }
    template <class E, class... Flags>
    static bool AreAllFlagsSet([[maybe_unused]] E value, Flags... flagsToCheck) {
        return (((int64_t(value) & int64_t(flagsToCheck)) == int64_t(flagsToCheck)) && ...);
    }

    // Dates.
    static engine::DateTime Truncate(engine::DateTime dateTime, engine::TimeSpan timeSpan);  // to the last whole one
    static engine::TimeSpan StripMilliseconds(engine::TimeSpan time);

    // Places. Angles are in degrees where nothing else is said; those on the horizontal plane begin at x.
    static engine::Vector3 RotateBy(engine::Vector3 v, float a, bool bUseRadians = false);  // within x and y
    static engine::Vector2 RotateBy(engine::Vector2 v, float a, bool bUseRadians = false);
    static engine::Vector3 GetPositionOnCircle(float radius, float degree);
    static float GetAngleFromPosition(engine::Vector3 position);  // in [0, 360)
    static engine::Vector3 SnapDirection(engine::Vector3 direction, float snapAngle);
    static engine::Vector3 CalculateCenterOfObjects(const SceneObjects& objects);  // of at least one
    static engine::Vector3 CalculateCenterPoint(const SceneObjects& transforms);   // of their box, the origin included
    static engine::Ref<engine::SceneObject> GetClosestTransform(const SceneObjects& transforms,
                                                                const engine::SceneObject& target);

    // From the canvas's centre, in its units. Without a camera, the main one.
    static engine::Vector3 WorldToCanvasPosition(const engine::Canvas& canvas, engine::Vector3 worldPosition,
                                                 engine::Ref<engine::Camera> camera = nullptr);
    static engine::Vector3 ViewportToCanvasPosition(const engine::Canvas& canvas, engine::Vector3 viewportPosition);
    static engine::Vector3 ScreenToCanvasPosition(const engine::Canvas& canvas, engine::Vector3 screenPosition);

    // Objects.
    template <class T>
    static T& GetOrAdd(engine::SceneObject& object) {
        const engine::Ref<T> known = object.GetComponent<T>();
        return known ? *known : object.AddComponent<T>();
    }
    static void SetLayerRecursively(engine::Ref<engine::SceneObject> obj, int newLayer);  // nothing for none
    template <class T>
    static std::vector<engine::Ref<T>> GetAllComponentsInChildren(const engine::SceneObject& parent);  // one of each
    static engine::EventTrigger::Entry* GetEntryWithEventID(engine::EventTrigger& trigger,
                                                            engine::PointerEventKind eventID);

    // Lists.
    template <class T>
    static std::vector<T> Add(std::vector<T> arr, std::type_identity_t<T> element) {
        arr.push_back(std::move(element));
        return arr;
    }
    template <class T>
    static std::vector<T> RemoveAt(std::vector<T> arr, int index) {
        arr.at(size_t(index));  // throws
        arr.erase(arr.begin() + index);
        return arr;
    }
    template <class T>
    static void Resize(std::vector<T>& list, int newCount) {
        list.resize(size_t(std::max(0, newCount)));
    }
    template <class T>
    static const T& GetLinkedListElement(const std::list<T>& linkedList, int index) {
        return *std::next(linkedList.begin(), index);
    }
};

template <class T>
engine::Routine Utilities::LerpCycleRoutine(std::function<void(T)> setter, T startValue, T endValue,
                                            float startTransitionTime, float endTransitionTime, float inBetweenDelay) {
    double start = engine::Time::Now();
    for (double t = 0; startTransitionTime > 0 && t < 1;) {
        t = (engine::Time::Now() - start) / double(startTransitionTime);
        setter(Lerp(startValue, endValue, t));
        co_await engine::NextFrame();
    }
    setter(endValue);
    co_await engine::Seconds(inBetweenDelay);
    start = engine::Time::Now();
    for (double t = 0; endTransitionTime > 0 && t < 1;) {
        t = (engine::Time::Now() - start) / double(endTransitionTime);
        setter(Lerp(endValue, startValue, t));
        co_await engine::NextFrame();
    }
    setter(startValue);
}

template <class T>
std::vector<T> Utilities::ShuffleList(std::vector<T> list) {
    std::vector<T> result;
    while (!list.empty()) {
        const auto picked = list.begin() + engine::Random::Range(0, int(list.size()));
        result.push_back(std::move(*picked));
        list.erase(picked);
    }
    return result;
}

template <class T>
std::vector<engine::Ref<T>> Utilities::GetAllComponentsInChildren(const engine::SceneObject& parent) {
    std::vector<engine::Ref<T>> found;
    if (engine::Ref<T> own = parent.GetComponent<T>()) found.push_back(own);
    for (const engine::SceneObject* child : parent.Children())
        for (engine::Ref<T>& below : GetAllComponentsInChildren<T>(*child)) found.push_back(below);
    return found;
}

}  // namespace flumeway
