/*
 * Picks a variant when the animator enters the chosen state and another whenever a random interval
 * has run out. Each frame in between moves the animator's parameter towards the current pick.
 */
#include "game/foundation/interface/IdleVariationRandomizer.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"

namespace flumeway {

using namespace engine;

FIELDS(IdleVariationRandomizer, state, parameterName, variantCount, minInterval, maxInterval, blendDuration,
       pickAdjacentOnly)

void IdleVariationRandomizer::OnStart() { animator = GetComponent<Animator>(); }

void IdleVariationRandomizer::OnFrame() {
    const bool wasInState = std::exchange(isInState, animator && animator->CurrentState().Is(state));
    if (!isInState) return;
    // On entry the parameter is set at once, without blending from a value left over from an
    // earlier visit.
    if (!wasInState) return EnterState();
    _timer += Time::Delta();
    if (_timer >= _interval) PickNext();
    // Called every frame, not just after a pick, because each damped call covers only part of the
    // way.
    animator->SetFloat(parameterName, _target, blendDuration, Time::Delta());
}

void IdleVariationRandomizer::EnterState() {
    PickNext();
    animator->SetFloat(parameterName, _target);
}

void IdleVariationRandomizer::PickNext() {
    _lastPick = PickVariant();
    _target = float(_lastPick);
    _timer = 0;
    _interval = minInterval < maxInterval ? Random::Range(minInterval, maxInterval) : minInterval;
}

int IdleVariationRandomizer::PickVariant() const {
    if (variantCount < 2) return 0;
    if (_lastPick < 0) return Random::Range(0, variantCount);
    // A step from 1 to variantCount - 1, taken modulo the count, cannot land on the same variant
    // again. A step of variantCount - 1 means one back: of 5 variants, 0 goes to (0 + 4) % 5 = 4.
    const int step = !pickAdjacentOnly ? Random::Range(1, variantCount) : Random::Value() < 0.5f ? variantCount - 1 : 1;
    return (_lastPick + step) % variantCount;
}

}  // namespace flumeway
