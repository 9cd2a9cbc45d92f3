#include "game/services/AchievementsHelper.h"

#include "engine/core/Log.h"

namespace flumeway {

engine::Task<> AchievementsHelper::Init() {
    NOT_BUILT_YET();
    co_return;
}

}  // namespace flumeway
