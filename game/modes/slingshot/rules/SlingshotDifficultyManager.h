// The level that the player has come to, what grows with it, the player's records, and whether this run met its aim.
#pragma once

#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/modes/slingshot/rules/SlingshotModeConfig.h"

namespace flumeway {

class SlingshotDifficultyManager {
public:
    static constexpr int HighestWithoutEnd = 999;

    explicit SlingshotDifficultyManager(engine::Ref<SlingshotModeConfig> config, int highestLevel = HighestWithoutEnd);

    const PlayerPrefsFloat BestDistance{"SlingshotBestDistance"};  // at this level
    const PlayerPrefsFloat BestScore{"SlingshotBestScore"};
    const PlayerPrefsBool IsFtueCompleted{"SlingshotFtue"};
    const PlayerPrefsBool IsEventInfoShown{"SlingshotEventInfoShown"};
    int BestPosition() const;  // at this level
    int StartingPosition() const;

    int CurrentDifficultyLevel() const { return level.Value(); }  // from 0
    void SetCurrentDifficultyLevel(int value);                    // its records begin anew
    void IncreaseDifficultyLevel() { SetCurrentDifficultyLevel(CurrentDifficultyLevel() + 1); }
    void ResetAllProgress();

    const SlingshotDifficultyConfig& DifficultyConfig() const { return _config->DifficultyConfig; }
    SlingshotObjective CurrentObjective() const { return DifficultyConfig().CurrentObjective; }
    int CurrentObjectiveDistance() const;
    const std::string& CurrentWorldId() const;
    int ExtraObstacles() const;
    int ExtraCoins() const { return DifficultyConfig().GetExtraCoins(CurrentDifficultyLevel()); }
    int ExtraGems() const { return DifficultyConfig().GetExtraGems(CurrentDifficultyLevel()); }

    // A run, in this order. Of the three results only the objective's own counts.
    bool IsCurrentObjectiveReached = false;
    void StartRace() { IsCurrentObjectiveReached = false; }
    void SetLandedOnPool(bool landed);
    void SetDistanceReached(int distance);
    void SetPositionReached(int position);
    void TryIncreaseDifficultyLevel();

private:
    void SetBestPosition(int position);

    engine::Ref<SlingshotModeConfig> _config;
    std::vector<std::string> _worldEnvironments;  // never empty
    const PlayerPrefsInt level{"SlingshotDifficultyLevel"};
    const PlayerPrefsInt levelV2{"SlingshotDifficultyLevelV2"};  // of an earlier version
    const PlayerPrefsInt bestPosition{"SlingshotBestPosition"};
};

}  // namespace flumeway
