#include "game/race/track/RidingPickup.h"

#include "engine/picture/Animator.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RidingPickup, pathFollower, SplineFollowerGO, ControlGO, animator, SpawnDistanceFromPlayer, layerMask)

float RidingPickup::PlayerDistance() const {
    return PlayerController::Instance()->characterController->pathFollower->FollowerDistancePassed;
}

void RidingPickup::Ride(float startDistance, int randomStream) {
    const CharController& player = *PlayerController::Instance()->characterController;
    pathFollower->SetFollowerUpdateCallback([this] { SitOnSlide(); });
    pathFollower->InitFollower();
    pathFollower->FollowBraidStrandOf(*player.pathFollower);
    pathFollower->SetFollowOffsetDistance(startDistance);
    pathFollower->SetSpeed(player.followSpeed - SpeedLessFromPlayer);
    ControlGO->SetLocalEuler({0, 0, RaceDeterminism::Range(randomStream, -MaxAngle, MaxAngle)});
    pathFollower->StartFollow();
    pathFollower->SetReachedLastTubeEndCallback([this] { RideEnded(); });
    pathFollower->SetReachedCutTubeEndCallback([this] { RideEnded(); });
}

void RidingPickup::StopRiding() {
    pathFollower->StopFollow();
    pathFollower->SetFollowerUpdateCallback(nullptr);
    pathFollower->SetReachedLastTubeEndCallback(nullptr);
    pathFollower->SetReachedCutTubeEndCallback(nullptr);
    const Ref<LevelManager> level = LevelManager::Registered();
    if (level && level->PathFallowListener) level->PathFallowListener->RemoveFollower(pathFollower);
}

void RidingPickup::SitOnSlide() {
    constexpr float RaycastDistance = 5, AngleThreshold = 90;
    const Vector3 way = SplineFollowerGO->LocalEuler();
    ControlGO->SetPosition(SplineFollowerGO->Position());
    ControlGO->SetLocalEuler({way.x, way.y, ControlGO->LocalEuler().z});
    RaceHit hit;
    if (!RacePhysics::Raycast(ControlGO->Position(), -ControlGO->Up(), hit, RaycastDistance, layerMask) ||
        !hit.collider->Owner().HasTag("tube"))
        return;
    const float lean = Angle(hit.normal, ControlGO->Up()),
                side = Angle(ControlGO->Right(), hit.normal) > AngleThreshold ? 1.0f : -1.0f;
    const Vector3 control = ControlGO->LocalEuler();
    VisualGO->SetPosition(hit.point);
    VisualGO->SetLocalEuler({control.x, control.y, control.z + lean * side});
}

}  // namespace flumeway
