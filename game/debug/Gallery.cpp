#include "game/debug/Gallery.h"

#include "engine/data/Assets.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Model.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Projector.h"
#include "engine/picture/Renderer.h"
#include "game/debug/GalleryTrack.h"

namespace flumeway {

using namespace engine;

FIELDS(Gallery, view, light, moves)

namespace {

Quaternion Yaw(float degrees) { return Quaternion::Euler(0, degrees, 0); }

// Builds one stage below one object.
struct Stage {
    SceneObject& root;
    GalleryLight light;
    AnimatorController* controller = nullptr;

    SceneObject& Put(const std::string& model, Vector3 at, float yaw = 0, float size = 1) {
        SceneObject& object = Copy(*Assets::Template("models/" + model), at, Yaw(yaw), &root);
        object.SetLocalScale({size, size, size});
        return object;
    }
    SceneObject& Put(const std::string& model, const Matrix4& place, float size = 1) {
        SceneObject& object = Copy(*Assets::Template("models/" + model), place.Position(), Quaternion::LookRotation(place.Column(2), place.Column(1)), &root);
        object.SetLocalScale({size, size, size});
        return object;
    }

    // Every clip is a state of the same name.
    AnimatorController& Controller() {
        if (controller) return *controller;
        controller = new AnimatorController;
        const Ref<ClipSet> clips = Assets::Get<ClipSet>("models/rider_clips");
        controller->clips = {clips};
        AnimatorLayer& layer = controller->layers.emplace_back();
        for (const auto& clip : clips->clips) {
            AnimatorState& state = layer.states.emplace_back();
            state.name = state.clip = clip->Name();
        }
        return *controller;
    }

    SceneObject& Rider(const std::string& name, const Matrix4& place, const char* pose, float share, const std::string& ring = {},
                       const std::string& glider = {}) {
        SceneObject& rider = Put("rider_" + name, place);
        Animator& animator = rider.AddComponent<Animator>();
        animator.SetController(&Controller());
        animator.Play(pose, 0, share);
        const auto hold = [&](const std::string& model, const char* node) {
            if (model.empty()) return;
            SceneObject& held = Copy(*Assets::Template("models/" + model), rider.FindBelow(node).Get());
            held.SetLocalPlace({}, {});
        };
        hold(ring, "Seat");
        hold(glider, "Wing");
        return rider;
    }

    // A rider on the slide with shadow, foam and wake.
    void Riding(const GalleryTrack& track, const std::string& name, const std::string& ring, float way, float angle, const char* pose = "center",
                float share = 0, bool hasWake = true) {
        Rider(name, track.PlaceAt(way, angle, 0.10f), pose, share, ring);
        Floatie(track.PlaceAt(way - 2.15f, angle, 0.08f), {track.RadiusAt(angle), 0}, hasWake);
    }
    void Floatie(const Matrix4& place, Vector2 radius, bool hasWake) {
        SceneObject& object = SceneObject::Create("Floatie", &root);
        object.SetPlace(place.Position(), Quaternion::LookRotation(place.Column(2), place.Column(1)));
        SurfaceDecal& decal = object.AddComponent<SurfaceDecal>();
        decal.size = {3.4f, 7.3f};
        decal.radius = radius;
        decal.materials = {&SharedMaterial("floatie")};
        if (!hasWake) decal.Properties().SetFloat("_Wake", 0);
    }

    void Sea(float scale = 1) {
        MeshData data;
        constexpr int steps = 48;
        for (const float radius : {0.0f, 60.0f, 400.0f, 1600.0f, 5000.0f})
            for (int i = 0; i < steps; ++i) data.vertices.push_back({radius * Sin(float(i) / steps * 2 * Pi), 0, radius * Cos(float(i) / steps * 2 * Pi)});
        for (int ring = 0; ring < 4; ++ring)
            for (int i = 0; i < steps; ++i) {
                const int a = ring * steps + i, b = ring * steps + (i + 1) % steps;
                for (const int corner : {a, a + steps, b, b, a + steps, b + steps}) data.indices.push_back(corner);
            }
        Material& sea = Material::Create("sea", "GallerySea");
        sea.SetFloat("_Scale", scale);
        MeshRenderer::Add(SceneObject::Create("Sea", &root), Mesh::Create("sea", std::move(data)), sea);
    }
    void Clouds(std::initializer_list<std::pair<Vector3, float>> places) {
        int number = 0;
        for (const auto& [at, size] : places) {
            const bool far = at.z > 1000;
            SceneObject& cloud = Put("cloud_" + std::to_string(number % 3 + 1) + (far ? "_far" : ""), at, float(number * 37 % 40 - 20));
            cloud.SetLocalScale({size, size * 0.83f, size * 0.8f});
            ++number;
        }
    }
    std::string Land(const std::string& name) const { return light == GalleryLight::Snow && name.starts_with("island") ? name + "_snow" : name; }

