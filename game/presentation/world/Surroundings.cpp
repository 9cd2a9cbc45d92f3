#include "game/presentation/world/Surroundings.h"

#include "engine/core/Random.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/space/Spline.h"
#include "game/meta/cups/worlds/WorldEnvironment.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/presentation/world/SlideLamps.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/track/ILevelGenerator.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(Giant, top, stem, lowStem)
FIELDS(Surroundings, giants, giantsEvery, highestStem, drifters, driftersEvery, clouds, islands, islandCount,
       islandDetail, boats, boatCount)
FIELDS(SurroundingsPresenter)

namespace {

// What is see-through of far things is drawn before all else, kind by kind: equal ones are one draw then.
constexpr int OnSea = -40, InBank = -10;

int AnyOf(const std::vector<Ref<SceneObject>>& kinds) { return Random::Range(0, int(kinds.size())); }
float AnyYaw() { return Random::Range(0.0f, 360.0f); }
Vector3 Aside(float yaw, float distance) { return Quaternion::Euler(0, yaw, 0) * Vector3(0, 0, distance); }
size_t StepsIn(float metres) { return size_t(Max(1, RoundToInt(metres / SceneryPlan::WayStep))); }

SceneryPlan::Room RoomOf(const SceneObject& thing, float size) {
    Bounds bounds;
    for (const Ref<Renderer>& renderer : thing.FindAllBelow<Renderer>(true))  // templates sleep
        bounds.Encapsulate(renderer->WorldBounds());
    const float radius = Max(Abs(bounds.center.x) + bounds.extents.x, Abs(bounds.center.z) + bounds.extents.z);
    return {.radius = radius * size, .above = bounds.Max().y * size, .below = -bounds.Min().y * size};
}

// The main track first, then all lanes beside it.
std::vector<Vector3> WayOf(const ILevelGenerator& track, const std::vector<Ref<TubeSceneController>>& allTubes) {
    std::vector<Ref<TubeSceneController>> tubes(track.Tubes().begin(), track.Tubes().end());
    for (const Ref<TubeSceneController>& tube : allTubes)
        if (std::ranges::find(track.Tubes(), tube) == track.Tubes().end()) tubes.push_back(tube);
    std::vector<Vector3> way;
    for (const Ref<TubeSceneController>& tube : tubes) {
        if (!tube || !tube->splineComputer) continue;
        const SplineCurve& curve = tube->splineComputer->Curve();
        const bool isBackward = tube->IsBackward();
        for (float at = 0; at < curve.Length(); at += SceneryPlan::WayStep)
            way.push_back(curve.Evaluate(curve.PercentAt(isBackward ? curve.Length() - at : at)).position);
    }
    return way;
}

float YawTowards(Vector3 from, Vector3 to) { return Atan2(to.x - from.x, to.z - from.z) * RadiansToDegrees; }

}  // namespace

void Surroundings::OnEnable() {
    Listen(EventBus::OnLevelGenerated, &Surroundings::Renew);
    Listen(EventBus::EnvironmentAdded, &Surroundings::IslandAdded);
    Listen(EventBus::OnCountDownStart, &Surroundings::RenewForLateLanes);
    Renew();
}

void Surroundings::Renew() {
    arranging.Stop();
    arranging = StartRoutine(Arrange());
}

void Surroundings::IslandAdded(bool isStart) {
    if (!isStart) Renew();
}

void Surroundings::RenewForLateLanes() {
    if (Scenes::FindComponents<TubeSceneController>().size() > tubeCount) Renew();
}

Routine Surroundings::Arrange() {
    constexpr size_t ThingsPerFrame = 50;
    constexpr float IslandRadius = 75, IslandHeight = 70;  // that the start and the finish keep free
    co_await NextFrame();                                  // the islands have their places then
    const Ref<ILevelGenerator> track = LevelManager::Instance()->LevelGenerator;
    const Ref<PoolController> pool = Scenes::FindComponent<PoolController>();
    if (!track || !track->FinishTube() || !pool) co_return;
    const std::vector<Ref<TubeSceneController>> tubes = Scenes::FindComponents<TubeSceneController>();
    tubeCount = tubes.size();
    const Vector3 middle = pool->Owner().Position();
    SceneryPlan plan(WayOf(*track, tubes), {middle.x, Environment::Current().seaLevel, middle.z});
    plan.Take({plan.Pool(), IslandRadius, IslandHeight, 0});
    if (const Ref<TubeSceneController> first = track->StartingTube())
        plan.Take({first->Owner().ToWorld({0, 0, 45}), IslandRadius * 0.8f, IslandHeight, IslandHeight});

    const Random::State chance = Random::GetState();
    Random::Seed(int(LevelRandom::Seed()));
    planned.clear();
    PlanGiants(plan);
    PlanDrifters(plan);
    PlanClouds(plan, YawTowards(middle, pool->Owner().ToWorld({0, 0, -1})));
    PlanOnSea(plan, islands, islandCount, 1);
    PlanOnSea(plan, boats, boatCount, 1.5f);
    Random::SetState(chance);

    co_await NextFrame();
    Destroy(things);
    things = &SceneObject::Create("Things", &Owner());
    for (size_t i = 0; i < planned.size(); ++i) {
        Put(planned[i]);
        if ((i + 1) % ThingsPerFrame == 0) co_await NextFrame();
    }
    if (const Ref<SlideLamps> lamps = GetComponent<SlideLamps>()) lamps->Line(tubes);

    // Routes are planned later, and anew when lanes are added. The slingshot's track has none.
    const Ref<SceneManager> generator = dynamic_cast<SceneManager*>(track.Get());
    for (std::shared_ptr<const SkyRoutePlan> routes;;) {
        if (generator && routes != generator->SkyRoutes().Plan()) {
            routes = generator->SkyRoutes().Plan();
            if (routes) GiveWayTo(*routes);
        }
        OpenBeforeTheCamera();
        co_await NextFrame();
    }
}

