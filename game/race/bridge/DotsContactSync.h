// Mirrors the scene's triggers and obstacles into the race world, each as soon as it becomes active, and tells racers
// and level objects when they meet.
//
// What stands below a scene root that carries a user interface or an effect, or a rider anywhere below it, is left out:
// riders must not share a root with what they are to touch. Where one does, the log says so once.
#pragma once

#include "engine/core/Event.h"
#include "game/race/simulation/RaceWorld.h"

#include <unordered_map>

namespace engine {
class Collider;
class SceneObject;
}  // namespace engine

namespace flumeway {

class CharRigidController;

class DotsContactSync {
public:
    void Start();  // takes in what is there, and from now on all that comes
    void Reset();
    void Discover(RaceWorld& world);     // what came since the last call
    void PushProxies(RaceWorld& world);  // what moved, or was switched on or off

    Handle<ContactProxy> RegisterRacer(RaceWorld& world, engine::Ref<engine::Collider> box, Handle<Racer> racer);
    void UpdateRacerShape(RaceWorld& world, engine::Ref<engine::Collider> box);
    static void Dispatch(const RaceWorld& world, engine::Ref<CharRigidController> rigid,
                         engine::Ref<engine::Collider> racerBox, const RacerContactEvent& event);
    std::string_view DescribeContact(engine::Ref<engine::Collider> collider) const;  // for reports of falls
    int Count() const { return int(proxies.size()); }

private:
    struct Proxy {
        engine::Ref<engine::Collider> collider;
        Handle<ContactProxy> handle;
        engine::Pose pose;  // this and the next as the race world knows them
        engine::ShapeRef shape;
        const void *place, *ownersPlace;  // the collider's and its object's memory, for the processor to fetch ahead
        bool isRacer = false;
        bool enabled = false;
    };
    enum class RootKind { Open, ForShow, Riders };
    RootKind KindOf(engine::SceneObject& root);
    void Consider(RaceWorld& world, engine::Ref<engine::Collider> collider);
    Handle<ContactProxy> Add(RaceWorld& world, ContactProxy proxy);
    const Proxy* Find(const engine::Ref<engine::Collider>& collider) const;

    std::vector<Proxy> proxies;
    std::vector<engine::Ref<engine::Collider>> arrivals;
    std::vector<engine::SceneObject*> moved;               // for use within PushProxies
    std::unordered_map<engine::ObjectId, bool> known;      // colliders that were looked at: whether they are contacts
    std::unordered_map<engine::ObjectId, RootKind> roots;  // of scenes
    engine::EventToken arriving;
    bool reportedDeadTrigger = false;
};

}  // namespace flumeway
