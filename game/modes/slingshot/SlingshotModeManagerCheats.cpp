#include "game/foundation/records/SlingshotRecords.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/rules/SlingshotReachModel.h"

namespace flumeway {

using namespace engine;

void SlingshotModeManager::ResetStatsAndProgress() {
    Difficulty().ResetAllProgress();
    Ftue().Reset();
    ClearEventCooldown();
    Stats().ResetStats();
    StartSlingshotMode(true);
}

void SlingshotModeManager::ResetFtue() {
    Ftue().Reset();
    ClearEventCooldown();
    Stats().Height.SetLevel(1);
    SetDifficulty(0);
}

void SlingshotModeManager::GoToLastPool() {
    const int last = Max(RemoteConfig().LastReachablePoolLevel, 1);
    const int statLevel = SlingshotReachModel::GetCheatStatLevel(*ActiveConfig(), last);
    ClearEventCooldown();
    Stats().Velocity.SetLevel(statLevel);
    Stats().Height.SetLevel(statLevel);
    SetDifficulty(last - 1);
}

void SlingshotModeManager::IncreaseDifficulty() { SetDifficulty(CurrentLevel() + 1); }

void SlingshotModeManager::SetDifficulty(int level) {
    Difficulty().SetCurrentDifficultyLevel(Clamp(level, 0, SlingshotDifficultyManager::HighestWithoutEnd));
    StartSlingshotMode(true);
}

void SlingshotModeManager::StartEventCooldownNow() {
    _eventCooldown.MarkCompleted();
    ApplyPendingEventReset();
}

void SlingshotModeManager::SetEventCooldownRemainingSeconds(int64_t seconds) {
    _eventCooldown.SetRemainingSeconds(RemoteConfig().SlingshotEventCooldownHours, seconds);
}

}  // namespace flumeway