// Left and right in turn, kind after kind, each facing the riders that come towards it.
void Surroundings::PlanGiants(SceneryPlan& plan) {
    constexpr Vector2 Rise{-31, -12};
    constexpr float LeastStretch = 0.95f;  // of a stem that is no low one
    if (giants.empty()) return;
    size_t count = 0;
    for (size_t i = 0; i < plan.Way().size(); i += StepsIn(giantsEvery)) {
        const Giant& kind = giants[count % giants.size()];
        const float size = Random::Range(0.9f, 1.25f), side = Random::Value() < 0.5f ? -1.0f : 1.0f;
        SceneryPlan::Room room = RoomOf(*kind.top, size);
        room.radius = Max(room.radius, Giant::StemRadius * size);
        const float underside = std::exchange(room.below, Infinity);
        const std::optional<Vector3> place = plan.TakeInView(i, room, Rise, side);
        if (!place) continue;
        const float yaw = YawTowards(*place, plan.Way()[i]);
        const float height = place->y - plan.Pool().y;
        const bool floats = height > highestStem;
        if (floats) room.below = underside;
        room.place = *place;
        planned.push_back({.thing = kind.top, .place = *place, .yaw = yaw, .size = size, .solid = room});
        if (!floats) {
            const float stretch = height / (Giant::StemHeight * size);
            const Template& stem = stretch < LeastStretch ? kind.lowStem : kind.stem;
            planned.push_back({stem, *place, yaw, size, OnSea - 1, stretch, room});
        }
        ++count;
    }
}

void Surroundings::PlanDrifters(SceneryPlan& plan) {
    constexpr Vector2 Rise{8, 34};
    for (size_t i = 2; i < plan.Way().size() && !drifters.empty(); i += StepsIn(driftersEvery)) {
        const Template& kind = drifters[size_t(AnyOf(drifters))];
        const float size = Random::Range(1.0f, 1.4f), side = Random::Value() < 0.5f ? -1.0f : 1.0f;
        SceneryPlan::Room room = RoomOf(*kind, size);
        const std::optional<Vector3> place = plan.TakeInView(i, room, Rise, side);
        if (!place) continue;
        room.place = *place;
        const float yaw = YawTowards(*place, plan.Way()[i]) + Random::Range(-50.0f, 50.0f);
        planned.push_back({.thing = kind, .place = *place, .yaw = yaw, .size = size, .solid = room});
    }
}

// Beside the slide, and a bank of them all round, far out; but after a race none behind the podium, whose cup would seem
// to foam over.
void Surroundings::PlanClouds(SceneryPlan& plan, float podium) {
    constexpr int Bank = 18;
    constexpr float Every = 84, AboveSea = 30;  // metres
    constexpr float BehindPodium = 25;          // degrees to each side
    if (clouds.empty()) return;
    for (size_t i = 0; i < plan.Way().size(); i += StepsIn(Every)) {
        const float size = Random::Range(16.0f, 34.0f), yaw = AnyYaw();
        Vector3 place = plan.Way()[i] + Aside(yaw, Random::Range(70.0f, 210.0f));
        place.y += Random::Range(-90.0f, 0.0f);
        if (place.y > plan.Pool().y + AboveSea && plan.TryTake({place, size * 1.4f, size, size * 0.3f}))
            planned.push_back({clouds[size_t(AnyOf(clouds))], place, 0, size});
    }
    for (int i = 0; i < Bank; ++i) {
        const float yaw = float(i) * 360 / Bank + Random::Range(-8.0f, 8.0f);
        Vector3 place = plan.Pool() + Aside(yaw, Random::Range(3200.0f, 4800.0f));
        place.y += Random::Range(120.0f, 800.0f);
        const int kind = AnyOf(clouds);
        const float size = Random::Range(260.0f, 480.0f);
        if (!LevelManager::IsNormalMode() || Abs(DeltaAngle(yaw, podium)) > BehindPodium)
            planned.push_back({clouds[size_t(kind)], place, 0, size, InBank + kind});
    }
}

