// The race-track generator: lays the tubes of a race and of its racing lanes.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class SceneManager : public engine::Component, public ILevelGenerator {
    COMPONENT_TYPE(SceneManager, engine::Component)

public:
    const TubeList& Tubes() const override;
    engine::Ref<TubeSceneController> FinishTube() const override;

    // Racing lanes; none for a single-lane track. A lane that is still being built grows frame by frame.
    int LaneCount() const;
    const TubeList* GetLaneSequence(int laneIndex);  // null outside [0, LaneCount)
    bool IsLaneComplete(int laneIndex) const;        // true for an unknown lane
};

}  // namespace flumeway
