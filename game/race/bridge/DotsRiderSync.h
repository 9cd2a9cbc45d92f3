// Carries the riders' steering into the race world before its step, and their poses back after it.
#pragma once

#include "game/race/simulation/RaceWorld.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class BotCharController;
class CharController;
class PathFollower;

class DotsRiderSync {
public:
    void Reset();  // gives the followers back to themselves
    Handle<Racer> Register(RaceWorld& world, engine::Ref<PathFollower> follower, engine::Ref<CharController> character);
    void Place(RaceWorld& world, engine::Ref<PathFollower> follower, Handle<SlideTube> tube, double percent);
    void PushInputs(RaceWorld& world);
    void PullOutputs(RaceWorld& world);

    int Count() const { return int(riders.size()); }
    Handle<Racer> TryGetEntity(engine::Ref<PathFollower> follower) const;  // none for a stranger
    // Null before the first.
    const SlideRiderPose* TryGetPose(const RaceWorld& world, engine::Ref<PathFollower> follower) const;

private:
    struct Rider {
        engine::Ref<PathFollower> follower;
        engine::Ref<CharController> character;
        engine::Ref<BotCharController> bot;  // none for the player
        Handle<Racer> racer;
        bool hasPose = false;
        bool anglesKnown = false;  // a bot's angles were read; they are read again only when somebody else turned it
        bool ticking = false;
    };

    const Rider* Find(engine::Ref<PathFollower> follower) const;
    void RemoveDeadRiders(RaceWorld& world);
    void ReadInputs(Rider& rider, SlideRider& inputs, bool readTransforms) const;
    void MoveBots(RaceWorld& world);

    std::vector<Rider> riders;  // in the order of registration, which every step keeps
};

}  // namespace flumeway
