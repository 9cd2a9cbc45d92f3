#include "game/meta/cups/SkylineCupRuntime.h"

#include "engine/core/Log.h"

namespace flumeway {

void SkylineCupRuntime::ResetRace() { NOT_BUILT_YET(); }
uint32_t SkylineCupRuntime::PinnedSeed() {
    NOT_BUILT_YET();
    return 0;
}

}  // namespace flumeway
