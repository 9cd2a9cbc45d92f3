// What designers set for the slingshot mode: its level, its flight, what hangs in the air, its rivals and upgrades.
#pragma once

#include <string>
#include <vector>

#include "engine/core/Maths.h"
#include "engine/data/DataAsset.h"
#include "game/modes/slingshot/rules/SlingshotLocalization.h"
#include "game/services/Transactions.h"

namespace flumeway {

class CollectableController;
class CupConfiguration;
class CustomLevelData;

enum class SlingshotObjective { None = 0, ReachDistance = 1, BeatOpponents = 2, ReachPool = 3 };
ENUM_NAMES(SlingshotObjective, None, ReachDistance, BeatOpponents, ReachPool)

struct SlingshotStatConfig {
    std::string Key;  // saved games hold it
    SlingshotLocalizationKey DisplayNameKey{};
    float InitialValue = 0;
    float IncreasePerLevel = 0;
    float IncreasePerMilestone = 5;
    int LevelsPerMilestone = 5;  // 0: no milestones
    int MaxLevel = 15;
    std::vector<int> UpgradeCosts{100, 200, 300, 400, 500};  // from level 1 on; the last for all higher ones
    TransactionPlacement UpgradeTransactionId{};
    static const engine::FieldTable& Fields();
};

struct SlingshotStatRandomizerConfig {
    struct Draw {
        float multiplier = 1;
        bool isCritical = false;
    };

    engine::Vector2 RegularMultiplierRange{1, 1};
    engine::Vector2 CriticalMultiplierRange{1, 1};
    float CriticalMultiplierChance = 0.2f;

    Draw GetRandomMultiplier() const;
    static const engine::FieldTable& Fields();
};

// What grows from level to level; levels count from 0.
struct SlingshotDifficultyConfig {
    SlingshotObjective CurrentObjective = SlingshotObjective::BeatOpponents;
    int NumLevelsPerExtraObstacle = 2;  // 0: never
    int NumExtraTubesPerLevel = 4;
    int BestPositionModeBaseDistance = 200;
    int BestPositionModeDistancePerLevel = 100;
    int NumExtraCoinsPerLevel = 5;
    int NumExtraGemsPerLevel = 1;

    int GetExtraCoins(int level) const { return level * NumExtraCoinsPerLevel; }
    int GetExtraGems(int level) const { return level * NumExtraGemsPerLevel; }
    int GetExtraTubeCount(int level) const { return engine::Max(level, 0) * NumExtraTubesPerLevel; }
    int GetDistanceForBestPositionMode(int level) const;
    static const engine::FieldTable& Fields();
};

struct SlingshotBotStatLevelConfig {
    engine::Vector2 LevelThreshold{0, 5};  // whole levels that chance adds, both ends included
    int BaseLevel = 0;
    int LevelStep = 5;

    int GetRandomBotLevel(int worldLevel) const;
    static const engine::FieldTable& Fields();
};

struct SlingshotBotSettings {
    int NumBots = 8;
    float FirstBotDistance = 10;  // sideways, of the first pair
    float BotsDistance = 10;      // from pair to pair
    float BotMinSpreadAngle = -30;
    float BotMaxSpreadAngle = 30;
    float DelayBetweenBotSpawn = 0.05f;  // seconds
    int MinBotPositionToShowUI = 3;
    engine::Vector2 CameraDistanceThreshold{1, 40};
    engine::Vector2 BotUIScaleThreshold{2, 10};
    SlingshotBotStatLevelConfig VelocityLevelConfig;
    SlingshotBotStatLevelConfig HeightLevelConfig;  // the rows of coins begin at such heights too
    static const engine::FieldTable& Fields();
};

struct SlingshotWorldId {
    std::string Id;
    static const engine::FieldTable& Fields();
};

class SlingshotModeConfig : public engine::DataAsset {
    OBJECT_TYPE(SlingshotModeConfig, engine::DataAsset)

public:
    bool EnableGlideDive = true;
    bool EnableCollectables = true;
    bool EnableObstacles = true;
    bool EnableRVMeter = true;
    bool ShowTubes = false;

    SlingshotStatConfig VelocityConfig;
    SlingshotStatRandomizerConfig VelocityRandomizerConfig;
    SlingshotStatConfig HeightConfig;
    SlingshotStatConfig ScoreConfig;

    float ObstacleRotationSpeed = 0.05f;  // turns a second
    int NumObstacleBlades = 2;

    int CollectedCoinsBaseMultiplier = 50;
    engine::Ref<CollectableController> Coin;  // that hangs in the air; none: the race's big one
    int NumCoins = 37;
    int NumGems = 3;
    int NumCollectableRows = 5;
    float ArchHeight = 15;
    float RowSpread = 10;
    float VerticalRandomOffset = 6;
    float HorizontalRandomOffset = 8;
    float InitialEmptyLevelPercentage = 0.1f;  // a share

    float AirDrag = 1;  // share of the speed that a second takes
    float Mass = 2;
    float PlaneRotation = 15;  // degrees above the horizon, of a straight shot

    engine::Ref<CustomLevelData> LevelData;
    engine::Ref<CupConfiguration> CupConfigurationData;  // its worlds are the mode's
    std::vector<SlingshotWorldId> ExcludedLevelEnvironments;
    SlingshotDifficultyConfig DifficultyConfig;
    SlingshotBotSettings slingshotBotSettings;

    float CameraInitialFOV = 90;
    float CameraRotationOffset = 10;     // degrees
    float CameraTransitionDuration = 1;  // seconds
    float ForwardSpeedForMinAngle = 0;
    float ForwardSpeedForMaxAngle = 100;

    bool ShowObstacles() const { return EnableObstacles && NumObstacleBlades > 0; }
    bool ShowCollectables() const { return EnableCollectables && (NumCoins > 0 || NumGems > 0); }
};

}  // namespace flumeway
