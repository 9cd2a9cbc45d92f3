/*
 * Copies each registered racer's body state into its flyer record in the race world before the
 * flight step, and brings position and velocity back after it. Register ties scene objects and
 * racer together once; each step then runs PrepareInputs, PushInputs and PullOutputs in that
 * order, because the first drops entries whose racer or objects are gone and the other two rely on
 * it. Hits and touches are gathered into lists first and handed to the riders only when all bodies
 * stand in their new places.
 */
#include "game/race/bridge/DotsFlyerSync.h"

#include "engine/scene/Scene.h"
#include "engine/space/Physics.h"
#include "game/race/bridge/DotsContactSync.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/simulation/Guarded.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

// Of the racer's trigger box, in the body's frame.
ShapeRef SensorShape(const SceneObject& container, const BoxCollider* sensor) {
    // Without a trigger box a fixed one of size 1 by 2 by 3 about the origin takes its place.
    if (!sensor) return Shape::Box({}, {1, 2, 3});
    const Vector3 scale = container.WorldScale(), size = scale * sensor->Size();
    // A mirrored object has a negative scale, so sizes are made positive: scale (-2, 1, 1) on size
    // (1, 2, 3) gives (2, 2, 3). The centre keeps its sign, as mirroring does move it to the other
    // side.
    return Shape::Box(scale * sensor->Center(), {Abs(size.x), Abs(size.y), Abs(size.z)});
}

Ref<BoxCollider> FindSensor(const SceneObject& container) {
    for (const Ref<BoxCollider>& box : container.GetComponents<BoxCollider>())
        if (box->IsTrigger()) return box;
    return nullptr;
}

}  // namespace

void DotsFlyerSync::Register(RaceWorld& world, Handle<Racer> racerHandle, Ref<CharController> character,
                             DotsContactSync& contacts) {
    Racer* const racer = world.racers.Find(racerHandle);
    const auto isKnown = [&](const Flyer& flyer) { return flyer.character == character; };
    // A second entry for the same character would report each of its hits twice.
    if (!racer || std::any_of(flyers.begin(), flyers.end(), isKnown)) return;

    CharacterBody& body = character->charRigidController->Body();
    SceneObject& container = *body.Transform();
    Flyer flyer{.character = character,
                .rigid = character->charRigidController,
                .container = &container,
                .wallCollider = dynamic_cast<SphereCollider*>(character->tubeOuterCollisionCollider.Get()),
                .sensor = FindSensor(container),
                .racer = racerHandle,
                .resizable = character->charType() == CharController::CharType::Player};

    // This replaces the whole record, so what is set below must come after it. The radius of 1.5
    // stays only for a racer without a sphere collider.
    racer->Flyer = {.SphereRadius = 1.5f, .TubeSensor = SensorShape(container, flyer.sensor.Get())};
    racer->Flyer.TubeContacts.reserve(8), racer->Flyer.TubeEvents.reserve(8);
    racer->Flyer.Contacts.reserve(16), racer->Flyer.ContactEvents.reserve(16);
    if (const SphereCollider* const sphere = flyer.wallCollider.Get()) {
        const Vector3 scale = sphere->Owner().WorldScale(), center = sphere->Owner().ToWorld(sphere->Center());
        // The offset is taken in world units and only turned into the body's frame, not scaled.
        // With an unrotated container at (0, 5, 0) and the sphere at (0, 6, 0) the centre becomes
        // (0, 1, 0).
        racer->Flyer.SphereCenter = container.Rotation().Inverse() * (center - container.Position());
        // A sphere cannot stretch, so the largest axis decides: radius 0.5 under scale (1, -3, 2)
        // gives 1.5.
        racer->Flyer.SphereRadius = sphere->Radius() * Max(Abs(scale.x), Max(Abs(scale.y), Abs(scale.z)));
        racer->Flyer.SphereLayerMask = Layers::CollidingWith(sphere->Owner().Layer());
    }
    racer->Flyer.BoxLayerMask = Layers::CollidingWith((flyer.sensor ? flyer.sensor->Owner() : container).Layer());
    if (flyer.sensor) {
        flyer.sensorCenter = flyer.sensor->Center();
        flyer.sensorSize = flyer.sensor->Size();
        racer->Flyer.SelfProxy = contacts.RegisterRacer(world, flyer.sensor, racerHandle);
    }
    body.ClearForces();
    flyers.push_back(flyer);
}

