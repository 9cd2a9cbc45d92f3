// One reward of a node of the map, which is given once.
#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Sprite;
}

namespace flumeway {

struct ProgressionMapNodeReward;

struct MapReward {
    static constexpr std::string_view COINS_REWARD_KEY = "coins";
    static constexpr std::string_view GEMS_REWARD_KEY = "gems";
    static constexpr std::string_view SKIN_REWARD_KEY = "skin";

    int NodeIndex = 0;
    int CumulativeStars = 0;  // the total that reaches it
    std::string_view Key;
    int Amount = 0;  // of coins or gems
    std::string CardId;

    static std::vector<MapReward> Of(const ProgressionMapNodeReward& node);  // coins, gems, skin: those that it has
    static engine::Ref<engine::Sprite> PreviewOfCard(const std::string& cardId);  // none for an unknown card

    bool IsCoins() const { return Key == COINS_REWARD_KEY; }
    bool IsSkin() const { return Key == SKIN_REWARD_KEY; }
    bool IsClaimed() const;
    std::string SkinName() const;
    // False where it was claimed before, or is a card that the game doesn't have. `origin`: where it is on screen.
    bool Grant(engine::Ref<engine::SceneObject> origin) const;
};

}  // namespace flumeway
