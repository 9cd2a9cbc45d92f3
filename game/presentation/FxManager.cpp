/*
 * Hands out effects from one pool per template. Play and Prewarm both reach it through PoolOf,
 * which creates and fills the pool on first use, and both do nothing without a template.
 */
#include "game/presentation/FxManager.h"

namespace flumeway {

using namespace engine;

FIELDS(FxManager, defaultDynamicPrewarm)

FxObjectPool::Pool FxManager::PoolOf(const Effect& prefab) const {
    if (FxObjectPool::Pool known = FxObjectPool::GetPoolOfPrefab(prefab)) return known;
    FxObjectPool::Pool pool = FxObjectPool::CreatePool(prefab);
    // A negative setting counts as 0.
    pool->Allocate(Max(defaultDynamicPrewarm, 0));
    return pool;
}

FxManager::Effect FxManager::Play(Effect prefab, Vector3 position, std::optional<Quaternion> rotation, Ref<SceneObject> parent) {
    return prefab ? PoolOf(prefab)->Pop(position, rotation, parent) : nullptr;
}

void FxManager::Prewarm(Effect prefab, int count) {
    if (prefab && count > 0) PoolOf(prefab)->Allocate(count);
}

}  // namespace flumeway
