/*
 * Lends instances of one effect template and takes them back. Pop takes an instance, places it and
 * spawns it; Push puts it below the container and keeps it for later. Push and FxObject::Despawn
 * call each other, so a return may begin with either.
 */
#include "game/presentation/effects/FxObjectPool.h"

#include "engine/core/Time.h"

namespace flumeway {

using namespace engine;

FIELDS(FxObjectPool::SimilarSpawnPreventionSettings, TimeThreshold, DistThreshold)

namespace {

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
    return Register(std::make_shared<FxObjectPool>(prefab));
}

FxObjectPool::Instance FxObjectPool::MakeIdle(SceneObject& newCopy) {
    const Instance effect = newCopy.GetComponent<FxObject>();
    // A new copy is stopped and disabled, and so starts in the same state as one that has come
    // back.
    effect->Init();
    return effect;
}

FxObjectPool::Instance FxObjectPool::Pop(Vector3 position, std::optional<Quaternion> rotation,
                                         Ref<SceneObject> parent) {
    // The refusal comes before Take, so no instance leaves the pool for nothing.
    if (isSimilarSpawnPreventEnabled && IsSimilarSpawn(position)) return nullptr;
    const Instance instance = Take();
    SceneObject& object = instance->Owner();
    // Without a parent, or with the container as parent, the instance stays where Take has left
    // it.
    if (parent && parent != *poolContainer) object.SetParent(parent.Get());
    // The place is set after the parent and before Spawn, so the particles start at the new place.
    object.SetPlace(position, rotation ? *rotation : GetPrefab()->Owner().Rotation());
    instance->Spawn();
    OnInstancePopped.RaiseThrough(instance);
    return instance;
}

bool FxObjectPool::IsSimilarSpawn(Vector3 position) const {
    // The registry holds the instances of other pools too, hence the test of the pool. A spawn
    // time of 0 means not yet used. With thresholds of 0.2 seconds and 1 unit, an instance spawned
    // 0.1 seconds ago and 0.5 away refuses the new one; after 0.3 seconds it no longer does.
    return std::ranges::any_of(*PoolsByGameObjectInstances, [&](const auto& entry) {
        const Made& made = entry.second;
        return made.pool.get() == this && made.instance && made.instance->SpawnTime() > 0 &&
               Distance(made.instance->Owner().Position(), position) <= similar.DistThreshold &&
               Time::Now() - made.instance->SpawnTime() <= double(similar.TimeThreshold);
    });
}

void FxObjectPool::Push(Instance instance) {
    PutIntoContainer(instance);
    // Despawn clears the flag and calls Push again; that inner call goes on to the next line and
    // keeps the instance.
    if (instance->IsSpawned()) return instance->Despawn();  // which brings it back here
    // An instance that is idle already is not kept twice, or two callers could later get the same
    // one.
    if (!IsIdle(instance)) Keep(instance);
}

void FxObjectPool::EnableSimilarSpawnPrevention(float timeThreshold, float distThreshold) {
    EnableSimilarSpawnPrevention({timeThreshold, distThreshold});
}
void FxObjectPool::EnableSimilarSpawnPrevention(const SimilarSpawnPreventionSettings& settings) {
    similar = settings;
    isSimilarSpawnPreventEnabled = true;
}

}  // namespace flumeway
