/*
 * Composes five fixed scenes from the game's models, each with its own camera, for looking at the
 * art in a chosen light. The stage step makes a Gallery object with its view and light, and
 * OnCreate applies that light and then calls the builder for the view. Builders put everything
 * below the Gallery's object through the Stage helper, so destroying that object clears the scene.
 * The light has to be applied before the builder runs, because some builders read or change the
 * current environment.
 */
#include "game/debug/Gallery.h"

#include "engine/data/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Model.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Projector.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/Scene.h"
#include "engine/system/Script.h"
#include "game/debug/GalleryTrack.h"
#include "game/debug/StageParts.h"
#include "game/presentation/effects/RideWater.h"
#include "game/presentation/world/Sea.h"

namespace flumeway {

using namespace engine;

FIELDS(Gallery, view, light, hidesOthers)

namespace {

Quaternion Yaw(float degrees) { return Quaternion::Euler(0, degrees, 0); }

// Builds one stage below one object.
struct Stage {
    SceneObject& root;
    GalleryLight light;

    // Sets the scale outright, the same on all axes, so a size of 1 replaces whatever scale the
    // template had.
    SceneObject& Put(const std::string& model, Vector3 at, float yaw = 0, float size = 1) {
        SceneObject& object = Copy(*Assets::Template("models/" + model), at, Yaw(yaw), &root);
        object.SetLocalScale({size, size, size});
        return object;
    }
    // Takes up and forward from columns 1 and 2 of the place, so a model on the slide's wall leans
    // with the wall. Any scale within the matrix is dropped; only size counts.
    SceneObject& PutAt(const std::string& model, const Matrix4& place, float size = 1) {
        SceneObject& object = Copy(*Assets::Template("models/" + model), place.Position(),
                                   Quaternion::LookRotation(place.Column(2), place.Column(1)), &root);
        object.SetLocalScale({size, size, size});
        return object;
    }

    SceneObject& Rider(const std::string& name, const Matrix4& place, const char* pose, float share,
                       const std::string& ring = {}, const std::string& glider = {}) {
        SceneObject& rider = PutRider(root, name, pose, share, ring, glider);
        rider.SetPlace(place.Position(), Quaternion::LookRotation(place.Column(2), place.Column(1)));
        return rider;
    }

    // A rider on the slide with shadow, foam and wake.
    SceneObject& Riding(const GalleryTrack& track, const std::string& name, const std::string& ring, float way,
                        float angle, const char* pose = "center", float share = 0, bool hasWake = true) {
        // The decal's middle lies 2.15 behind the rider at the same angle, so that its 7.3 of
        // length trails behind more than it shows in front. The radius at that angle lets it
        // follow the curve of the slide; callers on flat water pass zero.
        Floatie(track.PlaceAt(way - 2.15f, angle, 0.08f), {track.RadiusAt(angle), 0}, hasWake);
        return Rider(name, track.PlaceAt(way, angle, 0.10f), pose, share, ring);
    }
    SceneObject& Floatie(const Matrix4& place, Vector2 radius, bool hasWake) {
        SceneObject& object = SceneObject::Create("Floatie", &root);
        object.SetPlace(place.Position(), Quaternion::LookRotation(place.Column(2), place.Column(1)));
        SurfaceDecal& decal = object.AddComponent<SurfaceDecal>();
        decal.size = {3.4f, 7.3f};
        decal.radius = radius;
        decal.materials = {&SharedMaterial("floatie")};
        // Written to this decal's own properties and not to the material, which all floaties
        // share; otherwise one without a wake would take it from the rest.
        if (!hasWake) decal.Properties().SetVector("_Wake", {0, 1, 0.55f, 0});
        return object;
    }

