// The second way to follow the player in a race: a camera that chases it closely. While it has the picture it writes
// over the rig's own pose after each frame, and gives that pose back before anybody else reads it.
#pragma once

namespace flumeway {

class CameraController;

enum class ChaseLiveWriter { None, Slide, Air, Landing };  // who moved the rig in this physics step

class ChaseCamera {
public:
    void BeginRace(CameraController& rig);  // decides whether this race is chased
    void EndRace() {}
    void Restart() {}          // another rider is followed
    void ResetForRevive() {}   // starts again without easing in
    void HandOver() {}         // the rig's own view from here on
    void RestoreLivePose() {}  // gives the rig's pose back
    void Apply() {}            // after each frame
    bool IsChaseCameraRace() const { return false; }

    ChaseLiveWriter liveWriter = ChaseLiveWriter::None;
};

}  // namespace flumeway
