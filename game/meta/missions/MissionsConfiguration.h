// The catalogue of all missions, and the draws from it. Where a draw finds nothing it logs an error and gives null.
#pragma once

#include "game/foundation/ExportableScripableObject.h"
#include "game/meta/missions/MissionsSettings.h"

namespace flumeway {

class MissionsConfiguration : public ExportableScripableObject {
    OBJECT_TYPE(MissionsConfiguration, ExportableScripableObject)

public:
    using Ids = std::vector<std::string>;
    using Entries = std::vector<const MissionsSettings*>;
    static constexpr std::string_view FTUE_Mission_ID = "FTUE_Mission_";  // and a difficulty's number: it had its first

    std::vector<MissionsSettings> _missionsSettings;

    // The three slots of every day.
    void InitializeConfiguration() { LoadArchivedMissions(); }
    void LoadArchivedMissions();  // and the active ones
    void LoadActiveMissions();
    void AddArchivedMission(std::string missionID) { ArchivedMissions.push_back(std::move(missionID)); }
    const MissionsSettings* GetSelectedMission(MissionsDifficulty difficulty,
                                               std::string_view excluded) const;  // else a draw
    const MissionsSettings* GetMissionByDifficulty(MissionsDifficulty difficulty, std::string_view excluded) const;

    // Those of the event and of skins.
    Entries GetSpecialMissionsPool() const;
    const MissionsSettings* GetSpecialMissionSettingsById(std::string_view missionId) const;  // null, quietly
    const MissionsSettings* GetSpecialMissionByDifficulty(MissionsDifficulty difficulty, const Ids& archivedMissionIds,
                                                          const Ids& excludedMissionIds) const;

    static bool HasId(const Ids& ids, std::string_view id);  // in any case

private:
    Entries Offered() const;

    Entries ActiveMissions;  // as they were last loaded
    Ids ArchivedMissions;    // not drawn again in this launch
};

}  // namespace flumeway
