// The keys to the chest room, of which the player holds up to three.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class ChestroomController : public SingletonMB<ChestroomController> {
    COMPONENT_TYPE(ChestroomController, SingletonMB<ChestroomController>)

public:
    int KeysCount() const;
    void OpenWhenClear(std::string_view source);
};

}  // namespace flumeway
