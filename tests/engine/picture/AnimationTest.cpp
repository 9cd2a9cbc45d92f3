// Animators, particles and trails without a window.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Lines.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/scene/Loop.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

class Listener : public Component {
    COMPONENT_TYPE(Listener, Component)
public:
    int bites = 0;
    void OnBite() { ++bites; }
};
FIELDS(Listener)
METHODS(Listener, OnBite)

struct AnimationTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Graphics::Start();
        Time::UseManualClock(0);
        Assets::Mount("content");
    }
    void TearDown() override { Loop::Restart(); }

    // A lever that clips turn and move.
    Animator& MakeLever(const char* json) {
        set = std::make_unique<ClipSet>();
        for (const auto& [name, length, height] : {std::tuple("Up", 1.0f, 2.0f), std::tuple("Down", 0.5f, -2.0f)}) {
            AnimationClip& clip = *set->clips.emplace_back(std::make_unique<AnimationClip>());
            clip.SetName(name);
            clip.length = length;
            clip.tracks.push_back(
                {"Lever", AnimationClip::Track::Kind::Position, {0, length}, {{0, 0, 0, 0}, {0, height, 0, 0}}});
        }
        controller = std::make_unique<AnimatorController>();
        controller->clips = {set.get()};
        controller->ImportFromJson(json);
        SceneObject& object = SceneObject::Create("Machine");
        lever = &SceneObject::Create("Lever", &object);
        object.AddComponent<Listener>();
        Animator& animator = object.AddComponent<Animator>();
        animator.SetController(controller.get());
        animator.alwaysAnimate = true;
        return animator;
    }
    std::unique_ptr<ClipSet> set;
    std::unique_ptr<AnimatorController> controller;
    Ref<SceneObject> lever;
};

constexpr const char* leverMachine = R"({
    "parameters": [{"name": "open", "kind": "Bool"}, {"name": "hit", "kind": "Trigger"},
                   {"name": "pace", "kind": "Float", "value": 1}],
    "layers": [{
        "states": [{"name": "idle", "clip": "Up", "speedParameter": "pace",
                    "events": [{"time": 0.5, "method": "OnBite"}]},
                   {"name": "work", "clip": "Down", "loop": false}, {"name": "Exit", "seconds": 0.3, "loop": false}],
        "transitions": [{"from": "idle", "to": "work", "seconds": 0.2, "conditions": [{"parameter": "open"}]},
                        {"from": "work", "to": "Exit", "seconds": 0, "exitTime": 1},
                        {"from": "*", "to": "idle", "seconds": 0, "conditions": [{"parameter": "hit"}]}]}]})";

TEST_F(AnimationTest, StatesGoOnWithoutAWindow) {
    Animator& animator = MakeLever(leverMachine);
    const Ref<Listener> listener = animator.GetComponent<Listener>();
    Loop::RunFor(2.25f, 0.05f);
    EXPECT_TRUE(animator.CurrentState().Is("idle"));
    EXPECT_NEAR(animator.CurrentState().normalizedTime, 2.25f, 1e-3f);
    EXPECT_NEAR(lever->LocalPosition().y, 0.5f, 1e-3f);
    EXPECT_EQ(listener->bites, 2);
    animator.SetBool("open", true);
    Loop::RunFor(0.1f, 0.05f);
    EXPECT_TRUE(animator.IsInTransition() && animator.NextState().Is("work") &&
                animator.NextClips()[0].clip->Name() == "Down");
    Loop::RunFor(0.5f, 0.05f);
    EXPECT_TRUE(animator.CurrentState().Is("Exit"));
    EXPECT_LT(animator.CurrentState().normalizedTime, 1) << "a clip that isn't there takes its seconds";
    Loop::RunFor(0.35f, 0.05f);
    EXPECT_GE(animator.CurrentState().normalizedTime, 1) << "the game waits for this";
    animator.SetBool("open", false);
    animator.SetTrigger("hit");
    animator.ResetTrigger("hit");
    Loop::RunFrame(0.05f);
    EXPECT_TRUE(animator.CurrentState().Is("Exit"));
    animator.SetTrigger("hit");
    Loop::RunFrame(0.05f);
    EXPECT_TRUE(animator.CurrentState().Is("idle") && !animator.GetBool("hit")) << "taken once";
}

