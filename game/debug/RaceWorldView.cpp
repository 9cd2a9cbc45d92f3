#include "game/debug/RaceWorldView.h"

#include "engine/picture/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/space/Triangles.h"
#include "engine/system/Script.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/simulation/RaceSimulationWorld.h"

namespace flumeway {

using namespace engine;

FIELDS(RaceWorldView)

namespace {

constexpr Color32 Glowing{0, 255, 0, 255};  // shows its plain colour, whatever the light

// The main chain, then racing lanes, then tubes of no lane.
constexpr Color32 LaneColors[] = {{64, 220, 255}, {255, 214, 64}, {160, 110, 255}, {110, 230, 120}};
constexpr Color32 StrayColor{230, 230, 230}, FinishColor{255, 255, 255}, BoosterColor{255, 110, 60},
    WallColor{110, 120, 140};
constexpr Color32 TriggerColor{255, 170, 30}, SolidColor{255, 60, 60}, DisabledColor{120, 90, 60},
    RacerColor{70, 255, 90};

struct Drawing {
    MeshData& data;

    void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 normal, Color32 color) {
        for (const Vector3 corner : {a, b, c}) {
            data.indices.push_back(int32_t(data.vertices.size()));
            data.vertices.push_back(corner);
            data.normals.push_back(normal);
            data.colors.push_back(color);
            data.surfaces.push_back(Glowing);
        }
    }
    void Bar(Vector3 from, Vector3 to, Color32 color, float width = 0.04f) {
        const Quaternion frame = Quaternion::LookRotation(
            to - from, Abs((to - from).Normalized().y) > 0.9f ? Vector3::Right() : Vector3::Up());
        Vector3 corners[3];
        for (int i = 0; i < 3; ++i)
            corners[i] = frame * (Quaternion::Euler(0, 0, 120.0f * float(i)) * Vector3{0, width, 0});
        for (int i = 0; i < 3; ++i) {
            const Vector3 p = corners[i], q = corners[(i + 1) % 3], normal = (p + q).Normalized();
            Triangle(from + p, to + q, from + q, normal, color);
            Triangle(from + p, to + p, to + q, normal, color);
        }
    }
    void Box(const Pose& pose, Vector3 half, Color32 color) {
        for (int axis = 0; axis < 3; ++axis) {
            for (int corner = 0; corner < 4; ++corner) {
                Vector3 a = half;
                a[(axis + 1) % 3] *= corner & 1 ? 1.0f : -1.0f;
                a[(axis + 2) % 3] *= corner & 2 ? 1.0f : -1.0f;
                Vector3 b = a;
                b[axis] = -a[axis];
                Bar(pose.Point(a), pose.Point(b), color);
            }
        }
    }
    void Sphere(Vector3 center, float radius, Color32 color) {
        constexpr int Sides = 16;
        const auto at = [](int i) { return Quaternion::Euler(0, 360.0f / Sides * float(i), 0) * Vector3::Forward(); };
        for (const Quaternion plane : {Quaternion{}, Quaternion::Euler(90, 0, 0), Quaternion::Euler(0, 0, 90)})
            for (int i = 0; i < Sides; ++i)
                Bar(center + plane * at(i) * radius, center + plane * at(i + 1) * radius, color);
    }
    // Each triangle a little smaller and nearer than it is: the scene shows between them.
    void Mosaic(const TriangleMesh& mesh, const Pose& pose, Color32 color, bool bothSides) {
        for (const Triangles4& group : mesh.Groups()) {
            for (int lane = 0; lane < 4 && group.index[lane] >= 0; ++lane) {
                const Vector3 a = group.a[lane], b = group.b[lane], c = group.c[lane], normal = group.Normal(lane);
                const Vector3 middle = (a + b + c) / 3 + normal * 0.03f;
                const auto inset = [&](Vector3 corner) {
                    return pose.Point(middle + (corner + normal * 0.03f - middle) * 0.8f);
                };
                Triangle(inset(a), inset(b), inset(c), pose.rotation * normal, color);
                if (bothSides) Triangle(inset(a), inset(c), inset(b), pose.rotation * -normal, color);
            }
        }
    }
    void Shape(const engine::Shape& shape, const Pose& pose, Color32 color) {
        if (shape.GetKind() == engine::Shape::Kind::Box) {
            Box(pose * shape.Frame(), shape.HalfSize(), color);
        } else if (shape.GetKind() == engine::Shape::Kind::Mesh) {
            Mosaic(shape.Triangles(), pose, color, true);
        } else {
            for (const Vector3 point : shape.Points()) Sphere(pose.Point(point), Max(shape.Radius(), 0.05f), color);
        }
    }
};

Color32 ColorOf(const RaceWorld& world, Handle<SlideTube> handle, const SlideTube& tube) {
    if (tube.Flags & SlideTubeFlags::FinishTube) return FinishColor;
    if (tube.Flags & (SlideTubeFlags::Booster | SlideTubeFlags::Brake)) return BoosterColor;
    for (const SlideLane& lane : world.lanes)
        if (std::find(lane.Tubes.begin(), lane.Tubes.end(), handle) != lane.Tubes.end())
            return LaneColors[(lane.Index + 1) % 4];
    return StrayColor;
}

}  // namespace

