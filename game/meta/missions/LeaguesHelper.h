// The small icons of leagues that stand beside racers' names.
#pragma once

#include "engine/picture/Sprite.h"

namespace flumeway {

struct LeaguesHelper {
    static engine::Ref<engine::Sprite> GetPlayerRankIcon();
    static engine::Ref<engine::Sprite> GetOpponentRankIcon();  // of a rank near the player's
};

}  // namespace flumeway
