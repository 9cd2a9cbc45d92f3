#include "game/meta/missions/LeaguesHelper.h"

#include "engine/core/Log.h"

namespace flumeway {

engine::Ref<engine::Sprite> LeaguesHelper::GetPlayerRankIcon() {
    NOT_BUILT_YET();
    return nullptr;
}

engine::Ref<engine::Sprite> LeaguesHelper::GetOpponentRankIcon() {
    NOT_BUILT_YET();
    return nullptr;
}

}  // namespace flumeway
