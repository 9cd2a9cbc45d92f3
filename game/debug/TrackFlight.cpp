#include "game/debug/TrackFlight.h"

#include "engine/data/Assets.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/system/Program.h"
#include "engine/system/Script.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/FeatureManager.h"
#include "game/race/flow/ColorManager.h"
#include "game/race/flow/GameManager.h"
#include "game/race/flow/LevelMechanics.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/flow/ShortRace.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PathFollowerUtils.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float FinishHeight = 13;  // of the end of the track above the sea

void SetUp() {
    if (!FeatureManager::HasConfiguration()) FeatureManager::Start(Program::Options().profile);
    if (!RaceManager::Instance()) SceneObject::Create("Race").AddComponent<RaceManager>();
    if (!GameManager::Instance()) SceneObject::Create("Game").AddComponent<GameManager>();
    if (!LevelManager::Registered()) {
        SceneObject& levels = SceneObject::CreateInactive("Levels");
        levels.AddComponent<LevelManager>().DefaultLevelGenerator = Copy(*Assets::Template("track/track")).GetComponent<SceneManager>();
        levels.SetActive(true);
    }
}

// The only camera that draws from now on, without any interface.
SceneObject& Eye() {
    for (const Ref<Canvas>& canvas : Scenes::FindComponents<Canvas>()) canvas->SetEnabled(false);
    Ref<SceneObject> eye = Scenes::FindObject("Flight camera");
    if (!eye) {
        eye = &SceneObject::Create("Flight camera");
        eye->SetTag("MainCamera");
        Camera& camera = eye->AddComponent<Camera>();
        camera.fieldOfView = 70;
        camera.farPlane = 6000;
    }
    for (const Ref<Camera>& camera : Camera::All()) camera->SetEnabled(&camera->Owner() == eye.Get());
    return *eye;
}

// Islands, clouds and boats round the track, as a world would have them.
void PlaceScenery(const SceneManager& track) {
    if (const Ref<SceneObject> before = Scenes::FindObject("Scenery")) Destroy(before);
    SceneObject& scenery = SceneObject::Create("Scenery");
    const auto put = [&](const std::string& model, Vector3 at, float yaw, float size) {
        Copy(*Assets::Template("models/" + model), at, Quaternion::Euler(0, yaw, 0), &scenery).SetLocalScale({size, size, size});
    };
    const Pose end = track.FinishTube()->LastPoint();
    const Quaternion heading = YawOnly(end.rotation);
    const float sea = end.position.y - FinishHeight, yaw = heading.ToEuler().y;
    const Vector3 pool = Scenes::FindComponent<PoolController>()->Owner().Position();
    put("island_finish", Vector3{pool.x, sea, pool.z} + heading * Vector3(0, 0, 20), yaw, 1);
    const char* const things[] = {"island_small", "island_medium", "boat_coral", "island_large_far", "boat_sun", "island_small", "island_medium_far", "boat_berry"};
    int number = 0;
    for (const Ref<TubeSceneController>& tube : track.Tubes()) {
        const Vector3 at = tube->Owner().Position();
        const float turn = float(number * 137 % 360), away = 90 + float(number * 53 % 160);
        const Vector3 aside = Quaternion::Euler(0, turn, 0) * Vector3(0, 0, away);
        const bool isBoat = number % 8 == 2 || number % 8 == 4 || number % 8 == 7;
        put(things[number % 8], {at.x + aside.x, sea, at.z + aside.z}, turn * 2, isBoat ? 1.6f : 1.2f);
        if (number % 2 == 0) put("cloud_" + std::to_string(number % 3 + 1), at + aside * -1.6f + Vector3::Up() * float(number * 31 % 50 - 40), turn, 20 + float(number * 7 % 14));
        if (number % 7 == 3) put(number % 2 ? "balloon_coral" : "balloon_sky", at + aside * 0.8f, 0, 1.5f);
        ++number;
    }
    for (int i = 0; i < 14; ++i) {
        const Vector3 far = Quaternion::Euler(0, float(i) * 25.7f, 0) * Vector3(0, 0, 2200);
        put("cloud_" + std::to_string(i % 3 + 1) + "_far", Vector3{pool.x, sea + 130 + float(i * 67 % 170), pool.z} + far, float(i * 40), 210 + float(i * 17 % 50));
    }
}

Task<> LayTrack(Json step) {
    while (ABTestLoader::Registered() && !ABTestLoader::IsLoadingComplete()) co_await NextFrame();
    SetUp();
    if (const Ref<ShortRace> player = ShortRace::Registered()) Destroy(player);
    const Ref<SceneManager> track = LevelManager::Instance()->DefaultLevelGenerator;
    if (!track->Tubes().empty()) track->Clear();
    LevelRandom::Set(uint32_t(step["track"].AsInteger()));
    RaceManager& race = *RaceManager::Instance();
    race.raceNumber = step.Has("race") ? int(step["race"].AsInteger()) : 2;
    race.ObstaclesEnabled = race.raceNumber > 1;
    ColorManager::Instance()->OverrideColorIndex(step.Has("color") ? int(step["color"].AsInteger()) : -1);
    ColorManager::Instance()->Init();
    if (step.Has("mechanics")) LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(step["mechanics"].AsInteger()));
    track->Generate();
    while (!track->IsTrackComplete()) co_await NextFrame();
    TrackFlight::Surround(*track);
}

