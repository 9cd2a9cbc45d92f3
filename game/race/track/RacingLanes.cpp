#include "game/race/track/RacingLanes.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"

namespace flumeway {

// A race may have lanes only where level generation is on and asks for more than one.
bool RacingLanes::MultiLaneRequested() {
    const auto& feature = FeatureManager::Configuration().LevelGeneration;
    if (feature && feature.Config().laneCount > 1) NOT_BUILT_YET();
    return false;
}

void RacingLanes::ResolveMultiLaneRace() { MultiLaneRequested(); }
const TubeList* RacingLanes::GetLaneSequence(int) { return nullptr; }
bool RacingLanes::IsLaneComplete(int) const { return true; }
void RacingLanes::RegisterProceduralReferenceLane() { MultiLaneRequested(); }
void RacingLanes::BuildRacingLanes() { MultiLaneRequested(); }
void RacingLanes::SpawnExtraLaneContent() { MultiLaneRequested(); }
void RacingLanes::Clear() {}

}  // namespace flumeway
