#include "game/foundation/records/TrackRecords.h"

#include "engine/core/Log.h"
#include "game/foundation/SeededChance.h"

namespace flumeway {

FIELDS(LevelGenerationRemoteConfig, isEnabled, FirstTimeAppearance, patternsEnabled, laneCount, laneChance,
       laneRaceInterval, poolForwardEnabled, minStartFinishDistance, downwardOnlyEnabled, flyingGravityRamp)
FIELDS(CustomCupLevelsRemoteConfig, isEnabled, firstTimeAppearance)
FIELDS(BraidedLanesRemoteConfig, IsEnabled, FirstTimeAppearance, RaceTableRaces, RaceTableBraidIds,
       RaceTableStartFractions, IntroSplitIds, IntroMergeIds, Race2InsertAfter, MultiLaneEnabled, MultiLaneFromRace,
       MultiLaneChance, MultiLaneMinSegments, MultiLaneMaxSegments, MultiLaneMaxSections, MultiLaneLinkTubes,
       MinStartFraction, MaxStartFraction, MinStartFloor, MinSegments, MaxSegments, MaxSectionFraction, EndMarginLength,
       AllowCrossings, SideRollThresholdDeg, BotWeightLeft, BotWeightCentre, BotWeightRight, CoinsOnStrands,
       ObstaclesOnStrands)
FIELDS(DownhillBraidsRemoteConfig, IsEnabled, FirstTimeAppearance, LevelOrder)
FIELDS(IntertwinedLanesRemoteConfig, IsEnabled, FirstTimeAppearance, RaceInterval, RaceChance, MaxSections,
       InterchangeChance, MultiCrossingsEnabled, LaneEndingsEnabled, PerksEnabled, ForkChance, MinStretchLength,
       MaxStretchLength, MaxLaneGradeDeg, LaneTargetSlope, ExtraLengthShare, ObstaclesOnLanes, HazardObstacleMultiplier,
       BotBoostLaneChance, BotWeightLeft, BotWeightCentre, BotWeightRight, SideRollThresholdDeg, EndMarginLength,
       CoinsOnStrands)
FIELDS(FlyingCollectiblesRemoteConfig, IsEnabled, MinQuantityPerRace, MaxQuantityPerRace, MaxCoinsPerLevel,
       MaxGemsPerLevel, BonusRaceCoinsEnabled, AirItemsJson, ShapeRoutesEnabled, ShapeSize, FirstTimeAppearance,
       ShapeFirstTimeAppearance)

int LevelGenerationRemoteConfig::GetLaneCount() const {
    constexpr int Most = 30;  // each is a whole slide
    if (laneCount > Most) engine::Log::Error("laneCount: {0} lanes are set, and {1} can be laid", laneCount, Most);
    return std::min(laneCount, Most);
}
bool LevelGenerationRemoteConfig::IsLaneIntervalRace(int raceNumber) const {
    return raceNumber > 0 && laneRaceInterval > 0 && raceNumber % laneRaceInterval == 0;
}
bool LevelGenerationRemoteConfig::RollsLanes(uint32_t levelSeed, int installSalt) const {
    return SeededChance::Roll(levelSeed, installSalt, LaneRollSalt, laneChance);
}

int FlyingCollectiblesRemoteConfig::GetClampedMinQuantity() const {
    return std::max(0, std::min(MinQuantityPerRace, MaxQuantityPerRace));
}
int FlyingCollectiblesRemoteConfig::GetClampedMaxQuantity() const {
    return std::max(0, std::max(MinQuantityPerRace, MaxQuantityPerRace));
}
int FlyingCollectiblesRemoteConfig::GetCoinCap() const { return std::max(0, MaxCoinsPerLevel); }
int FlyingCollectiblesRemoteConfig::GetGemCap() const { return std::max(0, MaxGemsPerLevel); }
int FlyingCollectiblesRemoteConfig::GetShapeSize() const { return ShapeSize < 1 ? DEFAULT_SHAPE_SIZE : ShapeSize; }

}  // namespace flumeway
