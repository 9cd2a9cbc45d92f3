// The second way to follow the player in a race: a camera that chases it closely. The rig goes on following as ever, in
// the physics steps; the chase writes over its camera's pose only from the beginning of a frame to its end, and gives
// it back before anybody steers the rig again. Whoever writes the camera in between must first call RestoreLivePose.
#pragma once

#include "engine/core/Static.h"
#include "engine/scene/Component.h"
#include "game/presentation/camera/CameraPull.h"
#include "game/presentation/camera/ChaseCameraRig.h"
#include "game/presentation/camera/ChaseCameraSession.h"

namespace engine {
class Camera;
}

namespace flumeway {

class CameraController;

enum class ChaseLiveWriter { None = 0, Slide = 1, Air = 2, Landing = 3 };  // who moved the rig in this physics step

struct ChaseCameraDebug {
    inline static engine::Static<bool> ForceChase, ForceOff;
};

// The camera's own pose, below its parent and without the shake, while another one is shown.
class ChaseCameraOverride {
public:
    bool IsApplied() const { return isApplied; }
    void SaveLive(const engine::SceneObject& camera, engine::Vector3 appliedShake);
    ChasePose GetLiveWorldPose(const engine::SceneObject& camera) const;
    void Write(engine::SceneObject& camera, const ChasePose& pose, engine::Vector3 appliedShake);
    void Restore(engine::SceneObject& camera, engine::Vector3 appliedShake);
    ChasePose GetGameplayPose(const engine::SceneObject& camera, engine::Vector3 appliedShake) const;

private:
    engine::Vector3 _liveLocalPosition;
    engine::Quaternion _liveLocalRotation;
    bool isApplied = false;
};

// So that all of a frame sees the pose that will be drawn.
class ChaseCameraEarlyUpdate : public engine::Component {
    COMPONENT_TYPE(ChaseCameraEarlyUpdate, engine::Component)

public:
    static constexpr int ExecutionOrder = -10000;
    void Bind(engine::Ref<CameraController> owner) { _owner = owner; }

protected:
    void OnFrame() override;

private:
    engine::Ref<CameraController> _owner;
};

class ChaseCamera {
public:
    explicit ChaseCamera(CameraController& rig);

    static bool DecideChaseRace(std::string& mode);
    void BeginChaseRace();
    void EndChaseRace();
    void RestartChaseRig();      // another rider is followed
    void ResetChaseForRevive();  // starts again without easing in
    void HandOverChase();        // the rig's own view from here on
    void RestoreLivePose();
    void Apply(bool beforeUpdate);  // at the beginning of a frame, and when all in it has moved
    bool IsChaseCameraRace() const { return _chaseThisRace; }
    ChasePose GetGameplayCameraPose() const;  // the rig's own

    ChaseLiveWriter liveWriter = ChaseLiveWriter::None;
    std::string mode;  // of the latest race

private:
    void SetChaseEarlyUpdate(bool enable);
    void Step(float deltaTime, const ChasePose& live);
    bool BuildInput(ChaseInput& input);
    ChaseInput SlideInput() const;
    ChaseInput AirInput(engine::Vector3 anchor, float yaw) const;
    engine::Pose BodyAnchor() const;  // in the air, while the rig is elsewhere
    ChasePose Shown() const;
    ChasePose WithRider(const ChasePose& pose);  // whole in the picture
    ChasePose Blended(const ChasePose& live, float weight) const;

    CameraController& rig;
    ChaseCameraRig _chaseRig;
    ChaseCameraSession _chaseSession;
    ChaseCameraOverride _chaseOverride;
    engine::Ref<ChaseCameraEarlyUpdate> _chaseEarlyUpdate;
    engine::RoutineHandle _chaseEndOfFrameRoutine;
    bool _chaseThisRace = false, _chaseHandedOver = false, _chaseAnchorOnBody = false;
    CameraPull _chaseCollisionPull;

    struct Moment {
        ChasePose pose;
        double time = -1;  // on the physics clock; -1: there was none
    };
    Moment before, latest;  // what was to be seen after the last two steps
    float turned = 0;       // after the rider, in degrees
    ChasePose liveBefore;   // the rig's own pose at the latest
    ChasePose blendFrom;    // seen from the rig's own pose, with which it moves on
};

}  // namespace flumeway
