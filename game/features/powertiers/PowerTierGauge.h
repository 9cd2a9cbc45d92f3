// The charge of a race, from 0 to 3: one for each tier. It never drains; only the shark empties it.
#pragma once

#include "engine/core/Event.h"
#include "game/features/powertiers/PowerTierUnlocks.h"

namespace flumeway {

class PowerTierGauge {
public:
    static constexpr int MaxTier = 3;
    static constexpr float TierSnap = 0.0001f;  // so little below a tier counts as that tier

    explicit PowerTierGauge(PowerTierUnlocks unlocks = PowerTierUnlocks::All) : unlocks(unlocks) {}

    engine::Event<int, int> OnTierChanged;  // previous, new
    engine::Event<float> OnChargeChanged;   // the fill

    float Charge() const { return charge; }
    int Tier() const { return tier; }  // always an unlocked one, or 0
    PowerTierUnlocks Unlocks() const { return unlocks; }
    float Fill() const { return charge / MaxTier; }
    bool IsFull() const { return tier == MaxTier; }

    void AddCharge(float points);
    void SetCharge(float value);
    void Reset() { SetCharge(0); }
    static int ComputeTier(float charge);

private:
    PowerTierUnlocks unlocks;
    float charge = 0;
    int tier = 0;
};

}  // namespace flumeway