    void Clouds(std::initializer_list<std::pair<Vector3, float>> places) {
        int number = 0;
        for (const auto& [at, size] : places) {
            // Goes round the three cloud models and turns each by a fixed sum instead of chance,
            // so the picture is the same every time: clouds 0, 1 and 2 get -20, 17 and 14 degrees.
            SceneObject& cloud = Put("cloud_" + std::to_string(number % 3 + 1), at, float(number * 37 % 40 - 20));
            // Flattened a little: a size of 100 becomes 100 by 83 by 80.
            cloud.SetLocalScale({size, size * 0.83f, size * 0.8f});
            ++number;
        }
    }
    // Only names that start with "island" have a snow model: "island_small" becomes
    // "island_small_snow", and other names come back unchanged.
    std::string Land(const std::string& name) const {
        return light == GalleryLight::Snow && name.starts_with("island") ? name + "_snow" : name;
    }

    void Ripples(Vector3 at, float size) {
        SceneObject& object = SceneObject::Create("Ripples", &root);
        object.SetPosition(at);
        SurfaceDecal& decal = object.AddComponent<SurfaceDecal>();
        decal.size = {size, size};
        // No lift of its own, so callers give a height just above the water.
        decal.lift = 0;
        decal.materials = {&SharedMaterial("ripples")};
    }
    // Warm lanterns: a ball that shines and a halo round it.
    void Lamps(const std::vector<Vector3>& places, float size) {
        // Materials and the halo's mesh are made once, shared by all lamps and owned by the root,
        // so they go when the stage goes. The ball's mesh comes from the assets and must not be
        // handed to OwnedBy.
        Material& ball = OwnedBy(root, Material::Create("toy", "Lantern"));
        ball.SetMainColor(Color::Hex(0xFFD36B));
        Material& halo = OwnedBy(root, Material::Create("halo", "Halo"));
        Mesh& sphere = *Assets::Get<Mesh>("models/drop");
        Mesh& quad = OwnedBy(root, Mesh::Create("halo", {.vertices = {{-1, -1, 0}, {1, -1, 0}, {-1, 1, 0}, {1, 1, 0}},
                                                         .indices = {0, 2, 1, 1, 2, 3}}));
        for (const Vector3 at : places) {
            SceneObject& lamp = SceneObject::Create("Lamp", &root);
            lamp.SetPosition(at);
            lamp.SetLocalScale(Vector3::One() * size);
            MeshRenderer::Add(lamp, sphere, ball);
            // Here light is the halo's object and hides the stage's member of that name.
            SceneObject& light = SceneObject::Create("Halo", &lamp);
            // Relative to the lamp, whose scale applies as well: with a lamp size of 0.42 the
            // quad, 2 wide, comes out 8.4 wide.
            light.SetLocalScale({10, 10, 10});
            MeshRenderer::Add(light, quad, halo).Properties().SetColor("_Color", Color::Hex(0xFFA23A));
        }
    }
    // Drops that a ring throws up as it runs.
    void Spray(SceneObject& ring) {
        SceneObject& effect = Copy(*Assets::Template("effects/Ride water"), &ring);
        effect.GetComponent<RideWater>()->SetEnabled(false);  // it would see that nobody moves
        for (const Ref<ParticleSystem>& particles : effect.FindAllBelow<ParticleSystem>()) {
            // Started by hand and at three tenths of the rate, since the component that governs
            // them has just been switched off.
            particles->rateOverTime *= 0.3f;
            particles->Play(false);
        }
    }
    void Confetti(Vector3 middle, Vector3 size) {
        SceneObject& object = SceneObject::Create("Confetti", &root);
        object.SetPosition(middle);
        ParticleSystem& confetti = object.AddComponent<ParticleSystem>();
        confetti.materials = {&SharedMaterial("confetti")};
        confetti.look = ParticleLook::Mesh;
        // A paper chip of two quads with a fold across the middle: both ends stand 0.12 off the
        // plane of the centre line, so it catches the light differently as it spins.
        confetti.mesh = &OwnedBy(root, Mesh::Create("chip", {.vertices = {{-0.3f, -0.5f, 0.12f},
                                                                          {0.3f, -0.5f, 0.12f},
                                                                          {-0.3f, 0, 0},
                                                                          {0.3f, 0, 0},
                                                                          {-0.3f, 0.5f, 0.12f},
                                                                          {0.3f, 0.5f, 0.12f}},
                                                             .indices = {0, 2, 1, 1, 2, 3, 2, 4, 3, 3, 4, 5}}));
        confetti.emitter = {.kind = ParticleShape::Box, .size = size};
        confetti.startSize = {0.2f, 0.4f};
        confetti.startLifetime = {3, 5};
        // Chips have no push at the start; the weak gravity and the drag let them sink slowly.
        confetti.startSpeed = 0;
        confetti.gravity = 0.06f;
        confetti.drag = 0.5f;
        // 60 a second with a mean life of 4 seconds makes about 240 at once, just below this
        // limit. Raise them together, or the limit will cut the stream.
        confetti.maximumParticles = 250;
        confetti.rateOverTime = 60;
        confetti.startRotation = {0, 360};
        confetti.spin = {-180, 180};
        for (const uint32_t color : {0xFF5147, 0xFFC91F, 0x2FA8FF, 0xF0459A, 0x86D62B, 0xFFFFFF, 0x7A55F2, 0x25D3A2})
            confetti.startColors.push_back(Color::Hex(color));
        confetti.Play();
        // Runs 4 seconds ahead, about one mean lifetime, so that the air is already full in the
        // first picture.
        for (int i = 0; i < 40; ++i) confetti.Simulate(0.1f);
    }

