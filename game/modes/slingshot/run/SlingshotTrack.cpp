/*
 * Builds the row of tubes from a list of ids, adding up its length, then shows or hides it and
 * takes it down again. Build comes first, as Finish needs at least one tube; Clear empties the row
 * and resets the length for the next one.
 */
#include "game/modes/slingshot/run/SlingshotTrack.h"

#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/mechanics/TubeMechanics.h"
#include "game/race/track/LevelElementsRepository.h"
#include "game/race/track/RuntimeMeshCleanup.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

void SlingshotTrack::Build(const std::vector<std::string>& elements, int extraTubes,
                           const LevelElementsRepository& repository, SceneObject& parent) {
    for (const std::string& id : elements) {
        AddTube(id, repository, parent);
        // The count runs down to zero behind the first element, so later ones get none: A and B
        // with 2 extras give A, 0F, 0F, B.
        for (; extraTubes > 0; --extraTubes) AddTube(AdditionalTubeId, repository, parent);
    }
}

void SlingshotTrack::AddTube(std::string_view id, const LevelElementsRepository& repository, SceneObject& parent) {
    TubeSceneController& tube = *Copy(*repository.GetElementById(id), &parent).GetComponent<TubeSceneController>();
    tube.Initialize(tube.GetConfiguredTubeType(), true);
    // Taken before the new tube joins the list, or the tube would be its own predecessor.
    const Ref<TubeSceneController> previous = tubes.empty() ? nullptr : tubes.back();
    tubes.push_back(&tube);
    length += tube.Length();
    if (tube.isCutTube || tube.isCutTubeEnd) {
        const auto cuts =
            LevelMechanicsManager::Instance()->GetMechanic<CutTubeLevelMechanic>(LevelMechanicType::CutTube);
        if (cuts) tube.isCutTube ? cuts->CreateIntroCut(tube) : cuts->CreateOutroCut(tube);
    }
    tube.SetPosition(int(tubes.size()) - 1, previous);
}

void SlingshotTrack::Finish(bool showTubes) {
    for (const Ref<TubeSceneController>& tube : tubes) tube->Owner().SetActive(showTubes);
    const SceneObject& last = tubes.back()->Owner();
    for (SceneObject* const child : last.Children())
        if (!_floor && child->HasTag("gameOver")) _floor = child;
    if (!_floor) return;
    // Out of the last tube and up to its parent, so that the floor stays active when the tubes are
    // hidden.
    _floor->SetParent(last.Parent().Get());
    _floor->SetActive(true);
}

void SlingshotTrack::Clear() {
    for (const Ref<TubeSceneController>& tube : std::exchange(tubes, {})) {
        if (!tube) continue;
        // The meshes are released while the tube still exists to lead to them.
        RuntimeMeshCleanup::ReleaseTubeMeshes(&tube->Owner());
        Destroy(&tube->Owner());
    }
    Destroy(_floor);
    length = 0;
}

}  // namespace flumeway
