#include "game/meta/cups/cups/CupConfiguration.h"

#include "game/race/track/CustomLevelData.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CupSettings, FIELD_AS(name, "_name"), FIELD_AS(worldId, "_worldId"), FIELD_AS(levels, "_levels"),
       FIELD_AS(qualifyingSpots, "_qualifyingSpots"))
FIELDS(CupConfiguration, _cupSettings)
FIELDS(CupLevelMapEntry, _cupNumber, _raceNumber, _level)
FIELDS(CupLevelMap, _entries)
FIELDS(DebugConfiguration, _isDebug, _cup, _worldId)

int SpotsOfRace(const std::vector<int>& spots, int index) {
    return spots.empty() ? 0 : spots[size_t(std::clamp(index, 0, int(spots.size()) - 1))];
}

int CupSettings::GetQualifyingSpot(int index) const { return SpotsOfRace(qualifyingSpots, index); }

bool CupConfiguration::IsPlayable() const {
    return !_cupSettings.empty() &&
           std::ranges::all_of(_cupSettings, [](const CupSettings& cup) { return cup.levels >= 1; });
}

Ref<CustomLevelData> CupLevelMap::GetLevel(int cupNumber, int raceNumber) const {
    for (const CupLevelMapEntry& entry : _entries)
        if (entry._cupNumber == cupNumber && entry._raceNumber == raceNumber) return entry._level;
    return nullptr;
}

}  // namespace flumeway
