// The power tiers of one race, as plain arithmetic: the runtime tells it what happens and reads back what the rider
// gets. It stays after the race, for the analytics.
#pragma once

#include "game/features/powertiers/PowerTierGauge.h"
#include "game/features/powertiers/progress/SharkUpgradeSettings.h"
#include "game/foundation/records/PowerRecords.h"

namespace flumeway {

enum class PowerChargeSource {
    Time = 0,
    Coins,
    SpeedPads,
    KnockOuts,
    Cards,
    PerfectStarts,
    PerfectLandings,
    LongFlights,
    Ftue
};

struct PowerTiersTickInput {
    float DeltaTime = 0;  // seconds
    bool CanCharge = false;
    bool IsAirborne = false;
    bool IsTier2OnSlide = false;  // racing on the slide in the flying tier, without a shark
    bool IsFirst = false;
};

// Switches for the debugger; no code of the game sets them.
struct PowerTiersDebug {
    bool ForceOn = false;
    bool ForceOff = false;  // wins
    bool HasSharkAutoOverride = false;
    bool SharkAuto = false;
    bool HasSharkUpgradesOverride = false;
    bool SharkUpgrades = false;
    bool ForceBotShark = false;  // in every race, wherever the player is

    static PowerTiersDebug& Switches();
    static bool ResolveEnabled(bool configured);
    static bool ResolveSharkAuto(bool configured);
    static bool ResolveSharkUpgrades(bool configured);
};

class PowerTiersSession {
public:
    static constexpr int Tier1 = 1;
    static constexpr int Tier2 = 2;
    static constexpr int ChargeSourceCount = 9;

    PowerTiersSession(const PowerTiersRemoteConfig& config, const PowerStats& stats,
                      PowerTierUnlocks unlocks = PowerTierUnlocks::All);
    PowerTiersSession(const PowerTiersSession&) = delete;

    PowerTierGauge Gauge;
    const PowerStats Stats;
    const bool IsSharkUpgradesMode;  // no cards and no lower tiers, but a shark that was upgraded

    void SetSharkUpgrades(float durationBonus, float speedBonus, float chargeBonus);
    void SetSharkLevel(int level, SharkForm form);

    // What charges.
    void ApplyStartCharge();
    void Tick(const PowerTiersTickInput& input);
    void TickFtueFill(float raceSeconds, float deltaTime);  // hurries the gauge towards a player's first shark
    void OnCoinsCollected(int count);
    void OnSpeedPad() { AddCharge(_config.SpeedPadCharge, PowerChargeSource::SpeedPads); }
    void OnPerfectStart() { AddCharge(_config.PerfectStartCharge, PowerChargeSource::PerfectStarts); }
    void OnPerfectLanding() { AddCharge(_config.PerfectLandingCharge, PowerChargeSource::PerfectLandings); }
    void OnLongFlight() { AddCharge(_config.LongFlightCharge, PowerChargeSource::LongFlights); }
    void OnKnockOut();

    // Sharks.
    void OnSharkActivated();
    void OnSharkStarted();  // after its intro
    void OnSharkCancelled() { ++SharkCancelledCount; }
    void OnSharkTutorialShown() { IsSharkTutorialShown = true; }
    float OnSharkKill();  // the seconds by which the ride grows
    void OnSharkEndedNormally();
    void OnBotShark(float raceSecond) { BotSharkSecond = raceSecond; }

    // What the rider gets. A higher tier keeps what the lower one gave.
    PowerTierUnlocks Unlocks() const { return Gauge.Unlocks(); }
    bool IsSpeedTier() const { return Unlocks().IsSpeedUnlocked && Gauge.Tier() >= Tier1; }
    bool IsFlyingTier() const { return Unlocks().IsFlyingUnlocked && Gauge.Tier() >= Tier2; }
    float SpeedBonus() const;  // units per second
    float BoostMultiplier() const;
    float MagnetRadius() const;  // metres
    bool HasTier2Bump() const { return Stats.Has(PowerCardEffect::Tier2Bump); }
    float LaunchMultiplier() const;
    float SharkSpeedBonus() const;  // added to the shark's factor
    float SharkDuration() const;    // seconds
    float SharkSizeMultiplier() const { return 1 + Stats.Get(PowerCardEffect::SharkSize); }
    bool BotsIgnoreTierSpeed() const { return _config.BotsIgnoreTierSpeed; }
    bool IsSharkAuto() const;  // it needs no double tap

    // Figures, for others to read.
    float GetCharge(PowerChargeSource source) const { return _chargeBySource[size_t(source)]; }  // that really went in
    float GetTierSeconds(int tier) const;
    int MaxTierReached = 0;
    int SharkCount = 0;
    int SharkCancelledCount = 0;
    int SharkKills = 0;
    int SharkLevel = 1;
    SharkForm sharkForm = SharkForm::Starter;
    bool IsSharkTutorialShown = false;
    bool IsFtueFillDone = false;
    float FirstPlaceSeconds = 0;
    float BotSharkSecond = -1;  // of the race; -1: there was none

private:
    void AddCharge(float points, PowerChargeSource source);

    const PowerTiersRemoteConfig _config;
    std::array<float, PowerTierGauge::MaxTier> _tierSeconds{};
    std::array<float, ChargeSourceCount> _chargeBySource{};
    float _sharkExtension = 0;  // seconds, in this ride
    float _ftueFillRate = 0;    // charge per second
    float _sharkUpgradeDuration = 0;
    float _sharkUpgradeSpeed = 0;
    float _sharkUpgradeCharge = 0;
};

}  // namespace flumeway
