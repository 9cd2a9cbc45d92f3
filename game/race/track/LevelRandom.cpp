#include "game/race/track/LevelRandom.h"

#include "engine/core/Log.h"

namespace flumeway {

uint32_t LevelRandom::Seed() {
    NOT_BUILT_YET();
    return 0;
}

}  // namespace flumeway
