// Implemented by components of level objects that react to a racer's body: blades, bounce pads, rings, sky items.
#pragma once

#include "engine/core/Object.h"

namespace engine {
class Collider;
}

namespace flumeway {

class IRacerTriggerReceiver {
public:
    virtual ~IRacerTriggerReceiver() = default;
    virtual void OnRacerTriggerEnter(engine::Ref<engine::Collider> racerBox) = 0;
};

}  // namespace flumeway
