#include "game/meta/missions/MissionsConfiguration.h"

#include "engine/core/Random.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/missions/MissionsData.h"
#include "game/meta/missions/MissionsGenericParams.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsConfiguration, _missionsSettings)

namespace {

template <class Test>
const MissionsSettings* DrawMission(MissionsConfiguration::Entries entries, Test passes) {
    std::erase_if(entries, [&](const MissionsSettings* entry) { return !passes(*entry); });
    return entries.empty() ? nullptr : entries[size_t(Random::Range(0, int(entries.size())))];
}

}  // namespace

bool MissionsConfiguration::HasId(const Ids& ids, std::string_view id) {
    return std::ranges::any_of(ids, [=](const std::string& one) { return PlainText::EqualsIgnoringCase(one, id); });
}

MissionsConfiguration::Entries MissionsConfiguration::Offered() const {
    Entries entries;
    for (const MissionsSettings& entry : _missionsSettings)
        if (!entry._isDepricated && MissionsGenericParams::IsMissionAvailable(entry.MissionId()))
            entries.push_back(&entry);
    return entries;
}

void MissionsConfiguration::LoadArchivedMissions() {
    ArchivedMissions.clear();
    for (const MissionsSettings& entry : _missionsSettings)
        if (!entry.IsRepeated() && MissionsData(entry).GetState() == MissionsState::Archived)
            AddArchivedMission(entry.MissionId());
    LoadActiveMissions();
}

void MissionsConfiguration::LoadActiveMissions() {
    ActiveMissions.clear();
    for (const MissionsSettings& entry : _missionsSettings) {
        MissionsData saved(entry);
        if (!saved.IsSelected() || saved.GetState() == MissionsState::Archived || entry._isDepricated) continue;
        if (MissionsGenericParams::IsMissionAvailable(entry.MissionId()) || saved.IsComplete())
            ActiveMissions.push_back(&entry);  // what is done stays
        else saved.Select(false);
    }
}

const MissionsSettings* MissionsConfiguration::GetSelectedMission(MissionsDifficulty difficulty,
                                                                  std::string_view excluded) const {
    for (const MissionsSettings* const entry : ActiveMissions)
        if (entry->_missionsDifficulty == difficulty && !PlainText::EqualsIgnoringCase(entry->MissionId(), excluded) &&
            !HasId(ArchivedMissions, entry->MissionId()))
            return entry;
    return GetMissionByDifficulty(difficulty, excluded);
}

const MissionsSettings* MissionsConfiguration::GetMissionByDifficulty(MissionsDifficulty difficulty,
                                                                      std::string_view excluded) const {
    Entries entries = Offered();
    std::erase_if(entries, [&](const MissionsSettings* entry) { return HasId(ArchivedMissions, entry->MissionId()); });
    const auto fits = [=](const MissionsSettings& entry) { return entry._missionsDifficulty == difficulty; };
    const auto isNew = [=](const MissionsSettings& entry) {
        return fits(entry) && !PlainText::EqualsIgnoringCase(entry.MissionId(), excluded);
    };

    const PlayerPrefsInt hadFirst(Format("{0}{1}", FTUE_Mission_ID, difficulty));
    const MissionsSettings* drawn = nullptr;
    if (hadFirst.Value() == 0)
        drawn = DrawMission(entries, [&](const MissionsSettings& entry) { return entry._isFTUE && isNew(entry); });
    if (drawn) hadFirst.SetValue(1);
    if (!drawn) drawn = DrawMission(entries, isNew);
    if (!drawn) drawn = DrawMission(entries, fits);
    if (!drawn) drawn = DrawMission(entries, [](const MissionsSettings&) { return true; });
    if (!drawn) Log::Error("Cannot get random mission, no available missions found.");
    return drawn;
}

MissionsConfiguration::Entries MissionsConfiguration::GetSpecialMissionsPool() const {
    Entries entries = Offered();
    std::erase_if(entries, [](const MissionsSettings* entry) { return !entry->_useInSpecialMissions; });
    return entries;
}

const MissionsSettings* MissionsConfiguration::GetSpecialMissionSettingsById(std::string_view missionId) const {
    if (PlainText::IsBlank(missionId) || !MissionsGenericParams::IsMissionAvailable(missionId)) return nullptr;
    for (const MissionsSettings& entry : _missionsSettings)
        if (!entry._isDepricated && PlainText::EqualsIgnoringCase(entry.MissionId(), missionId)) return &entry;
    return nullptr;
}

const MissionsSettings* MissionsConfiguration::GetSpecialMissionByDifficulty(MissionsDifficulty difficulty,
                                                                             const Ids& archivedMissionIds,
                                                                             const Ids& excludedMissionIds) const {
    const Entries pool = GetSpecialMissionsPool();
    for (const bool allowsArchived : {false, true})
        for (const bool allowsAnyDifficulty : {false, true}) {
            const MissionsSettings* const drawn = DrawMission(pool, [&](const MissionsSettings& entry) {
                return !HasId(excludedMissionIds, entry.MissionId()) &&
                       (allowsArchived || !std::ranges::count(archivedMissionIds, entry.MissionId())) &&
                       (allowsAnyDifficulty || entry._missionsDifficulty == difficulty);
            });
            if (drawn) return drawn;
        }
    Log::Error("Cannot get special mission, no available missions found.");
    return nullptr;
}

}  // namespace flumeway
