/*
 * Entry points for handing riders and tubes to the race simulation. IsActive answers with a plain
 * false and touches nothing else, so a caller can ask it first; the other functions go to
 * NOT_BUILT_YET. The pose query also empties its output before returning false.
 */
#include "game/race/simulation/DotsRaceSimulation.h"

#include "engine/core/Log.h"
#include "game/race/simulation/SlideRider.h"

namespace flumeway {

void DotsRaceSimulation::PrepareForRace() { NOT_BUILT_YET(); }
bool DotsRaceSimulation::IsActive() { return false; }
void DotsRaceSimulation::RegisterRider(engine::Ref<PathFollower>, engine::Ref<CharController>) { NOT_BUILT_YET(); }
void DotsRaceSimulation::PlaceRider(engine::Ref<PathFollower>, engine::Ref<TubeSceneController>, double) { NOT_BUILT_YET(); }
bool DotsRaceSimulation::TryGetRiderPose(engine::Ref<PathFollower>, SlideRiderPose& pose) {
    NOT_BUILT_YET();
    pose = {};
    return false;
}
void DotsRaceSimulation::AddBotReactions(engine::Ref<CharController>) { NOT_BUILT_YET(); }
void DotsRaceSimulation::MarkTubeDirty(engine::Ref<TubeSceneController>) { NOT_BUILT_YET(); }
void DotsRaceSimulation::ReleaseTube(engine::Ref<TubeSceneController>) { NOT_BUILT_YET(); }
void DotsRaceSimulation::SyncNow() { NOT_BUILT_YET(); }

}  // namespace flumeway
