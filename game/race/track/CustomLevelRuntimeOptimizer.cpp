/*
 * Puts collectables to sleep and wakes them by their distance from the player, and does the same
 * for the particles of a decoration. A single instance on the level generator's object keeps the
 * collectables; while it is absent or disabled, new ones wait in a shared list that Activate takes
 * over. Race steps drive its checks, on race time, whereas a decoration checks itself in its own
 * frames. Both compare squared distances against two limits, the nearer to wake and the farther to
 * sleep, so that nothing flickers at one border.
 */
#include "game/race/track/CustomLevelRuntimeOptimizer.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/Utilities.h"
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

Static<Ref<CustomLevelRuntimeOptimizer>> _instance;
Static<std::vector<Collectable>> PendingCollectables;  // registered while none runs

bool Has(const std::vector<Collectable>& list, const Collectable& one) {
    return std::find(list.begin(), list.end(), one) != list.end();
}
void AddOnce(std::vector<Collectable>& list, const Collectable& one) {
    if (!Has(list, one)) list.push_back(one);
}

}  // namespace

// Forces the order 1 <= active <= inactive on overrides: 50 and 30 become 50 and 50, and 0 and 0
// become 1 and 1. Without an override the passed distances are ignored.
CustomLevelRuntimeOptimizer::Distances CustomLevelRuntimeOptimizer::ResolveDistanceLod(bool useOverride, float active,
                                                                                       float inactive) {
    if (!useOverride) return {DefaultActiveDistance, DefaultInactiveDistance};
    active = Max(active, 1.0f);
    return {active, Max(inactive, active)};
}

CustomLevelRuntimeOptimizer::Distances CustomLevelRuntimeOptimizer::ResolveDistanceLodSqr(bool useOverride,
                                                                                          float active,
                                                                                          float inactive) {
    const Distances distances = ResolveDistanceLod(useOverride, active, inactive);
    return {distances.active * distances.active, distances.inactive * distances.inactive};
}

void CustomLevelRuntimeOptimizer::Activate() {
    if (!*_instance) {
        const Ref<LevelManager> levels = LevelManager::Registered();
        // The waiting list stays as it is, so a later call can still take it over.
        if (!levels || !levels->DefaultLevelGenerator) return;
        _instance = &Utilities::GetOrAdd<CustomLevelRuntimeOptimizer>(levels->DefaultLevelGenerator->Owner());
    }
    (*_instance)->SetEnabled(true);
    for (const Collectable& waiting : std::exchange(*PendingCollectables, {}))
        if (waiting) AddOnce((*_instance)->_collectables, waiting);
    (*_instance)->ApplyDistanceLod();
}

void CustomLevelRuntimeOptimizer::Deactivate() {
    PendingCollectables->clear();
    if (!*_instance) return;
    // They are woken here because, with the list gone, no check would do it later.
    for (const Collectable& collectable : std::exchange((*_instance)->_collectables, {}))
        if (collectable) collectable->SetRuntimeActive(true);
    (*_instance)->_playerTransform = nullptr;
    (*_instance)->SetEnabled(false);
}

void CustomLevelRuntimeOptimizer::RefreshDistanceLod() {
    if (!*_instance || !(*_instance)->IsEnabled()) return;
    (*_instance)->_playerTransform = nullptr;
    (*_instance)->ApplyDistanceLod();
}

// While the instance is disabled, new ones wait for the next Activate rather than join its list.
void CustomLevelRuntimeOptimizer::TryRegister(Collectable collectable) {
    if (collectable)
        AddOnce(*_instance && (*_instance)->IsEnabled() ? (*_instance)->_collectables : *PendingCollectables,
                collectable);
}

void CustomLevelRuntimeOptimizer::Unregister(Collectable collectable) {
    if (!collectable) return;
    std::erase(*PendingCollectables, collectable);
    if (*_instance) std::erase((*_instance)->_collectables, collectable);
    // One that was asleep must wake here, as no check reaches it any more.
    collectable->SetRuntimeActive(true);
}

bool CustomLevelRuntimeOptimizer::IsTrackedByDistanceLod(Collectable collectable) {
    return collectable &&
           (Has(*PendingCollectables, collectable) || (*_instance && Has((*_instance)->_collectables, collectable)));
}

