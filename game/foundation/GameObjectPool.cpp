#include "game/foundation/GameObjectPool.h"

#include "engine/core/Static.h"

#include <stdexcept>
#include <unordered_map>

namespace flumeway {

using namespace engine;

namespace {

using Pools = std::unordered_map<ObjectId, GameObjectPool::Pool>;
Static<Pools> PoolsByPrefabs;
Static<Pools> PoolsByGameObjectInstances;  // all that pools made and have not disposed of
Static<Ref<SceneObject>> poolContainer;

GameObjectPool::Pool Find(const Pools& pools, const Ref<SceneObject>& key) {
    const auto found = pools.find(key.GetKey().id);
    return found == pools.end() ? nullptr : found->second;
}

}  // namespace

SceneObject& GameObjectPool::CreatePoolContainer() {
    if (!*poolContainer) *poolContainer = &SceneObject::Create("GameObjectPoolContainer");
    return **poolContainer;
}

GameObjectPool::Pool GameObjectPool::CreatePool(Instance prefab) {
    const ObjectId key = prefab.GetKey().id;
    const Pool pool = std::make_shared<GameObjectPool>(prefab, CreatePoolContainer());
    if (!PoolsByPrefabs->emplace(key, pool).second) throw std::invalid_argument(prefab->Name() + " has a pool already");
    const std::weak_ptr<GameObjectPool> weak = pool;
    pool->OnInstanceCreated.Add(
        [weak](Instance made) { (*PoolsByGameObjectInstances)[made.GetKey().id] = weak.lock(); });
    pool->OnInstanceDisposed.Add([](Instance gone) { PoolsByGameObjectInstances->erase(gone.GetKey().id); });
    pool->OnPoolDisposed.Add([key] { PoolsByPrefabs->erase(key); });
    return pool;
}

GameObjectPool::Pool GameObjectPool::GetOrCreatePool(Instance prefab, int preAllocateCount) {
    if (Pool existing = GetPoolOfPrefab(prefab)) return existing;
    Pool pool = CreatePool(prefab);
    pool->Allocate(preAllocateCount);
    return pool;
}

GameObjectPool::Pool GameObjectPool::GetPoolOfPrefab(Instance prefab) { return Find(*PoolsByPrefabs, prefab); }
GameObjectPool::Pool GameObjectPool::GetPoolOfInstance(Instance instance) {
    return Find(*PoolsByGameObjectInstances, instance);
}

void GameObjectPool::ReturnOrDestroy(Instance instance) {
    if (!instance) return;
    if (const Pool pool = GetPoolOfInstance(instance)) pool->Push(instance);
    else Destroy(instance);
}

GameObjectPool::GameObjectPool(Instance prefab, SceneObject& container) : prefab(prefab) {
    *poolContainer = &container;
}

void GameObjectPool::Allocate(int preAllocateCount) {
    for (int i = 0; i < preAllocateCount; ++i) CreateInstance();
}

void GameObjectPool::CreateInstance() {
    SceneObject& made = Copy(*prefab, Vector3::Zero(), Quaternion::Identity(), &CreatePoolContainer());
    made.SetName(prefab->Name());
    made.SetActive(false);
    gameObjectPool.push_back(&made);
    OnInstanceCreated.RaiseThrough(&made);
}

GameObjectPool::Instance GameObjectPool::TakeIdle() {
    while (!gameObjectPool.empty()) {
        const Instance idle = gameObjectPool.back();
        gameObjectPool.pop_back();
        if (idle) return idle;  // others went with the container's scene
    }
    return nullptr;
}

GameObjectPool::Instance GameObjectPool::Pop(Vector3 position, Quaternion rotation, Instance parent,
                                             bool worldPosStays) {
    Instance instance = TakeIdle();
    if (!instance) {
        CreateInstance();
        instance = TakeIdle();
    }
    if (parent && parent != *poolContainer) instance->SetParent(parent.Get(), worldPosStays);
    instance->SetPlace(position, rotation);
    instance->SetActive(true);
    OnInstancePopped.RaiseThrough(instance);
    return instance;
}

void GameObjectPool::Push(Instance instance) {
    SceneObject& container = CreatePoolContainer();
    if (instance->Parent() != *poolContainer) instance->SetParent(&container);
    if (std::ranges::find(gameObjectPool, instance) != gameObjectPool.end()) return;
    instance->SetActive(false);
    gameObjectPool.push_back(instance);
    OnInstancePushed.RaiseThrough(instance);
}

void GameObjectPool::Trim(int keep) {
    while (PoolObjectsCount() > keep) {
        const Instance idle = gameObjectPool.back();
        gameObjectPool.pop_back();
        if (!idle) continue;
        OnInstanceDisposed.RaiseThrough(idle);
        Destroy(idle);
    }
}

void GameObjectPool::DisposePool() {
    const Pool self = GetPoolOfPrefab(prefab);  // lives to the end of this call
    while (const Instance idle = TakeIdle()) {
        OnInstanceDisposed.RaiseThrough(idle);
        Destroy(idle);
    }
    OnPoolDisposed.RaiseThrough();
}

}  // namespace flumeway
