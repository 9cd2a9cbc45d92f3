// Base of the effects. The manager makes one of each and activates its object for every use; while that is active, any
// end of the player's race ends the effect.
#pragma once

#include "engine/async/Routine.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <array>

namespace flumeway {

class CharController;

class Powerup : public engine::Component {
    OBJECT_TYPE(Powerup, engine::Component)

public:
    static std::array<engine::Event<>*, 4> RaceEnds();  // finish jump, pool, completion, death

    virtual void Activate(CharController& /*owner*/) {}    // some effects have a start of their own
    virtual void DisablePowerUp() = 0;                     // at any stage; a second call does nothing
    virtual bool IsEffectActive() const { return false; }  // for one that must hold the gauge longer than it is shown

protected:
    void OnEnable() override;
    bool TryDisable() { return !std::exchange(isDisabled, true); }  // false: it was off already

    bool isDisabled = false;
};

}  // namespace flumeway
