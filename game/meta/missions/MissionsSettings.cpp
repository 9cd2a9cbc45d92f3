/*
 * Lists a mission's fields for the engine's field table, and finds its title under the mission id,
 * which is also the fallback.
 */
#include "game/meta/missions/MissionsSettings.h"

#include "game/foundation/texts/Localization.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsSettings, _missionId, _isDepricated, _useInSpecialMissions, _isFTUE, _inOneRace, _missionsCategory,
       _missionsDifficulty, _missionsRepetition, _missionsType, _icon, _title, _goals, _specialMissionGoals)

std::string MissionsSettings::TitleLocalized() const { return Localization::TranslationOr(_missionId, _missionId); }

}  // namespace flumeway