void DotsFlyerSync::PrepareInputs(RaceWorld& world, DotsContactSync& contacts) {
    // Losing one of these four ends the entry, which lets the later loops use the racer and its
    // references directly.
    std::erase_if(flyers, [&](const Flyer& flyer) {
        return !flyer.character || !flyer.rigid || !flyer.container || !world.racers.Find(flyer.racer);
    });
    for (Flyer& flyer : flyers) {
        const BoxCollider* const sensor = flyer.resizable ? flyer.sensor.Get() : nullptr;
        // Only a resizable box is compared, and differences within NearlyEqual do not count, so
        // shapes are made anew only for a real change.
        if (!sensor ||
            (NearlyEqual(sensor->Size(), flyer.sensorSize) && NearlyEqual(sensor->Center(), flyer.sensorCenter)))
            continue;
        flyer.sensorCenter = sensor->Center();
        flyer.sensorSize = sensor->Size();
        // The box is held twice, in the flyer record and by the contact sync, and both must change
        // together.
        world.racers.Find(flyer.racer)->Flyer.TubeSensor = SensorShape(*flyer.container, sensor);
        contacts.UpdateRacerShape(world, flyer.sensor);
    }
}

void DotsFlyerSync::PushInputs(RaceWorld& world) {
    for (const Flyer& flyer : flyers) {
        SlideFlyer& inputs = world.racers.Find(flyer.racer)->Flyer;
        CharacterBody& body = flyer.rigid->Body();
        const BodyForces forces = body.TakeForces();
        inputs.Active = flyer.container->IsActiveInTree();
        // PullOutputs looks at this flag again: a kinematic body keeps the place that other code
        // gives it.
        inputs.Simulated = !body.IsKinematic();
        inputs.Position = flyer.container->Position();
        inputs.Rotation = flyer.container->Rotation();
        inputs.Velocity = body.LinearVelocity();
        inputs.Force = forces.force;
        inputs.Acceleration = forces.acceleration;
        inputs.Impulse = forces.impulse;
        inputs.VelocityChange = forces.velocityChange;
        inputs.Mass = body.mass;
        inputs.LinearDamping = body.linearDamping;
        inputs.UseGravity = body.useGravity;
        inputs.Gravity = Physics::Gravity();
        inputs.WallColliderEnabled = flyer.wallCollider && flyer.wallCollider->IsActiveAndEnabled();
    }
}

void DotsFlyerSync::PullOutputs(RaceWorld& world) {
    wallHits.clear();
    tubeContacts.clear();
    touches.clear();
    for (const Flyer& flyer : flyers) {
        const SlideFlyer& outputs = world.racers.Find(flyer.racer)->Flyer;
        if (outputs.Simulated) {
            flyer.container->SetPosition(outputs.Position);
            flyer.rigid->Body().SetSimulatedVelocity(outputs.Velocity);
        }
        if (outputs.WallHit) wallHits.push_back({flyer.rigid, outputs.WallNormal});
        // An event whose tube no longer resolves is dropped, since there is no scene tube left to
        // name to the rider.
        for (const SlideTubeContactEvent& event : outputs.TubeEvents)
            if (const SlideTube* const tube = world.tubes.Find(event.Tube))
                tubeContacts.push_back({flyer.rigid, tube->Source, event.Entered});
        for (const RacerContactEvent& event : outputs.ContactEvents)
            touches.push_back({flyer.rigid, flyer.sensor, event});
    }

    // Riders may do anything now, also end each other. Of tubes they enter the new ones before they leave the old.
    for (const WallHit& hit : wallHits)
        if (hit.rigid) Guarded("a rider's wall hit", [&] { hit.rigid->OnDotsWallHit(hit.normal); });
    // Two passes over one list: a rider going from tube A to tube B hears of entering B, then of
    // leaving A, so a count of tubes does not drop to zero in between.
    for (const bool entered : {true, false})
        for (const TubeContact& contact : tubeContacts)
            if (contact.entered == entered && contact.rigid && contact.tube)
                Guarded("a rider's tube contact", [&] { contact.rigid->OnDotsTubeContact(contact.tube, entered); });
    // Other contacts go the opposite way, all exits before all enters, and within each pass in the
    // order of registration.
    for (const ContactEventKind kind : {ContactEventKind::Exit, ContactEventKind::Enter})
        for (const RacerTouch& touch : touches)
            if (touch.event.Kind == kind && touch.rigid)
                DotsContactSync::Dispatch(world, touch.rigid, touch.sensor, touch.event);
}

}  // namespace flumeway
