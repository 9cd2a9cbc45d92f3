// The three things that the player upgrades: how fast a shot leaves, how high it starts, and how much it pays.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/modes/slingshot/rules/SlingshotModeConfig.h"

namespace flumeway {

class SlingshotStat {
public:
    SlingshotStat(SlingshotStatConfig config, int maxLevelOverride);  // below 1: the record's own highest level

    engine::Event<bool> OnLevelChanged;  // true: a milestone was reached

    const SlingshotStatConfig& Config() const { return _config; }
    int Level() const { return level; }  // from 1
    int MaxLevel() const { return _maxLevelOverride >= 1 ? _maxLevelOverride : _config.MaxLevel; }
    bool HasReachedMaxLevel() const { return level >= MaxLevel(); }
    void SetLevel(int wanted);  // within its range; stored
    void IncreaseLevel() { SetLevel(level + 1); }

    float Value() const { return ExactValue(CompletedLevels()); }
    int ValueAt(int anyLevel) const;  // rounded down, as bots have it
    int ValueAtNormalized(int index) const { return engine::FloorToInt(ExactValue(index)); }

    int CompletedLevels() const { return level - 1; }
    int CompletedMilestones() const { return MilestonesIn(CompletedLevels()); }
    float CurrentMilestoneProgress() const;  // 0 to 1

    // Buying. A video buys a level too, but never two in a row.
    int GetCostForNextLevel() const;  // 0 at the highest
    bool CanUpgrade() const;
    bool TryBuyLevel();
    bool IsRvOffered() const;
    void UpgradeForRv();
    int CoinUpgradesSinceRv() const { return coinUpgradesSinceRv.Value(); }
    void RegisterCoinUpgrade() { coinUpgradesSinceRv.SetValue(CoinUpgradesSinceRv() + 1); }
    void ResetCoinUpgradesSinceRv() { coinUpgradesSinceRv.SetValue(0); }
    static bool IsRvUpgradeEnabled();

private:
    int MilestonesIn(int levels) const;
    float ExactValue(int index) const;

    SlingshotStatConfig _config;
    int _maxLevelOverride;
    PlayerPrefsInt CachedLevel;
    PlayerPrefsInt coinUpgradesSinceRv;
    int level = 1;
};

class SlingshotStatsManager {
public:
    SlingshotStatsManager(engine::Ref<SlingshotModeConfig> config, int distanceCap);  // a level; 0: none
    SlingshotStatsManager(const SlingshotStatsManager&) = delete;

    SlingshotStat Velocity;
    SlingshotStat Height;
    SlingshotStat ScoreMultiplier;
    engine::Event<> OnStatsUpdated;

    void ResetStats();
    void MaxStats();

    SlingshotStatRandomizerConfig::Draw GetRandomVelocityMultiplier() const;
    float GetRandomBotVelocity(int worldLevel) const;
    float GetRandomBotHeight(int worldLevel) const;

private:
    static float GetRandomBotValue(int worldLevel, const SlingshotStat& stat,
                                   const SlingshotBotStatLevelConfig& levels);

    engine::Ref<SlingshotModeConfig> _config;
};

}  // namespace flumeway
