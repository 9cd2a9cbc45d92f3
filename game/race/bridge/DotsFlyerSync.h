// Carries the racers' bodies into the flight step and back, and tells the riders what they hit and touched, in an
// order that never depends on chance.
#pragma once

#include "game/race/simulation/RaceWorld.h"

namespace engine {
class BoxCollider;
class SceneObject;
class SphereCollider;
}  // namespace engine

namespace flumeway {

class CharController;
class CharRigidController;
class DotsContactSync;

class DotsFlyerSync {
public:
    void Reset() { flyers.clear(); }
    void Register(RaceWorld& world, Handle<Racer> racer, engine::Ref<CharController> character,
                  DotsContactSync& contacts);
    void PrepareInputs(RaceWorld& world, DotsContactSync& contacts);  // before the collision world is built
    void PushInputs(RaceWorld& world);
    void PullOutputs(RaceWorld& world);
    int Count() const { return int(flyers.size()); }

private:
    struct Flyer {
        engine::Ref<CharController> character;
        engine::Ref<CharRigidController> rigid;
        engine::Ref<engine::SceneObject> container;        // of the body
        engine::Ref<engine::SphereCollider> wallCollider;  // of the outer walls and triggers; may be none
        engine::Ref<engine::BoxCollider> sensor;           // the racer's trigger box; may be none
        engine::Vector3 sensorCenter, sensorSize;          // as the race world knows them
        Handle<Racer> racer;
        bool resizable = false;  // the player's box grows and shrinks with its powers
    };
    struct WallHit {
        engine::Ref<CharRigidController> rigid;
        engine::Vector3 normal;
    };
    struct TubeContact {
        engine::Ref<CharRigidController> rigid;
        engine::Ref<TubeSceneController> tube;
        bool entered;
    };
    struct RacerTouch {
        engine::Ref<CharRigidController> rigid;
        engine::Ref<engine::BoxCollider> sensor;
        RacerContactEvent event;
    };

    std::vector<Flyer> flyers;  // in the order of registration
    std::vector<WallHit> wallHits;
    std::vector<TubeContact> tubeContacts;
    std::vector<RacerTouch> touches;
};

}  // namespace flumeway
