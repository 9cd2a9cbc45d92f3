// How the gameplay camera sees the end of a race: it comes round to who dives into the pool, goes below the water after
// him, and stands before the stage on which he comes up.
#pragma once

#include "engine/async/Routine.h"
#include "engine/core/Maths.h"
#include "engine/core/Object.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class CameraController;

class PoolCamera {
public:
    explicit PoolCamera(CameraController& rig) : rig(rig) {}

    void Follow();                                       // from the last slide on
    void Dive();                                         // in one step
    void Watch(engine::Ref<engine::SceneObject> stage);  // who sits there looks at the camera
    void Stop() { view.Stop(); }

private:
    engine::Routine FinishFollow();
    engine::Routine StageFollow(engine::Ref<engine::SceneObject> stage);
    void Circle(float degreesPerSecond);
    void StandByPool(engine::Vector3 stand, float share);

    CameraController& rig;
    engine::RoutineHandle view;
    bool isUnderWater = false;
};

}  // namespace flumeway
