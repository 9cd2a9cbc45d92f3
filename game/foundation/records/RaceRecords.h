// What steers a race's flow: its bots, its tubes' mechanics, its start and its first times.
#pragma once

#include "game/foundation/Feature.h"

#include <optional>

namespace flumeway {

// How the bots' profiles are mixed in a race.
struct ProfileShares {
    float passive = 0, neutral = 0, competitive = 0, aggressive = 0;
    bool operator==(const ProfileShares&) const = default;
};

struct FairRubberbandingRemoteConfig : FeatureRecord<FairRubberbandingRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    int DefaultProfileForFirstXCups = 1;  // up to this cup everybody is neutral
    // By race of a cup; a later race takes the last entry, so none may be empty.
    std::vector<float> PassiveProfileDistribution{0.4f, 0.25f, 0.1f};
    std::vector<float> NeutralProfileDistribution{0.3f, 0.25f, 0.2f};
    std::vector<float> CompetitiveProfileDistribution{0.2f, 0.25f, 0.3f};
    std::vector<float> AggressiveProfileDistribution{0.1f, 0.25f, 0.4f};

    std::optional<ProfileShares> GetProfileDistributionForRace(int cup, int race) const;  // none below 0
    static const engine::FieldTable& Fields();
};

struct SmartBotsRemoteConfig : FeatureRecord<SmartBotsRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    int OnboardingCups = 7;
    // Shares by race of a cup, as above.
    std::vector<float> OnboardingPassiveProfileDistribution{1.0f, 0.8f, 0.6f};
    std::vector<float> OnboardingNeutralProfileDistribution{0, 0.2f, 0.2f};
    std::vector<float> OnboardingCompetitiveProfileDistribution{0, 0, 0.2f};
    std::vector<float> OnboardingAggressiveProfileDistribution{0, 0, 0};
    std::vector<float> PassiveProfileDistribution{0.6f, 0.4f, 0};
    std::vector<float> NeutralProfileDistribution{0.3f, 0.3f, 0.3f};
    std::vector<float> CompetitiveProfileDistribution{0.1f, 0.3f, 0.5f};
    std::vector<float> AggressiveProfileDistribution{0, 0, 0.2f};
    float BotsReviveDuration = 5;  // seconds
    // The bots that are kept in sight before the player: metres of lead, speed for each metre of error.
    float ClusterSpreadMin = 2;
    float ClusterSpreadMax = 22;
    float ClusterConvergeGain = 0.6f;
    int VisibleClusterCap = 5;
    // The rival of a race's last part. Progress in percent, leads in metres, paces in speed over the player's.
    float RivalLastPartProgressPercent = 70;
    float RivalTargetLead = 12;
    float RivalDecelerationSpeed = 4;
    int WeakRivalMaxCup = 1;
    float WeakRivalPaceOffset = -2;
    float RivalPaceOffset = 5;
    float TrailTriggerFlightSeconds = 2;
    float TrailKillDistance = 2.5f;
    bool AdaptiveRivalEnabled = false;
    int AdaptiveRivalWindow = 5;
    int AdaptiveRivalHotWins = 3;
    float AdaptiveRivalHotPaceOffset = 5;
    float AdaptiveRivalColdPaceOffset = 5;
    bool StreakChaserEnabled = false;
    int StreakChaserWins = 3;
    float StreakChaserProgressPercent = 50;
    float StreakChaserCatchUpSpeed = 8;
    float StreakChaserTargetLead = 4;
    int StreakChaserWinsPerExtraChaser = 1;
    int StreakChaserMaxChasers = 3;
    int StreakChaserMaxPerRace = 6;
    float StreakChaserArrivalInterval = 2;  // seconds
    float StreakChaserSpacing = 3;
    bool StreakChaserAnyPosition = true;  // they also come when the player is not first
    float StreakChaserBumpChance = 1;
    float StreakChaserKillChance = 0.7f;
    float StreakChaserBumpForceMultiplier = 1.5f;

    bool IsOnboardingCup(int cup) const { return OnboardingCups >= cup; }
    std::optional<ProfileShares> GetProfileDistributionForRace(int cup, int race) const;
    static const engine::FieldTable& Fields();
};

struct EarlyRaceEaseRemoteConfig : FeatureRecord<EarlyRaceEaseRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    std::vector<int> TargetRaceNumbers{1, 4};
    std::vector<float> SceneLengthMultipliers{1, 1};    // by place in the list above
    std::vector<int> PlayerStartPositionsByRace{0, 0};  // 0: none

    bool IsTargetRace(int raceNumber) const { return GetTargetRaceIndex(raceNumber) >= 0; }
    int GetTargetRaceIndex(int raceNumber) const;  // -1 where it is none
    float GetSceneLengthMultiplierForRace(int raceNumber) const;
    int GetPlayerStartPositionForRace(int raceNumber, int totalPlayers) const;
    static const engine::FieldTable& Fields();
};

