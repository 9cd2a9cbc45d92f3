/*
 * Runs the power tiers of a race and keeps the progress between races. BeginRace() checks the
 * gates, builds a session and arms the start charges. Race events then feed the session through
 * Charge(), while Tick() advances it and copies its speed, launch, bump and magnet values onto the
 * rider. A full tier gauge fills the power-up gauge, which starts the shark. EndRace() takes the
 * effects off the rider but keeps the session until the next BeginRace(), so _isRaceOver tells a
 * finished race from a running one.
 */
#include "game/features/powertiers/PowerTiersRuntime.h"

#include "engine/core/Profiler.h"
#include "engine/space/Collider.h"
#include "game/features/powertiers/cards/PowerCardCatalogValidator.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/effects/PowerUpMagnetCollider.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/features/powerups/rider/PlayerShark.h"
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerTiersRuntime, catalog, magnetColliderPrefab, sharkCrownPrefab, sharkSparklesPrefab, sharkStickerSprite,
       sharkStickerSpeedSprite, sharkStickerMegaSprite)

std::string_view PowerTiersGate::GetSkipReason(bool isGaugeConfigured, bool isGaugeActive, bool isNormalMode) {
    // The first failing check gives the reason: a race in another mode reports that, even if the
    // gauge is inactive too. An empty reason lets the tiers run.
    if (!isGaugeConfigured) return PowerTiersSkipReasons::GaugeOff;
    if (!isNormalMode) return PowerTiersSkipReasons::NotNormalMode;
    return isGaugeActive ? PowerTiersSkipReasons::None : PowerTiersSkipReasons::BeforeFirstAppearance;
}

const PowerTiersRemoteConfig& PowerTiersRuntime::Config() {
    return FeatureManager::Configuration().PowerTiers.Config();
}
bool PowerTiersRuntime::IsCohortEnabled() {
    // HasConfiguration() must come first, since Config() reads from the configuration.
    return FeatureManager::HasConfiguration() && PowerTiersDebug::ResolveEnabled(Config().IsEnabled);
}
bool PowerTiersRuntime::IsPowerLevelEnabled() { return IsCohortEnabled() && PowerUpsManager::IsGaugeAbConfigured(); }
bool PowerTiersRuntime::IsSharkUpgradesEnabled() {
    return IsPowerLevelEnabled() && PowerTiersDebug::ResolveSharkUpgrades(Config().SharkUpgradesEnabled);
}

PowerTiersSession* PowerTiersRuntime::ActiveSession() {
    const Ref<PowerTiersRuntime> runtime = Registered();
    // The session stays owned by the runtime and is destroyed by the next BeginRace(), so callers
    // should not keep this pointer.
    return runtime && !runtime->_isRaceOver ? runtime->Session() : nullptr;
}

// It listens for good; outside a race with tiers the handlers do nothing.
void PowerTiersRuntime::OnStart() {
    EventBus::OnCountDownStart.AddOwned(this, [this] {
        // Cleared at the countdown, set by a successful start boost and taken over by BeginRace().
        // Listening already begins here, because the boost can come before there is a session.
        _hadPerfectStart = false;
        ListenToPlayer();
    });
    EventBus::OnBoosterPick.AddOwned(this, [this] {
        if (IsRaceActive() && PlayerController::Rider()->IsOnTube()) Charge(&PowerTiersSession::OnSpeedPad);
    });
    EventBus::OnLongFly.AddOwned(this, [this] { Charge(&PowerTiersSession::OnLongFlight); });
    EventBus::OnPlayerKill.Add(this, &PowerTiersRuntime::OnPlayerKill);
    EventBus::OnFinishJumpStart.AddOwned(this, [this] { _isFinishJump = true; });
    EventBus::OnEnterPool.Add(this, &PowerTiersRuntime::EndRace);
    EventBus::OnGameCompleted.Add(this, &PowerTiersRuntime::EndRace);
    EventBus::OnBackButtonClicked.Add(this, &PowerTiersRuntime::EndRace);
    RaceDeterminism::StepStarted().AddOwned(this, [this] {
        if (IsRaceActive()) _botShark.OnRaceStep(_isFinishJump);
    });
}

