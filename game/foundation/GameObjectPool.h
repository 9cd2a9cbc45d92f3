// Scene objects that a race makes and removes in numbers are used again: one pool for each template. Idle
// instances wait, inactive, below one shared container; anybody can give an instance back without its pool:
//
//     const Ref<SceneObject> gem = GameObjectPool::GetOrCreatePool(gemTemplate)->Pop(position);
//     GameObjectPool::ReturnOrDestroy(gem);
#pragma once

#include "game/foundation/PoolBase.h"

namespace flumeway {

class GameObjectPool : public PoolBase<engine::SceneObject, GameObjectPool> {
public:
    static engine::SceneObject& CreatePoolContainer();  // the one that stands, or a new one in the active scene
    static Pool CreatePool(Instance prefab);            // throws std::invalid_argument where the template has one
    static Pool GetOrCreatePool(Instance prefab, int preAllocateCount = 0);  // makes instances for a new pool only
    static void ReturnOrDestroy(Instance instance);  // destroys what no pool made; nothing for none
    static Instance MakeIdle(engine::SceneObject& newCopy);

    explicit GameObjectPool(Instance prefab) : PoolBase(prefab) {}

    // `parent` none: it stays below the container.
    Instance Pop(engine::Vector3 position, engine::Quaternion rotation = {}, Instance parent = nullptr,
                 bool worldPosStays = true);
    void Push(Instance instance);  // twice is harmless
};

}  // namespace flumeway