struct CuratedLevelSeedsRemoteConfig : FeatureRecord<CuratedLevelSeedsRemoteConfig> {
    bool isEnabled = false;
    int firstTimeAppearance = 0;
    std::vector<std::string> seedsPerRace;
    int armNumberToUse = 1;  // which pool of seeds
    static const engine::FieldTable& Fields();
};

struct WideTubeRemoteConfig : FeatureRecord<WideTubeRemoteConfig> {
    static constexpr float MinSlideWidthScaleX = 0.5f;
    static constexpr float MaxSlideWidthScaleX = 3;
    static constexpr float MinWaterWidthScale = 0.5f;
    static constexpr float MaxWaterWidthScale = 2;
    static constexpr float MinLateralPlacementScale = 0.75f;
    static constexpr float MaxLateralPlacementScale = 3;
    static constexpr float MaxScaledAngleDegrees = 85;

    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    float TubeWidthMultiplier = 1.5f;
    float TubeHeightMultiplier = 1.3f;
    float CameraFOVMultiplier = 1.1f;
    float JumpMultiplier = 1.25f;
    float SlideWidthScaleX = 1;
    bool ScaleLateralPlacement = true;

    float GetSlideWidthScaleX() const;  // within its bounds; 1 for what is no number
    float GetEffectiveSlideWidthMultiplier() const { return TubeWidthMultiplier * GetSlideWidthScaleX(); }
    float ScaleAngleWithSlideWidth(float baseDegrees) const;
    float GetLateralPlacementScale() const;
    static const engine::FieldTable& Fields();
};

struct StartBoostRemoteConfiguration : FeatureRecord<StartBoostRemoteConfiguration> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    bool UseBurnOutBrake = false;
    float MinStartBoostValue = 1;  // seconds of holding for a boost
    float BurnOutValue = 2;        // seconds of holding that burn the start out
    float BrakeDuration = 0.5f;
    static const engine::FieldTable& Fields();
};

struct LevelMechanicsRemoteConfig : FeatureRecord<LevelMechanicsRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    int FirstCupsWithoutMechanics = 0;
    std::string JsonConfig;  // over the mechanics' data asset
    bool DifferentMechanicsEveryRound = true;
    static const engine::FieldTable& Fields();
};

struct SpeedCapRemoteConfig : FeatureRecord<SpeedCapRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    std::vector<float> MaxSpeed{25, 28, 30};  // by cup, from the first
    int IncreasePercentageVelocity = 0;

    bool TryGetMaxSpeedForCup(int cupNumber, float& maxSpeed) const;  // infinity and false where there is no cap
    static const engine::FieldTable& Fields();
};

struct TransparentClosedTubeRemoteConfig : FeatureRecord<TransparentClosedTubeRemoteConfig> {
    static constexpr float MinAlpha = 0.05f;
    static constexpr float MaxAlpha = 1;

    bool isEnabled = false;
    int fromLevel = 0;
    float closedTubeAlpha = 0.5f;

    int GetFirstTimeAppearanceValue() const override { return fromLevel; }
    float GetClosedTubeAlpha() const;
    static const engine::FieldTable& Fields();
};

// The first cup of a new player.
struct NewFTUERemoteConfig : FeatureRecord<NewFTUERemoteConfig> {
    static constexpr const char* DEFAULT_SUNSET_SKYBOX_ADDRESS = "Skybox_Blue_2_sunset";
    static constexpr const char* DEFAULT_NIGHT_SKYBOX_ADDRESS = "Skybox_Blue_2_night";
    static constexpr int PoolSizeCupNumber = 1;
    static constexpr float MinPoolSizeMultiplier = 0.5f;
    static constexpr float MaxPoolSizeMultiplier = 3;

    bool IsEnabled = false;
    bool DirectRaceStart = false;
    int FirstTimeAppearance = 0;
    int FreeReviveRaceCount = 1;
    bool AutoReviveEnabled = false;
    float DeathPauseDuration = 2;  // seconds
    bool SaveProgressPerRace = false;
    float PoolSizeMultiplier = 1;
    std::string sunsetSkyboxAddress = DEFAULT_SUNSET_SKYBOX_ADDRESS;
    std::string nightSkyboxAddress = DEFAULT_NIGHT_SKYBOX_ADDRESS;

    std::string GetSunsetSkyboxAddress() const;
    std::string GetNightSkyboxAddress() const;
    float GetPoolSizeMultiplier(int cupNumber) const;
    static const engine::FieldTable& Fields();
};

struct PlayAgainModeRemoteConfig : FeatureRecord<PlayAgainModeRemoteConfig> {
    enum class Mode { None = 0, Forced = 1, Optional = 2 };

    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    bool ShowLeagues = false;
    Mode PlayAgainMode = Mode::None;

    bool IsForced() const { return PlayAgainMode == Mode::Forced; }
    bool ShouldShowLeagues() const { return PlayAgainMode == Mode::Optional && ShowLeagues; }
    static const engine::FieldTable& Fields();
};
ENUM_NAMES(PlayAgainModeRemoteConfig::Mode, None, Forced, Optional)

}  // namespace flumeway
