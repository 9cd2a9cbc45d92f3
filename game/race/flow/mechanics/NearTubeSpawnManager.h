// Finds shortcuts, straight ways in the air between the ends of tubes that turn, and puts a row of things along each. A
// shortcut is used once in a level, whoever asks first. All chance comes from the engine's source, inside the
// generator's LevelRandom scope.
#pragma once

#include "engine/data/DataAsset.h"
#include "game/foundation/SingletonMB.h"

namespace engine {
class Collider;
}

namespace flumeway {

class AirBoosterConfiguration;

enum class ShortcutDetectionMode { All = 0, ShortcutFromTurns = 1, ShortcutAvoidingTurns = 2 };  // the ends that count
ENUM_NAMES(ShortcutDetectionMode, All, ShortcutFromTurns, ShortcutAvoidingTurns)

class NearTubeShortcutConfiguration : public engine::DataAsset {
    OBJECT_TYPE(NearTubeShortcutConfiguration, engine::DataAsset)

public:
    ShortcutDetectionMode shortcutDetectionMode = ShortcutDetectionMode::All;
    bool excludeLastShortcut = false;
    float findTurnPointThresholdAngle = 45;                                                // degrees
    float findShortcutsMinDistanceThreshold = 10, findShortcutsMaxDistanceThreshold = 10;  // none between equal ones
    float findShortcutsRotationThreshold = 30;  // degrees between the headings
};

class NearTubeSpawnConfiguration : public engine::DataAsset {
    OBJECT_TYPE(NearTubeSpawnConfiguration, engine::DataAsset)

public:
    bool objectLookAtNextObject = false;  // towards the shortcut's end; else tilted by chance
    float distanceBetweenObjects = 25;
    float yOffset = 5;
    engine::Vector3 spawnPositionOffset{3, 3, 3};  // its length is how far they may stray
    engine::Vector3 spawnRotationOffset{3, 3, 3};  // most degrees of the tilt
};

class NearTubeSpawnManager : public SingletonMB<NearTubeSpawnManager> {
    COMPONENT_TYPE(NearTubeSpawnManager, SingletonMB<NearTubeSpawnManager>)

public:
    struct TubePoint {  // where a tube ends
        engine::Pose place;
        bool isBraid = false;  // a lane that joins others: it counts as a turn, but no shortcut begins or ends there
    };
    struct Shortcut {
        engine::Pose StartPoint, EndPoint;
    };

    void SpawnShortCutsObjects(const AirBoosterConfiguration& config);
    // Of this level.
    const std::vector<engine::Ref<engine::SceneObject>>& SpawnedObjects() const { return _spawnedObjects; }
    void ClearAll();
    void ClearTotalShortcuts() { _totalShortcuts.clear(); }

    static void DetectTurns(std::vector<TubePoint>& points, const NearTubeShortcutConfiguration& config);
    std::vector<Shortcut> FindShortcuts(const std::vector<TubePoint>& points,
                                        const NearTubeShortcutConfiguration& config);

private:
    void SpawnObjectsBetweenPoints(const Shortcut& shortcut, engine::SceneObject& prefab,
                                   const NearTubeSpawnConfiguration& config);

    std::vector<engine::Vector3> _totalShortcuts;  // of the level's shortcuts
    std::vector<engine::Ref<engine::SceneObject>> _spawnedObjects;
};

// On a volume of something placed: takes it away when a slide runs through it. The race world knows that only once it
// runs.
class SpawnTubeOverlapCorrector : public engine::Component {
    COMPONENT_TYPE(SpawnTubeOverlapCorrector, engine::Component)

protected:
    void OnEnable() override;

private:
    void StepStarted();
    int _raceWorldChecksLeft = 0;
};

}  // namespace flumeway
