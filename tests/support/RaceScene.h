// A small race in a scene, for tests and measurements: a chain of slides, riders that follow it, triggers along it.
// Riders steer by `steering`; nothing here needs the track generator or the riders' own rules.
#pragma once

#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/space/Physics.h"
#include "engine/space/SlideGenerator.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/simulation/SlideRider.h"
#include "game/race/track/TubeSceneController.h"

#include <functional>

namespace flumeway {

// AddTube puts both surfaces of a tube on the first; AddRider puts the body's box on the second
// and the outer sphere on the third.
inline constexpr int TubeLayer = 9, RacerBoxLayer = 11, OuterSphereLayer = 18;

// Tells what it is told.
class TellingBody : public CharRigidController {
    COMPONENT_TYPE(TellingBody, CharRigidController)

public:
    // Does nothing until a test sets its own, so the hooks below can call it without a check; an
    // empty std::function would throw.
    std::function<void(std::string)> tell = [](std::string) {};
    void OnDotsWallHit(engine::Vector3) override { tell("wall"); }
    // For the first tube of a RaceScene this tells "on Tube0" when the rider enters and "off
    // Tube0" when it leaves.
    void OnDotsTubeContact(engine::Ref<TubeSceneController> tube, bool entered) override {
        tell((entered ? "on " : "off ") + tube->Owner().Name());
    }
    // A trigger named "coin1" gives "+coin1" here and "-coin1" on the way out, so a test can
    // compare the order of events as plain strings.
    void HandleTriggerEnter(engine::Ref<engine::Collider> other) override { tell("+" + other->Owner().Name()); }
    void HandleTriggerExit(engine::Ref<engine::Collider> other) override { tell("-" + other->Owner().Name()); }
};

// A bot that doesn't steer itself: its frame hook and its movement step are empty, while
// DotsMovementTicking still answers yes.
class TestBot : public BotCharController {
    COMPONENT_TYPE(TestBot, BotCharController)

public:
    TestBot() { rotationUnlocked = true; }
    // May stay empty; it is checked before the call. The pose itself isn't passed on.
    std::function<void()> afterPose;
    void LeaveSlide() { SetCharacterStatus(CharacterStatus::ControlJumped); }
    bool DotsMovementTicking() override { return true; }
    void DotsFollowSplineAfterPose(const SlideRiderPose&) override {
        if (afterPose) afterPose();
    }
    void DotsMovementStep() override {}

protected:
    void OnFrame() override {}
};

// A player without rules of its own: no profile, no clamped rotation and an empty frame hook.
class TestPlayer : public CharController {
    COMPONENT_TYPE(TestPlayer, CharController)

public:
    TestPlayer() { rotationUnlocked = true; }
    CharType charType() const override { return CharType::Player; }
    engine::Ref<PlayerProfile> GetProfile() const override { return nullptr; }
    bool IsRotationClamped() const override { return false; }

protected:
    void OnFrame() override {}
};

// Hands its rider from tube to tube, as path followers do.
class TestRoute : public engine::Component {
    COMPONENT_TYPE(TestRoute, engine::Component)

public:
    std::vector<engine::Ref<TubeSceneController>> tubes;
    engine::Ref<PathFollower> follower;
    // Index into `tubes` of the tube that the rider is on; Go keeps it in step with the rider's
    // place.
    size_t at = 0;
    // Counts how often the last tube was ridden to its end, not how often the first was entered,
    // so placing a rider with Go doesn't change it.
    int laps = 0;

