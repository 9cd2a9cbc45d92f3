/*
 * Registers the fields of the mode's configuration structs by name and holds those of their
 * calculations that are not inline in the header. The draws for the player's shot and for the
 * bots' levels take their ranges from the configuration and their chance from Random, so two calls
 * with the same input may differ.
 */
#include "game/modes/slingshot/rules/SlingshotModeConfig.h"

#include "engine/core/Random.h"
#include "game/meta/cups/cups/CupConfiguration.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CustomLevelData.h"

namespace flumeway {

using namespace engine;

// A member is part of its struct's field table only if it is listed here, so a new setting needs
// an entry next to its declaration in the header.
FIELDS(SlingshotStatConfig, Key, DisplayNameKey, InitialValue, IncreasePerLevel, IncreasePerMilestone,
       LevelsPerMilestone, MaxLevel, UpgradeCosts, UpgradeTransactionId)
FIELDS(SlingshotStatRandomizerConfig, RegularMultiplierRange, CriticalMultiplierRange, CriticalMultiplierChance)
FIELDS(SlingshotDifficultyConfig, CurrentObjective, NumLevelsPerExtraObstacle, NumExtraTubesPerLevel,
       BestPositionModeBaseDistance, BestPositionModeDistancePerLevel, NumExtraCoinsPerLevel, NumExtraGemsPerLevel)
FIELDS(SlingshotBotStatLevelConfig, LevelThreshold, BaseLevel, LevelStep)
FIELDS(SlingshotBotSettings, NumBots, FirstBotDistance, BotsDistance, BotMinSpreadAngle, BotMaxSpreadAngle,
       DelayBetweenBotSpawn, MinBotPositionToShowUI, CameraDistanceThreshold, BotUIScaleThreshold, VelocityLevelConfig,
       HeightLevelConfig)
FIELDS(SlingshotWorldId, Id)
FIELDS(SlingshotModeConfig, EnableGlideDive, EnableCollectables, EnableObstacles, EnableRVMeter, ShowTubes,
       VelocityConfig, VelocityRandomizerConfig, HeightConfig, ScoreConfig, ObstacleRotationSpeed, NumObstacleBlades,
       CollectedCoinsBaseMultiplier, Coin, NumCoins, NumGems, NumCollectableRows, ArchHeight, RowSpread,
       VerticalRandomOffset, HorizontalRandomOffset, InitialEmptyLevelPercentage, AirDrag, Mass, PlaneRotation,
       LevelData, CupConfigurationData, ExcludedLevelEnvironments, DifficultyConfig, slingshotBotSettings,
       CameraInitialFOV, CameraRotationOffset, CameraTransitionDuration, ForwardSpeedForMinAngle,
       ForwardSpeedForMaxAngle)

SlingshotStatRandomizerConfig::Draw SlingshotStatRandomizerConfig::GetRandomMultiplier() const {
    // The first draw picks the range, the second the multiplier within it. With the default chance
    // of 0.2 about one draw in five is critical; with both default ranges at 1 to 1 the multiplier
    // is still 1 then, though isCritical is true.
    const bool isCritical = Random::Value() < CriticalMultiplierChance;
    const Vector2 range = isCritical ? CriticalMultiplierRange : RegularMultiplierRange;
    return {Random::Range(range.x, range.y), isCritical};
}

int SlingshotDifficultyConfig::GetDistanceForBestPositionMode(int level) const {
    return BestPositionModeBaseDistance + level * BestPositionModeDistancePerLevel;
}

int SlingshotBotStatLevelConfig::GetRandomBotLevel(int worldLevel) const {
    // The 1 inside the range makes its upper end count; the last 1 turns the result into a level
    // counted from 1, as ValueAt expects. With the defaults, world level 2 gives 0 + 10 + (0 to 5)
    // + 1, so 11 to 16.
    return BaseLevel + worldLevel * LevelStep + Random::Range(int(LevelThreshold.x), int(LevelThreshold.y) + 1) + 1;
}

}  // namespace flumeway
