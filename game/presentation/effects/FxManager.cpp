/*
 * Keeps pools of effects and shows effects out of them. Four kinds get their pools from the
 * database when the manager is created; other templates get one when Play or Prewarm first meets
 * them. A kind without a template leaves its pool null, and its Show method then does nothing.
 */
#include "game/presentation/effects/FxManager.h"

#include "engine/scene/Scene.h"
#include "game/foundation/GameObjectPool.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

FIELDS(FxManager, fxDatabase, defaultDynamicPrewarm)

void FxManager::OnCreate() {
    SingletonMB::OnCreate();
    // A second manager has to stop here, because MakePool would dispose of the pools that the
    // first one is using.
    if (IsDuplicateInstance()) return;
    // The containers outlive a change of scene, and with them the idle instances that wait below
    // them.
    Scenes::KeepAcrossLoads(FxObjectPool::CreatePoolContainer());
    Scenes::KeepAcrossLoads(GameObjectPool::CreatePoolContainer());
    MakePool(fxPoolJump, FxEnum::FxPoolJump, 20);
    MakePool(fxLose, FxEnum::FxLose, 1);
    MakePool(fxCharacterStars, FxEnum::FxCharacterStars, 1);
    MakePool(fxWinFireworks, FxEnum::FxWinFireworks, 2);
}

void FxManager::MakePool(FxObjectPool::Pool& pool, FxEnum type, int count) {
    const Effect prefab = fxDatabase ? fxDatabase->GetPoolFxPrefab(type) : nullptr;
    if (!prefab) return;
    // CreatePool throws for a template that already has a pool, so the earlier one goes first.
    if (const FxObjectPool::Pool before = FxObjectPool::GetPoolOfPrefab(prefab)) before->DisposePool();
    pool = FxObjectPool::CreatePool(prefab);
    pool->Allocate(count);
}

FxObjectPool::Pool FxManager::PoolOf(const Effect& prefab) const {
    // The search covers the registered pools of all templates, so playing a template from the
    // database shares the pool of its Show method.
    if (FxObjectPool::Pool known = FxObjectPool::GetPoolOfPrefab(prefab)) return known;
    FxObjectPool::Pool pool = FxObjectPool::CreatePool(prefab);
    // A negative setting counts as zero; the pool then starts out empty.
    pool->Allocate(Max(defaultDynamicPrewarm, 0));
    return pool;
}

FxManager::Effect FxManager::Play(Effect prefab, Vector3 position, std::optional<Quaternion> rotation,
                                  Ref<SceneObject> parent) {
    return prefab ? PoolOf(prefab)->Pop(position, rotation, parent) : nullptr;
}

void FxManager::Prewarm(Effect prefab, int count) {
    if (prefab && count > 0) PoolOf(prefab)->Allocate(count);
}

void FxManager::ShowFxPoolJump(Vector3 position) {
    if (fxPoolJump) fxPoolJump->Pop(position);
}
void FxManager::ShowFxLose(Vector3 position) {
    if (fxLose) fxLose->Pop(position);
}
void FxManager::ShowFxCharacterStars(Vector3 position) {
    // This replaces the remembered effect even when Pop refuses and gives null, so
    // PushFxCharacterStars can't reach earlier stars.
    activeCharacterStars = fxCharacterStars ? fxCharacterStars->Pop(position) : nullptr;
}
void FxManager::PushFxCharacterStars() {
    if (activeCharacterStars && fxCharacterStars) fxCharacterStars->Push(activeCharacterStars);
}

void FxManager::ShowFxWinFireworks(Vector3 position) {
    const Effect effect = fxWinFireworks ? fxWinFireworks->Pop(position) : nullptr;
    if (!effect) return;
    const Ref<GameManager> game = GameManager::Registered();
    if (game && game->poolController) effect->Owner().SetParent(&game->poolController->Owner(), true);
    // Pop took the position as it was given; now it is set again as local to the new parent, so
    // this must follow SetParent.
    effect->Owner().SetLocalPosition(position);
}

}  // namespace flumeway
