#include "game/presentation/world/Surroundings.h"

#include "engine/core/Random.h"
#include "engine/data/Assets.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/meta/cups/WorldManager.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/presentation/world/Sea.h"
#include "game/presentation/world/SlideLamps.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(Surroundings, startIsland, finishIsland, islands, boats, clouds, balloons, islandCount, boatCount)

namespace {

constexpr float FinishHeight = 13;               // of the end of the track above the sea
constexpr float Nearest = 130, Furthest = 4500;  // metres from the pool to what stands on the sea
constexpr float FarDetail = 0.3f;                // nobody comes close: simple forms show early
// What is see-through of far things is drawn before all else, kind by kind: equal ones are one draw then.
constexpr int OnSea = -40, InBank = -10;
constexpr float PoolHole = 19;  // radius, in the sea: the pool's basin is deeper
constexpr float WayStep = 12;   // metres between two places that are kept free

float SizeAt(float distance) { return Clamp(0.8f + distance / 360, 1.1f, 8.0f); }

const Ref<SceneObject>& OneOf(const std::vector<Ref<SceneObject>>& things) {
    return things[size_t(Random::Range(0, int(things.size())))];
}

Vector3 Aside(float yaw, float distance) { return Quaternion::Euler(0, yaw, 0) * Vector3(0, 0, distance); }

Bounds SizeOf(const SceneObject& thing) {
    const std::vector<Ref<Renderer>> renderers = thing.FindAllBelow<Renderer>(true);  // templates sleep
    Bounds bounds = renderers.empty() ? Bounds() : renderers[0]->WorldBounds();
    for (const Ref<Renderer>& renderer : renderers) bounds.Encapsulate(renderer->WorldBounds());
    return bounds;
}

}  // namespace

Ref<WorldEnvironment> Surroundings::Surround(const SceneManager& track, const std::string& worldId) {
    const std::string address = "environments/" + worldId,
                      beach = std::string("environments/") + WorldEnvironment::BEACH_WORLD_ID;
    const Ref<SceneObject> wanted = Assets::Template(Assets::ExistsAsTemplate(address) ? address : beach);
    Ref<WorldEnvironment> world = Scenes::FindComponent<WorldEnvironment>();
    if (world && world->WorldId != wanted->GetComponent<WorldEnvironment>()->WorldId) Destroy(&world->Owner());
    if (!world) world = Copy(*wanted).GetComponent<WorldEnvironment>();
    world->GetComponent<Surroundings>()->Arrange(track);
    return world;
}

void Surroundings::Arrange(const SceneManager& track) {
    const Random::State chance = Random::GetState();
    Random::Seed(int(LevelRandom::Seed()));
    if (things) Destroy(things);
    things = &SceneObject::Create("Things", &Owner());
    way.clear();
    taken.clear();
    for (const Ref<TubeSceneController>& tube : track.Tubes())
        for (float at = 0; at < tube->Length(); at += WayStep)
            way.push_back(tube->splineComputer->Curve().Evaluate(tube->splineComputer->Curve().PercentAt(at)).position);

    const Pose end = track.FinishTube()->LastPoint();
    pool = Scenes::FindComponent<PoolController>()->Owner().Position();
    pool.y = end.position.y - FinishHeight;
    GetComponent<WorldEnvironment>()->ShowSkybox();
    Environment::Current().seaLevel = pool.y;
    if (!sea) sea = &MakeSea(Owner(), PoolHole);
    sea->SetPosition(pool);

    PlaceIslands(track);
    if (const Ref<SlideLamps> lamps = GetComponent<SlideLamps>()) lamps->Line(track);
    PlaceOnSea(islands, islandCount, 1);
    PlaceOnSea(boats, boatCount, 1.5f);
    PlaceInSky();
    Random::SetState(chance);
}

void Surroundings::PlaceIslands(const SceneManager& track) {
    const auto make = [&](Ref<EnvironmentController>& island, const Template& from) {
        if (!island && from) island = Copy(*from, &Owner()).GetComponent<EnvironmentController>();
    };
    make(start, startIsland);
    make(finish, finishIsland);
    if (start) start->SetPosition(track.StartingTube());
    if (!finish) return;
    finish->SetPosition(track.FinishTube());
    taken.push_back({pool, SizeOf(finish->Owner()).extents.x});
}

