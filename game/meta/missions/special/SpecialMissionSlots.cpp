#include "game/meta/missions/special/SpecialMissionSlots.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"

#include <sstream>

namespace flumeway {

using namespace engine;

namespace {

MissionsConfiguration::Ids IdsInSlots(const MissionSlots& slots) {
    MissionsConfiguration::Ids ids;
    for (const Mission& mission : slots)
        if (mission) ids.push_back(mission->Id());
    return ids;
}

}  // namespace

SpecialMissionSlots::SpecialMissionSlots(const MissionsConfiguration& catalogue, std::string eventId)
    : catalogue(catalogue), eventId(std::move(eventId)), isStored(!PlainText::IsBlank(this->eventId)) {}

PlayerPrefsString SpecialMissionSlots::SlotMission(int slot) const {
    return {Format("SpecialMissions_{0}_Slot_{1}", eventId, slot)};
}
PlayerPrefsInt SpecialMissionSlots::SlotGoal(int slot) const {
    return {Format("SpecialMissions_{0}_Slot_{1}_Goal", eventId, slot)};
}
PlayerPrefsInt SpecialMissionSlots::OrderCursor() const { return {Format("SpecialMissions_{0}_OrderCursor", eventId)}; }
PlayerPrefsString SpecialMissionSlots::ArchivedMissions() const {
    return {Format("SpecialMissions_ArchivedMissions_{0}", eventId)};
}

void SpecialMissionSlots::Forget() const {
    for (int slot = 0; slot < VisibleMissionSlotCount; ++slot) {
        SlotMission(slot).Clean();
        SlotGoal(slot).Clean();
    }
    OrderCursor().Clean();
    ArchivedMissions().SetValue("");
}

Mission SpecialMissionSlots::Record(const MissionsSettings& settings, int orderedGoal) const {
    const MissionsDataOptions options{.storageKeyPrefix = Format("{0}_{1}", StoragePrefixBase, eventId),
                                      .useSpecialMissionGoals = true,
                                      .orderedGoalOverride = orderedGoal};
    return std::make_shared<MissionsData>(settings, options);
}

Mission SpecialMissionSlots::Saved(int slot) const {
    const MissionsSettings* const settings =
        isStored ? catalogue.GetSpecialMissionSettingsById(SlotMission(slot).Value()) : nullptr;
    if (!settings) return nullptr;
    const int goal = SlotGoal(slot).Value();
    return goal >= 1 || settings->_useInSpecialMissions ? Record(*settings, goal) : nullptr;
}

bool SpecialMissionSlots::HasUnclaimedCompletedMissions() const {
    for (int slot = 0; slot < VisibleMissionSlotCount; ++slot)
        if (const Mission mission = Saved(slot); mission && mission->IsComplete()) return true;
    return false;
}

// All that are stored come first, so that no new mission takes the record of a later slot's.
MissionSlots SpecialMissionSlots::Load() {
    MissionSlots slots(VisibleMissionSlotCount);
    for (int slot = 0; slot < VisibleMissionSlotCount; ++slot) {
        const Mission saved = Saved(slot);
        if (!saved || MissionsConfiguration::HasId(IdsInSlots(slots), saved->Id())) continue;
        PrepareMissionForSlot(*saved, false);
        slots[size_t(slot)] = saved;
    }
    for (int slot = 0; slot < VisibleMissionSlotCount; ++slot)
        if (!slots[size_t(slot)]) slots[size_t(slot)] = CreateMission(slot, IdsInSlots(slots));
    for (int slot = 0; slot < VisibleMissionSlotCount; ++slot) {
        const Mission mission = slots[size_t(slot)];
        if (!mission || !mission->IsActive() || mission->IsSolvable()) continue;  // what is done stays
        mission->Select(false);
        slots[size_t(slot)] = GetSolvableMission(slots, slot, mission->Id());
    }
    SyncVisibleMissionSlots(slots);
    return slots;
}

void SpecialMissionSlots::Change(MissionSlots& slots, int slot) {
    const Mission old = slots.at(size_t(slot));
    if (old->Settings.IsRepeated()) old->Select(false);
    else SetArchived(old->Id(), true);
    slots[size_t(slot)] = GetSolvableMission(slots, slot, old->Id());
    SyncVisibleMissionSlots(slots);
}

Mission SpecialMissionSlots::GetSolvableMission(const MissionSlots& slots, int slot, const std::string& excludedId) {
    constexpr int RandomAttempts = 9;
    const int ordered = int(SpecialMissionsManager::Config().GetOrderedMissions().size());
    Ids excluded = IdsInSlots(slots);
    excluded.push_back(excludedId);
    Mission candidate = CreateMission(slot, excluded);
    for (int attempts = ordered > 0 ? 2 * ordered : RandomAttempts; candidate && !candidate->IsSolvable(); --attempts) {
        candidate->Select(false);
        if (attempts == 0) return nullptr;
        excluded.push_back(candidate->Id());
        const Mission refused = std::exchange(candidate, TryCreateOrderedMission(slot, excluded));
        if (candidate) continue;
        refused->Archive();
        SetArchived(refused->Id(), true);
        candidate = CreateMission(slot, excluded);
    }
    return candidate;
}

Mission SpecialMissionSlots::CreateMission(int slot, const Ids& excluded) {
    if (const Mission ordered = TryCreateOrderedMission(slot, excluded)) return ordered;
    const MissionsSettings* const settings =
        catalogue.GetSpecialMissionByDifficulty(MissionsDifficulty(slot), Archived(), excluded);
    return settings ? Assign(slot, *settings, 0) : nullptr;
}

Mission SpecialMissionSlots::TryCreateOrderedMission(int slot, const Ids& excluded) {
    const std::vector<SpecialMissionRequirements>& list = SpecialMissionsManager::Config().GetOrderedMissions();
    size_t cursor = size_t(Max(OrderCursor().Value(), 0));
    for (size_t tried = 0; tried < list.size(); ++tried) {
        const SpecialMissionRequirements& next = list[cursor++ % list.size()];
        if (isStored) OrderCursor().SetValue(int(cursor));
        const MissionsSettings* const settings = catalogue.GetSpecialMissionSettingsById(next.missionId);
        if (settings && !MissionsConfiguration::HasId(excluded, next.missionId))
            return Assign(slot, *settings, Max(next.goalAmount, 1));
    }
    return nullptr;
}

Mission SpecialMissionSlots::Assign(int slot, const MissionsSettings& settings, int orderedGoal) {
    const Mission mission = Record(settings, orderedGoal);
    PrepareMissionForSlot(*mission, true);
    if (!isStored) return mission;
    SlotMission(slot).SetValue(mission->Id());
    if (orderedGoal > 0) SlotGoal(slot).SetValue(orderedGoal);
    else SlotGoal(slot).Clean();
    return mission;
}

void SpecialMissionSlots::PrepareMissionForSlot(MissionsData& mission, bool reset) {
    const bool wasArchived =
        std::ranges::count(Archived(), mission.Id()) || mission.GetState() == MissionsState::Archived;
    SetArchived(mission.Id(), false);
    mission.Select(true);
    if (reset && (wasArchived || mission.GetState() == MissionsState::Closed)) mission.ResetProgress(true);
    if (reset || !mission.IsClaimed()) mission.Activate();
}

// No mission outside the slots stays active.
void SpecialMissionSlots::SyncVisibleMissionSlots(const MissionSlots& slots) const {
    const Ids visible = IdsInSlots(slots);
    for (const MissionsSettings* const settings : catalogue.GetSpecialMissionsPool()) {
        if (MissionsConfiguration::HasId(visible, settings->MissionId())) continue;
        if (const Mission record = Record(*settings, 0); record->IsActive()) record->Select(false);
    }
}

SpecialMissionSlots::Ids SpecialMissionSlots::Archived() const {
    Ids ids;
    std::istringstream list(ArchivedMissions().Value());
    for (std::string id; std::getline(list, id, ',');)
        if (!PlainText::IsBlank(id)) ids.push_back(id);
    return ids;
}

void SpecialMissionSlots::SetArchived(const std::string& missionId, bool isArchived) const {
    Ids ids = Archived();
    if ((std::erase(ids, missionId) > 0) == isArchived) return;
    if (isArchived) ids.push_back(missionId);
    std::string list;
    for (const std::string& id : ids) list += (list.empty() ? "" : ",") + id;
    ArchivedMissions().SetValue(list);
}

}  // namespace flumeway
