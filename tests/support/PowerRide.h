// A race in which the player has powers from the first race on.
#pragma once

#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/foundation/FeatureManager.h"
#include "tests/support/Ride.h"

namespace flumeway {

// The order counts: PowerRide compares with >= Tiers, so SharkUpgrades has the tiers as well, and
// everything after Pickups has the gauge.
enum class PowerWay { Pickups, Gauge, Tiers, SharkUpgrades };

struct PowerRide : Ride {
    // Ride's constructor comes first and returns at the menu, so the configuration is there to be
    // changed, and is changed before Start begins a race.
    explicit PowerRide(PowerWay way, float frameSeconds = engine::Time::FixedStep()) : Ride(5, frameSeconds) {
        PowerUpsRemoteConfiguration& powers = FeatureManager::Configuration().PowerUps.Config();
        PowerTiersRemoteConfig& tiers = FeatureManager::Configuration().PowerTiers.Config();
        powers.FirstAppearance = 0;
        powers.GaugeActivationEnabled = way != PowerWay::Pickups;
        tiers.IsEnabled = way >= PowerWay::Tiers;
        tiers.SharkUpgradesEnabled = way == PowerWay::SharkUpgrades;
    }
    static void SkipTutorial() { engine::Preferences::SetInt(PowerUpView::GAUGE_FTUE_DONE_KEY, 1); }
    // Measured on the unscaled clock, so slow motion doesn't stretch it; the limit in Until still
    // holds.
    void Wait(float seconds) const {
        const double end = engine::Time::UnscaledNow() + seconds;
        Until([=] { return engine::Time::UnscaledNow() >= end; });
    }
};

}  // namespace flumeway