    Camera& Eye(Vector3 at, Quaternion turn, float fieldOfView) {
        SceneObject& object = SceneObject::Create("Camera", &root);
        object.SetPlace(at, turn);
        object.SetTag("MainCamera");
        Camera& camera = object.AddComponent<Camera>();
        camera.fieldOfView = fieldOfView;
        camera.farPlane = 6000;
        return camera;
    }
};

const std::vector<Vector3> raceCourse{{0, 76, -26}, {0, 67.8f, 0}, {0, 60, 24}, {0, 52, 50}, {6, 44.5f, 76}, {20, 38, 104}, {30, 33, 134}, {22, 28.5f, 166},
                                      {-6, 24.5f, 192}, {-30, 20.5f, 220}, {-28, 17.5f, 252}, {-4, 15.5f, 276}, {14, 14, 298}, {20, 13, 312}};

void BuildRace(Stage& stage) {
    const GalleryTrack track(raceCourse);
    track.Build(stage.root, GalleryTrack::Coral);
    track.AddPillars(stage.root, 84, track.Length() - 20, 46);
    constexpr float me = 24;
    stage.Riding(track, "pip", "ring_donut", me, 0, "center", 0.1f);
    struct Rival {
        const char *name, *ring;
        float ahead, angle;
        const char* pose;
    };
    for (const Rival& rival : {Rival{"max", "ring_lifebuoy", 4.6f, 33, "center"}, Rival{"nia", "ring_duck", 12.5f, -24, "center"}, Rival{"fen", "ring_melon", 14, 36, "boost"},
                               Rival{"gus", "ring_turtle", 21, -14, "center"}, Rival{"liv", "ring_flamingo", 27, 24, "center"}, Rival{"pol", "ring_stars", 35, -24, "boost"},
                               Rival{"zoe", "ring_whale", 48, 12, "center"}, Rival{"rex", "ring_crab", 60, -18, "center"}})
        stage.Riding(track, rival.name, rival.ring, me + rival.ahead, rival.angle, rival.pose, rival.ahead * 0.13f);
    for (int i = 0; i < 8; ++i) stage.Put("coin", track.PlaceAt(me + 6.5f + float(i) * 2.7f, 1 + float(i) * 0.5f, 0.85f));
    stage.Put("powerup", track.PlaceAt(me + 7.2f, -40, 1.0f));

    stage.Sea();
    stage.Put(stage.Land("island_finish"), {26, 0, 352}, 0, 1.1f);
    stage.Put(stage.Land("island_medium"), {-95, 0, 420}, 40, 1.3f);
    stage.Put(stage.Land("island_small"), {-70, 0, 250}, 0, 0.9f);
    stage.Put(stage.Land("island_small"), {120, 0, 300}, 130, 1.2f);
    stage.Put(stage.Land("island_large_far"), {150, 0, 640}, 0, 1.2f);
    stage.Put(stage.Land("island_large_far"), {-190, 0, 760}, 80, 1.7f);
    stage.Put(stage.Land("island_small"), {84, 0, 190}, 220, 0.75f);
    stage.Put("boat_coral", {-52, 0, 330}, -40, 1.6f);
    stage.Put("boat_sun", {78, 0, 245}, 30, 1.4f);
    stage.Put("boat_berry", {-110, 0, 330}, -70, 1.5f);
    stage.Clouds({{{-620, 150, 2100}, 230}, {{520, 170, 2000}, 210}, {{-80, 90, 2600}, 220}, {{900, 90, 2500}, 230}, {{-1050, 300, 2500}, 240}, {{-92, 66, 430}, 20}, {{112, 84, 470}, 26}});
    stage.Put("balloon_coral", {-64, 84, 300}, 0, 1.4f);

    const Matrix4 frame = track.FrameAt(me);
    stage.Eye(frame.Point({0, 3.05f, -6.5f}), Quaternion::LookRotation(frame.Direction({0, -0.13f, 1}), Vector3::Up()), 70);
}

}  // namespace

void Gallery::OnCreate() {
    Stage stage{Owner(), light};
    static const char* const names[] = {"environments/day", "environments/sunset", "environments/night", "environments/snow"};
    if (const Ref<EnvironmentAsset> asset = Assets::Get<EnvironmentAsset>(names[int(light)])) Environment::Apply(asset->settings);
    switch (view) {
        case GalleryView::Race: BuildRace(stage); break;
        default: break;
    }
}

void Gallery::OnFrame() {}

}  // namespace flumeway
