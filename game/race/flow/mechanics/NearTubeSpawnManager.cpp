/*
 * Takes the ends of the laid tubes as points, drops those whose angle is unwanted, and treats
 * neighbours among the rest as possible shortcuts, along which it lays copies of a prefab.
 * SpawnShortCutsObjects runs these steps in order, and DetectTurns changes the list that
 * FindShortcuts reads. The starts already used and the objects laid are kept in two lists that are
 * cleared separately. A component on the placed things then removes those that overlap a tube once
 * the race world runs.
 */
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/space/Collider.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/mechanics/AirBoosters.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(NearTubeShortcutConfiguration, shortcutDetectionMode, excludeLastShortcut, findTurnPointThresholdAngle,
       findShortcutsMinDistanceThreshold, findShortcutsMaxDistanceThreshold, findShortcutsRotationThreshold)
FIELDS(NearTubeSpawnConfiguration, objectLookAtNextObject, distanceBetweenObjects, yOffset, spawnPositionOffset,
       spawnRotationOffset)
FIELDS(NearTubeSpawnManager)
FIELDS(SpawnTubeOverlapCorrector)

void NearTubeSpawnManager::SpawnShortCutsObjects(const AirBoosterConfiguration& config) {
    std::vector<TubePoint> points;
    for (const Ref<TubeSceneController>& tube : LevelManager::Instance()->Tubes())
        points.push_back({tube->LastPoint(), tube->IsBraidStrand()});
    // Counted now because DetectTurns erases from this very list.
    const size_t all = points.size();
    DetectTurns(points, *config.nearTubeShortcutConfiguration);
    const std::vector<Shortcut> shortcuts = FindShortcuts(points, *config.nearTubeShortcutConfiguration);
    for (const Shortcut& shortcut : shortcuts)
        SpawnObjectsBetweenPoints(shortcut, *config.objectToSpawn, *config.nearTubeSpawnConfiguration);
    if (config._showDebugLogs) {
        Log::Error("Tube points : {0}", all);
        Log::Error("Points without turns : {0}", points.size());
        Log::Error("Shortcuts count : {0}", shortcuts.size());
    }
}

void NearTubeSpawnManager::DetectTurns(std::vector<TubePoint>& points, const NearTubeShortcutConfiguration& config) {
    // The first and last points stay. After an erase i stands still, as the next point has moved
    // into its place, and its angle is measured from the last point kept: with B gone from A, B,
    // C, D, C is judged by A to C and C to D.
    for (size_t i = 1; i + 1 < points.size();) {
        const Vector3 here = points[i].place.position;
        const float angle = Angle((here - points[i - 1].place.position).Normalized(),
                                  (points[i + 1].place.position - here).Normalized());
        const ShortcutDetectionMode mode = config.shortcutDetectionMode;
        // An angle equal to the threshold is kept in both modes, and All drops nothing.
        const bool isUnwanted =
            (mode == ShortcutDetectionMode::ShortcutAvoidingTurns && angle > config.findTurnPointThresholdAngle) ||
            (mode == ShortcutDetectionMode::ShortcutFromTurns && angle < config.findTurnPointThresholdAngle);
        // Braid ends stay at any angle so that FindShortcuts can refuse them. Were they dropped,
        // the points on both sides would become neighbours and could form a shortcut across the
        // braid.
        if (isUnwanted && !points[i].isBraid) points.erase(points.begin() + std::ptrdiff_t(i));
        else ++i;
    }
}

std::vector<NearTubeSpawnManager::Shortcut> NearTubeSpawnManager::FindShortcuts(
    const std::vector<TubePoint>& points, const NearTubeShortcutConfiguration& config) {
    std::vector<Shortcut> found;
    // Counted in int so that a short list gives a negative end and not a huge one. With 6 points
    // only the pair 2 and 3 is tried; with the last shortcut excluded it takes 7 points to get
    // that far.
    const int last = int(points.size()) - (config.excludeLastShortcut ? 5 : 4);
    for (int i = 2; i <= last; ++i) {
        const TubePoint &start = points[size_t(i)], &end = points[size_t(i) + 1];
        const float distance = Distance(start.place.position, end.place.position);
        // All limits are exclusive: a distance or a turn exactly at its threshold is refused.
        if (start.isBraid || end.isBraid || distance <= config.findShortcutsMinDistanceThreshold ||
            distance >= config.findShortcutsMaxDistanceThreshold ||
            Angle(start.place.rotation, end.place.rotation) <= config.findShortcutsRotationThreshold)
            continue;
        // Two starts within 0.00001 of each other count as the same; the end isn't compared.
        const auto isHere = [&](Vector3 used) { return (used - start.place.position).LengthSquared() < 1e-10f; };
        if (std::any_of(_totalShortcuts.begin(), _totalShortcuts.end(), isHere)) continue;
        // Noted when found, not when filled, so a later call in the same level skips it even if
        // nothing was laid there.
        _totalShortcuts.push_back(start.place.position);
        found.push_back({start.place, end.place});
    }
    return found;
}

