/*
 * Puts the race records' members into their field tables and turns raw settings into values that a
 * race can use. The getters are const and keep no state, so their order does not matter. Lists end
 * in different ways: profile shares repeat their last entry, early races fall back to an unchanged
 * track and no start position, and speeds simply stop being capped. Of the getters here, only
 * TryGetMaxSpeedForCup asks whether its feature is on; the others answer either way, so that
 * question stays with the caller.
 */
#include "game/foundation/records/RaceRecords.h"

#include "engine/core/Log.h"
#include "engine/core/Maths.h"

namespace flumeway {

// The members are named one by one, so a member that is added or renamed in the header needs the
// same change here. Static bounds such as MinAlpha are not listed.
FIELDS(FairRubberbandingRemoteConfig, IsEnabled, FirstTimeAppearance, DefaultProfileForFirstXCups,
       PassiveProfileDistribution, NeutralProfileDistribution, CompetitiveProfileDistribution,
       AggressiveProfileDistribution)
FIELDS(SmartBotsRemoteConfig, IsEnabled, FirstTimeAppearance, OnboardingCups, OnboardingPassiveProfileDistribution,
       OnboardingNeutralProfileDistribution, OnboardingCompetitiveProfileDistribution,
       OnboardingAggressiveProfileDistribution, PassiveProfileDistribution, NeutralProfileDistribution,
       CompetitiveProfileDistribution, AggressiveProfileDistribution, BotsReviveDuration, ClusterSpreadMin,
       ClusterSpreadMax, ClusterConvergeGain, VisibleClusterCap, RivalLastPartProgressPercent, RivalTargetLead,
       RivalDecelerationSpeed, WeakRivalMaxCup, WeakRivalPaceOffset, RivalPaceOffset, TrailTriggerFlightSeconds,
       TrailKillDistance, AdaptiveRivalEnabled, AdaptiveRivalWindow, AdaptiveRivalHotWins, AdaptiveRivalHotPaceOffset,
       AdaptiveRivalColdPaceOffset, StreakChaserEnabled, StreakChaserWins, StreakChaserProgressPercent,
       StreakChaserCatchUpSpeed, StreakChaserTargetLead, StreakChaserWinsPerExtraChaser, StreakChaserMaxChasers,
       StreakChaserMaxPerRace, StreakChaserArrivalInterval, StreakChaserSpacing, StreakChaserAnyPosition,
       StreakChaserBumpChance, StreakChaserKillChance, StreakChaserBumpForceMultiplier)
FIELDS(EarlyRaceEaseRemoteConfig, IsEnabled, FirstTimeAppearance, TargetRaceNumbers, SceneLengthMultipliers,
       PlayerStartPositionsByRace)
FIELDS(CuratedLevelSeedsRemoteConfig, isEnabled, firstTimeAppearance, seedsPerRace, armNumberToUse)
FIELDS(WideTubeRemoteConfig, IsEnabled, FirstTimeAppearance, TubeWidthMultiplier, TubeHeightMultiplier,
       CameraFOVMultiplier, JumpMultiplier, SlideWidthScaleX, ScaleLateralPlacement)
FIELDS(StartBoostRemoteConfiguration, IsEnabled, FirstTimeAppearance, UseBurnOutBrake, MinStartBoostValue, BurnOutValue,
       BrakeDuration)
FIELDS(LevelMechanicsRemoteConfig, IsEnabled, FirstTimeAppearance, FirstCupsWithoutMechanics, JsonConfig,
       DifferentMechanicsEveryRound)
FIELDS(SpeedCapRemoteConfig, IsEnabled, FirstTimeAppearance, MaxSpeed, IncreasePercentageVelocity)
FIELDS(TransparentClosedTubeRemoteConfig, isEnabled, fromLevel, closedTubeAlpha)
FIELDS(NewFTUERemoteConfig, IsEnabled, DirectRaceStart, FirstTimeAppearance, FreeReviveRaceCount, AutoReviveEnabled,
       DeathPauseDuration, SaveProgressPerRace, PoolSizeMultiplier, sunsetSkyboxAddress, nightSkyboxAddress)
FIELDS(PlayAgainModeRemoteConfig, IsEnabled, FirstTimeAppearance, ShowLeagues, PlayAgainMode)

namespace {

// With {0.4, 0.25, 0.1}, race 0 gets 0.4 and race 5 gets 0.1. The empty case must come first,
// because size() - 1 would wrap around. A negative race would turn into a huge index and take the
// last entry, so both callers refuse it beforehand.
float ShareOf(const std::vector<float>& shares, int race) {
    return shares.empty() ? 0 : shares[std::min(size_t(race), shares.size() - 1)];
}

}  // namespace

std::optional<ProfileShares> FairRubberbandingRemoteConfig::GetProfileDistributionForRace(int cup, int race) const {
    if (cup < 0 || race < 0) return std::nullopt;
    // The bound is inclusive: by default cups 0 and 1 are neutral, and the lists count from cup 2.
    // Shares that are not named stay 0.
    if (cup <= DefaultProfileForFirstXCups) return ProfileShares{.neutral = 1};
    return ProfileShares{ShareOf(PassiveProfileDistribution, race), ShareOf(NeutralProfileDistribution, race),
                         ShareOf(CompetitiveProfileDistribution, race), ShareOf(AggressiveProfileDistribution, race)};
}

std::optional<ProfileShares> SmartBotsRemoteConfig::GetProfileDistributionForRace(int cup, int race) const {
    if (cup < 0 || race < 0) return std::nullopt;
    if (IsOnboardingCup(cup))
        return ProfileShares{ShareOf(OnboardingPassiveProfileDistribution, race),
                             ShareOf(OnboardingNeutralProfileDistribution, race),
                             ShareOf(OnboardingCompetitiveProfileDistribution, race),
                             ShareOf(OnboardingAggressiveProfileDistribution, race)};
    return ProfileShares{ShareOf(PassiveProfileDistribution, race), ShareOf(NeutralProfileDistribution, race),
                         ShareOf(CompetitiveProfileDistribution, race), ShareOf(AggressiveProfileDistribution, race)};
}

// The place found here is the index into the two other lists, so all three must be edited
// together. A race number that is listed twice uses its first place.
int EarlyRaceEaseRemoteConfig::GetTargetRaceIndex(int raceNumber) const {
    const auto found = std::ranges::find(TargetRaceNumbers, raceNumber);
    return found == TargetRaceNumbers.end() ? -1 : int(found - TargetRaceNumbers.begin());
}
float EarlyRaceEaseRemoteConfig::GetSceneLengthMultiplierForRace(int raceNumber) const {
    constexpr float Least = 0.1f, Most = 4;                       // a track of a hundred lengths would never be laid
    const size_t index = size_t(GetTargetRaceIndex(raceNumber));  // -1: beyond every list
    if (index >= SceneLengthMultipliers.size()) return 1;
    const float multiplier = SceneLengthMultipliers[index];
    // Too small a value is raised, too large a one is dropped: 0.05 becomes 0.1, but 5 is logged
    // and gives 1. NaN fails this comparison and takes the same way as 5.
    if (multiplier <= Most) return std::max(Least, multiplier);
    engine::Log::Error("SceneLengthMultipliers: {0} for race {1} is more than {2}; it keeps its length", multiplier,
                       raceNumber, Most);
    return 1;
}
int EarlyRaceEaseRemoteConfig::GetPlayerStartPositionForRace(int raceNumber, int totalPlayers) const {
    const size_t index = size_t(GetTargetRaceIndex(raceNumber));  // -1: beyond every list
    if (index >= PlayerStartPositionsByRace.size() || PlayerStartPositionsByRace[index] < 1) return 0;
    // A place behind the last player becomes the last place: 10 among 8 players gives 8.
    return std::min(PlayerStartPositionsByRace[index], totalPlayers);
}

float WideTubeRemoteConfig::GetSlideWidthScaleX() const {
    return std::isfinite(SlideWidthScaleX) ? engine::Clamp(SlideWidthScaleX, MinSlideWidthScaleX, MaxSlideWidthScaleX)
                                           : 1;
}
float WideTubeRemoteConfig::ScaleAngleWithSlideWidth(float baseDegrees) const {
    // Only the upper end is held: with the default width of 1.5, 40 degrees become 60, and 60 stop
    // at 85 instead of reaching 90.
    return std::min(GetEffectiveSlideWidthMultiplier() * baseDegrees, MaxScaledAngleDegrees);
}
float WideTubeRemoteConfig::GetLateralPlacementScale() const {
    // A slide narrowed to 0.5 still places things at 0.75. The upper end needs no check here, as
    // GetSlideWidthScaleX already stops at 3.
    return ScaleLateralPlacement ? std::max(GetSlideWidthScaleX(), MinLateralPlacementScale) : 1;
}

bool SpeedCapRemoteConfig::TryGetMaxSpeedForCup(int cupNumber, float& maxSpeed) const {
    // Set before any check, so that a caller who ignores the result still holds a usable limit.
    maxSpeed = engine::Infinity;
    // Cups count from 1: by default cup 3 gets 30 and cup 4 has no cap. Cup 0 would pass the size
    // check and then wrap around in the index below.
    if (!IsFeatureEnabled() || cupNumber < 1 || size_t(cupNumber) > MaxSpeed.size()) return false;
    maxSpeed = MaxSpeed[size_t(cupNumber) - 1];
    return true;
}

float TransparentClosedTubeRemoteConfig::GetClosedTubeAlpha() const {
    return std::isfinite(closedTubeAlpha) ? engine::Clamp(closedTubeAlpha, MinAlpha, MaxAlpha) : 1;
}

std::string NewFTUERemoteConfig::GetSunsetSkyboxAddress() const {
    return sunsetSkyboxAddress.empty() ? DEFAULT_SUNSET_SKYBOX_ADDRESS : sunsetSkyboxAddress;
}
std::string NewFTUERemoteConfig::GetNightSkyboxAddress() const {
    return nightSkyboxAddress.empty() ? DEFAULT_NIGHT_SKYBOX_ADDRESS : nightSkyboxAddress;
}
float NewFTUERemoteConfig::GetPoolSizeMultiplier(int cupNumber) const {
    // Only cup 1 is scaled: a setting of 5 gives 3 there and 1 in cup 2.
    return cupNumber == PoolSizeCupNumber
               ? engine::Clamp(PoolSizeMultiplier, MinPoolSizeMultiplier, MaxPoolSizeMultiplier)
               : 1;
}

}  // namespace flumeway
