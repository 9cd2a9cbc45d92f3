/*
 * Mirrors the scene's touchable colliders as proxies in the race world, and hands the contacts
 * found there back to riders and trigger receivers. Arriving colliders wait in a queue until
 * PushProxies, which judges each of them once and then carries over changes of enabled state, pose
 * and shape. Riders' own boxes do not pass that judgement but come through RegisterRacer. Dispatch
 * goes the other way, from a contact event to the scene objects concerned.
 */
#include "game/race/bridge/DotsContactSync.h"

#include "engine/interface/Canvas.h"
#include "engine/scene/Scene.h"
#include "engine/space/Collider.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/RiderTouches.h"
#include "game/race/simulation/ContactWorld.h"
#include "game/race/simulation/Guarded.h"
#include "game/race/simulation/IRacerTriggerReceiver.h"
#include "game/race/simulation/OnlyForShow.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr int RacerBoxLayer = 11, OuterSphereLayer = 18;

// Receivers may sit on the collider's own object or on that of the body it belongs to. Where both
// are one object, the second search is left out, so that no receiver is listed, and called, twice.
std::vector<Ref<IRacerTriggerReceiver>> ReceiversOf(const Collider& collider) {
    std::vector<Ref<IRacerTriggerReceiver>> receivers = collider.Owner().GetComponents<IRacerTriggerReceiver>();
    const Ref<RigidBody> body = collider.AttachedBody();
    if (body && &body->Owner() != &collider.Owner())
        for (const Ref<IRacerTriggerReceiver>& receiver : body->Owner().GetComponents<IRacerTriggerReceiver>())
            receivers.push_back(receiver);
    return receivers;
}

// Harmless where an object is gone.
void FetchAhead(const void* object) {
    constexpr size_t Line = 64, Lines = 3;  // with what its base classes know
    for (size_t i = 0; i < Lines; ++i) __builtin_prefetch(static_cast<const char*>(object) + i * Line);
}

}  // namespace

void DotsContactSync::Start() {
    arrivals = Scenes::FindComponents<Collider>(true);
    // The callback holds this object's address, so the object has to stay where it is until Reset
    // removes the callback.
    arriving = Collider::Arrived().Add([this](Ref<Collider> collider) { arrivals.push_back(collider); });
}

void DotsContactSync::Reset() {
    // Has to come before the assignment, which wipes the handle needed for the removal.
    Collider::Arrived().Remove(arriving);
    *this = {};
}

DotsContactSync::RootKind DotsContactSync::KindOf(SceneObject& root) {
    // The first answer is kept for the root's id, and what is added below the root later does not
    // change it. Only RegisterRacer overwrites it.
    const auto [entry, isNew] = roots.try_emplace(root.Id(), RootKind::Open);
    if (!isNew) return entry->second;
    if (root.GetComponent<OnlyForShow>() || root.GetComponent<Canvas>()) entry->second = RootKind::ForShow;
    else if (root.FindBelow<CharRigidController>(true)) entry->second = RootKind::Riders;
    return entry->second;
}

Handle<ContactProxy> DotsContactSync::Add(RaceWorld& world, ContactProxy proxy) {
    const Ref<Collider> collider = proxy.Source;
    const ShapeRef shape = collider->GetShape();
    // Without a shape there is no proxy. The empty handle tells Consider to leave the collider
    // marked as not taken.
    if (!shape) return {};
    proxy.Layer = collider->Owner().Layer();
    const Pose pose = collider->Place();
    // Only RegisterRacer sets an owner. This has to be read before the proxy is moved from below.
    const bool isRacer = bool(proxy.Owner);
    proxies.push_back({collider, ContactWorld::CreateProxy(world, std::move(proxy), shape, pose), pose, shape,
                       collider.Get(), &collider->Owner(), isRacer});
    return proxies.back().handle;
}

void DotsContactSync::Consider(RaceWorld& world, Ref<Collider> collider) {
    // Entered as false at once, so that each early return below leaves a final refusal: a later
    // change of layer or tag is not looked at.
    const auto [entry, isNew] = known.try_emplace(collider->Id(), false);
    if (!isNew) return;
    const SceneObject& object = collider->Owner();
    if (object.FindAbove<CharRigidController>()) return;
    if (!Layers::Collide(object.Layer(), RacerBoxLayer) && !Layers::Collide(object.Layer(), OuterSphereLayer)) return;
    ContactProxy proxy{.Source = collider, .Receivers = ReceiversOf(*collider), .IsTrigger = collider->IsTrigger()};
    // With no receiver, and a tag that riders do not feel, a touch would have no effect.
    if (proxy.Receivers.empty() && !RiderTouches::IsFelt(object.Tag())) return;

    SceneObject& root = collider->Owner().Root();
    const RootKind kind = KindOf(root);
    // The exchange is reached for a rider's root only, so the first such collider gives the
    // warning and later ones stay silent.
    if (kind == RootKind::Riders && !std::exchange(reportedDeadTrigger, true))
        Log::Warning(
            "[DotsPhysics] '{0}' and whatever else stands below '{1}' cannot be touched: a rider stands there too.",
            object.Name(), root.Name());
    if (kind == RootKind::Open) entry->second = bool(Add(world, std::move(proxy)));
}

void DotsContactSync::Discover(RaceWorld& world) {
    if (arrivals.empty()) return;
    // The queue is emptied before the loop, so a collider that arrives during it waits for the
    // next call. One that has gone since it was queued is skipped.
    for (const Ref<Collider>& collider : std::exchange(arrivals, {}))
        if (collider) Consider(world, collider);
}

