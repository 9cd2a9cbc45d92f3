#include "game/race/track/RidingPickup.h"

#include "engine/core/Log.h"
#include "engine/picture/Animator.h"
#include "game/race/riders/PathFollower.h"

namespace flumeway {

FIELDS(RidingPickup, pathFollower, SplineFollowerGO, ControlGO, VisualGO, animator, SpawnDistanceFromPlayer, SpeedLessFromPlayer, MaxAngle, layerMask)

void RidingPickup::Ride(float, int) { NOT_BUILT_YET(); }
void RidingPickup::StopRiding() { NOT_BUILT_YET(); }
float RidingPickup::PlayerDistance() const { NOT_BUILT_YET(); return 0; }

}  // namespace flumeway