void PowerTiersRuntime::ListenToPlayer() {
    PlayerController& player = *PlayerController::Instance();
    // Both the countdown and BeginRace() call this. Remembering the rider keeps the second call
    // from adding the handlers again, which would count each coin twice.
    if (std::exchange(_listenedRider, player.characterController) == player.characterController) return;
    _listenedRider->StartBoostSucceed.AddOwned(this, [this] { _hadPerfectStart = true; });
    player.OnPerfectLanding.AddOwned(this, [this] { Charge(&PowerTiersSession::OnPerfectLanding); });
    player.CoinCollected.AddOwned(this, [this](int count) {
        if (CanCharge()) _session->OnCoinsCollected(count);
    });
    PlayerShark::Instance()->SharkPowerUpTimerEnded.AddOwned(this, [this] {
        if (IsRaceActive()) _session->OnSharkEndedNormally();
    });
}

// Start and end.

void PowerTiersRuntime::BeginRace() {
    // A session left from the last race means its effects may still be on the rider, so they are
    // reset before it is dropped. Resetting them again after EndRace() changes nothing.
    if (_session) EndRaceEffects();
    _session.reset();
    _skipReason = PowerTiersSkipReasons::None;
    _isRaceOver = _isFinishJump = _isSharkTutorialCompleted = false;
    _isPerfectStartPending = std::exchange(_hadPerfectStart, false);
    // Without the cohort the reason stays None, so None alone does not mean that a session exists.
    if (!IsCohortEnabled()) return;
    _skipReason =
        PowerTiersGate::GetSkipReason(PowerUpsManager::IsGaugeAbConfigured(),
                                      PowerUpsManager::IsGaugeActivationEnabled(), LevelManager::IsNormalMode());
    if (!_skipReason.empty()) return;

    CreateSession();
    DressPlayerShark(_session->sharkForm);
    // Added before the first Tick(), so that a tier reached by the start charge is also passed on.
    _session->Gauge.OnTierChanged.Add(this, &PowerTiersRuntime::OnTierChanged);
    // The start charge waits for the first Tick() after the game has started. _wasOnTube begins as
    // true, so a rider who starts on the tube causes no change of launch.
    _isStartChargePending = _wasOnTube = true;
    _botShark.Plan();
    SaveProgress();
    ListenToPlayer();
}

void PowerTiersRuntime::CreateSession() {
    // Without shark upgrades, the learned cards supply both the stats and the unlocks. With them,
    // the session gets no card stats and only the shark tier, so its gauge stays at tier 0 until
    // it is full, and the bonuses come from the upgrades instead.
    if (!IsSharkUpgradesEnabled()) {
        const LearnedCardIds& learned = Progress().LearnedCards();
        const PowerTierUnlocks unlocks =
            PowerTierUnlockCards::GetRaceUnlocks(Progress().Level(), PowerLevelShop::UnlockLevels(), learned);
        _session = std::make_unique<PowerTiersSession>(Config(), PowerStats::Compute(learned, CatalogData()), unlocks);
        return;
    }
    const SharkUpgradeProgress upgrades = SharkUpgrades();
    const int level = SharkLevels().GetLevel(upgrades.TotalUpgrades());
    _session = std::make_unique<PowerTiersSession>(Config(), PowerStats::None, PowerTierUnlocks::SharkOnly);
    _session->SetSharkUpgrades(upgrades.DurationBonus(), upgrades.SpeedBonus(), upgrades.ChargeBonus());
    _session->SetSharkLevel(level, SharkLevels().GetForm(level));
}

void PowerTiersRuntime::DressPlayerShark(SharkForm form) {
    const bool isDressed = form != SharkForm::Starter;
    // The exchange always records the new state. Starter after Mega still applies the visual, to
    // take the old dress off; Starter after Starter skips the work.
    if (std::exchange(_isSharkFormDressed, isDressed) || isDressed)
        SharkFormVisual::Apply(*PlayerShark::Instance()->m_sharkVisualsPowerUp, form, SharkRegalia());
}

