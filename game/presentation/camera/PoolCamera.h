// How the gameplay camera sees the end of a race: it flies round who dives into the pool and awaits the splash, goes
// below the water after him, and stands before the stage on which he comes up.
#pragma once

#include "engine/async/Routine.h"
#include "game/presentation/camera/ClearView.h"

namespace engine {
class SceneObject;
class SmoothMotion;
}  // namespace engine

namespace flumeway {

class CameraController;

class PoolCamera {
public:
    explicit PoolCamera(CameraController& rig) : rig(rig) {}

    void Follow();                                       // from the last slide on, or from the surface
    void Sink();                                         // with who still falls when his run is over
    void Dive();                                         // in one step
    void Watch(engine::Ref<engine::SceneObject> stage);  // who sits there looks at the camera
    void Stop();
    void ClearTheView();  // after each frame

private:
    engine::Routine FinishFollow();
    engine::Routine FollowFall();
    engine::Routine FollowBelow();
    engine::Routine StageFollow(engine::Ref<engine::SceneObject> stage);
    void StandBelow(float lower = 0);     // he is seen so many metres under the picture's middle
    void ShowAside(engine::Vector3 way);  // so far from where he is
    void PutBack();
    float Surface() const;

    CameraController& rig;
    ClearView clearView;
    engine::RoutineHandle view;
    engine::Ref<engine::SmoothMotion> shownAside;
    float yaw = 0, heading = 0;  // of the rig, and of the rider when he left the slide
    bool isFollowing = false, isUnderWater = false;
};

}  // namespace flumeway
