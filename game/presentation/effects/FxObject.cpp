/*
 * Takes one pooled effect through its life: Spawn starts the particles, OnFrame watches for the
 * end, and Despawn clears the effect and hands it to its pool. The isSpawned flag guards both
 * ends, so a repeated Spawn or Despawn does nothing.
 */
#include "game/presentation/effects/FxObject.h"

#include "engine/core/Time.h"
#include "game/presentation/effects/FxObjectPool.h"

namespace flumeway {

using namespace engine;

FIELDS(FxObject, autoDespawnMode, maxLifeTime, FIELD_AS(onSpawned, "OnSpawned"), FIELD_AS(onDespawned, "OnDespawned"))

const std::vector<Ref<ParticleSystem>>& FxObject::Particles() {
    // An empty list counts as not yet searched, so an effect without particle systems searches
    // again at each call.
    if (particles.empty()) Owner().CollectComponents(particles, true);
    return particles;
}

void FxObject::OnCreate() {
    if (!authoredDespawnMode) authoredDespawnMode = autoDespawnMode;
}

void FxObject::Init() {
    SetEnabled(false);
    for (const Ref<ParticleSystem>& particles : Particles()) particles->Stop(false, ParticleStop::EmittingAndClear);
}

void FxObject::Spawn() {
    if (isSpawned) return;
    // StopAndAutoDespawn overwrites the mode, so the authored one is kept aside once, here or in
    // OnCreate, and put back at each new use.
    if (!authoredDespawnMode) authoredDespawnMode = autoDespawnMode;
    autoDespawnMode = *authoredDespawnMode;
    SetEnabled(true);
    isSpawned = true;
    spawnTime = Time::Now();
    for (const Ref<ParticleSystem>& particles : Particles()) particles->Play(false);
    for (const MethodCall& call : onSpawned) call();
    OnSpawned.Raise();
}

void FxObject::Despawn() {
    // The flag falls before Push is called, because Push calls Despawn on an effect that is still
    // spawned; otherwise the two would call each other without end.
    if (!std::exchange(isSpawned, false)) return;
    Init();
    if (const FxObjectPool::Pool pool = FxObjectPool::GetPoolOfInstance(this)) pool->Push(this);
    for (const MethodCall& call : onDespawned) call();
    OnDespawned.Raise();
}

void FxObject::StopAndAutoDespawn() {
    for (const Ref<ParticleSystem>& particles : Particles()) particles->Stop(false);
    // Even an effect whose mode was None now ends when its last particles are gone.
    autoDespawnMode = AutoDespawnMode::WaitForParticles;
}

void FxObject::OnFrame() {
    if (!isSpawned || autoDespawnMode == AutoDespawnMode::None) return;
    // The time limit also holds while waiting for particles: spawned at 10 with a limit of 5, the
    // effect ends in the first frame after 15. Without particle systems, none_of is true and
    // waiting ends at once.
    const bool isOver = Time::Now() > spawnTime + double(maxLifeTime);
    const auto isAlive = [](const Ref<ParticleSystem>& particles) { return particles->IsAlive(false); };
    if (isOver || (autoDespawnMode == AutoDespawnMode::WaitForParticles && std::ranges::none_of(Particles(), isAlive)))
        Despawn();
}

}  // namespace flumeway
