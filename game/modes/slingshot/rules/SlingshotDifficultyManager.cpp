#include "game/modes/slingshot/rules/SlingshotDifficultyManager.h"

#include <algorithm>

#include "engine/data/Preferences.h"
#include "game/meta/cups/cups/CupConfiguration.h"
#include "game/modes/slingshot/rules/SlingshotFtueController.h"

namespace flumeway {

using namespace engine;

SlingshotDifficultyManager::SlingshotDifficultyManager(Ref<SlingshotModeConfig> config, int highestLevel)
    : _config(config) {
    constexpr int V2_INTRO_LEVEL_COUNT = 1;
    constexpr const char* DefaultWorldId = "01_beach";
    if (levelV2.HasValue()) {
        level.SetValue(Max(levelV2.Value(), V2_INTRO_LEVEL_COUNT) - V2_INTRO_LEVEL_COUNT);
        levelV2.Clean();
    }
    // What is stored may be damaged, or of a longer event; and each level adds coins and blades.
    if (const int possible = Clamp(level.Value(), 0, highestLevel); possible != level.Value()) level.SetValue(possible);
    const std::vector<SlingshotWorldId>& excluded = config->ExcludedLevelEnvironments;
    if (config->CupConfigurationData)
        for (const CupSettings& cup : config->CupConfigurationData->_cupSettings)
            if (std::ranges::find(excluded, cup.worldId, &SlingshotWorldId::Id) == excluded.end())
                _worldEnvironments.push_back(cup.worldId);
    if (_worldEnvironments.empty()) _worldEnvironments.push_back(DefaultWorldId);
}

int SlingshotDifficultyManager::StartingPosition() const {
    return CurrentObjective() == SlingshotObjective::BeatOpponents ? _config->slingshotBotSettings.NumBots + 1 : 1;
}

int SlingshotDifficultyManager::BestPosition() const {
    return bestPosition.HasValue() ? bestPosition.Value() : StartingPosition();
}

void SlingshotDifficultyManager::SetBestPosition(int position) {
    bestPosition.SetValue(Clamp(position, 1, StartingPosition()));
}

void SlingshotDifficultyManager::SetCurrentDifficultyLevel(int value) {
    SetBestPosition(StartingPosition());
    BestDistance.SetValue(0);
    level.SetValue(value);
}

void SlingshotDifficultyManager::ResetAllProgress() {
    BestDistance.Clean();
    BestScore.Clean();
    level.Clean();
    bestPosition.Clean();
    IsFtueCompleted.Clean();
    levelV2.Clean();
    IsEventInfoShown.Clean();
    Preferences::Delete(SlingshotFtueController::STEP_KEY);
}

int SlingshotDifficultyManager::CurrentObjectiveDistance() const {
    return DifficultyConfig().GetDistanceForBestPositionMode(CurrentDifficultyLevel());
}

const std::string& SlingshotDifficultyManager::CurrentWorldId() const {
    return _worldEnvironments[size_t(Max(CurrentDifficultyLevel(), 0)) % _worldEnvironments.size()];
}

int SlingshotDifficultyManager::ExtraObstacles() const {
    const int every = DifficultyConfig().NumLevelsPerExtraObstacle;
    return every == 0 ? 0 : CurrentDifficultyLevel() / every;
}

void SlingshotDifficultyManager::SetLandedOnPool(bool landed) {
    if (CurrentObjective() == SlingshotObjective::ReachPool) IsCurrentObjectiveReached = landed;
}

void SlingshotDifficultyManager::SetDistanceReached(int distance) {
    if (CurrentObjective() == SlingshotObjective::ReachDistance)
        IsCurrentObjectiveReached = distance >= CurrentObjectiveDistance();
}

void SlingshotDifficultyManager::SetPositionReached(int position) {
    if (CurrentObjective() != SlingshotObjective::BeatOpponents) return;
    SetBestPosition(Min(BestPosition(), position));
    IsCurrentObjectiveReached = position == 1;
}

void SlingshotDifficultyManager::TryIncreaseDifficultyLevel() {
    if (IsCurrentObjectiveReached) IncreaseDifficultyLevel();
}

}  // namespace flumeway
