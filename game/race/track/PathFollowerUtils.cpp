/*
 * Walks a chain of tubes from its beginning, adding up lengths until a test accepts a tube, and
 * answers with that tube and the length before it. The overloads differ in the test, by distance
 * or by identity, and in whose chain they walk.
 */
#include "game/race/track/PathFollowerUtils.h"

#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using engine::Ref;

namespace {

template <class Test>
PathFollowerUtils::Place FindFirst(const TubeList& tubes, Test isIt) {
    float before = 0;
    for (const Ref<TubeSceneController>& tube : tubes) {
        if (isIt(tube, before)) return {tube, before};
        before += tube->Length();
    }
    return {nullptr, before};
}

}  // namespace

PathFollowerUtils::Place PathFollowerUtils::FindTube(const TubeList& tubes, float distance) {
    // A joint belongs to the tube after it: with two tubes of length 10, distance 10 finds the
    // second, and 20 finds none. A negative distance finds the first.
    return FindFirst(tubes, [=](const auto& tube, float before) { return before + tube->Length() > distance; });
}
PathFollowerUtils::Place PathFollowerUtils::FindTube(const TubeList& tubes, Ref<TubeSceneController> target) {
    return FindFirst(tubes, [=](const auto& tube, float) { return tube == target; });
}
PathFollowerUtils::Place PathFollowerUtils::FindTube(float distance) {
    // Needs a LevelManager whose LevelGenerator is set.
    return FindTube(LevelManager::Instance()->LevelGenerator->Tubes(), distance);
}
PathFollowerUtils::Place PathFollowerUtils::FindTube(Ref<TubeSceneController> target) {
    return FindTube(LevelManager::Instance()->LevelGenerator->Tubes(), target);
}

}  // namespace flumeway
