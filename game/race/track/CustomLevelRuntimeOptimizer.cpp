#include "game/race/track/CustomLevelRuntimeOptimizer.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/ParticleSystem.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PickupFeedback.h"
#include "game/race/track/SceneManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CustomLevelRuntimeOptimizer)
FIELDS(DecoParticleDistanceLod)

namespace {

using Collectable = CustomLevelRuntimeOptimizer::Collectable;
constexpr float CheckInterval = 0.2f;
constexpr double DecoCheckInterval = 0.25;

Static<Ref<CustomLevelRuntimeOptimizer>> inUse;
Static<std::vector<Collectable>> pendingCollectables;  // registered while none runs

bool Has(const std::vector<Collectable>& list, const Collectable& one) { return std::find(list.begin(), list.end(), one) != list.end(); }
void AddOnce(std::vector<Collectable>& list, const Collectable& one) {
    if (!Has(list, one)) list.push_back(one);
}

}  // namespace

CustomLevelRuntimeOptimizer::Distances CustomLevelRuntimeOptimizer::ResolveDistanceLod(bool useOverride, float active, float inactive) {
    if (!useOverride) return {DefaultActiveDistance, DefaultInactiveDistance};
    active = Max(active, 1.0f);
    return {active, Max(inactive, active)};
}

CustomLevelRuntimeOptimizer::Distances CustomLevelRuntimeOptimizer::ResolveDistanceLodSqr(bool useOverride, float active, float inactive) {
    const Distances distances = ResolveDistanceLod(useOverride, active, inactive);
    return {distances.active * distances.active, distances.inactive * distances.inactive};
}

void CustomLevelRuntimeOptimizer::Activate() {
    if (!*inUse) {
        const Ref<LevelManager> levels = LevelManager::Instance();
        if (!levels || !levels->DefaultLevelGenerator) return;
        SceneObject& host = levels->DefaultLevelGenerator->Owner();
        const Ref<CustomLevelRuntimeOptimizer> there = host.GetComponent<CustomLevelRuntimeOptimizer>();
        inUse = there ? there : &host.AddComponent<CustomLevelRuntimeOptimizer>();
    }
    (*inUse)->SetEnabled(true);
    for (const Collectable& waiting : std::exchange(*pendingCollectables, {}))
        if (waiting) AddOnce((*inUse)->collectables, waiting);
    (*inUse)->ApplyDistanceLod();
}

void CustomLevelRuntimeOptimizer::Deactivate() {
    pendingCollectables->clear();
    if (!*inUse) return;
    for (const Collectable& collectable : std::exchange((*inUse)->collectables, {}))
        if (collectable) collectable->SetRuntimeActive(true);
    (*inUse)->playerTransform = nullptr;
    (*inUse)->SetEnabled(false);
}

void CustomLevelRuntimeOptimizer::RefreshDistanceLod() {
    if (!*inUse || !(*inUse)->IsEnabled()) return;
    (*inUse)->playerTransform = nullptr;
    (*inUse)->ApplyDistanceLod();
}

void CustomLevelRuntimeOptimizer::TryRegister(Collectable collectable) {
    if (collectable) AddOnce(*inUse && (*inUse)->IsEnabled() ? (*inUse)->collectables : *pendingCollectables, collectable);
}

void CustomLevelRuntimeOptimizer::Unregister(Collectable collectable) {
    if (!collectable) return;
    std::erase(*pendingCollectables, collectable);
    if (*inUse) std::erase((*inUse)->collectables, collectable);
    collectable->SetRuntimeActive(true);
}

bool CustomLevelRuntimeOptimizer::IsTrackedByDistanceLod(Collectable collectable) {
    return collectable && (Has(*pendingCollectables, collectable) || (*inUse && Has((*inUse)->collectables, collectable)));
}

void CustomLevelRuntimeOptimizer::OnEnable() {
    RaceDeterminism::StepStarted().Add(this, &CustomLevelRuntimeOptimizer::StepStarted);
    RaceDeterminism::RaceClockStarted().Add(this, &CustomLevelRuntimeOptimizer::RaceClockStarted);
}

void CustomLevelRuntimeOptimizer::OnDisable() {
    RaceDeterminism::StepStarted().Remove(this, &CustomLevelRuntimeOptimizer::StepStarted);
    RaceDeterminism::RaceClockStarted().Remove(this, &CustomLevelRuntimeOptimizer::RaceClockStarted);
}

void CustomLevelRuntimeOptimizer::OnDestroy() {
    if (*inUse == Ref<CustomLevelRuntimeOptimizer>(this)) inUse = nullptr;
}

void CustomLevelRuntimeOptimizer::StepStarted() { CheckDistanceLod(RaceDeterminism::Time()); }

void CustomLevelRuntimeOptimizer::CheckDistanceLod(float time) {
    if (time < nextCheckTime) return;
    nextCheckTime = time + CheckInterval;
    ApplyDistanceLod();
}

void CustomLevelRuntimeOptimizer::ApplyDistanceLod() {
    if (collectables.empty()) return;
    if (!playerTransform) playerTransform = FindPlayerPlace();
    if (!playerTransform) return;
    const Vector3 player = playerTransform->Position();
    std::erase(collectables, nullptr);
    for (const Collectable& collectable : collectables) {
        float active = 0, inactive = 0;
        collectable->GetResolvedDistanceLodSqr(active, inactive);
        const float square = (collectable->Owner().Position() - player).LengthSquared();
        if (collectable->RuntimeUpdatesEnabled() ? square > inactive : square < active)
            collectable->SetRuntimeActive(!collectable->RuntimeUpdatesEnabled());
    }
}

void DecoParticleDistanceLod::Configure(bool useOverride, float activeDistance, float inactiveDistance) {
    squares = CustomLevelRuntimeOptimizer::ResolveDistanceLodSqr(useOverride, activeDistance, inactiveDistance);
}

void DecoParticleDistanceLod::OnCreate() {
    ApplyDefaultDistances();
    particleSystems = Owner().GetComponentsInChildren<ParticleSystem>(true);
    if (particleSystems.empty()) SetEnabled(false);
}

void DecoParticleDistanceLod::OnFrame() {
    if (Time::Now() < nextCheckTime) return;
    nextCheckTime = Time::Now() + DecoCheckInterval;
    ApplyState(!playerTransform && FindPlayerPlace());
}

void DecoParticleDistanceLod::ApplyState(bool force) {
    if (particleSystems.empty()) return;
    if (!playerTransform) playerTransform = FindPlayerPlace();
    bool wanted = true;
    if (playerTransform) {
        const float square = (Owner().Position() - playerTransform->Position()).LengthSquared();
        wanted = force || particlesActive || !hasAppliedInitialState ? square <= squares.inactive : square < squares.active;
    }
    hasAppliedInitialState = true;
    if (force || wanted != particlesActive) Switch(wanted);
}

void DecoParticleDistanceLod::Switch(bool on) {
    particlesActive = on;
    for (const Ref<ParticleSystem>& particles : particleSystems) {
        if (!particles) continue;
        particles->Stop(true, on ? ParticleStop::EmittingAndClear : ParticleStop::Emitting);
        if (on) particles->Play(true);
    }
}

}  // namespace flumeway
