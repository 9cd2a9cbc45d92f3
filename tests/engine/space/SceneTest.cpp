// Splines, slides and colliders on scene objects.
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/space/Physics.h"
#include "engine/space/SlideGenerator.h"
#include "engine/space/SplineFollower.h"

#include <gmock/gmock.h>

namespace engine {

std::vector<std::string> noticed;

class Noticer : public Component {
    COMPONENT_TYPE(Noticer, Component)

protected:
    void OnTriggerEnter(Ref<Collider> other) override { noticed.push_back(Name(other, "+")); }
    void OnTriggerExit(Ref<Collider> other) override { noticed.push_back(Name(other, "-")); }

private:
    std::string Name(Ref<Collider> other, const char* what) { return Owner().Name() + what + other->Owner().Name(); }
};
FIELDS(Noticer)

namespace {

struct SceneTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        noticed.clear();
    }
    void TearDown() override { Loop::Restart(); }

    // Forty units ahead, with a spline, a slide to see and one to ride on.
    static Spline& MakeTube(SceneObject& root) {
        Spline& spline = root.AddComponent<Spline>();
        spline.SetPoints({{{0, 0, 0}}, {{0, -1, 20}}, {{0, -2, 40}}}, SplineType::Hermite);
        SceneObject& slide = SceneObject::CreateInactive("Slide", &root);
        slide.AddComponent<MeshRenderer>();
        slide.AddComponent<MeshCollider>();
        PathGenerator& path = slide.AddComponent<PathGenerator>();
        path.spline = &spline;
        path.size = 8;
        path.usesShape = true;
        path.shape = Curve({{0, 0, -4, -4}, {0.5f, -1, 0, 0}, {1, 0, 4, 4}});
        path.shapeExposure = 1.5f;
        slide.SetActive(true);
        return spline;
    }
};

TEST_F(SceneTest, FollowersMoveByTheirDirectionNotBySpeedsSign) {
    Spline& spline = MakeTube(SceneObject::Create("Tube"));
    SplineFollower& follower = SceneObject::Create("Follower").AddComponent<SplineFollower>();
    follower.spline = &spline;
    follower.follow = true;
    follower.followSpeed = -10;
    follower.SetPercent(0.25);
    EXPECT_LT(Distance(follower.Owner().Position(), spline.Curve().Evaluate(0.25).position), 1e-5f);
    Loop::RunFor(1);
    EXPECT_NEAR(follower.Owner().Position().z, 20, 0.5f);
    EXPECT_GT(follower.Owner().Forward().z, 0.9f);
    follower.direction = SplineDirection::Backward;
    Loop::RunFor(1);
    EXPECT_NEAR(follower.Percent(), 0.25, 0.01);
    EXPECT_LT(follower.Owner().Forward().z, -0.9f);
    Loop::RunFor(5);
    EXPECT_EQ(follower.Percent(), 0);

    // The curve goes where its object goes, also while that is switched off.
    spline.Owner().SetActive(false);
    spline.Owner().SetPlace({100, 0, 0}, Quaternion::Euler(0, 90, 0));
    EXPECT_LT(Distance(spline.Curve().Evaluate(1).position, {140, -2, 0}), 1e-4f);
    std::vector<SplinePoint> points{{{1, 2, 3}, {1, 2, 3}, {1, 2, 3}}, {{5, 2, 3}, {5, 2, 3}, {5, 2, 3}}};
    spline.SetWorldPoints(points, SplineType::Bezier);
    EXPECT_LT(Distance(spline.Curve().Evaluate(1).position, {5, 2, 3}), 1e-4f);
}