// Denser towards the pool, as evenly as the sizes grow.
void Surroundings::PlanOnSea(SceneryPlan& plan, const std::vector<Template>& kinds, int count, float size) {
    constexpr float Nearest = 130, Furthest = 4500;  // metres from the pool
    constexpr int Tries = 4;
    for (int tries = count * Tries; tries > 0 && count > 0 && !kinds.empty(); --tries) {
        const float distance = Nearest * Pow(Furthest / Nearest, Random::Value());
        const int kind = AnyOf(kinds);
        const float scale = size * Clamp(0.8f + distance / 360, 1.1f, 8.0f) * Random::Range(0.85f, 1.2f);
        SceneryPlan::Room room = RoomOf(*kinds[size_t(kind)], scale);
        room.place = plan.Pool() + Aside(AnyYaw(), distance);
        if (!plan.TryTake(room)) continue;
        planned.push_back({kinds[size_t(kind)], room.place, AnyYaw(), scale, OnSea + kind, 1, room});
        --count;
    }
}

std::vector<Ref<SceneObject>> Surroundings::SolidThings() const {
    std::vector<Ref<SceneObject>> found;
    for (const Placement& placement : planned)
        if (placement.solid && placement.made) found.push_back(placement.made);
    return found;
}

std::vector<Ref<SceneObject>> Surroundings::Giants() const {
    std::vector<Ref<SceneObject>> found;
    for (const Placement& placement : planned) {
        const auto isOfKind = [&](const Giant& kind) {
            return placement.thing == kind.top || placement.thing == kind.stem || placement.thing == kind.lowStem;
        };
        if (placement.made && std::ranges::any_of(giants, isOfKind)) found.push_back(placement.made);
    }
    return found;
}

std::vector<Ref<SceneObject>> Surroundings::Boats() const {
    std::vector<Ref<SceneObject>> found;
    for (const Placement& placement : planned)
        if (placement.made && std::ranges::find(boats, placement.thing) != boats.end()) found.push_back(placement.made);
    return found;
}

void Surroundings::GiveWayTo(const SkyRoutePlan& routes) const {
    for (const Placement& placement : planned) {
        const auto isCrossing = [&](const auto& route) { return placement.solid->IsCrossedBy(route->neutralArc); };
        if (placement.solid) placement.made->SetActive(std::ranges::none_of(routes.routes, isCrossing));
    }
}

// Where the rider whom one watches will soon be, if he flies.
void Surroundings::FindFlightAhead() {
    constexpr float Furthest = 36, Every = 6;  // metres
    flight.clear();
    const Ref<CameraController> camera = CameraController::Registered();
    if (!camera || !camera->Watched().HasBody() || camera->Watched().characterController->IsOnTube()) return;
    const SceneObject& body = camera->Watched().Body();
    for (float ahead = 0; ahead <= Furthest; ahead += Every) flight.push_back(body.Position() + body.Forward() * ahead);
}

// What a flight leads into would fill the picture, so it opens from further off, and stays so until it is passed.
void Surroundings::OpenBeforeTheCamera() {
    constexpr std::string_view Beside = "flown_through", InTheWay = "flown_into";
    constexpr float Near = 14, Far = 31;  // metres; as far as these shaders thin
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Vector3 eye = camera->Owner().Position();
    FindFlightAhead();
    for (Placement& placement : planned) {
        if (!placement.solid) continue;
        const SceneryPlan::Room& room = *placement.solid;
        const bool isInTheWay = room.IsCrossedBy(flight) || (placement.opening == InTheWay && room.IsNear(eye, Far));
        const std::string_view opening = isInTheWay ? InTheWay : room.IsNear(eye, Near) ? Beside : "";
        const std::string_view before = std::exchange(placement.opening, opening);
        if (opening == before) continue;
        for (const Ref<Renderer>& renderer : placement.made->FindAllBelow<Renderer>(true)) {
            if (!before.empty()) ThinsNearby::Thin(*renderer, before, false);
            if (!opening.empty()) ThinsNearby::Thin(*renderer, opening, true);
        }
    }
}

void Surroundings::Put(Placement& placement) {
    constexpr float NearDetail = 0.75f, FarDetail = 0.3f;  // simple forms show early
    SceneObject& made = Copy(*placement.thing, placement.place, Quaternion::Euler(0, placement.yaw, 0), things.Get());
    placement.made = &made;
    made.SetLocalScale(Vector3(1, placement.stretch, 1) * placement.size);
    const bool isIsland = std::ranges::find(islands, placement.thing) != islands.end();
    const float detail = !placement.farOrder ? NearDetail : isIsland ? islandDetail : FarDetail;
    for (const Ref<MeshRenderer>& renderer : made.FindAllBelow<MeshRenderer>()) {
        // Being stretched brings no more to see.
        renderer->detail = detail / Max(placement.stretch * 0.75f, 1.0f);
        renderer->sortingOrder = placement.farOrder.value_or(0);
    }
}

void SurroundingsPresenter::OnEnable() { Listen(WorldEnvironment::DecorInstantiated, &SurroundingsPresenter::Present); }

void SurroundingsPresenter::Present(Ref<WorldEnvironment>, Ref<SceneObject> decor) {
    if (decor->GetComponent<Surroundings>()) decor->SetActive(true);
}

}  // namespace flumeway