// A number of metres; the first tube of a type, or "Finish"; or the first thing of that name on a tube.
float WayOf(const Json& place) {
    if (place.IsNumber()) return place.AsSingle();
    for (const Ref<TubeSceneController>& tube : LevelManager::Instance()->Tubes()) {
        if (place.AsText() == (tube->isFinishScene ? "Finish" : EnumName(tube->GetTubeType()))) return tube->DistanceFromStart();
        for (SceneObject* const thing : tube->Owner().Children()) {
            if (thing->Name() != place.AsText() + "(Clone)") continue;
            const SplineCurve& curve = tube->splineComputer->Curve();
            const float along = curve.DistanceAt(curve.Project(thing->Position()));
            return tube->DistanceFromStart() + (tube->followDirection == SplineDirection::Forward ? along : tube->Length() - along);
        }
    }
    throw std::runtime_error("this track has no " + place.AsText());
}

Task<> Look(Json step) {
    const float way = Clamp(WayOf(step["look"]) + step["ahead"].AsSingle(), 0.0f, LevelManager::Instance()->GetTotalTubesLength() - 0.01f);
    const PathFollowerUtils::Place place = PathFollowerUtils::FindTube(way);
    const bool isBackward = place.tube->followDirection == SplineDirection::Backward;
    const SplineCurve& curve = place.tube->splineComputer->Curve();
    const float along = way - place.distanceBefore;
    const SplineSample sample = curve.Evaluate(curve.PercentAt(isBackward ? curve.Length() - along : along));
    const Vector3 forward = isBackward ? -sample.forward : sample.forward;
    const Quaternion frame = Quaternion::LookRotation(forward, sample.up);

    SceneObject& eye = Eye();
    if (step.Has("from")) {
        const Json& from = step["from"];
        const Vector3 side{from[0].AsSingle(), from[1].AsSingle(), from[2].AsSingle()};
        eye.SetPosition(sample.position + YawOnly(frame) * side);
        eye.LookAt(sample.position);
    } else {
        eye.SetPlace(sample.position + frame * Vector3(0, 3.05f, -6.5f), Quaternion::LookRotation(frame * Vector3(0, -0.13f, 1), frame * Vector3::Up()));
    }
    co_await NextFrame();
}

std::string DescribeTrack() {
    std::string text;
    float way = 0;
    for (const Ref<TubeSceneController>& tube : LevelManager::Instance()->Tubes()) {
        text += Format("{0:F0} {1} ({2}", way, tube->Owner().Name(), EnumName(tube->GetTubeType()));
        for (SceneObject* const thing : tube->Owner().Children())
            if (const size_t end = thing->Name().find("(Clone)"); end != std::string::npos) text += ", " + thing->Name().substr(0, end);
        text += ")\n";
        way += tube->Length();
    }
    return text + Format("{0:F0} end, {1:F0} below the start", way, -LevelManager::Instance()->Tubes().back()->GetLastPointPosition().y);
}

}  // namespace

SceneObject& TrackFlight::MakeSea() {
    MeshData sea;
    constexpr int steps = 48;
    const float radii[] = {0, 60, 400, 1600, 6000};
    for (const float radius : radii)
        for (int i = 0; i < steps; ++i)
            sea.vertices.push_back({radius * Sin(float(i) / steps * 2 * Pi), 0, radius * Cos(float(i) / steps * 2 * Pi)});
    for (int a = 0; a < 4 * steps; ++a) {
        const int b = a % steps == steps - 1 ? a + 1 - steps : a + 1;
        for (const int corner : {a, a + steps, b, b, a + steps, b + steps}) sea.indices.push_back(corner);
    }
    SceneObject& object = SceneObject::Create("Sea");
    MeshRenderer::Add(object, Mesh::Create("sea", std::move(sea)), Material::Create("sea", "Sea"));
    return object;
}

void TrackFlight::Surround(const SceneManager& track) {
    if (const Ref<EnvironmentAsset> day = Assets::Get<EnvironmentAsset>("environments/day")) Environment::Apply(day->settings);
    Ref<SceneObject> sea = Scenes::FindObject("Sea");
    if (!sea) sea = &MakeSea();
    const Vector3 end = track.FinishTube()->GetLastPointPosition();
    sea->SetPosition({end.x, end.y - FinishHeight, end.z});
    PlaceScenery(track);
}

void TrackFlight::AddSteps() {
    Script::AddStep("track", LayTrack);
    Script::AddStep("look", Look);
    Script::AddState("track", DescribeTrack);
}

}  // namespace flumeway
