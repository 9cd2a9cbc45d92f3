// The three slots of one event: which missions they hold, as stored under the event's id, and which come next. The
// record's ordered list goes first; without one a mission of the slot's difficulty is drawn.
#pragma once

#include "game/meta/missions/MissionsConfiguration.h"
#include "game/meta/missions/MissionsData.h"

namespace flumeway {

class SpecialMissionSlots {
public:
    static constexpr int VisibleMissionSlotCount = 3;
    static constexpr std::string_view StoragePrefixBase = "SpecialMissionsData";

    // With a blank id it works all the same, but remembers no slot.
    SpecialMissionSlots(const MissionsConfiguration& catalogue, std::string eventId);

    MissionSlots Load();  // those that are stored; new ones where none is, or where one cannot be done
    void Change(MissionSlots& slots, int slot);
    bool HasUnclaimedCompletedMissions() const;  // by what is stored
    void Forget() const;

private:
    using Ids = MissionsConfiguration::Ids;

    Mission Record(const MissionsSettings& settings, int orderedGoal) const;
    Mission Saved(int slot) const;
    Mission CreateMission(int slot, const Ids& excluded);
    Mission TryCreateOrderedMission(int slot, const Ids& excluded);
    Mission Assign(int slot, const MissionsSettings& settings, int orderedGoal);
    Mission GetSolvableMission(const MissionSlots& slots, int slot, const std::string& excludedId);
    void PrepareMissionForSlot(MissionsData& mission, bool reset);
    void SyncVisibleMissionSlots(const MissionSlots& slots) const;

    Ids Archived() const;
    void SetArchived(const std::string& missionId, bool isArchived) const;

    PlayerPrefsString SlotMission(int slot) const;
    PlayerPrefsInt SlotGoal(int slot) const;  // of an ordered mission
    PlayerPrefsInt OrderCursor() const;
    PlayerPrefsString ArchivedMissions() const;  // ids between commas

    const MissionsConfiguration& catalogue;
    const std::string eventId;
    const bool isStored;
};

}  // namespace flumeway
