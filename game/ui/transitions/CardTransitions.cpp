#include "game/ui/transitions/CardTransitions.h"

namespace flumeway {

using namespace engine;

FIELDS(UICardRevealTransition, moveEaseType, scaleEaseType, dGScaleMode, scaleDelay, moveDelay, shake, shakeStrenght,
       shakeVibrato, shakeDuration, rotate, rotationAngle)
FIELDS(UIPackTransition, moveEaseType, scaleEaseType, scaleDelay, moveDelay, endDelay)

namespace {

struct FlightSteps {
    Tween move, scale;
};

FlightSteps BeginFlight(const UIFlightParams& flight, float seconds) {
    const Ref<SceneObject> flyer = &flight.ThisRect->Owner();
    const Vector3 from = flight.StartRect->Owner().Position(), startScale = flight.StartRect->Owner().LocalScale();
    flyer->SetPosition(from);
    flyer->SetLocalScale(startScale);
    return {Tween(from, flight.EndRect->Owner().Position(), seconds, [=](Vector3 place) { flyer->SetPosition(place); }),
            Tween(startScale, flight.EndScale, seconds, [=](Vector3 scale) { flyer->SetLocalScale(scale); })};
}

}  // namespace

Vector3 UICardRevealTransition::ShortestEuler(Vector3 from, Vector3 to) {
    return from + Vector3{DeltaAngle(from.x, to.x), DeltaAngle(from.y, to.y), DeltaAngle(from.z, to.z)};
}

TweenHandle UICardRevealTransition::InTransition(Ref<UIView>, TransitionParams transitionParams,
                                                 std::function<void()> onComplete) {
    constexpr float TILT_X_DOWN = -2.5f, TILT_X_UP = 2.5f, END_ANGLE_MULTIPLIER = 1.25f;
    const auto* const flight = ParamsAs<UICardTransitionParams>(transitionParams, onComplete);
    if (!flight) return {};
    const Ref<RectTransform> rect = flight->ThisRect;
    const Ref<SceneObject> card = &rect->Owner();
    FlightSteps steps = BeginFlight(*flight, Duration);
    const Vector3 angles = card->Euler(), local = card->LocalEuler();
    const auto turnTo = [=](Vector3 to, float seconds) {
        return Tween(angles, ShortestEuler(angles, to), seconds, [=](Vector3 value) { card->SetEuler(value); });
    };

    Sequence motion;
    motion.Append(steps.move.Ease(moveEaseType));
    if (rotate)
        motion.Join(Tween(local, local + Vector3{TILT_X_DOWN, -rotationAngle, 0}, Duration, [=](Vector3 value) {
                        card->SetLocalEuler(value);
                    }).Ease(moveEaseType));
    else motion.Append(turnTo({}, Duration).Ease(Ease::Linear));
    steps.scale.Ease(scaleEaseType);
    if (dGScaleMode == DGScaleMode::Join) motion.Join(steps.scale);
    else motion.Append(steps.scale);
    if (rotate)
        motion.Append(turnTo({TILT_X_UP, rotationAngle * END_ANGLE_MULTIPLIER, 0}, shakeDuration).Ease(Ease::OutSine));
    if (shake) {
        const auto rest = std::make_shared<std::optional<Vector2>>();  // where the move has left it
        motion.Join(Tween::Shake({shakeStrenght, shakeStrenght, 0}, shakeDuration, float(Max(shakeVibrato, 1)),
                                 [=](Vector3 offset) {
                                     if (!*rest) *rest = rect->AnchoredPosition();
                                     rect->SetAnchoredPosition(**rest + offset.XY());
                                 }));
    }
    if (onComplete) motion.OnComplete(std::move(onComplete));
    return motion.Link(card).Start();
}

TweenHandle UIPackTransition::InTransition(Ref<UIView>, TransitionParams transitionParams,
                                           std::function<void()> onComplete) {
    const auto* const flight = ParamsAs<UICardTransitionParams>(transitionParams, onComplete);
    if (!flight) return {};
    FlightSteps steps = BeginFlight(*flight, Duration);
    Sequence motion;
    motion.Append(steps.move.Ease(moveEaseType)).Join(steps.scale.Ease(scaleEaseType)).Interval(endDelay);
    if (onComplete) motion.OnComplete(std::move(onComplete));
    return motion.Link(flight->ThisRect).Start();
}

TweenHandle Fly(const Ref<UITransition>& transition, const UIFlightParams& flight, std::function<void()> onComplete) {
    const auto run = [&]<class Params>() {
        return transition->InTransition(
            nullptr, std::make_shared<Params>(flight.ThisRect, flight.StartRect, flight.EndRect, flight.EndScale),
            std::move(onComplete));
    };
    if (dynamic_cast<UICardRevealTransition*>(transition.Get()))
        return run.operator()<UICardRevealTransition::UICardTransitionParams>();
    if (transition) return run.operator()<UIPackTransition::UICardTransitionParams>();
    flight.ThisRect->Owner().SetPosition(flight.EndRect->Owner().Position());
    flight.ThisRect->Owner().SetLocalScale(flight.EndScale);
    if (onComplete) onComplete();
    return {};
}

}  // namespace flumeway