    // `tubes` and `follower` must be set before, and `tube` must be below tubes.size().
    void Go(size_t tube, double percent) {
        at = tube;
        DotsRaceSimulation::PlaceRider(follower, tubes[at], percent);
    }

protected:
    void OnPhysicsStep() override {
        SlideRiderPose pose;
        // A rider without a pose is left alone. The end counts from 0.999 on, so the handover
        // doesn't depend on hitting 1 exactly.
        if (!DotsRaceSimulation::TryGetRiderPose(follower, pose) || pose.Percent < 0.999) return;
        // Must come before Go, which changes `at`. With three tubes, the end of tube 2 adds a lap
        // and leads to (2 + 1) % 3 = 0; the end of tube 1 adds nothing and leads to 2.
        laps += at + 1 == tubes.size();
        Go((at + 1) % tubes.size(), 0);
    }
};

// Add the tubes before the riders: a rider's route gets a copy of the list as it stands then, and
// Go needs the tube it starts on.
struct RaceScene {
    std::vector<engine::Ref<TubeSceneController>> tubes;
    std::vector<engine::Ref<CharController>> riders;
    engine::SceneObject& track = engine::SceneObject::Create("Track");

    // Half-pipes of 6 across, each 30 long, that wind and sink; the floor lies 2 below the spline.
    TubeSceneController& AddTube(engine::Vector3 sideways = {}) {
        using namespace engine;
        // Each tube begins where the one before ended: the third, with two in the list, runs from
        // z = 60 to 90.
        const float along = float(tubes.size()) * 30;
        SceneObject& object = SceneObject::CreateInactive("Tube" + std::to_string(tubes.size()), &track);
        // One formula for the whole chain, so neighbours with the same `sideways` share their end
        // point and their direction there. At z = 30 the course has sunk by 3.
        const auto course = [&](float z) { return Vector3{3 * Sin(z / 25), -z / 10, z} + sideways; };
        std::vector<SplinePoint> points;
        for (const float part : {0.0f, 10.0f, 20.0f, 30.0f}) {
            // The difference spans 0.2 units, so dividing by 0.2 gives the slope. A Bezier handle
            // reaches a third of the 10 units to the next point, and 10 / 3 / 0.2 is the 10 / 0.6
            // here.
            const Vector3 way = (course(along + part + 0.1f) - course(along + part - 0.1f)) * (10 / 0.6f);
            points.push_back({course(along + part), course(along + part) - way, course(along + part) + way});
        }
        Spline& spline = object.AddComponent<Spline>();
        spline.SetPoints(points, SplineType::Bezier);
        // Two surfaces along the same spline: first the slide that is ridden, then the shell round
        // it, told apart by their tags.
        for (const bool isWall : {false, true}) {
            SceneObject& surface = SceneObject::Create(isWall ? "Shell" : "Slide", &object);
            surface.SetTag(isWall ? "tubeOuter" : "tube");
            surface.SetLayer(TubeLayer);
            surface.AddComponent<MeshCollider>();
            TubeGenerator& half = surface.AddComponent<TubeGenerator>();
            half.spline = &spline;
            half.sides = 16;
            half.revolve = 180;
            // Half of 6 less the offset of 1 puts the slide's floor 2 below the spline; the
            // shell's lies at 3.2 - 1 = 2.2, so 0.2 further out.
            half.size = isWall ? 6.4f : 6;
            half.offset = {0, 1, 0};
        }
        TubeSceneController& tube = object.AddComponent<TubeSceneController>();
        tube.splineComputer = &spline;
        // Only now, with the spline and both surfaces in place, does the tube become active; its
        // components never start half wired.
        object.SetActive(true);
        tubes.push_back(&tube);
        DotsRaceSimulation::MarkTubeDirty(&tube);
        return tube;
    }