void PowerTiersRuntime::EndRace() {
    if (!IsRaceActive()) return;
    _isRaceOver = true;
    EndRaceEffects();
    SaveProgress();
}

void PowerTiersRuntime::EndRaceEffects() {
    CharController& rider = *PlayerController::Rider();
    _botShark.EndBotShark();
    // A radius of 0 switches off an existing magnet and does not create one.
    UpdateMagnet(rider, 0);
    PlayerShark::Instance()->SharkPowerUpSizeMultiplier = 1;
    rider.SetPowerTierSpeed(0, 0, 1);
    rider.PowerTierBotsIgnoreSpeed = rider.PowerTierWinsBumps = false;
    rider.PowerTierLaunchMultiplier = 1;
}

// Each step.

void PowerTiersRuntime::OnPhysicsStep() {
    // Either this or OnFrame() ticks, depending on RaceDeterminism, so the session does not
    // advance twice for the same time.
    if (RaceDeterminism::IsActive()) Tick();
}

void PowerTiersRuntime::OnFrame() {
    if (!RaceDeterminism::IsActive()) Tick();
}

bool PowerTiersRuntime::CanCharge() const {
    return IsRaceActive() && !_isFinishJump && PowerUpsManager::Instance()->CanChargeGauge();
}
bool PowerTiersRuntime::IsRacing() const { return !_isFinishJump && PlayerController::Rider()->CharacterAlive(); }

void PowerTiersRuntime::Charge(void (PowerTiersSession::*gain)()) {
    // The session is touched only once CanCharge() has passed, so event handlers may call this at
    // any time.
    if (CanCharge()) (*_session.*gain)();
}

void PowerTiersRuntime::Tick() {
    if (!IsRaceActive() || !GameManager::GameStarted()) return;
    static ProfilerMarker TickMarker("PowerTiers.Tick");
    const ProfilerMarker::Scope scope(TickMarker);
    PowerTiersSession& race = *_session;
    CharController& rider = *PlayerController::Rider();
    if (std::exchange(_isStartChargePending, false)) race.ApplyStartCharge();
    // The flag is cleared even if charging is not allowed at this moment; the bonus is then lost,
    // not postponed. The start charge above does not ask CanCharge() at all.
    if (std::exchange(_isPerfectStartPending, false)) Charge(&PowerTiersSession::OnPerfectStart);

    const bool isSliding = IsRacing() && rider.IsOnTube();
    const PowerTiersTickInput input{.DeltaTime = RaceDeterminism::DeltaTime(),
                                    .CanCharge = CanCharge(),
                                    .IsAirborne = rider.CharacterAlive() && !rider.IsOnTube() &&
                                                  rider.GetCharacterStatus() != CharacterStatus::InSlingshot,
                                    .IsTier2OnSlide = isSliding && race.IsFlyingTier() && !rider.SharkModeEnabled(),
                                    .IsFirst = IsRacing() && PlayerController::Instance()->CurrentRacePosition == 0};
    race.Tick(input);
    // The extra fill for beginners stops for good once the first shark is saved as done.
    if (input.CanCharge && !Progress().Data.FirstSharkDone) race.TickFtueFill(RaceDeterminism::Time(), input.DeltaTime);

    // This repeats on each tick while the tier gauge is full, so a shark held back by a ramp or by
    // being off the tube gets another try on the next tick.
    if (race.Gauge.IsFull()) {
        PowerUpGauge& gauge = PowerUpsManager::Instance()->Gauge;
        gauge.Configure(PowerUpsManager::Config().GaugePointsToFill);
        gauge.AddPoints(gauge.PointsToFill());
        if (isSliding && race.IsSharkAuto() && IsClearForSharkModeStart(rider)) FireAutoShark();
    }

    UpdateLaunch(rider);
    ApplySpeed(rider);
    rider.PowerTierBotsIgnoreSpeed = race.BotsIgnoreTierSpeed();
    rider.PowerTierWinsBumps = input.IsTier2OnSlide && race.HasTier2Bump();
    UpdateMagnet(rider, IsRacing() ? race.MagnetRadius() : 0);
}

