#include "game/foundation/GameObjectPool.h"

namespace flumeway {

using namespace engine;

namespace {

Static<Ref<SceneObject>> poolContainer;

}  // namespace

SceneObject& GameObjectPool::CreatePoolContainer() {
    if (!*poolContainer) *poolContainer = &SceneObject::Create("GameObjectPoolContainer");
    return **poolContainer;
}

GameObjectPool::Pool GameObjectPool::CreatePool(Instance prefab) {
    return Register(std::make_shared<GameObjectPool>(prefab));
}

GameObjectPool::Pool GameObjectPool::GetOrCreatePool(Instance prefab, int preAllocateCount) {
    if (Pool existing = GetPoolOfPrefab(prefab)) return existing;
    Pool pool = CreatePool(prefab);
    pool->Allocate(preAllocateCount);
    return pool;
}

void GameObjectPool::ReturnOrDestroy(Instance instance) {
    if (!instance) return;
    if (const Pool pool = GetPoolOfInstance(instance)) pool->Push(instance);
    else Destroy(instance);
}

GameObjectPool::Instance GameObjectPool::MakeIdle(SceneObject& newCopy) {
    newCopy.SetActive(false);
    return &newCopy;
}

GameObjectPool::Instance GameObjectPool::Pop(Vector3 position, Quaternion rotation, Instance parent,
                                             bool worldPosStays) {
    const Instance instance = Take();
    if (parent && parent != *poolContainer) instance->SetParent(parent.Get(), worldPosStays);
    instance->SetPlace(position, rotation);
    instance->SetActive(true);
    OnInstancePopped.RaiseThrough(instance);
    return instance;
}

void GameObjectPool::Push(Instance instance) {
    PutIntoContainer(instance);
    if (IsIdle(instance)) return;
    instance->SetActive(false);
    Keep(instance);
}

}  // namespace flumeway
