// Owns the player's rider.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CharController;

class PlayerController : public SingletonMB<PlayerController> {
    COMPONENT_TYPE(PlayerController, SingletonMB<PlayerController>)

public:
    engine::Ref<CharController> characterController;
};

}  // namespace flumeway
