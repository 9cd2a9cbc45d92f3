// Riders as they sit in the pool after a race, each on its own ring. Only what is seen of them moves: their bodies stay
// where the race left them.
#pragma once

#include "engine/core/Maths.h"
#include "engine/core/Object.h"

#include <vector>

namespace engine {
class SceneObject;
}

namespace flumeway {

class CharController;

class PoolGuests {
public:
    enum class Mood { Cheers, Claps, Sighs };

    void Seat(CharController& rider, engine::Ref<engine::SceneObject> seat, Mood mood);
    void SendAway(CharController& rider);  // out of the picture
    void Hold();                           // in every late frame: the race goes on moving them
    void Leave();
    bool Has(const CharController& rider) const;
    bool IsEmpty() const { return guests.empty(); }

private:
    struct Guest {
        engine::Ref<CharController> rider;
        engine::Ref<engine::SceneObject> seat;  // none: sent away
        engine::Pose atHome;                    // of its picture, below its body
        engine::Pose held;                      // the same, as it reads back
        double since = 0;
    };
    Guest& Invite(CharController& rider);  // the reference is good until the next one

    std::vector<Guest> guests;
};

}  // namespace flumeway
