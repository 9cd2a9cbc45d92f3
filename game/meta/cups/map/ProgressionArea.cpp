#include "game/meta/cups/map/ProgressionArea.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"

namespace flumeway {

using namespace engine;

FIELDS(AreaNode, _requiredRaceStars, _maxLoseRaceStars, _rewardCardId, _rewardCoins, _rewardGems)
FIELDS(ProgressionArea, _areaId, _worldId, _areaName, _levels, _qualifyingSpots, _areaNodes)
FIELDS(ProgressionAreasList, _progressionAreas)

const std::vector<ProgressionArea>& ProgressionMapRemoteConfig::GetProgressionAreas() const {
    if (_progressionAreas) return _progressionAreas->_progressionAreas;
    _progressionAreas = std::make_shared<ProgressionAreasList>();
    try {
        if (!PlainText::IsBlank(ProgressionAreasJson))
            OverwriteFromJson(*_progressionAreas, ProgressionAreasJson, "ProgressionAreasJson");
    } catch (const JsonError& error) {
        Log::Warning("[ProgressionMap] ProgressionAreasJson cannot be read: {0}", error.what());
    }
    return _progressionAreas->_progressionAreas;
}

}  // namespace flumeway
