// A short particle effect that is used again and again: it starts with its particles and, when they are gone or its
// time is up, goes back to the pool that it came from.
#pragma once

#include "engine/core/Event.h"
#include "engine/picture/ParticleSystem.h"
#include "game/race/simulation/OnlyForShow.h"

namespace flumeway {

class FxObject : public engine::Component, public OnlyForShow {
    COMPONENT_TYPE(FxObject, engine::Component)

public:
    enum class AutoDespawnMode { None = 0, WaitForParticles = 1, AfterDelay = 2 };

    AutoDespawnMode autoDespawnMode = AutoDespawnMode::WaitForParticles;
    float maxLifeTime = 5;  // seconds
    engine::Event<> OnSpawned, OnDespawned;
    std::vector<engine::MethodCall> onSpawned, onDespawned;  // as data binds them

    void Init();  // idle and clear; the pool calls it on what it makes
    void Spawn();
    void Despawn();
    void StopAndAutoDespawn();  // what flies may finish
    bool IsSpawned() const { return isSpawned; }
    double SpawnTime() const { return spawnTime; }  // scaled seconds

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    const std::vector<engine::Ref<engine::ParticleSystem>>& Particles();
    std::vector<engine::Ref<engine::ParticleSystem>> particles;  // of the object and its children, found once
    bool isSpawned = false;
    double spawnTime = 0;
    std::optional<AutoDespawnMode> authoredDespawnMode;
};
ENUM_NAMES(FxObject::AutoDespawnMode, None, WaitForParticles, AfterDelay)

}  // namespace flumeway