void PowerTiersRuntime::ApplySpeed(CharController& rider) {
    const bool isRacing = IsRacing();
    // The shark's bonus depends on the shark alone, so it lasts through the finish jump, where the
    // tier's speed and boost fall back to 0 and 1.
    const float shark = PlayerShark::Instance()->IsSharkPowerUpActive() ? _session->SharkSpeedBonus() : 0;
    rider.SetPowerTierSpeed(isRacing ? _session->SpeedBonus() : 0, shark, isRacing ? _session->BoostMultiplier() : 1);
}

// A flight keeps the tier that it began with.
void PowerTiersRuntime::UpdateLaunch(CharController& rider) {
    // The exchange returns the old state, so _wasOnTube already holds the new one below: true is a
    // landing and resets the multiplier, false is a take-off and fixes it for the flight.
    if (std::exchange(_wasOnTube, rider.IsOnTube()) != rider.IsOnTube())
        rider.PowerTierLaunchMultiplier = _wasOnTube ? 1 : _session->LaunchMultiplier();
}

void PowerTiersRuntime::UpdateMagnet(CharController& rider, float radius) {
    // Made at the first radius above 0 and then reused; later calls only resize it or switch it on
    // and off.
    if (!_magnet && radius > 0) {
        _magnet = &CopyOf(*magnetColliderPrefab, rider.CharVisualContainer.Get());
        _magnet->CoinsOnly = true;
    }
    if (!_magnet) return;
    // The size is a full edge, so a radius of 3 makes a box 6 wide.
    if (radius > 0) _magnet->GetComponent<BoxCollider>()->SetSize(Vector3::One() * (2 * radius));
    _magnet->Owner().SetActive(radius > 0);
}

void PowerTiersRuntime::OnTierChanged(int previous, int tier) {
    TierChanged.Raise(previous, tier);
    // Applied at once, so the new speed does not wait for the next tick.
    if (IsRaceActive()) ApplySpeed(*PlayerController::Rider());
}

// The shark.

// No ramp may come during its intro.
bool PowerTiersRuntime::IsClearForSharkModeStart(const CharController& rider) const {
    // A negative intro time counts as 0, but the margin remains. If both come to 2 seconds at a
    // speed of 15, the next 30 units must be free of ramps. Races without shark upgrades skip this
    // check.
    const float seconds = Max(0, Config().SharkModeIntroSeconds) + SharkStartRampMarginSeconds;
    return !_session->IsSharkUpgradesMode ||
           !rider.pathFollower->IsLaunchRampWithin(seconds * rider.GetCurrentTotalSpeed());
}

void PowerTiersRuntime::FireAutoShark() {
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    const Ref<PowerUpView> view = PowerUpView::Registered();
    const bool needsTutorial =
        _session->IsSharkUpgradesMode && !Progress().Data.SharkTutorialDone && !_isSharkTutorialCompleted;
    if (view && needsTutorial && powers.CanActivateGaugePowerUp()) {
        // The tutorial activates the shark when it is done, so until then the ticks must not fire
        // it. If it cannot start, the code falls through and activates the shark without it.
        if (view->IsSharkTutorialActive()) return;
        if (view->TryStartSharkTutorial([self = Ref(this)] { self->OnSharkTutorialDone(); }))
            return _session->OnSharkTutorialShown();
    }
    powers.TryActivateGaugePowerUp();
}

void PowerTiersRuntime::OnSharkTutorialDone() {
    // This holds for the current race only and stops the tutorial from opening again before
    // OnSharkStarted() saves it as done.
    _isSharkTutorialCompleted = true;
    if (IsRaceActive()) PowerUpsManager::Instance()->TryActivateGaugePowerUp();
}