TEST_F(AnimationTest, PosesCanBeSetByHand) {
    Animator& animator = MakeLever(leverMachine);
    animator.Play("idle", 0, 0.75f);
    animator.Advance(0);
    EXPECT_NEAR(lever->LocalPosition().y, 1.5f, 1e-4f);
    animator.SetFloat("pace", 2);
    animator.Advance(0.1f);
    EXPECT_NEAR(lever->LocalPosition().y, 1.9f, 1e-4f);
    animator.Play("nowhere");
    animator.SetBool("nothing", true);
    EXPECT_FALSE(animator.HasState("nowhere") || animator.HasParameter("nothing") ||
                 animator.HasParameter("open", AnimatorParameterKind::Float));
    animator.CrossFade("work", 0.4f);
    animator.Advance(0.2f);
    EXPECT_GT(lever->LocalPosition().y, -1);
    animator.CrossFade("idle", 0.4f);  // from the pose that it has, though the first fade is not over
    const float before = lever->LocalPosition().y;
    animator.Advance(0.001f);
    EXPECT_NEAR(lever->LocalPosition().y, before, 0.02f);
    {
        ClipPlayer player(animator, *set->Find("Down"));
        player.SetSpeed(0);
        player.SetTime(0.25f);
        player.Evaluate(0);
        Loop::RunFrame(0.05f);
        EXPECT_NEAR(lever->LocalPosition().y, -1, 1e-4f);
        animator.Owner().SetActive(false);
        animator.Play("work");
        EXPECT_TRUE(player.IsValid());
        Destroy(&animator);
        EXPECT_FALSE(player.IsValid());
        player.Evaluate(1);
    }
}

TEST_F(AnimationTest, RidersLoadWithTheirBones) {
    SceneObject& rider = Copy(*Assets::Template("models/rider_pip"));
    const Ref<SkinnedMeshRenderer> body = rider.FindBelow<SkinnedMeshRenderer>();
    ASSERT_TRUE(body && body->Bone("Head"));
    EXPECT_TRUE(body->Bone("Head").Get() == rider.FindBelow("Head").Get()) << "the copy's own bones";
    EXPECT_GT(body->WorldBounds().extents.y, 0.5f);
    // Faces look forward, left is left, and fronts point outwards.
    EXPECT_LT(rider.FindBelow("LeftHand")->Position().x, rider.FindBelow("RightHand")->Position().x);
    const MeshData& data = body->mesh->Data();
    int agree = 0, all = 0;
    for (size_t i = 0; i < data.indices.size(); i += 3, ++all) {
        const auto corner = [&](size_t k) { return size_t(data.indices[i + k]); };
        const Vector3 a = data.vertices[corner(0)], b = data.vertices[corner(1)], c = data.vertices[corner(2)];
        agree += Dot(Cross(b - a, c - a), data.normals[corner(0)]) >= 0;
    }
    EXPECT_GT(agree, all * 98 / 100);
}

TEST_F(AnimationTest, ParticlesAndTrailsLiveAndEnd) {
    SceneObject& parent = SceneObject::Create("Splash");
    ParticleSystem& splash = parent.AddComponent<ParticleSystem>();
    ParticleSystem& drops = SceneObject::Create("Drops", &parent).AddComponent<ParticleSystem>();
    splash.Stop(true, ParticleStop::EmittingAndClear);
    EXPECT_FALSE(splash.IsAlive());
    splash.loop = drops.loop = false;
    splash.duration = drops.duration = 0.5f;
    drops.rateOverTime = 0;
    drops.bursts = {{0.1f, 7}};
    splash.Play();
    Loop::RunFor(0.4f);
    EXPECT_NEAR(splash.ParticleCount(), 4, 1);
    EXPECT_EQ(drops.ParticleCount(), 7);
    splash.Stop();
    Loop::RunFrame(0.1f);
    EXPECT_TRUE(!splash.IsPlaying() && splash.IsAlive()) << "what flies finishes";
    Loop::RunFor(1.2f);
    EXPECT_FALSE(splash.IsAlive());
    splash.rateOverTime = 0;
    splash.rateOverDistance = 2;
    splash.loop = true;
    splash.Play(false);
    Loop::RunFrame(0.02f);
    for (int i = 1; i <= 10; ++i) {
        parent.SetPosition({float(i), 0, 0});
        Loop::RunFrame(0.02f);
    }
    EXPECT_NEAR(splash.ParticleCount(), 20, 1);

    SceneObject& hand = SceneObject::Create("Hand");
    TrailRenderer& trail = hand.AddComponent<TrailRenderer>();
    trail.time = 0.5f;
    for (int i = 0; i < 20; ++i) {
        hand.SetPosition({float(i), 0, 0});
        Loop::RunFrame(0.05f);
    }
    EXPECT_NEAR(trail.PointCount(), 11, 1);
    for (const Vector3 place : {Vector3(19, 5, 0), Vector3(20, 5, 0)}) {
        hand.SetPosition(place);
        Loop::RunFrame(0.05f);
    }
    EXPECT_EQ(trail.PointCount(), 2) << "it begins anew where the hand was put elsewhere";
    trail.emitting = false;
    Loop::RunFor(0.6f);
    EXPECT_EQ(trail.PointCount(), 0);
}

}  // namespace
