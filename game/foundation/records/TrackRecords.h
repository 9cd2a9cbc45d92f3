// What steers how a race's track is laid: its lanes, braids and the collectables above it.
#pragma once

#include "game/foundation/Feature.h"

namespace flumeway {

struct LevelGenerationRemoteConfig : FeatureRecord<LevelGenerationRemoteConfig> {
    static constexpr uint32_t LaneRollSalt = 731842;

    bool isEnabled = false;
    int FirstTimeAppearance = 0;
    bool patternsEnabled = true;  // else a slide is chosen tube by tube
    int laneCount = 1;            // 1 or less: no racing lanes
    float laneChance = 1;         // that a race gets lanes, when no interval is set
    int laneRaceInterval = 0;     // above 0: every race whose number is a multiple gets lanes
    bool poolForwardEnabled = false;
    float minStartFinishDistance = 0;
    bool downwardOnlyEnabled = false;
    float flyingGravityRamp = 0;

    int GetLaneCount() const;
    bool IsLaneIntervalRace(int raceNumber) const;
    bool RollsLanes(uint32_t levelSeed, int installSalt) const;
    static const engine::FieldTable& Fields();
};

struct CustomCupLevelsRemoteConfig : FeatureRecord<CustomCupLevelsRemoteConfig> {
    bool isEnabled = false;
    int firstTimeAppearance = 0;
    static const engine::FieldTable& Fields();
};

struct BraidedLanesRemoteConfig : FeatureRecord<BraidedLanesRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 2;
    // By index: a race's number, its braids (alternatives divided by a bar), where the braid starts.
    std::vector<int> RaceTableRaces{2, 3};
    std::vector<std::string> RaceTableBraidIds{"BR_Parallel|BR_WaveSync", "BR_Slalom|BR_Breathe"};
    std::vector<float> RaceTableStartFractions{-1, 0.3f};
    std::string IntroSplitIds = "BR_Split_Fan";
    std::string IntroMergeIds = "BR_Merge_Funnel";
    int Race2InsertAfter = 22;
    bool MultiLaneEnabled = false;
    int MultiLaneFromRace = 4;
    float MultiLaneChance = 0.5f;
    int MultiLaneMinSegments = 2;
    int MultiLaneMaxSegments = 4;
    int MultiLaneMaxSections = 6;
    std::string MultiLaneLinkTubes = "Tube smooth l|Tube smooth r|Tube smooth forward l|Tube smooth forward r";
    float MinStartFraction = 0.4f;
    float MaxStartFraction = 0.6f;
    float MinStartFloor = 0.15f;
    int MinSegments = 3;
    int MaxSegments = 5;
    float MaxSectionFraction = 0.35f;
    float EndMarginLength = 150;
    bool AllowCrossings = true;
    float SideRollThresholdDeg = 25;  // a rider rolled further than this takes a side slot
    float BotWeightLeft = 1;
    float BotWeightCentre = 1;
    float BotWeightRight = 1;
    bool CoinsOnStrands = false;
    bool ObstaclesOnStrands = false;
    static const engine::FieldTable& Fields();
};

struct DownhillBraidsRemoteConfig : FeatureRecord<DownhillBraidsRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    int LevelOrder = 0;  // which authored order of designs the races follow
    static const engine::FieldTable& Fields();
};

struct IntertwinedLanesRemoteConfig : FeatureRecord<IntertwinedLanesRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 7;
    int RaceInterval = 3;
    float RaceChance = 1;
    int MaxSections = 6;
    float InterchangeChance = 0.6f;
    bool MultiCrossingsEnabled = true;
    bool LaneEndingsEnabled = true;
    bool PerksEnabled = true;
    float ForkChance = 0.3f;
    float MinStretchLength = 120;
    float MaxStretchLength = 330;
    float MaxLaneGradeDeg = 55;
    float LaneTargetSlope = 0.5f;
    float ExtraLengthShare = 0.5f;
    bool ObstaclesOnLanes = true;
    int HazardObstacleMultiplier = 2;
    float BotBoostLaneChance = 0.5f;
    float BotWeightLeft = 1;
    float BotWeightCentre = 1;
    float BotWeightRight = 1;
    float SideRollThresholdDeg = 25;
    float EndMarginLength = 150;
    bool CoinsOnStrands = false;
    static const engine::FieldTable& Fields();
};

struct FlyingCollectiblesRemoteConfig : FeatureRecord<FlyingCollectiblesRemoteConfig> {
    static constexpr int DEFAULT_SHAPE_SIZE = 45;

    bool IsEnabled = false;
    int MinQuantityPerRace = 1;
    int MaxQuantityPerRace = 5;
    int MaxCoinsPerLevel = 50;
    int MaxGemsPerLevel = 1;
    bool BonusRaceCoinsEnabled = true;  // coins for knock-outs, landings and long flights
    std::string AirItemsJson;           // what may hang along a route; empty: nothing
    bool ShapeRoutesEnabled = false;
    int ShapeSize = DEFAULT_SHAPE_SIZE;
    int FirstTimeAppearance = 0;
    int ShapeFirstTimeAppearance = 0;

    int GetClampedMinQuantity() const;
    int GetClampedMaxQuantity() const;
    int GetCoinCap() const;
    int GetGemCap() const;
    int GetShapeSize() const;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
