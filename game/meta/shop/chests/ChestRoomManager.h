// The chests that keys open.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class ChestRoomManager : public SingletonMB<ChestRoomManager> {
    COMPONENT_TYPE(ChestRoomManager, SingletonMB<ChestRoomManager>)

public:
    void CollectKey();
};

}  // namespace flumeway