void DotsContactSync::PushProxies(RaceWorld& world) {
    Discover(world);
    moved.clear();
    bool someAreGone = false;
    for (size_t i = 0; i < proxies.size(); ++i) {
        constexpr size_t Ahead = 4;  // hundreds are asked, and few are in the processor's cache
        if (i + Ahead < proxies.size()) {
            FetchAhead(proxies[i + Ahead].place);
            FetchAhead(proxies[i + Ahead].ownersPlace);
        }
        Proxy& proxy = proxies[i];
        const Collider* const collider = proxy.collider.Get();
        if (!collider) {
            ContactWorld::DestroyProxy(world, proxy.handle);
            // The entry itself is erased after the loop, since erasing here would shift the
            // indices.
            someAreGone = true;
            continue;
        }
        SceneObject& object = collider->Owner();
        // One that has just been enabled is compared even if its object bears no mark of movement:
        // another collider on that object may have had the mark cleared while this one was off.
        const bool enabled = collider->IsActiveAndEnabled(), woke = enabled && !proxy.enabled;
        if (enabled != proxy.enabled) world.proxies.Find(proxy.handle)->Enabled = proxy.enabled = enabled;
        if (!enabled) continue;  // where it goes meanwhile, and how it shrinks, concerns nobody
        // The mark of a racer's body belongs to DotsRiderSync.
        if (!object.HasMoved() && !proxy.isRacer && !woke) continue;
        if (!proxy.isRacer) moved.push_back(&object);
        // A racer's box gets here on every call while enabled, moved or not, so the comparison
        // spares the world needless moves.
        if (const Pose pose = collider->Place(); !(pose == proxy.pose)) {
            proxy.pose = pose;
            ContactWorld::MoveProxy(world, proxy.handle, pose);
        }
        // A racer's box is left out, as its shape changes through UpdateRacerShape. A collider
        // that has lost its shape keeps the last one.
        if (const ShapeRef& shape = collider->GetShape();
            !proxy.isRacer && shape && shape != proxy.shape) {  // it was scaled
            proxy.shape = shape;
            ContactWorld::ReplaceShape(world, proxy.handle, shape);
        }
    }
    if (someAreGone) std::erase_if(proxies, [](const Proxy& proxy) { return !proxy.collider; });
    for (SceneObject* const object : moved) object->ClearMoved();  // only now: one object may have several colliders
}

Handle<ContactProxy> DotsContactSync::RegisterRacer(RaceWorld& world, Ref<Collider> box, Handle<Racer> racer) {
    // Marks the root, so that other colliders below it, if judged from now on, get no proxy. The
    // box is marked as known, so that Consider passes over it when its own arrival comes up and
    // adds no second proxy.
    roots[box->Owner().Root().Id()] = RootKind::Riders;
    known[box->Id()] = true;
    return Add(world, {.Source = box, .IsTrigger = true, .Owner = racer});
}

const DotsContactSync::Proxy* DotsContactSync::Find(const Ref<Collider>& collider) const {
    const auto found =
        std::find_if(proxies.begin(), proxies.end(), [&](const Proxy& proxy) { return proxy.collider == collider; });
    // A null collider gives null, even if an entry whose collider has gone would compare equal to
    // it.
    return collider && found != proxies.end() ? &*found : nullptr;
}

void DotsContactSync::UpdateRacerShape(RaceWorld& world, Ref<Collider> box) {
    if (const Proxy* const proxy = Find(box)) ContactWorld::ReplaceShape(world, proxy->handle, box->GetShape());
}

void DotsContactSync::Dispatch(const RaceWorld& world, Ref<CharRigidController> rigid, Ref<Collider> racerBox,
                               const RacerContactEvent& event) {
    const ContactProxy* const known = world.proxies.Find(event.Contact.Proxy);
    if (!known || !known->Source) return;
    const ContactProxy proxy = *known;  // what is called may change the world
    // An exit goes to the rider alone. Receivers hear of enters only.
    if (event.Kind == ContactEventKind::Exit)
        return Guarded("a rider's trigger exit", [&] { rigid->HandleTriggerExit(proxy.Source); });
    Guarded("a rider's trigger enter", [&] { rigid->HandleTriggerEnter(proxy.Source); });
    // The rider hears of enters from every sensor, receivers only of those from the box, so one
    // pass does not call them once for each sensor.
    if (event.Contact.Sensor != RacerSensor::Box) return;
    for (const Ref<IRacerTriggerReceiver>& receiver : proxy.Receivers)
        if (receiver) Guarded("a trigger", [&] { receiver->OnRacerTriggerEnter(racerBox); });
}

// Tells why a collider can or cannot be touched. The root is looked at before the collider's own
// entry, so one refused below a rider's root reads as "root ignored", not "rejected". "Root
// scanned" means that another collider had the root judged, but this one has not been considered.
std::string_view DotsContactSync::DescribeContact(Ref<Collider> collider) const {
    if (const Proxy* const proxy = Find(collider)) return proxy->enabled ? "proxy on" : "proxy off";
    if (!collider) return "not found";
    const auto root = roots.find(collider->Owner().Root().Id());
    if (root != roots.end() && root->second != RootKind::Open) return "root ignored";
    if (known.contains(collider->Id())) return "rejected";
    return root != roots.end() ? "not found, root scanned" : "not found";
}

}  // namespace flumeway