    // `equip` adds to the rider what must be there when it enters the race world.
    template <class Character>
    Character& AddRider(float speed, size_t tube = 0, double percent = 0, std::function<void(Character&)> equip = {}) {
        using namespace engine;
        const std::string name = "Rider" + std::to_string(riders.size());
        // The root is inactive, and so everything below it waits until the references between the
        // parts are set.
        SceneObject &root = SceneObject::CreateInactive(name), &course = SceneObject::Create("Follower", &root),
                    &control = SceneObject::Create("Control", &root), &body = SceneObject::Create("Body", &root),
                    &sphere = SceneObject::Create("Outer", &body);
        Character& character = root.AddComponent<Character>();
        character.pathFollower = &course.AddComponent<PathFollower>();
        character.pathFollower->splineFollower = &course.AddComponent<SplineFollower>();
        character.pathFollower->splineFollower->follow = true;
        character.pathFollower->splineFollower->followSpeed = speed;
        character.charVisualController = &root.AddComponent<CharVisualController>();
        character.charControlGo = &control;
        character.charRigidContainer = &body;
        character.CharVisualContainer = &SceneObject::Create("Visual", &body);
        character.controlDelay = 5;
        TellingBody& rigid = body.AddComponent<TellingBody>();
        rigid.charController = &character;
        character.charRigidController = &rigid;
        body.SetTag("character");
        body.SetLayer(RacerBoxLayer);
        BoxCollider& box = body.AddComponent<BoxCollider>();
        box.SetTrigger(true);
        box.SetSize({1, 2, 3});
        sphere.SetLayer(OuterSphereLayer);
        SphereCollider& outer = sphere.AddComponent<SphereCollider>();
        outer.SetRadius(0.8f);
        outer.SetCenter({0, 0.8f, 0});
        // Off while the rider slides; Launch switches it on for the flight.
        sphere.SetActive(false);
        character.tubeOuterCollisionCollider = &outer;
        TestRoute& route = root.AddComponent<TestRoute>();
        // A copy: tubes added after this rider aren't on its route.
        route.tubes = tubes;
        route.follower = character.pathFollower;
        if (equip) equip(character);
        root.SetActive(true);
        DotsRaceSimulation::RegisterRider(character.pathFollower, &character);
        riders.push_back(&character);
        // Registered first, placed second: Go places the rider through the follower that was just
        // registered.
        route.Go(tube, percent);
        // The body is a sibling of the follower, not its child, so it has to be brought to the
        // starting place once Go has set that.
        body.SetPosition(course.Position());
        return character;
    }
    // Turns a sliding bot into a flying one: it leaves the slide's status, its body moves by
    // velocity, the outer sphere is on, and the follower stops.
    static void Launch(TestBot& rider, engine::Vector3 velocity) {
        rider.LeaveSlide();
        CharacterBody& body = rider.charRigidController->Body();
        // Before the velocity is set, since a kinematic body isn't moved by its velocity.
        body.SetKinematic(false);
        body.SetLinearVelocity(velocity);
        rider.tubeOuterCollisionCollider->Owner().SetActive(true);
        rider.pathFollower->splineFollower->follow = false;
    }

    // Without a parent the trigger hangs below the track. It is tagged, placed and made a trigger
    // while inactive, so nothing can meet it half set up.
    engine::BoxCollider& AddTrigger(std::string name, engine::Vector3 place, std::string tag = "coin",
                                    engine::SceneObject* parent = nullptr) {
        engine::SceneObject& object = engine::SceneObject::CreateInactive(std::move(name), parent ? parent : &track);
        object.SetTag(std::move(tag));
        object.SetPosition(place);
        engine::BoxCollider& box = object.AddComponent<engine::BoxCollider>();
        box.SetTrigger(true);
        object.SetActive(true);
        return box;
    }
    // On the slide's floor, so many units along the whole chain.
    engine::Vector3 PlaceAt(float along, float sideways = 0) const {
        // The whole part of along / 30 picks the tube and the rest is the share of its spline: 45
        // gives tube 1 at 0.5. `along` must be at least 0 and below 30 times the number of tubes.
        const engine::SplineSample sample =
            tubes[size_t(along / 30)]->splineComputer->Curve().Evaluate(double(along) / 30 - int(along / 30));
        // The floor lies 2 below the spline, so this is half a unit above it in the middle of the
        // slide.
        return sample.position + sample.Right() * sideways - sample.up * 1.5f;
    }
};

// Each frame lasts one fixed step, so race time moves on by exactly `count` steps.
inline void Steps(int count) {
    for (int i = 0; i < count; ++i) engine::Loop::RunFrame(engine::Time::FixedStep());
}

}  // namespace flumeway
