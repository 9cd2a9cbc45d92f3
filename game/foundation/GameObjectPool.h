// Scene objects that a race makes and removes in numbers are used again: one pool for each template. Idle
// instances wait, inactive, below one shared container; anybody can give an instance back without its pool:
//
//     const Ref<SceneObject> gem = GameObjectPool::GetOrCreatePool(gemTemplate)->Pop(position);
//     GameObjectPool::ReturnOrDestroy(gem);
#pragma once

#include "engine/scene/SceneObject.h"
#include "game/foundation/PoolBase.h"

#include <memory>

namespace flumeway {

class GameObjectPool : public PoolBase<engine::SceneObject> {
public:
    using Pool = std::shared_ptr<GameObjectPool>;

    static engine::SceneObject& CreatePoolContainer();  // the one that stands, or a new one in the active scene
    static Pool CreatePool(Instance prefab);            // throws std::invalid_argument where the template has one
    static Pool GetOrCreatePool(Instance prefab, int preAllocateCount = 0);  // makes instances for a new pool only
    static Pool GetPoolOfPrefab(Instance prefab);                            // null where there is none
    static Pool GetPoolOfInstance(Instance instance);
    static void ReturnOrDestroy(Instance instance);  // destroys what no pool made; nothing for none

    GameObjectPool(Instance prefab, engine::SceneObject& container);

    void Allocate(int preAllocateCount);
    void CreateInstance();
    // `parent` none: it stays below the container.
    Instance Pop(engine::Vector3 position, engine::Quaternion rotation = {}, Instance parent = nullptr,
                 bool worldPosStays = true);
    void Push(Instance instance);  // twice is harmless
    Instance GetPrefab() const { return prefab; }
    int PoolObjectsCount() const { return int(gameObjectPool.size()); }  // idle ones
    void Trim(int keep);
    // Destroys what is idle; what is in use stays, and may still come back here.
    void DisposePool() override;

private:
    Instance TakeIdle();  // none when nothing living is left

    std::vector<Instance> gameObjectPool;  // idle, the last one goes first
    Instance prefab;
};

}  // namespace flumeway