    Camera& Eye(Vector3 at, Quaternion turn, float fieldOfView) {
        Camera& camera = PutCamera(root, fieldOfView);
        camera.Owner().SetPlace(at, turn);
        return camera;
    }
};

// Points of the slide's middle line, falling from a height of 76 to 13 and ending shortly before
// the finish island that BuildRace puts at z 352.
const std::vector<Vector3> raceCourse{{0, 76, -26},     {0, 67.8f, 0},     {0, 60, 24},       {0, 52, 50},
                                      {6, 44.5f, 76},   {20, 38, 104},     {30, 33, 134},     {22, 28.5f, 166},
                                      {-6, 24.5f, 192}, {-30, 20.5f, 220}, {-28, 17.5f, 252}, {-4, 15.5f, 276},
                                      {14, 14, 298},    {20, 13, 312}};

void BuildRace(Stage& stage) {
    const GalleryTrack track(raceCourse);
    track.Build(stage.root, GalleryTrack::Coral);
    track.AddPillars(stage.root, 84, track.Length() - 20, 46);
    // The player's distance along the track. Rivals, coins, powerup and camera are all counted
    // from it, so changing it moves the whole group together.
    constexpr float me = 24;
    stage.Spray(stage.Riding(track, "pip", "ring_donut", me, 0, "center", 0.1f));
    struct Rival {
        const char *name, *ring;
        float ahead, angle;
        const char* pose;
    };
    // The share grows with the distance, about 0.6 for the nearest and 7.8 for the farthest, so no
    // two rivals are given the same one.
    for (const Rival& rival :
         {Rival{"max", "ring_lifebuoy", 4.6f, 33, "center"}, Rival{"nia", "ring_duck", 12.5f, -24, "center"},
          Rival{"fen", "ring_melon", 14, 36, "boost"}, Rival{"gus", "ring_turtle", 21, -14, "center"},
          Rival{"liv", "ring_flamingo", 27, 24, "center"}, Rival{"pol", "ring_stars", 35, -24, "boost"},
          Rival{"zoe", "ring_whale", 48, 12, "center"}, Rival{"rex", "ring_crab", 60, -18, "center"}})
        stage.Riding(track, rival.name, rival.ring, me + rival.ahead, rival.angle, rival.pose, rival.ahead * 0.13f);
    // Eight coins from 6.5 to 25.4 ahead of the player, drifting from 1 to 4.5 degrees up the wall
    // and floating 0.85 above it.
    for (int i = 0; i < 8; ++i)
        stage.PutAt("coin", track.PlaceAt(me + 6.5f + float(i) * 2.7f, 1 + float(i) * 0.5f, 0.85f));
    stage.PutAt("powerup", track.PlaceAt(me + 7.2f, -40, 1.0f));

    MakeSea(stage.root);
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
    // Five huge clouds at z 2000 to 2600 make the horizon; the two small ones, at 430 and 470,
    // give the sky some depth.
    stage.Clouds({{{-620, 150, 2100}, 230},
                  {{520, 170, 2000}, 210},
                  {{-80, 90, 2600}, 220},
                  {{900, 90, 2500}, 230},
                  {{-1050, 300, 2500}, 240},
                  {{-92, 66, 430}, 20},
                  {{112, 84, 470}, 26}});
    stage.Put("balloon_coral", {-64, 84, 300}, 0, 1.4f);

    // Place and direction are in the slide's frame, but up is the world's, so the horizon stays
    // level where the slide leans.
    const Matrix4 frame = track.FrameAt(me);
    stage.Eye(frame.Point({0, 3.05f, -6.5f}), Quaternion::LookRotation(frame.Direction({0, -0.13f, 1}), Vector3::Up()),
              70);
}

void BuildFlight(Stage& stage) {
    // The player's height. The track and the five nearer clouds are given relative to it and move
    // along when it changes; the sea, the islands and the far clouds stay.
    constexpr float high = 92;
    const GalleryTrack track({{-26, high - 17, 2},
                              {-17, high - 21, 20},
                              {-7, high - 25, 40},
                              {7, high - 30.5f, 64},
                              {24, high - 37, 92},
                              {34, high - 43, 122},
                              {24, high - 49, 156},
                              {-6, high - 54.5f, 182},
                              {-32, high - 60, 208},
                              {-30, high - 65.5f, 242},
                              {0, high - 70, 268},
                              {14, high - 73.5f, 292},
                              {16, high - 75, 306}});
    track.Build(stage.root, {0x7A55F2, 0x8E6BFF, 0xFFF3DC, 0x25D3A2, 0x5A38D0});
    track.AddPillars(stage.root, 130, track.Length() - 10, 52);
    const Vector3 me{0, high, 0};
    // Places a rider freely in the air, without track or floatie, unlike Riding.
    const auto flying = [&](Vector3 at, Quaternion turn, const char* name, const char* ring, const char* glider,
                            float share) {
        stage.Rider(name, Matrix4::Transform(at, turn, Vector3::One()), "glider", share, ring, glider);
    };
    flying(me + Vector3(0, -0.55f, 0), Quaternion::Euler(8, 6, -12), "pip", "ring_donut", "glider_kite", 0.2f);
    flying(me + Vector3(-5.6f, 1.1f, 21), Quaternion::Euler(0, 8, -14), "nia", "ring_duck", "glider_manta", 0.6f);
    // A path that rises slightly until t is about 0.09 and then drops away: it starts at 2, 1.8, 8
    // from the player and would reach 23, -34.2, 90 at t 1.
    const auto arc = [&](float t) {
        return me + Vector3(2.0f + 33 * t - 12 * t * t, 1.8f + 8 * t - 44 * t * t, 8 + 82 * t);
    };
    // The power sets the first coins closer together: the second is at t 0.04 and the last at
    // 0.91. Sizes grow from 1.1 to about 3.2, so that the far ones can still be seen.
    for (int i = 0; i < 14; ++i) stage.Put("coin", arc(Pow(float(i) / 14, 1.25f)), 12, 1.1f + 0.16f * float(i));
    // These three slide on the track far below and show how high the flight is.
    stage.Riding(track, "fen", "ring_melon", 28, 12);
    stage.Riding(track, "gus", "ring_turtle", 42, -22, "center", 0.3f);
    stage.Riding(track, "liv", "ring_lifebuoy", 92, 16, "center", 0.7f);
    MakeSea(stage.root);
    stage.Put(stage.Land("island_finish"), {22, 0, 346}, 0, 1.15f);
    stage.Put(stage.Land("island_medium"), {-120, 0, 330}, 40, 1.4f);
    stage.Put(stage.Land("island_small"), {-60, 0, 190}, 0, 1.05f);
    stage.Put(stage.Land("island_small"), {96, 0, 210}, 130, 1.6f);
    stage.Put(stage.Land("island_medium"), {25, 0, 74}, 200, 0.85f);
    stage.Put(stage.Land("island_large_far"), {150, 0, 600}, 0, 1.2f);
    stage.Put(stage.Land("island_large_far"), {-210, 0, 720}, 80, 1.7f);
    stage.Put("boat_sun", {58, 0, 180}, 30, 1.6f);
    stage.Put("boat_coral", {-86, 0, 260}, -60, 1.6f);
    stage.Clouds({{{-620, 190, 2100}, 230},
                  {{560, 210, 2000}, 220},
                  {{-40, 130, 2600}, 240},
                  {{1000, 120, 2500}, 240},
                  {{-62, high - 22, 170}, 18},
                  {{70, high - 30, 190}, 17},
                  {{-100, high - 16, 300}, 26},
                  {{150, high - 8, 430}, 34},
                  {{-34, high - 62, 60}, 13}});
    const Vector3 eye = me + Vector3(-0.4f, 4.3f, -6.9f);
    // The roll is multiplied on the right, so it turns the camera about its own line of sight
    // after it has been aimed.
    stage.Eye(eye, Quaternion::LookRotation({0.05f, -0.42f, 1}, Vector3::Up()) * Quaternion::Euler(0, 0, -4), 70);
}

void BuildPool(Stage& stage) {
    constexpr float water = 0.9f;
    constexpr float larger = 13.0f / 11;
    // Scaling about the model's origin would lift the water from 0.9 to about 1.06. Lowering the
    // pool by 0.9 times the extra scale, about 0.16, brings the surface back to 0.9, which the
    // rest of the scene counts on.
    stage.Put("pool", {0, water * (1 - larger), 2}, 0, larger).Find("Target")->SetActive(false);
    constexpr float raised = water + 0.75f;  // so that the water leaves the numbers free
    stage.Put("podium", {0, raised, 9.3f}, 180, 1.05f);
    stage.Put("trophy", {0, raised + 3.57f, 9.3f}, 180, 1.25f);
    // Comes down from far behind the podium and ends above the pool's back, at a height of 7.
    const GalleryTrack track({{-40, 92, 150},
                              {-24, 78, 124},
                              {-5, 62, 100},
                              {5, 45, 78},
                              {4, 28, 58},
                              {1, 16, 42},
                              {0, 9.5f, 31},
                              {0, 7, 24}});
    track.Build(stage.root, GalleryTrack::Coral);
    stage.Put(stage.Land("island_large"), {-30, -4, 46}, 30, 0.8f);
    stage.Put(stage.Land("island_large"), {32, -4, 48}, 210, 0.8f);
    // The turn is derived from x, so that the trees do not all show the same side: x -13 gives
    // -520 degrees, which is the same as -160.
    for (const auto& [at, size] :
         {std::pair(Vector3(-13, 0, 19), 1.2f), {{-17, 0, 24}, 1.4f}, {{13.5f, 0, 20}, 1.3f}, {{17.5f, 0, 25}, 1.45f}})
        stage.Put(stage.light == GalleryLight::Snow ? "pine" : "palm", at, at.x * 40, size);
    stage.Put("parasol_coral", {-17, 0, 11}, 0, 1.4f);
    stage.Put("parasol_sky", {17, 0, 11}, 0, 1.4f);
    stage.Put("bunting", {-0.2f, 11.6f, 17.5f});
    stage.Put("bunting", {12, 11.6f, 17.5f});
    MakeSea(stage.root, 0, 0.4f);
    stage.Clouds({{{-230, 110, 800}, 90}, {{250, 140, 850}, 95}, {{-330, 330, 820}, 90}, {{330, 380, 820}, 90}});

    // The point on the water where the winner floats. Splash, foam, drops and ripples are all
    // placed from it and have to move with it.
    const Vector3 me{0, water, -3};
    stage.Rider("pip", Matrix4::Transform(me + Vector3(0, 0.25f, 0), Quaternion::Euler(-6, 176, 5), Vector3::One()),
                "PodiumWin", 0.3f, "ring_donut");
    stage.Put("splash", me, 187);
    constexpr float wide = 1.75f;  // a ring's foam, as large as the splash
    // The usual 2.15 offset is multiplied by the same factor as the scale, so the ring sits over
    // the same spot of the foam as it does on the slide.
    SceneObject& foam =
        stage.Floatie(Matrix4::Transform(me + Vector3(0, 0.02f, -2.15f * wide), {}, Vector3::One()), {}, false);
    foam.SetLocalScale(Vector3::One() * wide);
    // Replaces the vector that Floatie has just set for a ring without a wake, so it has to come
    // after that call.
    foam.GetComponent<SurfaceDecal>()->Properties().SetVector("_Wake", {0, 1, 0.12f, 0});
    // Sizes follow from the places, which saves a second list: the drop at x -2.1, y 0.4 gets 0.07
    // + 0.03 * 2.5 = 0.145. They run from about 0.08 to 0.21.
    for (const Vector3 drop : {Vector3(-2.1f, 0.4f, -1.9f),
                               {-1.5f, 0.1f, -2.2f},
                               {0.1f, 0.5f, -2.4f},
                               {1.2f, 0.2f, -2.1f},
                               {2.2f, 0.9f, -1.6f},
                               {-2.9f, 1.9f, -0.6f},
                               {2.9f, 2.4f, -0.2f},
                               {-0.9f, 3.3f, 0.9f},
                               {1.0f, 3.6f, 0.8f}})
        stage.Put("drop", me + drop, 0, 0.07f + 0.03f * Abs(drop.x - drop.y));
    stage.Ripples(me + Vector3(0, 0.05f, 0), 11);
    // The two on the podium's sides stand at different heights, 2.5 and 2.1 above its base, and
    // are 1.4 times as large as the swimmer.
    stage.Rider("nia", Matrix4::Transform({-3.75f, raised + 2.5f, 8.9f}, Yaw(180), Vector3::One()), "StandCheer", 0.3f)
        .SetLocalScale(Vector3::One() * 1.4f);
    stage.Rider("fen", Matrix4::Transform({3.75f, raised + 2.1f, 8.9f}, Yaw(180), Vector3::One()), "StandWave", 0.6f)
        .SetLocalScale(Vector3::One() * 1.4f);
    // The box reaches from 2 to 16 in height and from -4 to 12 in depth, so chips fall both before
    // and behind the podium.
    stage.Confetti({0, 9, 4}, {16, 14, 16});
    // Takes the place of the sky that OnCreate has applied, so the pool has this one in every
    // light.
    Environment::Current().skybox = &SharedMaterial("victory");
    stage.Eye({0, 4.6f, -11.8f}, Quaternion::LookRotation(Vector3(0, 4.15f, 0) - Vector3(0, 4.6f, -11.8f)), 54);
}

void BuildMenu(Stage& stage) {
    // A reference to the settings in use, so the assignments below change the scene itself. Only
    // the day is adjusted; other lights keep the sun and sea of their own environment.
    EnvironmentSettings& light = Environment::Current();
    if (stage.light == GalleryLight::Day) {
        light.toSun = {-0.40f, 0.75f, -0.55f};
        light.seaNear = Color::Hex(0x0FA6E4), light.seaMiddle = Color::Hex(0x25C6EC),
        light.seaFar = Color::Hex(0x8FE6F5), light.seaLine = Color::Hex(0x9DF0FF);
    }
    MakeSea(stage.root, 0, 0.10f);
    // The spiral is laid out from this point as well, so island and slide move together.
    const Vector3 island{0, -0.5f, 150};
    stage.Put(stage.Land("island_finish"), island, 0, 40.0f / 44);
    std::vector<Vector3> spiral;
    // 19 points, each turned back by 52 degrees, make 2.6 turns. Meanwhile the radius grows from
    // 11 to 28.1 and the height falls from 42 to 6.9, so that lower turns pass outside the upper
    // ones.
    for (int i = 0; i < 19; ++i) {
        const float a = (255 - float(i) * 52) * DegreesToRadians, r = 11 + float(i) * 0.95f;
        // Depth is pressed to 0.85 of the width, which makes the turns oval.
        spiral.push_back({island.x - 1 + r * Cos(a), 42 - float(i) * 1.95f, island.z + 17 + r * 0.85f * Sin(a)});
    }
    // The track is not kept, since nothing in this view rides on it.
    GalleryTrack(spiral, 2.7f, 2.0f).Build(stage.root, GalleryTrack::Coral, 13, 0.8f);
    stage.Put(stage.Land("island_medium"), {-92, -0.4f, 240}, 40, 1.2f);
    stage.Put(stage.Land("island_medium"), {100, -0.4f, 290}, 90, 1.4f);
    stage.Put("boat_coral", {-31, 0, 96}, -60, 0.9f);
    stage.Put("boat_sun", {36, 0, 118}, 50, 1.0f);
    stage.Put("balloon_coral", {-32, 66, 150});
    stage.Clouds({{{-270, 105, 900}, 80},
                  {{250, 130, 900}, 90},
                  {{-30, 60, 1100}, 110},
                  {{300, 330, 1000}, 85},
                  {{-300, 380, 1000}, 75}});
    stage.Rider("pip", Matrix4::Transform({0, 0.05f, 0}, Quaternion::Euler(2, 172, -3), Vector3::One()), "ShowcaseIdle",
                0.1f, "ring_donut");
    stage.Ripples({0, 0.035f, 0}, 7.8f);
    // Foam without a wake on flat water, again 2.15 behind the ring, which floats at the origin.
    stage.Floatie(Matrix4::Transform({0, 0.05f, -2.15f}, {}, Vector3::One()), {}, false);
    // Aimed at a point 1.25 above the origin, the rider's body rather than the water.
    stage.Eye({0, 2.3f, -7.6f}, Quaternion::LookRotation(Vector3(0, 1.25f, 0) - Vector3(0, 2.3f, -7.6f)), 46);
}

void BuildWorld(Stage& stage) {
    // Indexed by the light's number further down, so there must be one entry for each
    // GalleryLight, in the order of that enum.
    constexpr GalleryTrack::Colors colors[] = {GalleryTrack::Coral,
                                               {0xF0459A, 0xFF6FB5, 0xFFF3DC, 0xFF9A1F, 0xB93A9A},
                                               {0x7A55F2, 0x9474FF, 0xFFF3DC, 0x5FE3FF, 0x5A38D0},
                                               {0x2FA8FF, 0x6CC4FF, 0xFFFFFF, 0xFF5147, 0x2B7BE0}};
    MakeSea(stage.root, 0, 0.32f);
    stage.Put(stage.Land("island_finish"), {});
    std::vector<Vector3> spiral;
    // 15 points, 47 degrees apart, make a little over 1.8 turns, widening from 13.5 to 25.4 and
    // falling from 43 to 15.7.
    for (int i = 0; i < 15; ++i) {
        const float a = (60 - float(i) * 47) * DegreesToRadians, r = 13.5f + float(i) * 0.85f;
        spiral.push_back({-1 + r * Cos(a), 43 - float(i) * 1.95f, 17 + r * 0.92f * Sin(a)});
    }
    // Leads the slide out of the spiral and down to a height of 10, beside the pool that stands at
    // 3, 3.9, -20. Keep the first of these below 15.7, or the slide would climb.
    for (const Vector3 end : {Vector3(-24, 13.2f, -8), Vector3(-14, 11.2f, -15.5f), Vector3(-6.5f, 10, -18.2f)})
        spiral.push_back(end);
    const GalleryTrack track(spiral, 3.0f, 2.1f);
    track.Build(stage.root, colors[int(stage.light)], 13, 0.8f);
    track.AddPillars(stage.root, 30, track.Length(), 34, 3, 0.6f);
    stage.Put("pool", {3, 3.9f, -20}, 0, 9.5f / 11);
    // Reads the environment that OnCreate has applied; in brighter ones no lamps are made at all.
    if (Environment::Current().lamps > 0.3f) {
        std::vector<Vector3> lamps;
        // A pair every 9 along the slide, at 92 degrees to either side, which is just past the
        // upright wall, and 0.75 above that edge.
        for (float way = 4; way < track.Length(); way += 9)
            for (const float side : {-92.0f, 92.0f})
                lamps.push_back(track.PlaceAt(way, side).Position() + Vector3(0, 0.75f, 0));
        // 14 lamps in a ring of radius 10.7 about the pool's middle. Steps of Pi / 7 close the
        // circle exactly without a second lamp on the first.
        for (int i = 0; i < 14; ++i)
            lamps.push_back({3 + 10.7f * Cos(float(i) * Pi / 7), 6, -20 + 10.7f * Sin(float(i) * Pi / 7)});
        stage.Lamps(lamps, 0.42f);
    }
    stage.Put(stage.Land("island_medium"), {-62, 0, 46}, 40, 0.9f);
    stage.Put(stage.Land("island_medium"), {70, 0, 60}, 90, 1.0f);
    stage.Put(stage.Land("island_small"), {-58, 0, -30}, 0, 0.65f);
    stage.Put(stage.Land("island_small"), {54, 0, -24}, 130, 0.75f);
    stage.Put("boat_sun", {40, 0, 74}, 60, 1.3f);
    stage.Put("boat_coral", {-36, 0, 84}, -40, 1.4f);
    stage.Clouds({{{-250, 66, 620}, 46},
                  {{120, 110, 640}, 46},
                  {{-60, 150, 800}, 50},
                  {{330, 66, 700}, 52},
                  {{-330, 190, 700}, 60}});
    const Vector3 eye{8, 31, -116};
    // As wide as on a broad screen.
    Camera& camera = stage.Eye(eye, Quaternion::LookRotation(Vector3(-1, 20.5f, 0) - eye), 36);
    // Needs the camera to exist already, for its aspect. From 1.5 upwards the field stays at 36
    // degrees; a narrower screen gets a taller one to keep the width: at 0.75 the half height
    // doubles from 0.325 to 0.65, which makes 66 degrees.
    const float half = Tan(18 * DegreesToRadians) * Max(1.5f / camera.Aspect(), 1.0f);
    camera.fieldOfView = Atan2(half, 1) * 2 * RadiansToDegrees;
}

}  // namespace

void Gallery::OnCreate() {
    Stage stage{Owner(), light};
    // In the order of GalleryLight, whose number picks the entry; a new light needs a name here
    // and colors in BuildWorld.
    static const char* const names[] = {"environments/day", "environments/Skybox_Blue_2_sunset",
                                        "environments/Skybox_Blue_2_night", "environments/04_winter/sky"};
    // If the asset is not found, the environment stays as it was and the view is built all the
    // same.
    if (const Ref<EnvironmentAsset> asset = Assets::Get<EnvironmentAsset>(names[int(light)]))
        Environment::Apply(asset->settings);
    switch (view) {
        case GalleryView::Race: BuildRace(stage); break;
        case GalleryView::Flight: BuildFlight(stage); break;
        case GalleryView::Pool: BuildPool(stage); break;
        case GalleryView::Menu: BuildMenu(stage); break;
        case GalleryView::World: BuildWorld(stage); break;
    }
}

void Gallery::OnLateFrame() {
    // Done again on each late frame, so objects that turn up after the stage was built are covered
    // as well.
    if (hidesOthers) HideAllBut(Owner());
}

void Gallery::AddSteps() {
    Script::AddStep(
        "stage",
        [](Json step) -> Task<> {
            const auto view = EnumValue<GalleryView>(step["stage"].AsText());
            const auto light = EnumValue<GalleryLight>(step["light"].AsText("Day"));
            // Checked before the old stage is destroyed, so a misspelt name leaves that one
            // standing.
            if (!view || !light) throw std::runtime_error("there is no such stage or light");
            if (const Ref<Gallery> before = Scenes::FindComponent<Gallery>(true)) Destroy(&before->Owner());
            // Inactive until view and light are set, because OnCreate reads both and builds at
            // once; switching the object on comes last.
            SceneObject& object = SceneObject::CreateInactive("Gallery");
            Gallery& gallery = object.AddComponent<Gallery>();
            gallery.view = *view;
            gallery.light = *light;
            gallery.hidesOthers = true;
            object.SetActive(true);
            // Lets a frame pass with the new stage before the script goes on.
            co_await NextFrame();
        },
        "text light:text");
}

}  // namespace flumeway
