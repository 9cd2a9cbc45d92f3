#include "game/meta/missions/MissionsData.h"

#include "engine/core/Random.h"
#include "game/foundation/data/RealDateTime.h"
#include "game/meta/missions/MissionsGenericParams.h"
#include "game/meta/missions/leagues/LeaguesHelper.h"
#include "game/meta/missions/views/MissionsToastManager.h"

namespace flumeway {

using namespace engine;

MissionsData::MissionsData(const MissionsSettings& settings, const MissionsDataOptions& options)
    : MissionsData(settings, options, options.storageKeyPrefix + "_" + settings.MissionId()) {}

MissionsData::MissionsData(const MissionsSettings& settings, const MissionsDataOptions& options, const std::string& key)
    : Settings(settings),
      LastSavedTime(key + "_LastSavedTime"),
      progress(key + "_Progress"),
      state(key + "_State", int(MissionsState::Unselected)),
      repetitionIndex(key + "_RepetitionIndex"),
      slotCooldownActive(key + "_SlotCooldownActive"),
      genericParam(key + "_GenericParam"),
      selected(key + "_Selected"),
      _collectCardsGoalCap(key + "_CollectCardsGoalCap"),
      _difficultyOverride(options.difficultyOverride),
      _useSpecialMissionGoals(options.useSpecialMissionGoals) {
    if (options.orderedGoalOverride > 0)
        _orderedGoalOverride.emplace(key + "_OrderedGoal", options.orderedGoalOverride);
    OnMissionComplete.Add(this, &MissionsData::ShowToast);
}

void MissionsData::ShowToast(MissionsData&) {
    if (const Ref<MissionsToastManager> toasts = MissionsToastManager::Registered())
        toasts->Show(shared_from_this(), _useSpecialMissionGoals);
}

std::string MissionsData::GetName() const {
    const auto stressed = [](const auto& value) { return Format("<b><color=orange>{0}</color></b>", value); };
    if (!Settings.IsGeneric()) return Format(Settings.TitleLocalized(), stressed(GetGoal()));
    const std::string wanted = Settings.Type() == MissionsType::Reach_League
                                   ? LeaguesHelper::DisplayName(GetGenericParam())
                                   : GetGenericParam();
    return Format(Settings.TitleLocalized(), stressed(wanted), stressed(GetGoal()));
}

int MissionsData::ListedGoal() const {
    const std::vector<int>& goals = ActiveGoals();
    return goals.empty() ? 1 : goals[size_t(Clamp(repetitionIndex.Value(), 0, int(goals.size()) - 1))];
}
int MissionsData::ConfiguredGoal() const {
    return Max(_orderedGoalOverride ? _orderedGoalOverride->Value() : ListedGoal(), 1);
}
int MissionsData::GetGoal() const {
    const int cap = _collectCardsGoalCap.Value();
    return cap >= 1 ? cap : ConfiguredGoal();
}

bool MissionsData::IsSolvable() const {
    return MissionsGenericParams::IsMissionSolvable(Settings, GetGoal() - GetProgress(), Settings.IsGeneric());
}

void MissionsData::AddProgress(int amount) {
    if (!IsActive()) return;
    const int64_t reached = int64_t(GetProgress()) + amount;
    if (reached >= GetGoal()) Complete();
    else progress.SetValue(int(reached));
    OnUpdated.Raise(*this);
}

void MissionsData::SetProgress(int value) {
    const int change = Clamp(value, 0, GetGoal()) - GetProgress();
    if (change != 0) AddProgress(change);
}

void MissionsData::Complete() {
    progress.SetValue(GetGoal());
    state.SetValue(int(MissionsState::Complete));
    OnMissionComplete.Raise(*this);
}

void MissionsData::ResetProgress(bool updateView) {
    progress.SetValue(0);
    if (updateView) OnUpdated.Raise(*this);
}

void MissionsData::ResetIfInOneRace() {
    if (Settings._inOneRace && IsActive()) ResetProgress(true);
}

void MissionsData::Select(bool value) {
    selected.SetValue(value);
    if (value) return;
    state.SetValue(int(MissionsState::Unselected));
    _collectCardsGoalCap.SetValue(0);
    ResetProgress(true);
}

void MissionsData::Activate() {
    if (!IsComplete() && GetState() != MissionsState::Closed) {
        state.SetValue(int(MissionsState::Active));
        ClearSlotCooldown();
    }
    ApplyCollectCardsGoalCap();
    OnMissionLoadDataUpdate();
}

// Nobody is asked for more new cards than there are.
void MissionsData::ApplyCollectCardsGoalCap() {
    const int locked = MissionsGenericParams::GetRemainingUnlockableCards(Settings.Type());
    if (locked >= 1 && _collectCardsGoalCap.Value() < 1) _collectCardsGoalCap.SetValue(Min(ConfiguredGoal(), locked));
}

void MissionsData::OnMissionLoadDataUpdate() {
    // A closed one waits for its next turn: a league or cup named now might be behind the player by then.
    if (Settings.IsGeneric() && GetGenericParam().empty() && GetState() != MissionsState::Closed) {
        if (Settings.Type() == MissionsType::Reach_League && IsComplete()) {
            genericParam.SetValue(MissionsGenericParams::GetCurrentLeagueName());
        } else {
            repetitionIndex.SetValue(0);
            genericParam.SetValue(MissionsGenericParams::GetGenericParam(Settings.Type(), GetGoal()));
        }
    }
    ResetIfInOneRace();
    OnUpdated.Raise(*this);
}

void MissionsData::Close() {
    state.SetValue(int(MissionsState::Closed));
    _collectCardsGoalCap.SetValue(0);
    OnUpdated.Raise(*this);
    OnCloseDataUpdate();
    OnMissionComplete.Remove(this, &MissionsData::ShowToast);
}

void MissionsData::OnCloseDataUpdate() {
    ResetProgress(false);
    const std::vector<int>& goals = ActiveGoals();
    switch (Settings._missionsRepetition) {
        case MissionsRepetition::Once: return Archive();
        case MissionsRepetition::Repeated_Incrimental:
            return repetitionIndex.SetValue(Max(Min(repetitionIndex.Value(), int(goals.size()) - 2) + 1, 0));
        case MissionsRepetition::Repeated_Random:
            return repetitionIndex.SetValue(goals.empty() ? 0 : GetRandomIndex(goals, ListedGoal()));
        case MissionsRepetition::Repeated_Generic: return genericParam.SetValue("");
    }
}

int MissionsData::GetRandomIndex(const std::vector<int>& goals, int excluded) {
    if (goals.size() == 1) return 0;
    std::vector<int> others;
    for (size_t i = 0; i < goals.size(); ++i)
        if (goals[i] != excluded) others.push_back(int(i));
    if (others.empty()) {
        Log::Error("Cannot get random goal, no available Goals found.");
        return -1;
    }
    return others[size_t(Random::Range(0, int(others.size())))];
}

bool MissionsData::IsClaimed() const {
    return GetState() == MissionsState::Closed || (GetState() == MissionsState::Archived && IsSlotCooldownStarted());
}

void MissionsData::BeginSlotCooldown() {
    slotCooldownActive.SetValue(true);
    LastSavedTime.SetValue(RealDateTime::LocalNow());
}

void MissionsData::ClearSlotCooldown() {
    slotCooldownActive.SetValue(false);
    LastSavedTime.Clean();
}

std::optional<DateTime> MissionsData::TryGetCooldownStart() const {
    const DateTime start = LastSavedTime.Value();
    return IsSlotCooldownStarted() && start != DateTime::Minimum() ? std::optional(start) : std::nullopt;
}

}  // namespace flumeway
