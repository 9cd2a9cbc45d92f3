// One of the things that a rider does, with a state of its own. It works on the rider, and reaches the other duties
// through RiderDuties.
#pragma once

#include "engine/async/Routine.h"
#include "engine/core/Maths.h"
#include "engine/core/Object.h"

namespace flumeway {

class CharController;
class TubeSceneController;
struct RiderDuties;

class RiderDuty {
public:
    using Racer = engine::Ref<CharController>;
    using Tube = engine::Ref<TubeSceneController>;

    RiderDuty(CharController& rider, RiderDuties& duties) : rider(rider), duties(duties) {}
    RiderDuty(const RiderDuty&) = delete;

protected:
    CharController& rider;
    RiderDuties& duties;
};

}  // namespace flumeway