TEST_F(SceneTest, SlidesAreDrawnAndMetWhereTheirSplineIs) {
    SceneObject& tube = SceneObject::Create("Tube");
    Spline& spline = MakeTube(tube);
    PathGenerator& path = *tube.FindBelow<PathGenerator>();
    const Ref<MeshRenderer> renderer = path.GetComponent<MeshRenderer>();
    const Ref<Mesh> mesh = renderer->mesh;
    ASSERT_TRUE(mesh);
    EXPECT_EQ(mesh->VertexCount() % 17, 0);
    path.RebuildCollider();

    RaycastHit hit;
    ASSERT_TRUE(Physics::Raycast({0, 5, 20}, Vector3::Down(), hit));
    EXPECT_NEAR(hit.point.y, -2.5f, 0.01f);
    EXPECT_NEAR(hit.distance, 7.5f, 0.01f);
    EXPECT_GT(hit.normal.y, 0.99f);
    EXPECT_EQ(hit.collider, path.GetComponent<MeshCollider>());

    // Moved as a whole, the mesh stays and only stands elsewhere; another size is another mesh.
    const Vector3 corner = mesh->Data().vertices[0];
    tube.SetPlace({500, 0, 70}, Quaternion::Euler(0, 40, 0));
    spline.Rebuild();
    EXPECT_EQ(renderer->mesh, mesh);
    Physics::Refresh();
    EXPECT_FALSE(Physics::Raycast({0, 5, 20}, Vector3::Down(), hit));
    const Vector3 middle = spline.Curve().Evaluate(0.5).position;
    ASSERT_TRUE(Physics::Raycast(middle, Vector3::Down(), hit));
    EXPECT_NEAR(hit.distance, 1.5f, 0.01f);
    path.size = 10;
    spline.Rebuild();
    EXPECT_EQ(renderer->mesh->Data().vertices[0], corner * Vector3(1.25f, 1, 1));

    // Equal slides share a mesh, and one that changes leaves it to the others.
    SceneObject& copy = Copy(tube);
    const Ref<PathGenerator> twin = copy.FindBelow<PathGenerator>();
    EXPECT_EQ(twin->GetComponent<MeshRenderer>()->mesh, renderer->mesh);
    const ShapeRef shape = path.RideShapeWithin(tube);
    copy.SetPlace({-77.7f, 3, 1234.5f}, Quaternion::Euler(0, 111, 0));
    EXPECT_TRUE(shape && twin->RideShapeWithin(copy) == shape)
        << "nor does what is ridden on depend on where it stands";
    twin->size = 8;
    twin->Rebuild();
    EXPECT_TRUE(twin->GetComponent<MeshRenderer>()->mesh == mesh && renderer->mesh != mesh);
    Destroy(&copy);
    EXPECT_TRUE(renderer->mesh);
    for (const SlideForm form : {SlideForm::Shell, SlideForm::Water, SlideForm::Collar}) {
        path.form = form;
        path.Rebuild();
        EXPECT_GT(mesh->VertexCount(), 20);
        EXPECT_LT(mesh->LocalBounds().Min().y, -3);
    }
}

TEST_F(SceneTest, WaterLiesOnWhatIsRiddenWhereASlideWidens) {
    SceneObject& tube = SceneObject::Create("Tube");
    Spline& spline = MakeTube(tube);
    spline.SetPoints({{{0, 0, 0}}, {{0, -1, 20}, {}, {}, Vector3::Up(), 2}, {{0, -2, 40}, {}, {}, Vector3::Up(), 2}},
                     SplineType::Hermite);
    PathGenerator& path = *tube.FindBelow<PathGenerator>();
    path.form = SlideForm::Water;
    path.Rebuild();
    path.RebuildCollider();
    for (const Vector3 drawn : path.GetComponent<MeshRenderer>()->mesh->Data().vertices) {
        RaycastHit ridden;
        if (drawn.z < 1 || drawn.z > 39) continue;
        ASSERT_TRUE(Physics::Raycast(drawn + Vector3::Up(), Vector3::Down(), ridden));
        EXPECT_NEAR(ridden.point.y, drawn.y, 0.2f) << drawn.z;
    }
}

