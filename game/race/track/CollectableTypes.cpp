/*
 * Finds pickup templates in an authored list, by type or by the name of the object that carries
 * the prefab. The lookups share one linear search, so the first match wins where entries repeat.
 * The repository reads its list through _config, which must be set before its lookups run.
 */
#include "game/race/track/CollectableTypes.h"

#include "game/race/track/CollectableController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CollectableData, type, prefab, gizmoColor)
FIELDS(CollectablesConfig, FIELD_AS(Collectables, "CollectableData"))
FIELDS(GridPosition, x, y)
FIELDS(GridPlacementData, position, templateName)
FIELDS(CollectablePattern, Id, Placements)
FIELDS(CollectableDistanceLodOverride, OverrideDistanceLod, ActiveDistance, InactiveDistance)
FIELDS(CollectableRepository, _config, defaultGizmoColor, showGizmos, _patterns)

namespace {

template <class Test>
const CollectableData* Find(const std::vector<CollectableData>& list, Test test) {
    // The result points into the list itself, so it holds just until the vector changes; the
    // callers here copy what they need and drop it.
    const auto found = std::find_if(list.begin(), list.end(), test);
    return found == list.end() ? nullptr : &*found;
}
auto IsNamed(std::string_view name) {
    // An entry without a prefab matches no name. The lambda keeps a view, not the text, so it must
    // not outlive the caller's string.
    return [=](const CollectableData& data) { return data.prefab && data.prefab->Owner().Name() == name; };
}

}  // namespace

Ref<CollectableController> CollectablesConfig::TryGetPrefab(CollectableType type) const {
    const CollectableData* const data =
        Find(Collectables, [=](const CollectableData& one) { return one.type == type; });
    return data ? data->prefab : nullptr;
}

Ref<CollectableController> CollectablesConfig::TryGetPrefab(std::string_view prefabName) const {
    const CollectableData* const data = Find(Collectables, IsNamed(prefabName));
    return data ? data->prefab : nullptr;
}

std::vector<Ref<SceneObject>> CollectableRepository::GetAllElements() const {
    std::vector<Ref<SceneObject>> elements;
    for (const CollectableData& data : Collectables()) elements.push_back(&data.prefab->Owner());
    return elements;
}

Color CollectableRepository::GetGizmoColor(std::string_view prefabName) const {
    const CollectableData* const data = Find(Collectables(), IsNamed(prefabName));
    return data ? data->gizmoColor : defaultGizmoColor;
}

}  // namespace flumeway
