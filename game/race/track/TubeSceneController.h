// One slide segment of the track: its spline, its type, its flags and its surfaces. The track
// generator places it; riders follow its spline; the race world keeps a copy of its geometry, so
// whoever changes that reports it with DotsRaceSimulation::MarkTubeDirty.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Spline;
}

namespace flumeway {

enum class TubeType { Normal = 0, Closed = 1, Downward = 2, Cut = 3 };
ENUM_NAMES(TubeType, Normal, Closed, Downward, Cut)

enum class SplineDirection { Backward = -1, Forward = 1 };
ENUM_NAMES(SplineDirection, Backward, Forward)

class TubeSceneController : public engine::Component {
    COMPONENT_TYPE(TubeSceneController, engine::Component)

public:
    bool isBooster = false;
    bool isBrake = false;
    bool isBraidStrand = false;
    engine::Ref<engine::Spline> splineComputer;
    SplineDirection followDirection = SplineDirection::Forward;  // of riders along the spline
    bool isFirstScene = false;
    bool isFinishScene = false;
    bool isLaneFinishEnd = false;       // last piece of a racing lane
    bool isCutTube = false;             // the slide ends here and riders jump
    bool isCutTubeEnd = false;          // the slide goes on here
    bool isDownwardStartOrEnd = false;
    TubeType tubeType = TubeType::Normal;

    TubeType GetTubeType() const { return tubeType; }
    float Length() const { return length; }  // along the spline

protected:
    float length = 0;
};

}  // namespace flumeway
