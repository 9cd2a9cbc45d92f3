/*
 * Adds up charge, derives the highest unlocked tier from it and raises an event for each that
 * changes.
 */
#include "game/features/powertiers/PowerTierGauge.h"

#include "engine/core/Maths.h"

#include <utility>

namespace flumeway {

using namespace engine;

int PowerTierGauge::ComputeTier(float charge) { return int(Clamp(charge + TierSnap, 0, MaxTier)); }

void PowerTierGauge::AddCharge(float points) {
    if (points > 0 && !IsFull()) SetCharge(charge + points);
}

void PowerTierGauge::SetCharge(float value) {
    const int reached = unlocks.StepDown(ComputeTier(value));
    // With the snap, 2.99995 reaches tier 3 and is stored as exactly 3.
    const float before = std::exchange(charge, reached == MaxTier ? float(MaxTier) : Clamp(value, 0, MaxTier));
    // These listeners see the new charge but still the old tier.
    if (!Approximately(before, charge)) OnChargeChanged.Raise(Fill());
    if (reached != tier) OnTierChanged.Raise(std::exchange(tier, reached), reached);
}

}  // namespace flumeway
