// The gauge: what charges it, what it gives, and when it may be spent.
#include "game/features/powerups/PowerUpsManager.h"

#include "engine/data/Preferences.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

// Starts each race with an empty gauge and nothing pending. The tiers' race begins last, when the
// gauge is already clean.
void PowerUpsManager::OnRaceStartGauge() {
    Gauge.Configure(Config().GaugePointsToFill);
    Gauge.Reset();
    ClearGaugePendingPowerUp();
    // Removing the old subscription first keeps a second race start from counting every perfect
    // landing twice.
    UnsubscribePerfectLanding();
    if (IsGaugeActivationEnabled())
        Listen(PlayerController::Instance()->OnPerfectLanding, &PowerUpsManager::OnPerfectLandingGauge);
    PowerTiersRuntime::Instance()->BeginRace();
}

void PowerUpsManager::UnsubscribePerfectLanding() {
    if (const Ref<PlayerController> player = PlayerController::Registered())
        player->OnPerfectLanding.Remove(this, &PowerUpsManager::OnPerfectLandingGauge);
}

bool PowerUpsManager::IsAnyBoosterEffectActive(const PlayerController& player) const {
    // Any of these blocks both charging and spending the gauge. The flag for a collected power-up
    // covers the time before its effect runs, when the controllers still report nothing.
    return isPowerupCollected || isShieldOn || isFreezed || player.characterController->SharkModeEnabled() ||
           player.isGhost || player.isOnWave || IsAnyControllerEffectActive();
}

bool PowerUpsManager::CanChargeGauge() const {
    // The rider is tested before the player's instance is used, so a call without a rider just
    // returns false.
    const Ref<CharController> rider = PlayerController::Rider();
    return GameManager::GameStarted() && IsGaugeActivationEnabled() && LevelManager::IsNormalMode() && rider &&
           rider->CharacterAlive() && !IsAnyBoosterEffectActive(*PlayerController::Instance());
}

void PowerUpsManager::TryChargeGauge(int points) {
    // While a tiers race is active, points from landings, kills and long flights are dropped here.
    if (!CanChargeGauge() || PowerTiersRuntime::IsRaceActive()) return;
    if (GetUnlockedPowerUps().empty()) return;  // it would have nothing to give
    Gauge.Configure(Config().GaugePointsToFill);
    Gauge.AddPoints(points);
}

bool PowerUpsManager::CanActivateGaugePowerUp() const {
    const Ref<CharController> rider = PlayerController::Rider();
    // Unlike charging, spending does not ask for normal mode, but it is refused during the finish
    // jump.
    return Gauge.IsFull() && GameManager::GameStarted() && IsGaugeActivationEnabled() && rider &&
           rider->CharacterAlive() && !rider->isFinishJump() &&
           !IsAnyBoosterEffectActive(*PlayerController::Instance());
}

bool PowerUpsManager::TryGetGaugeFtuePowerUp(PowerUpType& type) {
    const std::vector<int>& sequence = Config().GaugeFtuePowerUpSequence;
    // The stored index counts the entries already given. With a sequence of two, 0 and 1 pick an
    // entry and 2 ends it. A negative value becomes huge as size_t and also fails the range test.
    // On false, type stays as it was.
    const size_t index = size_t(Preferences::GetInt(GaugeFtueSequenceIndexKey));
    if (index >= sequence.size() || !IsRealPowerUp(PowerUpType(sequence[index]))) return false;
    type = PowerUpType(sequence[index]);
    return true;
}

// Draws once and keeps the result until it is cleared, so what is shown beforehand is what
// activation gives. None is not kept: the next call tries again.
PowerUpType PowerUpsManager::EnsureGaugePendingPowerUp() {
    if (GaugePendingPowerUp != PowerUpType::None) return GaugePendingPowerUp;
    if (PowerTiersRuntime::IsRaceActive()) return GaugePendingPowerUp = PowerUpType::Shark;
    isGaugePendingFromFtueSequence = TryGetGaugeFtuePowerUp(GaugePendingPowerUp);
    // Drawing from the race's stream, not the general generator, keeps the choice part of the
    // deterministic race.
    if (!isGaugePendingFromFtueSequence) GaugePendingPowerUp = GetRandomPowerUpV2(RaceDeterminism::PowerUpStream);
    return GaugePendingPowerUp;
}

void PowerUpsManager::ClearGaugePendingPowerUp() {
    GaugePendingPowerUp = PowerUpType::None;
    isGaugePendingFromFtueSequence = false;
}

bool PowerUpsManager::TryActivateGaugePowerUp() {
    if (!CanActivateGaugePowerUp()) return false;
    const PowerUpType type = EnsureGaugePendingPowerUp();
    if (type == PowerUpType::None) return false;
    // The sequence moves on only when its power-up is really given, so one left unused at the end
    // of a race comes again in the next. This must precede the clearing, which resets the flag.
    if (isGaugePendingFromFtueSequence) {
        Preferences::SetInt(GaugeFtueSequenceIndexKey, Preferences::GetInt(GaugeFtueSequenceIndexKey) + 1);
        PlayerPrefsFlush::RequestFlush();
    }
    ClearGaugePendingPowerUp();
    // Pending type and points are gone before the rider is told, so nothing it sets off can spend
    // the same full gauge again.
    Gauge.Reset();
    PlayerController::Rider()->PowerUpTriggered(type);
    PowerTiersRuntime::Instance()->OnSharkActivated();
    return true;
}

}  // namespace flumeway
