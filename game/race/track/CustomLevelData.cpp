/*
 * Answers questions about authored levels and finds the pieces they name. A name is looked for in
 * an extra repository first, then in the one the caller hands over. The extra repository is
 * fetched on first use and kept from then on, as is the answer that there is none.
 */
#include "game/race/track/CustomLevelData.h"

#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "game/race/track/LevelElementsRepository.h"
#include "game/race/track/TubeSceneController.h"

#include <optional>

namespace flumeway {

using namespace engine;

FIELDS(BraidCurve, Points, EndYaw, EndGrade)
FIELDS(BraidLane, Elements, Curves)
FIELDS(BraidSectionPlacement, AfterElementIndex, SplitId, BraidIds, MergeId, LaneElements, MergeMode, MergeOffset,
       MergeYaw, ParentLane, ParentSection)
FIELDS(ManualCollectablePlacement, Type, Mode, WorldPosition, ElementIndex, LocalOffset, DistanceLod)
FIELDS(ElementPlacement, Address, LocalPosition, LocalEulerAngles, LocalScale, UseSplineAnchor, AnchorTubeIndex,
       AnchorSplinePercent)
FIELDS(ObstaclePlacement)
FIELDS(DecoElementPlacement, HasCollider, ColliderType, ColliderCenter, ColliderSize, ColliderRadius,
       OverrideDistanceLod, ActiveDistance, InactiveDistance)
FIELDS(CustomLevelData::Lane, Elements, Offset, HasStart, HasFinish)
FIELDS(CustomLevelData, Elements, StartElements, Lanes, FinishElements, Curves, BraidSections, PlayerStartOffset,
       ForcedPlayerPosition, BakedLevelTemplate, Mechanics, CollectablePatterns, ManualCollectables, DecoElements,
       Obstacles, SpawnRandomCollectables, SpawnRandomObstacles)
FIELDS(BakedLevelInfo::BakedLane, Tubes, HasFinish, IsReferenceLane)
FIELDS(BakedLevelInfo, Lanes, PlayerLaneIndex)
FIELDS(CustomCurveTube, Curve)

namespace {
// Empty: not looked for yet. Holding a null Ref: looked for, and there is none.
Static<std::optional<Ref<LevelElementsRepository>>> extras;
}

bool CustomLevelData::HasBakedLevel() const {
    return !BakedLevelTemplate.empty() && Assets::Exists(BakedLevelTemplate);
}

Ref<LevelElementsRepository> CustomLevelElements::Extras() {
    // A missing asset is stored as a null Ref, which still fills the optional, so later calls skip
    // the search.
    if (!*extras) *extras = Assets::Exists(ResourcePath) ? Assets::Get<LevelElementsRepository>(ResourcePath) : nullptr;
    return **extras;
}

Ref<SceneObject> CustomLevelElements::Find(std::string_view id) {
    const Ref<LevelElementsRepository> repository = Extras();
    // Without the check on the id, an empty one could match an element with an empty name.
    if (!repository || id.empty()) return nullptr;
    for (const Ref<SceneObject>& element : repository->GetAllElements())
        if (element && element->Name() == id) return element;
    return nullptr;
}

Ref<SceneObject> CustomLevelElements::Resolve(Ref<LevelElementsRepository> repository, std::string_view id) {
    // An extra piece is found even where the caller's repository is null.
    if (const Ref<SceneObject> extra = Find(id)) return extra;
    return repository ? repository->GetElementById(id) : nullptr;
}

}  // namespace flumeway
