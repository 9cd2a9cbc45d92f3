/*
 * Keeps the levels of the mode's three stats, turns levels into values and raises them for coins
 * or through the Rv offer. SetLevel limits a level, saves it in CachedLevel and raises
 * OnLevelChanged, which the manager passes on as OnStatsUpdated. Levels count from 1, whereas
 * values are computed from an index that starts at 0. Bots draw their values from the same curves
 * as the player.
 */
#include "game/modes/slingshot/rules/SlingshotStatsManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotCurrency.h"

namespace flumeway {

using namespace engine;

SlingshotStat::SlingshotStat(SlingshotStatConfig config, int maxLevelOverride)
    : _config(std::move(config)),
      _maxLevelOverride(maxLevelOverride),
      CachedLevel("SlingshotStat." + _config.Key, 1),
      coinUpgradesSinceRv(CachedLevel.Key() + ".CoinUpgradesSinceRv") {
    // Sends the saved level through SetLevel, so one that lies above the present maximum is cut
    // and saved again. Nobody can be listening to this stat yet.
    SetLevel(CachedLevel.Value());
}

void SlingshotStat::SetLevel(int wanted) {
    // Max stands outside Min so that the level is at least 1 even if the maximum were lower; the
    // cost lookup relies on that.
    const int before = std::exchange(level, Max(1, Min(wanted, MaxLevel())));
    CachedLevel.SetValue(level);
    // Listeners learn whether the change passed a milestone. before - 1 is the count of levels
    // completed earlier: at level 5, with 5 levels to a milestone, that was 4 and so no milestone.
    if (level != before) OnLevelChanged.Raise(CompletedMilestones() > MilestonesIn(before - 1));
}

int SlingshotStat::MilestonesIn(int levels) const {
    return _config.LevelsPerMilestone > 0 ? levels / _config.LevelsPerMilestone : 0;
}

float SlingshotStat::ExactValue(int index) const {
    // With an initial value of 10, 2 per level and the default milestones, index 7 gives 10 + 5 *
    // 1 + 2 * 7 = 29.
    return _config.InitialValue + _config.IncreasePerMilestone * float(MilestonesIn(index)) +
           _config.IncreasePerLevel * float(index);
}

// Takes any level and holds it within the stat's range, which matters for bots, whose drawn levels
// may lie above the maximum.
int SlingshotStat::ValueAt(int anyLevel) const { return ValueAtNormalized(Clamp(anyLevel - 1, 0, MaxLevel() - 1)); }

float SlingshotStat::CurrentMilestoneProgress() const {
    const int levels = _config.LevelsPerMilestone;
    return levels > 0 ? float(CompletedLevels() % levels) / float(levels) : 0;
}

int SlingshotStat::GetCostForNextLevel() const {
    const std::vector<int>& costs = _config.UpgradeCosts;
    // Level 1 reads the first cost. With five costs, level 8 reads index Min(8, 5) - 1 = 4, the
    // last one. A stat at its maximum, or without a list, costs 0.
    return HasReachedMaxLevel() || costs.empty() ? 0 : costs[Min(size_t(level), costs.size()) - 1];
}

bool SlingshotStat::CanUpgrade() const {
    return !HasReachedMaxLevel() &&
           CurrencyManager::Instance()->IsEnoughBalance(SlingshotCurrency::Coins(), GetCostForNextLevel());
}

bool SlingshotStat::TryBuyLevel() {
    if (!CanUpgrade()) return false;
    // The price depends on the current level, so it has to be taken before IncreaseLevel.
    CurrencyManager::Instance()->RemoveBalance(SlingshotCurrency::Coins(), GetCostForNextLevel(),
                                               _config.UpgradeTransactionId);
    RegisterCoinUpgrade();
    IncreaseLevel();
    return true;
}

bool SlingshotStat::IsRvUpgradeEnabled() {
    return FeatureManager::HasConfiguration() &&
           FeatureManager::Configuration().SlingshotConfig.Config().EnableRVUpgradeButton;
}

bool SlingshotStat::IsRvOffered() const {
    // The offer stands in only where coins fall short, and only after a level has been bought with
    // coins since the last one.
    return IsRvUpgradeEnabled() && !HasReachedMaxLevel() && !CanUpgrade() && CoinUpgradesSinceRv() > 0;
}

void SlingshotStat::UpgradeForRv() {
    // Starting the count again means that another coin upgrade must come before the next offer.
    ResetCoinUpgradesSinceRv();
    IncreaseLevel();
}

SlingshotStatsManager::SlingshotStatsManager(Ref<SlingshotModeConfig> config, int distanceCap)
    : Velocity(config->VelocityConfig, distanceCap),
      Height(config->HeightConfig, distanceCap),
      ScoreMultiplier(config->ScoreConfig, 0),
      _config(config) {
    // The handlers hold this, so the manager must stay at its address. They are added after the
    // stats have loaded, so loading raises no OnStatsUpdated.
    for (SlingshotStat* const stat : {&Velocity, &Height, &ScoreMultiplier})
        stat->OnLevelChanged.Add([this](bool) { OnStatsUpdated.Raise(); });
}

// OnStatsUpdated comes once for each stat whose level really changes, so up to three times, and
// the first listeners see the other stats not yet reset.
void SlingshotStatsManager::ResetStats() {
    for (SlingshotStat* const stat : {&Velocity, &Height, &ScoreMultiplier}) {
        stat->SetLevel(1);
        stat->ResetCoinUpgradesSinceRv();
    }
}

void SlingshotStatsManager::MaxStats() {
    // Only has to exceed the real maxima, since SetLevel cuts it down to each stat's own.
    constexpr int BeyondAll = 9999;
    for (SlingshotStat* const stat : {&Velocity, &Height, &ScoreMultiplier}) stat->SetLevel(BeyondAll);
}

SlingshotStatRandomizerConfig::Draw SlingshotStatsManager::GetRandomVelocityMultiplier() const {
    return _config->VelocityRandomizerConfig.GetRandomMultiplier();
}

float SlingshotStatsManager::GetRandomBotVelocity(int worldLevel) const {
    return GetRandomBotValue(worldLevel, Velocity, _config->slingshotBotSettings.VelocityLevelConfig);
}

float SlingshotStatsManager::GetRandomBotHeight(int worldLevel) const {
    return GetRandomBotValue(worldLevel, Height, _config->slingshotBotSettings.HeightLevelConfig);
}

float SlingshotStatsManager::GetRandomBotValue(int worldLevel, const SlingshotStat& stat,
                                               const SlingshotBotStatLevelConfig& levels) {
    // Only the stat's curve and maximum are used, not the level the player has reached.
    return float(stat.ValueAt(levels.GetRandomBotLevel(worldLevel)));
}

}  // namespace flumeway
