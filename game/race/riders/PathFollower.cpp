#include "game/race/riders/PathFollower.h"

#include "engine/core/Log.h"
#include "engine/space/SplineFollower.h"

namespace flumeway {

FIELDS(PathFollower, splineFollower)

void PathFollower::StopFollow() { NOT_BUILT_YET(); }
void PathFollower::AttachDots() {
    dotsDriven = true;
    dotsPercent = splineFollower->Percent();
    splineFollower->SetEnabled(false);
}
void PathFollower::DetachDots() {
    dotsDriven = false;
    splineFollower->SetEnabled(true);
}

}  // namespace flumeway
