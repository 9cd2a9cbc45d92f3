#include "game/presentation/effects/FxObjectPool.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"

#include <stdexcept>
#include <unordered_map>

namespace flumeway {

using namespace engine;

FIELDS(FxObjectPool::SimilarSpawnPreventionSettings, TimeThreshold, DistThreshold)

namespace {

using Pools = std::unordered_map<ObjectId, FxObjectPool::Pool>;
struct Made {
    Ref<FxObject> instance;
    FxObjectPool::Pool pool;
};
Static<Pools> PoolsByPrefabs;
Static<std::unordered_map<ObjectId, Made>> PoolsByGameObjectInstances;  // idle or spawned
Static<Ref<SceneObject>> poolContainer;

}  // namespace

class FxContainer : public Component, public OnlyForShow {
    COMPONENT_TYPE(FxContainer, Component)
};
FIELDS(FxContainer)

SceneObject& FxObjectPool::CreatePoolContainer() {
    if (!*poolContainer) {
        *poolContainer = &SceneObject::Create("FxObjectPoolContainer");
        (*poolContainer)->AddComponent<FxContainer>();
    }
    return **poolContainer;
}

Ref<SceneObject> FxObjectPool::PoolContainer() { return *poolContainer; }

FxObjectPool::Pool FxObjectPool::CreatePool(Instance prefab) {
    const ObjectId key = prefab.GetKey().id;
    const Pool pool = std::make_shared<FxObjectPool>(prefab);
    if (!PoolsByPrefabs->emplace(key, pool).second)
        throw std::invalid_argument(prefab->Owner().Name() + " has a pool already");
    const std::weak_ptr<FxObjectPool> weak = pool;
    pool->OnInstanceCreated.Add([weak](Instance made) {
        (*PoolsByGameObjectInstances)[made.GetKey().id] = {made, weak.lock()};
    });
    pool->OnInstanceDisposed.Add([](Instance gone) { PoolsByGameObjectInstances->erase(gone.GetKey().id); });
    pool->OnPoolDisposed.Add([key] { PoolsByPrefabs->erase(key); });
    return pool;
}

FxObjectPool::Pool FxObjectPool::GetPoolOfPrefab(Instance prefab) {
    const auto found = PoolsByPrefabs->find(prefab.GetKey().id);
    return found == PoolsByPrefabs->end() ? nullptr : found->second;
}
FxObjectPool::Pool FxObjectPool::GetPoolOfInstance(Instance instance) {
    const auto found = PoolsByGameObjectInstances->find(instance.GetKey().id);
    return found == PoolsByGameObjectInstances->end() ? nullptr : found->second.pool;
}

void FxObjectPool::Allocate(int count) {
    for (int i = 0; i < count; ++i) CreateInstance();
}

void FxObjectPool::CreateInstance() {
    const SceneObject& original = prefab->Owner();
    SceneObject& made = Copy(original, Vector3::Zero(), Quaternion::Identity(), &CreatePoolContainer());
    made.SetName(original.Name());
    const Instance instance = made.GetComponent<FxObject>();
    instance->Init();
    fxObjectPool.push_back(instance);
    OnInstanceCreated.RaiseThrough(instance);
}

FxObjectPool::Instance FxObjectPool::TakeIdle() {
    while (!fxObjectPool.empty()) {
        const Instance idle = fxObjectPool.back();
        fxObjectPool.pop_back();
        if (idle) return idle;
    }
    return nullptr;
}

FxObjectPool::Instance FxObjectPool::Pop(Vector3 position, std::optional<Quaternion> rotation,
                                         Ref<SceneObject> parent) {
    if (isSimilarSpawnPreventEnabled && IsSimilarSpawn(position)) return nullptr;
    Instance instance = TakeIdle();
    if (!instance) {
        CreateInstance();
        instance = TakeIdle();
    }
    SceneObject& object = instance->Owner();
    if (parent && parent != *poolContainer) object.SetParent(parent.Get());
    object.SetPlace(position, rotation ? *rotation : prefab->Owner().Rotation());
    instance->Spawn();
    OnInstancePopped.RaiseThrough(instance);
    return instance;
}

bool FxObjectPool::IsSimilarSpawn(Vector3 position) const {
    return std::ranges::any_of(*PoolsByGameObjectInstances, [&](const auto& entry) {
        const Made& made = entry.second;
        return made.pool.get() == this && made.instance && made.instance->SpawnTime() > 0 &&
               Distance(made.instance->Owner().Position(), position) <= similar.DistThreshold &&
               Time::Now() - made.instance->SpawnTime() <= double(similar.TimeThreshold);
    });
}

void FxObjectPool::Push(Instance instance) {
    SceneObject& container = CreatePoolContainer();
    if (instance->Owner().Parent() != *poolContainer) instance->Owner().SetParent(&container);
    if (instance->IsSpawned()) return instance->Despawn();  // which brings it back here
    if (std::ranges::find(fxObjectPool, instance) != fxObjectPool.end()) return;
    fxObjectPool.push_back(instance);
    OnInstancePushed.RaiseThrough(instance);
}

void FxObjectPool::EnableSimilarSpawnPrevention(float timeThreshold, float distThreshold) {
    EnableSimilarSpawnPrevention({timeThreshold, distThreshold});
}
void FxObjectPool::EnableSimilarSpawnPrevention(const SimilarSpawnPreventionSettings& settings) {
    similar = settings;
    isSimilarSpawnPreventEnabled = true;
}

void FxObjectPool::DisposePool() {
    const Pool self = GetPoolOfPrefab(prefab);  // lives to the end of this call
    while (const Instance idle = TakeIdle()) {
        OnInstanceDisposed.RaiseThrough(idle);
        Destroy(&idle->Owner());
    }
    OnPoolDisposed.RaiseThrough();
}

}  // namespace flumeway
