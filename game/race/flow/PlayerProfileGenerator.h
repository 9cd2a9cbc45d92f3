// Makes the profiles of the player and of the bots.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class PlayerProfile;

class PlayerProfileGenerator : public SingletonMB<PlayerProfileGenerator> {
    COMPONENT_TYPE(PlayerProfileGenerator, SingletonMB<PlayerProfileGenerator>)

public:
    engine::Ref<PlayerProfile> PlayersProfile() const;
};

}  // namespace flumeway