void CustomLevelRuntimeOptimizer::OnEnable() {
    Listen(RaceDeterminism::StepStarted(), &CustomLevelRuntimeOptimizer::StepStarted);
    Listen(RaceDeterminism::RaceClockStarted(), &CustomLevelRuntimeOptimizer::RaceClockStarted);
}

void CustomLevelRuntimeOptimizer::OnDestroy() {
    if (*_instance == Ref<CustomLevelRuntimeOptimizer>(this)) _instance = nullptr;
}

void CustomLevelRuntimeOptimizer::StepStarted() { CheckDistanceLod(RaceDeterminism::Time()); }

void CustomLevelRuntimeOptimizer::CheckDistanceLod(float time) {
    // When the race clock starts again, an old check time would lie far ahead, say 90.2 against 0,
    // and hold checks back until then; so RaceClockStarted sets it to 0.
    if (time < _nextCheckTime) return;
    _nextCheckTime = time + CheckInterval;
    ApplyDistanceLod();
}

void CustomLevelRuntimeOptimizer::ApplyDistanceLod() {
    if (_collectables.empty()) return;
    if (!_playerTransform) _playerTransform = FindPlayerPlace();
    if (!_playerTransform) return;
    const Vector3 player = _playerTransform->Position();
    std::erase(_collectables, nullptr);
    for (const Collectable& collectable : _collectables) {
        float active = 0, inactive = 0;
        collectable->GetResolvedDistanceLodSqr(active, inactive);
        const float square = (collectable->Owner().Position() - player).LengthSquared();
        // Between the limits nothing changes. With the defaults, 210 units gives 44100, which is
        // neither above 52900 nor below 40000, so an awake one stays awake and a sleeping one
        // asleep.
        if (collectable->RuntimeUpdatesEnabled() ? square > inactive : square < active)
            collectable->SetRuntimeActive(!collectable->RuntimeUpdatesEnabled());
    }
}

void DecoParticleDistanceLod::Configure(bool useOverride, float activeDistance, float inactiveDistance) {
    squares = CustomLevelRuntimeOptimizer::ResolveDistanceLodSqr(useOverride, activeDistance, inactiveDistance);
}

// The defaults are written here, so an override given to Configure must come after creation, or it
// is lost.
void DecoParticleDistanceLod::OnCreate() {
    ApplyDefaultDistances();
    _particleSystems = Owner().FindAllBelow<ParticleSystem>(true);
    if (_particleSystems.empty()) SetEnabled(false);
}

void DecoParticleDistanceLod::OnFrame() {
    if (Time::Now() < _nextCheckTime) return;
    _nextCheckTime = Time::Now() + DecoCheckInterval;
    // Forces the state when a player is found after none was known, since until then the particles
    // play without regard to distance.
    ApplyState(!_playerTransform && FindPlayerPlace());
}

void DecoParticleDistanceLod::ApplyState(bool force) {
    if (_particleSystems.empty()) return;
    if (!_playerTransform) _playerTransform = FindPlayerPlace();
    bool wanted = true;
    if (_playerTransform) {
        const float square = (Owner().Position() - _playerTransform->Position()).LengthSquared();
        // The farther limit counts when forced, on the first pass or while playing; the nearer one
        // just for stopped particles. With the defaults, 210 units plays at the start, but after a
        // stop the player must come within 200.
        wanted = force || _particlesActive || !_hasAppliedInitialState ? square <= squares.inactive
                                                                       : square < squares.active;
    }
    _hasAppliedInitialState = true;
    if (force || wanted != _particlesActive) Switch(wanted);
}

void DecoParticleDistanceLod::Switch(bool on) {
    _particlesActive = on;
    for (const Ref<ParticleSystem>& particles : _particleSystems) {
        if (!particles) continue;
        // Going off, only emission ends and living particles run out by themselves; coming on,
        // leftovers are cleared first so that play begins anew.
        particles->Stop(true, on ? ParticleStop::EmittingAndClear : ParticleStop::Emitting);
        if (on) particles->Play(true);
    }
}

}  // namespace flumeway
