/*
 * Turns race events into gauge charge, and the gauge's tier into bonuses. Race gains pass through
 * AddCharge, which scales them and books them by source; the getters then work from the current
 * tier, the card stats and the config at each call, so nothing has to be refreshed when the tier
 * changes. Set the shark upgrades before the first charge, as points added earlier miss the bonus.
 */
#include "game/features/powertiers/PowerTiersSession.h"

#include "engine/core/Maths.h"
#include "engine/core/Static.h"

namespace flumeway {

using namespace engine;

namespace {
Static<PowerTiersDebug> tierSwitches;
}  // namespace

PowerTiersDebug& PowerTiersDebug::Switches() { return *tierSwitches; }
bool PowerTiersDebug::ResolveEnabled(bool configured) {
    return !Switches().ForceOff && (configured || Switches().ForceOn);
}
bool PowerTiersDebug::ResolveSharkAuto(bool configured) {
    return Switches().HasSharkAutoOverride ? Switches().SharkAuto : configured;
}
bool PowerTiersDebug::ResolveSharkUpgrades(bool configured) {
    return Switches().HasSharkUpgradesOverride ? Switches().SharkUpgrades : configured;
}

// The mode is fixed here for the whole session. It is read from the parameter because _config is
// declared after it and isn't initialised yet.
PowerTiersSession::PowerTiersSession(const PowerTiersRemoteConfig& config, const PowerStats& stats,
                                     PowerTierUnlocks unlocks)
    : Gauge(unlocks),
      Stats(stats),
      IsSharkUpgradesMode(PowerTiersDebug::ResolveSharkUpgrades(config.SharkUpgradesEnabled)),
      _config(config) {
    Gauge.OnTierChanged.Add([this](int, int tier) { MaxTierReached = Max(MaxTierReached, tier); });
}

void PowerTiersSession::SetSharkUpgrades(float durationBonus, float speedBonus, float chargeBonus) {
    _sharkUpgradeDuration = Max(durationBonus, 0);
    _sharkUpgradeSpeed = Max(speedBonus, 0);
    _sharkUpgradeCharge = Max(chargeBonus, 0);
}

void PowerTiersSession::SetSharkLevel(int level, SharkForm form) {
    SharkLevel = Max(level, 1);
    sharkForm = form;
}

// Charging.

void PowerTiersSession::AddCharge(float points, PowerChargeSource source) {
    const float before = Gauge.Charge();
    // An upgrade bonus of 0.2 turns 10 points into 12. The Ftue fill is exempt because its rate is
    // already worked out from the missing charge.
    Gauge.AddCharge(source == PowerChargeSource::Ftue ? points : points * (1 + _sharkUpgradeCharge));
    _chargeBySource[size_t(source)] += Gauge.Charge() - before;
}

void PowerTiersSession::ApplyStartCharge() {
    AddCharge(Stats.Get(PowerCardEffect::StartCharge), PowerChargeSource::Cards);
}

void PowerTiersSession::Tick(const PowerTiersTickInput& input) {
    if (input.DeltaTime <= 0) return;
    // Stands before the CanCharge check, so tier time runs on while charging is barred; tier 0 has
    // no slot.
    if (Gauge.Tier() > 0) _tierSeconds[size_t(Gauge.Tier() - 1)] += input.DeltaTime;
    if (input.IsFirst) FirstPlaceSeconds += input.DeltaTime;
    if (!input.CanCharge) return;
    float cardRate = Stats.Get(PowerCardEffect::ChargeOverTime);
    if (input.IsAirborne) cardRate += Stats.Get(PowerCardEffect::ChargeInAir);
    if (input.IsTier2OnSlide) cardRate += Stats.Get(PowerCardEffect::Tier2Charge);
    // First place multiplies the base rate alone. With a base of 0.1, a multiplier of 2 and cards
    // worth 0.05, the leader gains 0.25 a second before the upgrade bonus.
    AddCharge(_config.BaseChargePerSecond * (input.IsFirst ? _config.FirstPlaceChargeMultiplier : 1) * input.DeltaTime,
              PowerChargeSource::Time);
    AddCharge(cardRate * input.DeltaTime, PowerChargeSource::Cards);
}

void PowerTiersSession::TickFtueFill(float raceSeconds, float deltaTime) {
    if (IsFtueFillDone || _config.FtueFillAtSeconds <= 0 || raceSeconds < _config.FtueFillAtSeconds) return;
    if (SharkCount < 1 && !Gauge.IsFull()) {
        // The rate is set once, at the first step: 2 missing over 4 seconds gives 0.5 a second,
        // and other gains meanwhile shorten the fill. With FtueFillSeconds at 0 the step's own
        // time divides, so one step fills the gauge.
        if (_ftueFillRate <= 0)
            _ftueFillRate = (PowerTierGauge::MaxTier - Gauge.Charge()) / Max(deltaTime, _config.FtueFillSeconds);
        AddCharge(_ftueFillRate * deltaTime, PowerChargeSource::Ftue);
        if (!Gauge.IsFull()) return;
    }
    IsFtueFillDone = true;
}

void PowerTiersSession::OnCoinsCollected(int count) {
    if (count <= 0) return;
    AddCharge(_config.CoinCharge * float(count), PowerChargeSource::Coins);
    AddCharge(Stats.Get(PowerCardEffect::ChargePerCoin) * float(count), PowerChargeSource::Cards);
}

void PowerTiersSession::OnKnockOut() {
    AddCharge(_config.KnockOutCharge, PowerChargeSource::KnockOuts);
    AddCharge(Stats.Get(PowerCardEffect::ChargeOnKnockOut), PowerChargeSource::Cards);
}

// Sharks.

void PowerTiersSession::OnSharkActivated() {
    // With cards a shark counts from its activation, so a cancelled one stays counted; with
    // upgrades OnSharkStarted counts it.
    if (!IsSharkUpgradesMode) ++SharkCount;
    _sharkExtension = 0;
    Gauge.SetCharge(0);
}

void PowerTiersSession::OnSharkStarted() {
    if (IsSharkUpgradesMode) ++SharkCount;
}

float PowerTiersSession::OnSharkKill() {
    ++SharkKills;
    // With a maximum of 5 seconds and 4.5 used, a card worth 1 adds 0.5, and later kills add 0
    // until the next activation.
    const float seconds =
        Min(Stats.Get(PowerCardEffect::SharkKillExtend), Max(0, _config.SharkMaxExtension - _sharkExtension));
    _sharkExtension += seconds;
    return seconds;
}

void PowerTiersSession::OnSharkEndedNormally() {
    // The card sets a floor: at 1, a gauge of 0.4 rises to 1 and books 0.6, while one of 1.2
    // stays. This skips AddCharge, so the upgrade bonus doesn't apply.
    const float afterglow = Stats.Get(PowerCardEffect::SharkAfterglow);
    if (afterglow <= Gauge.Charge()) return;
    _chargeBySource[size_t(PowerChargeSource::Cards)] += afterglow - Gauge.Charge();
    Gauge.SetCharge(afterglow);
}

// What the rider gets.

float PowerTiersSession::SpeedBonus() const {
    // Each tier checks its own unlock; at tier 2 with both unlocked the two sums add up.
    return (IsSpeedTier() ? _config.Tier1SpeedBonus + Stats.Get(PowerCardEffect::Tier1Speed) : 0) +
           (IsFlyingTier() ? _config.Tier2SpeedBonus + Stats.Get(PowerCardEffect::Tier2Speed) : 0);
}

float PowerTiersSession::BoostMultiplier() const {
    return IsSpeedTier() ? 1 + Stats.Get(PowerCardEffect::Tier1Boost) : 1;
}
float PowerTiersSession::MagnetRadius() const { return IsSpeedTier() ? Stats.Get(PowerCardEffect::Tier1Magnet) : 0; }

float PowerTiersSession::LaunchMultiplier() const {
    return IsFlyingTier() ? 1 + _config.Tier2FlySpeedBonus + Stats.Get(PowerCardEffect::Tier2FlySpeed) : 1;
}

float PowerTiersSession::SharkSpeedBonus() const { return Stats.Get(PowerCardEffect::SharkSpeed) + _sharkUpgradeSpeed; }

float PowerTiersSession::SharkDuration() const {
    return _config.SharkBaseDuration + Stats.Get(PowerCardEffect::SharkDuration) + _sharkUpgradeDuration;
}

bool PowerTiersSession::IsSharkAuto() const {
    return IsSharkUpgradesMode || PowerTiersDebug::ResolveSharkAuto(_config.SharkAutoActivate);
}

float PowerTiersSession::GetTierSeconds(int tier) const {
    return tier >= 1 && tier <= PowerTierGauge::MaxTier ? _tierSeconds[size_t(tier - 1)] : 0;
}

}  // namespace flumeway