SceneObject& Surroundings::Put(const Template& thing, Vector3 at, float yaw, float size) {
    SceneObject& made = Copy(*thing, at, Quaternion::Euler(0, yaw, 0), things.Get());
    made.SetLocalScale({size, size, size});
    return made;
}

void Surroundings::PutFar(const std::vector<Template>& kinds, const Template& kind, int order, Vector3 at, float yaw,
                          float size) {
    const Ref<MeshRenderer> renderer = Put(kind, at, yaw, size).FindBelow<MeshRenderer>();
    if (!renderer) return;
    renderer->detail = FarDetail;
    renderer->sortingOrder = order + int(std::find(kinds.begin(), kinds.end(), kind) - kinds.begin());
}

bool Surroundings::IsFree(const Spot& spot, float height) const {
    constexpr float Clearance = 25;
    const auto between = [&](Vector3 place) {
        return Vector2(place.x - spot.place.x, place.z - spot.place.z).Length();
    };
    for (const Spot& other : taken)
        if (between(other.place) < spot.radius + other.radius) return false;
    for (const Vector3& place : way)
        if (place.y < spot.place.y + height + Clearance && between(place) < spot.radius + Clearance) return false;
    return true;
}

// Denser towards the pool, as evenly as the sizes grow.
void Surroundings::PlaceOnSea(const std::vector<Template>& kinds, int count, float size) {
    constexpr int Tries = 6;
    if (kinds.empty()) return;
    for (int i = 0; i < count * Tries && count > 0; ++i) {
        const float distance = Nearest * Pow(Furthest / Nearest, Random::Value());
        const Template& kind = OneOf(kinds);
        const float scale = size * SizeAt(distance) * Random::Range(0.85f, 1.2f);
        const Bounds own = SizeOf(*kind);
        const Spot spot{pool + Aside(Random::Range(0.0f, 360.0f), distance), Max(own.extents.x, own.extents.z) * scale};
        if (!IsFree(spot, own.Max().y * scale)) continue;
        PutFar(kinds, kind, OnSea, spot.place, Random::Range(0.0f, 360.0f), scale);
        taken.push_back(spot);
        --count;
    }
}

// Clouds and balloons beside the slide, none before it; and a bank of clouds all round, far out.
void Surroundings::PlaceInSky() {
    constexpr int CloudEvery = 5, BalloonEvery = 23, Bank = 18;  // places on the way
    const auto isClear = [&](Vector3 at, float radius) {
        for (const Vector3& place : way)
            if (Distance(place, at) < radius) return false;
        return true;
    };
    for (size_t i = 0; i < way.size(); ++i) {
        const bool isBalloon = i % BalloonEvery == 9;
        if ((i % CloudEvery != 0 && !isBalloon) || clouds.empty() || balloons.empty()) continue;
        const float size = isBalloon ? 1.6f : Random::Range(16.0f, 34.0f);
        const Vector3 at = way[i] + Aside(Random::Range(0.0f, 360.0f), Random::Range(50.0f, 190.0f)) +
                           Vector3::Up() * (isBalloon ? Random::Range(-10.0f, 25.0f) : Random::Range(-70.0f, 10.0f));
        if (at.y > pool.y + 30 && isClear(at, isBalloon ? 35 : 25 + size))
            Put(OneOf(isBalloon ? balloons : clouds), at, 0, size);
    }
    for (int i = 0; i < Bank && !clouds.empty(); ++i)
        PutFar(clouds, OneOf(clouds), InBank,
               pool + Aside(float(i) * 360 / Bank + Random::Range(-8.0f, 8.0f), Random::Range(3200.0f, 4800.0f)) +
                   Vector3::Up() * Random::Range(120.0f, 800.0f),
               0, Random::Range(260.0f, 480.0f));
}

}  // namespace flumeway
