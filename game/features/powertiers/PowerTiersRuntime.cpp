#include "game/features/powertiers/PowerTiersRuntime.h"

#include "engine/core/Log.h"

namespace flumeway {

bool PowerTiersRuntime::IsRaceActive() {
    NOT_BUILT_YET();
    return false;
}
int PowerTiersRuntime::Tier() {
    NOT_BUILT_YET();
    return 0;
}

}  // namespace flumeway