TEST_F(SceneTest, CollidersTakeTheirObjectsScaleAndPlace) {
    SceneObject& parent = SceneObject::Create("Parent");
    parent.SetPlace({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    parent.SetLocalScale({2, 2, 2});
    SceneObject& child = SceneObject::Create("Child", &parent);
    child.SetLocalPosition({0, 0, 1});
    child.SetLocalRotation({});
    child.SetLocalScale({1, 2, 1});
    BoxCollider& box = child.AddComponent<BoxCollider>();
    box.SetSize({1, 1, 0});
    box.SetCenter({0, 1, 0});
    EXPECT_LT(Distance(box.WorldBounds().center, {12, 4, 0}), 1e-4f);
    EXPECT_LT(Distance(box.WorldBounds().extents, {0.0005f, 2, 1}), 1e-4f);
    SphereCollider& sphere = child.AddComponent<SphereCollider>();
    EXPECT_LT(Distance(sphere.WorldBounds().extents, {2, 2, 2}), 1e-4f);
    CapsuleCollider& capsule = child.AddComponent<CapsuleCollider>();
    capsule.SetHeight(3);
    EXPECT_LT(Distance(capsule.WorldBounds().extents, {1, 6, 1}), 1e-4f);
    EXPECT_EQ(child.AddComponent<MeshCollider>().WorldBounds().extents, Vector3());
}

TEST_F(SceneTest, CastsChooseByLayerAndTriggerRule) {
    const auto make = [](const char* name, float y, int layer, bool trigger) {
        SceneObject& object = SceneObject::Create(name);
        object.SetPosition({0, y, 0});
        object.SetLayer(layer);
        object.AddComponent<BoxCollider>().SetTrigger(trigger);
        return Ref<SceneObject>(&object);
    };
    make("Coin", 8, 3, true);
    const Ref<SceneObject> roof = make("Roof", 6, 4, false), floor = make("Floor", 0, 5, false);
    const auto first = [](LayerMask layers = LayerMask::All(), TriggerRule rule = TriggerRule::UseGlobal,
                          float reach = Infinity) {
        RaycastHit hit, swept;
        const bool found = Physics::Raycast({0, 20, 0}, {0, -3, 0}, hit, reach, layers, rule);
        EXPECT_EQ(found, Physics::SphereCast({0, 20, 0}, 0.1f, {0, -3, 0}, swept, reach, layers, rule));
        EXPECT_EQ(hit.collider, swept.collider);
        return found ? hit.collider->Owner().Name() : "";
    };
    EXPECT_EQ(first(), "Coin");
    EXPECT_EQ(first(LayerMask::All(), TriggerRule::Ignore), "Roof");
    EXPECT_EQ(first({1u << 5}), "Floor");
    EXPECT_EQ(first(LayerMask::All(), TriggerRule::Collide, 5), "");
    Physics::SetQueriesHitTriggers(false);
    EXPECT_EQ(first(), "Roof");
    roof->SetActive(false);
    EXPECT_EQ(first(), "Floor");
    Destroy(floor);
    EXPECT_EQ(first(), "");
    EXPECT_EQ(first(LayerMask::All(), TriggerRule::Collide), "Coin");
}

TEST_F(SceneTest, TriggersTellWhoComesAndGoes) {
    const auto make = [](const char* name, Vector3 place, bool trigger) -> SceneObject& {
        SceneObject& object = SceneObject::Create(name);
        object.SetPosition(place);
        object.AddComponent<BoxCollider>().SetTrigger(trigger);
        object.AddComponent<Noticer>();
        return object;
    };
    SceneObject &coin = make("Coin", {5, 0, 0}, true), &gem = make("Gem", {5, 0.2f, 0}, true);
    make("Wall", {5, 0, 0.2f}, false);
    SceneObject& rider = SceneObject::Create("Rider");
    rider.AddComponent<RigidBody>();
    rider.AddComponent<Noticer>();
    SceneObject& hand = SceneObject::Create("Hand", &rider);
    hand.AddComponent<SphereCollider>();
    const auto step = [] {
        noticed.clear();
        Loop::RunFrame(0.02f);
        return noticed;
    };
    EXPECT_THAT(step(), testing::IsEmpty());
    rider.SetPosition({4.5f, 0, 0});
    EXPECT_THAT(step(), testing::ElementsAre("Coin+Hand", "Rider+Coin", "Gem+Hand", "Rider+Gem"));
    EXPECT_THAT(step(), testing::IsEmpty());
    gem.SetActive(false);
    rider.SetPosition({0, 0, 0});
    EXPECT_THAT(step(), testing::ElementsAre("Coin-Hand", "Rider-Coin"));
    Physics::SetWatchesTriggers(false);
    rider.SetPosition({5, 0, 0});
    EXPECT_THAT(step(), testing::IsEmpty());
    Physics::SetWatchesTriggers(true);
    Layers::SetCollide(hand.Layer(), 7, false);
    coin.SetLayer(7);
    EXPECT_THAT(step(), testing::IsEmpty());
}

}  // namespace
}  // namespace engine
