// The keys to the chest room, of which the player holds up to three.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class ChestroomController : public SingletonMB<ChestroomController> {
    COMPONENT_TYPE(ChestroomController, SingletonMB<ChestroomController>)

public:
    engine::Event<int> OnKeyCollected;  // how many there are now
    int KeysCount() const;
    bool CanSpawnKey() const;  // this race may hold one
    void OpenWhenClear(std::string_view source);
};

}  // namespace flumeway