void PowerTiersRuntime::OnSharkActivated() {
    if (!IsRaceActive()) return;
    _sharkTriggerTime = RaceDeterminism::Time();
    _session->OnSharkActivated();
    // The exchange returns the old flag, so only the first shark causes a save. In races with
    // shark upgrades the flag is left to OnSharkStarted().
    if (!_session->IsSharkUpgradesMode && !std::exchange(Progress().Data.FirstSharkDone, true)) SaveProgress();
    PlayerShark::Instance()->SharkPowerUpSizeMultiplier = _session->SharkSizeMultiplier();
    _botShark.EndBotShark();
}

void PowerTiersRuntime::OnSharkStarted() {
    if (!IsSharkUpgradesRace()) return;
    _session->OnSharkStarted();
    PowerLevelSaveData& data = Progress().Data;
    if (data.FirstSharkDone && data.SharkTutorialDone) return;
    data.FirstSharkDone = data.SharkTutorialDone = true;
    SaveProgress();
}

void PowerTiersRuntime::OnSharkCancelled() {
    // Asks only for a session, not for an active race, so a cancellation after the end still
    // reaches it.
    if (_session && _session->IsSharkUpgradesMode) _session->OnSharkCancelled();
}

void PowerTiersRuntime::OnPlayerKill(int, Ref<CharController>) {
    if (!IsRaceActive()) return;
    PlayerShark& shark = *PlayerShark::Instance();
    // A knock-out charges the gauge only without an active shark; during one it lengthens the
    // shark instead, and listeners hear of it only if the extension was accepted.
    if (!shark.IsSharkPowerUpActive()) return Charge(&PowerTiersSession::OnKnockOut);
    if (const float seconds = _session->OnSharkKill(); shark.ExtendSharkPowerUp(seconds)) SharkExtended.Raise(seconds);
}

Ref<Sprite> PowerTiersRuntime::GetSharkSticker(SharkForm form) const {
    const Ref<Sprite> sticker = form == SharkForm::Mega    ? sharkStickerMegaSprite
                                : form == SharkForm::Speed ? sharkStickerSpeedSprite
                                                           : nullptr;
    // The plain sticker serves the other forms and also stands in where a form's own sprite is not
    // set.
    return sticker ? sticker : sharkStickerSprite;
}

// Between races.

PowerLevelProgress& PowerTiersRuntime::Progress() {
    // Loaded on first use and then kept. ResetProgress() destroys this object, so references to it
    // must not outlive that call.
    return _progress ? *_progress : _progress.emplace(PowerLevelStore::Load());
}

int PowerTiersRuntime::LevelsLeft() {
    return IsSharkUpgradesEnabled() ? SharkUpgrades().UpgradesLeft()
                                    : PowerLevelProgress::MaxLevel - Progress().Level();
}

void PowerTiersRuntime::SavePurchase() {
    // The save must come before the flush, or the flush would miss the purchase.
    SaveProgress();
    PlayerPrefsFlush::FlushNow();
}

void PowerTiersRuntime::ResetProgress() {
    PowerLevelStore::Clear();
    _progress.reset();
}

const PowerCardCatalogData& PowerTiersRuntime::CatalogData() {
    // Resolved once and cached, so the warning is logged at most once and a later change of the
    // config's JSON has no effect here.
    if (_catalogData) return *_catalogData;
    std::string warning;
    _catalogData = PowerCardCatalogSource::Resolve(Config().CardCatalogJson, catalog->data, warning);
    if (!warning.empty()) Log::Warning("[PowerTiers] {0}", warning);
    return *_catalogData;
}

void PowerTiersRuntime::RefreshPowersBadge() {
    const Ref<NavigationBar> bar = NavigationBar::Registered();
    if (!bar) return;
    // Each shop has its own rule for the badge: the old upgrades while power levels are off, then
    // the shark shop or the card offer.
    const bool canBuy = !IsPowerLevelEnabled()     ? PowerUpsManager::Instance()->CanBuyUpgrade()
                        : IsSharkUpgradesEnabled() ? _sharkShop.ShowBadge()
                                                   : _shop.GetOffer().ShowBadge();
    bar->SetNotificationActive<PowerUpsUIV2Screen>(canBuy && PowerUpsUIV2Screen::IsTabUnlocked());
}

}  // namespace flumeway
