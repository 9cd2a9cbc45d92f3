// How far one mission has come. It keeps nothing but stored values, so two records of one mission see each other's
// changes; only their events are their own.
//
//     Unselected -> Active -> Complete -> Closed (claimed; its slot cools down) -> Unselected, or Archived
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/missions/MissionsSettings.h"

namespace flumeway {

enum class MissionsState { Unselected = -1, Active = 0, Complete = 1, Closed = 2, Archived = 3 };

struct MissionsDataOptions {
    std::string storageKeyPrefix = "MissionsData";
    std::optional<MissionsDifficulty> difficultyOverride;
    bool useSpecialMissionGoals = false;
    int orderedGoalOverride = 0;  // above 0: the goal, whatever the lists say
};

class MissionsData : public std::enable_shared_from_this<MissionsData> {
public:
    explicit MissionsData(const MissionsSettings& settings, const MissionsDataOptions& options = {});
    MissionsData(const MissionsData&) = delete;

    const MissionsSettings& Settings;
    const PlayerPrefsDateTime LastSavedTime;  // when its slot began to cool down, local time
    engine::Event<MissionsData&> OnUpdated;   // progress, state or goal
    engine::Event<MissionsData&> OnMissionComplete;

    const std::string& Id() const { return Settings.MissionId(); }
    MissionsState GetState() const { return MissionsState(state.Value()); }
    bool IsActive() const { return GetState() == MissionsState::Active; }
    bool IsComplete() const { return GetState() == MissionsState::Complete; }
    std::string GetName() const;  // for players, with markup
    int GetGoal() const;          // at least 1
    int GetProgress() const { return progress.Value(); }
    std::string GetGenericParam() const { return genericParam.Value(); }
    MissionsDifficulty GetMissionsDifficulty() const {
        return _difficultyOverride.value_or(Settings._missionsDifficulty);
    }
    int GetRewardAmount() const { return int(GetMissionsDifficulty()) + 1; }  // medals
    bool IsSolvable() const;

    // Progress. Only an active mission takes any.
    void AddProgress(int amount);
    void SetProgress(int value);
    void Complete();
    void ResetProgress(bool updateView);
    void ResetIfInOneRace();

    // Its life.
    bool IsSelected() const { return selected.Value(); }
    void Select(bool value);
    void Activate();  // one that is complete or closed stays so
    void Close();     // its reward was claimed
    void Archive() { state.SetValue(int(MissionsState::Archived)); }

    // Its slot's cooldown.
    bool IsClaimed() const;  // and still in its slot
    bool IsSlotCooldownStarted() const { return slotCooldownActive.Value(); }
    void BeginSlotCooldown();
    void ClearSlotCooldown();
    std::optional<engine::DateTime> TryGetCooldownStart() const;

    static int GetRandomIndex(const std::vector<int>& goals,
                              int excluded);  // -1, with an error, where all are that one

private:
    MissionsData(const MissionsSettings& settings, const MissionsDataOptions& options, const std::string& key);
    const std::vector<int>& ActiveGoals() const {
        return _useSpecialMissionGoals ? Settings._specialMissionGoals : Settings._goals;
    }
    int ListedGoal() const;
    int ConfiguredGoal() const;
    void ApplyCollectCardsGoalCap();
    void OnMissionLoadDataUpdate();
    void OnCloseDataUpdate();
    void ShowToast(MissionsData& mission);

    const PlayerPrefsInt progress;
    const PlayerPrefsInt state;
    const PlayerPrefsInt repetitionIndex;  // in the list of goals
    const PlayerPrefsBool slotCooldownActive;
    const PlayerPrefsString genericParam;
    const PlayerPrefsBool selected;
    const PlayerPrefsInt _collectCardsGoalCap;  // 0: none
    std::optional<PlayerPrefsInt> _orderedGoalOverride;
    const std::optional<MissionsDifficulty> _difficultyOverride;
    const bool _useSpecialMissionGoals;
};

using Mission = std::shared_ptr<MissionsData>;
using MissionSlots = std::vector<Mission>;  // a slot for which nothing could be found holds null

}  // namespace flumeway
