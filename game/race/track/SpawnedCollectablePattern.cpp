#include "game/race/track/SpawnedCollectablePattern.h"

#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CollectableDistanceLodOverrideEntry, Index, ActiveDistance, InactiveDistance)
FIELDS(SpawnedCollectablePatternData, pattern, tubeIndex, reversePlacement, collectableFreePositions,
       freeLocalPositions, freeLocalRotations, collectableDistanceLodOverrideEntries)
FIELDS(SpawnedCollectablePatternComponent, patternData, collectables)

SpawnedCollectablePatternData SpawnedCollectablePatternData::CaptureFromScene(
    const SpawnedCollectablePatternData& source, const Collectables& collectables,
    Ref<TubeSceneController> anchorTube) {
    if (source.pattern.Placements.empty()) return {};
    SpawnedCollectablePatternData data{source.pattern, source.tubeIndex, source.reversePlacement, {}, {}, {}, {}};
    for (size_t i = 0; i < collectables.size(); ++i) {
        const Ref<CollectableController>& one = collectables[i];
        data.collectableFreePositions.push_back(one && one->freePosition);
        if (one && one->OverrideDistanceLod)
            data.collectableDistanceLodOverrideEntries.push_back({int(i), one->ActiveDistance, one->InactiveDistance});
    }
    const std::vector<int>& free = data.collectableFreePositions;
    if (!anchorTube || std::find(free.begin(), free.end(), 1) == free.end()) return data;
    const SceneObject& tube = anchorTube->Owner();
    for (size_t i = 0; i < collectables.size(); ++i) {
        data.freeLocalPositions.push_back({});
        data.freeLocalRotations.push_back({});
        if (!free[i]) continue;
        const SceneObject& object = collectables[i]->Owner();
        data.freeLocalPositions.back() = WideTubeLateral::UnscaleLocalX(tube.ToLocal(object.Position()), anchorTube);
        data.freeLocalRotations.back() = tube.Rotation().Inverse() * object.Rotation();
    }
    return data;
}

std::vector<int> SpawnedCollectablePatternData::GetFreePositionFlags(int expectedCount) const {
    return collectableFreePositions.empty() ? std::vector<int>(size_t(expectedCount)) : collectableFreePositions;
}

}  // namespace flumeway
