#include "game/foundation/motion/CalculationEasing.h"

#include "engine/async/Tween.h"

namespace flumeway {

using namespace engine;

namespace {

float Spring(float v) {
    v = Clamp01(v);
    return (Sin(v * Pi * (0.2f + 2.5f * v * v * v)) * Pow(1 - v, 2.2f) + v) * (1 + 1.2f * (1 - v));
}

}  // namespace

CalculationEasing::Function CalculationEasing::GetEasingFunction(EasingCurve curve) {
    const std::string_view name = EnumName(curve);
    if (name.empty()) return nullptr;
    if (curve == EasingCurve::Spring)
        return [](float start, float end, float v) { return start + (end - start) * Spring(v); };
    const std::string_view tweenName = name.starts_with("Ease") ? name.substr(4) : name;
    const Ease ease = EnumValue<Ease>(tweenName).value();
    return [ease](float start, float end, float v) { return start + (end - start) * Eased(ease, v); };
}

}  // namespace flumeway