void NearTubeSpawnManager::SpawnObjectsBetweenPoints(const Shortcut& shortcut, SceneObject& prefab,
                                                     const NearTubeSpawnConfiguration& config) {
    const Vector3 start = shortcut.StartPoint.position, way = shortcut.EndPoint.position - start;
    const float parts = config.distanceBetweenObjects > 0 ? way.Length() / config.distanceBetweenObjects : 0;
    // The way is cut into count parts and things stand only at the inner cuts. At a spacing of 25,
    // a length of 100 gives 3 parts and two things, at a third and two thirds; 60 gives one in the
    // middle, and 50 or less none. A spacing of 0 also lays nothing.
    const int count = Max(1, CeilToInt(parts) - 1);
    Ref<AirBoostRing> ringBefore;
    for (int i = 1; i < count; ++i) {
        // Direction, distance and then tilt are drawn in this order for each thing; another order
        // would give a seed another track.
        const Vector3 aside = Random::OnUnitSphere();
        const float stray = Random::Range(0.0f, config.spawnPositionOffset.Length());
        const Vector3 place = start + way * (float(i) / float(count)) + Vector3::Up() * config.yOffset + aside * stray;
        SceneObject& object = Copy(prefab, place, Quaternion());
        if (config.objectLookAtNextObject) {
            object.SetRotation(Quaternion::LookRotation(shortcut.EndPoint.position - place));
        } else {
            // x and y are drawn before the call because C++ doesn't fix the order in which
            // arguments are evaluated. Drawn inside it, the same seed could tilt differently on
            // another platform.
            const float x = Random::Range(0.0f, config.spawnRotationOffset.x),
                        y = Random::Range(0.0f, config.spawnRotationOffset.y);
            object.SetRotation(Quaternion::Euler(x, y, Random::Range(0.0f, config.spawnRotationOffset.z)));
        }
        object.SetParent(&Owner());
        _spawnedObjects.push_back(&object);

        const Ref<AirBoostRing> ring = object.GetComponent<AirBoostRing>();
        // Things without a ring don't break the chain, and the last ring is given no next one
        // here.
        if (ring && ringBefore) ringBefore->nextRing = &object;
        if (ring) ringBefore = ring;
    }
}

void NearTubeSpawnManager::ClearAll() {
    // The list is emptied before the first object is destroyed, so nobody finds dying objects in
    // it.
    for (const Ref<SceneObject>& object : std::exchange(_spawnedObjects, {})) Destroy(object);
}

// Overlaps.

void SpawnTubeOverlapCorrector::OnEnable() {
    constexpr int RaceWorldChecks = 25;
    // Enabling the component again grants the full number of checks anew.
    _raceWorldChecksLeft = RaceWorldChecks;
    Listen(RaceDeterminism::StepStarted(), &SpawnTubeOverlapCorrector::StepStarted);
}

void SpawnTubeOverlapCorrector::StepStarted() {
    if (_raceWorldChecksLeft <= 0) return;
    // Counted before the trigger is looked at, so steps with a disabled trigger use up checks too.
    --_raceWorldChecksLeft;
    const Ref<Collider> trigger = GetComponent<Collider>();
    if (!trigger || !trigger->IsEnabled()) return;
    std::vector<Ref<Collider>> overlaps;
    RacePhysics::OverlapCollider(*trigger, RacePhysics::LayersCollidingWith(Owner().Layer()), TriggerRule::Ignore,
                                 overlaps);
    if (std::none_of(overlaps.begin(), overlaps.end(),
                     [](const Ref<Collider>& other) { return other->Owner().HasTag("tube"); }))
        return;
    // Ends the checks, so that no later step asks for the same removal. The parent is what goes,
    // because this volume is only a child of the placed thing.
    _raceWorldChecksLeft = 0;
    Destroy(Owner().Parent());
}

}  // namespace flumeway
