#include "game/race/riders/PathFollower.h"

#include "engine/core/Log.h"
namespace flumeway {

FIELDS(PathFollower)

void PathFollower::AttachDots() {
    NOT_BUILT_YET();
    dotsDriven = true;
}
void PathFollower::DetachDots() {
    NOT_BUILT_YET();
    dotsDriven = false;
}

}  // namespace flumeway