void RaceWorldView::Show(bool on) {
    const Ref<RaceWorldView> shown = Scenes::FindComponent<RaceWorldView>();
    if (!on && shown) Destroy(&shown->Owner());
    if (on && !shown)
        Scenes::KeepAcrossLoads(SceneObject::Create("RaceWorldView").AddComponent<RaceWorldView>().Owner());
}

static Task<> ShowRaceWorld(Json step) {
    if (!DotsRaceSimulation::IsActive()) DotsRaceSimulation::PrepareForRace();
    RaceWorldView::Show(step["raceWorld"].AsBoolean());
    co_await NextFrame();
}

void RaceWorldView::AddSteps() { Script::AddStep("raceWorld", ShowRaceWorld, "boolean"); }

void RaceWorldView::OnCreate() {
    slides = &Mesh::Create("race world's slides");
    movers = &Mesh::Create("race world's bodies");
    material = &Material::Create("toy");
}

void RaceWorldView::OnDestroy() {
    Destroy(slides);
    Destroy(movers);
    Destroy(material);
}

void RaceWorldView::OnLateFrame() {
    RaceWorld& world = RaceSimulationWorld::World();
    if (structure != world.structure) {
        structure = world.structure;
        Drawing drawing{slides->Edit()};
        drawing.data.Clear();
        world.surfaces.Each([&](Handle<SlideSurface>, const SlideSurface& surface) {
            const Body& body = world.collisions.At(surface.Body);
            const bool isRide = surface.Kind == SlideSurfaceKind::Ride;
            if (body.shape)
                drawing.Mosaic(body.shape->Triangles(), body.pose,
                               isRide ? ColorOf(world, surface.Tube, *world.tubes.Find(surface.Tube)) : WallColor,
                               !isRide);
        });
    }
    Drawing drawing{movers->Edit()};
    drawing.data.Clear();
    world.proxies.Each([&](Handle<ContactProxy>, const ContactProxy& proxy) {
        const Body& body = world.collisions.At(proxy.Body);
        if (body.shape && !proxy.Owner)
            drawing.Shape(*body.shape, body.pose,
                          !proxy.Enabled    ? DisabledColor
                          : proxy.IsTrigger ? TriggerColor
                                            : SolidColor);
    });
    world.racers.Each([&](Handle<Racer>, const Racer& racer) {
        const SlideFlyer& flyer = racer.Flyer;
        if (!flyer.Active) return;
        const Pose pose{flyer.Position, flyer.Rotation};
        if (flyer.TubeSensor) drawing.Shape(*flyer.TubeSensor, pose, RacerColor);
        if (flyer.WallColliderEnabled)
            drawing.Sphere(pose.Point(flyer.SphereCenter), flyer.SphereRadius,
                           flyer.TouchingWall ? SolidColor : RacerColor);
        if (racer.Pose.SurfaceHit) drawing.Bar(racer.Pose.ControlPosition, racer.Pose.VisualPosition, RacerColor);
    });
    for (const Ref<Mesh>& mesh : {slides, movers})
        if (!mesh->Data().indices.empty()) Graphics::DrawMesh(*mesh, 0, *material, {});
}

}  // namespace flumeway
