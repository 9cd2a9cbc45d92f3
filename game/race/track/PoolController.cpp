#include "game/race/track/PoolController.h"

#include "engine/core/Static.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Renderer.h"
#include "game/presentation/world/DecorAnimations.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(PoolController, PoolWater, FxWaterPool, _poolWaterSurfaceRenderer)

namespace {
Static<std::vector<Ref<PoolController>>> RegisteredPools;
}

int PoolController::RegisteredCount() { return int(RegisteredPools->size()); }

void PoolController::ApplyAllPoolWaterMaterials() {
    for (const Ref<PoolController>& pool : std::vector(*RegisteredPools)) pool->ApplyPoolWaterMaterial();
}

void PoolController::OnCreate() {
    if (const Ref<GameManager> game = GameManager::Registered()) game->poolController = this;
    ApplyPoolWaterMaterial();
}

void PoolController::OnEnable() {
    RegisteredPools->push_back(this);
    Listen(EventBus::OnLevelGenerated, &PoolController::ApplyPoolWaterMaterial);
    Listen(EventBus::EnvironmentAdded, &PoolController::OnEnvironmentAdded);
    Listen(EventBus::OnEnterPool, &PoolController::OnEnterPool);
}

void PoolController::OnStart() {
    ApplyPoolWaterMaterial();
    if (FxWaterPool) FxWaterPool->SetActive(false);
}

void PoolController::OnDisable() { std::erase(*RegisteredPools, Ref<PoolController>(this)); }

void PoolController::OnEnvironmentAdded(bool isStartEnvironment) {
    if (!isStartEnvironment) ApplyPoolWaterMaterial();
}

// The water feels the player.
void PoolController::OnEnterPool() {
    const Ref<CharController> player = PlayerController::Rider();
    if (const Ref<WaterContact> touch = GetComponent<WaterContact>(); touch && player)
        touch->contact = player->charRigidContainer;
}

void PoolController::ApplyPoolWaterMaterial() {
    const Ref<ColorManager> colors = ColorManager::Registered();
    if (colors && _poolWaterSurfaceRenderer && colors->PoolWaterMaterial)
        _poolWaterSurfaceRenderer->SetMaterial(colors->PoolWaterMaterial);
}

bool PoolController::TryGetWaterSurfaceBounds(Bounds& bounds) const {
    bounds = _poolWaterSurfaceRenderer ? _poolWaterSurfaceRenderer->WorldBounds() : Bounds{};
    return bool(_poolWaterSurfaceRenderer);
}

// Turned as its island is: the pool itself stands either way.
Vector2 PoolController::FromMiddle(Vector3 place) const {
    const Ref<SceneObject> island = Owner().Parent();
    return island ? (island->ToLocal(place) - Owner().LocalPosition()).XZ() : Owner().ToLocal(place).XZ();
}

bool PoolController::IsInPool(Vector3 place) const { return FromMiddle(place).Length() < Rim; }

float PoolController::WaterHeightAt(Vector3 place) const {
    const float pool = Owner().Position().y;
    return IsInPool(place) ? pool : Min(Environment::Current().seaLevel, pool);
}

float PoolController::SeenWaterHeightAt(Vector3 place) const {
    Bounds water;
    const bool isSeen = IsInPool(place) && TryGetWaterSurfaceBounds(water);
    return isSeen ? water.center.y + water.extents.y : WaterHeightAt(place);
}

Vector3 PoolController::InsideRim(Vector3 place, float room, float furthest) const {
    constexpr float Radius = 14;  // metres
    const Vector3 pool = Owner().Position(), way(place.x - pool.x, 0, place.z - pool.z);
    const float away = FromMiddle(place).Length();
    return away > Radius - room && away < furthest ? place - way * (1 - (Radius - room) / away) : place;
}

Vector3 PoolController::SplashPlace(Vector3 place, float room) const {
    const Vector3 inside = InsideRim(place, room);
    return {inside.x, SeenWaterHeightAt(inside), inside.z};
}

// The island is round, and its middle lies behind the pool.
std::optional<float> PoolController::BeachHeightAt(Vector3 place) const {
    constexpr float Behind = 20, Shore = 50, Above = 0.9f;  // metres
    const Vector2 at = FromMiddle(place);
    const bool isOnBeach = at.Length() > Rim && Distance(at, Vector2(0, Behind)) < Shore;
    return isOnBeach ? std::optional(Owner().Position().y + Above) : std::nullopt;
}

}  // namespace flumeway
