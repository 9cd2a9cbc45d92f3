// What others show of the leagues: the small icons beside racers' names, and ranks' names.
#pragma once

#include "engine/picture/Sprite.h"

namespace flumeway {

struct LeaguesHelper {
    static engine::Ref<engine::Sprite> GetPlayerRankIcon();
    static engine::Ref<engine::Sprite> GetOpponentRankIcon();   // of a rank near the player's
    static std::string GetRandomRankId();                       // the player's, or one next to it
    static std::string DisplayName(std::string_view rankName);  // in the chosen language, with or without its numeral
};

}  // namespace flumeway
