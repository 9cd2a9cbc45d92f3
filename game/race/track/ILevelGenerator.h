// Whoever builds the level of the current mode. Its properties may be read at any time, also while a level is still
// being built: Tubes then holds what stands so far, and FinishTube is none.
#pragma once

#include "engine/core/Maths.h"
#include "engine/core/Object.h"

#include <list>
#include <vector>

namespace engine {
class SceneObject;
}

namespace flumeway {

class PathFollower;
class TubeSceneController;

// Tubes in riding order. Builders keep places in it while others add, replace and remove tubes.
using TubeList = std::list<engine::Ref<TubeSceneController>>;

// How riders boost in this level.
struct LevelSetting {
    engine::Curve AccelerationCurve;  // of the speed that is added, over the duration
    float MaxAcceleration = 0;
    float AccelerationDuration = 0;  // seconds
};

class ILevelGenerator {
public:
    virtual ~ILevelGenerator() = default;
    virtual const TubeList& Tubes() const = 0;                 // the main track
    virtual const std::vector<int>& CurrentScene() const = 0;  // the templates it was chosen from, by index
    virtual float SpawnedSceneLength() const = 0;              // of the main track, with what lanes add
    virtual void OnRaceStart(int raceNum) = 0;                 // the intro begins
    virtual void Generate() = 0;
    virtual void Clear() = 0;
    virtual engine::SceneObject& Transform() = 0;  // the parent of everything that it places
    virtual engine::Ref<TubeSceneController> StartingTube() const = 0;
    virtual engine::Ref<TubeSceneController> FinishTube() const = 0;
};

class ILevelSettingProvider {
public:
    virtual ~ILevelSettingProvider() = default;
    virtual const LevelSetting& GetLevelSetting() const = 0;
};

class IPathFallowListener {
public:
    virtual ~IPathFallowListener() = default;
    virtual void AddFollower(engine::Ref<PathFollower> follower) = 0;
    virtual void RemoveFollower(engine::Ref<PathFollower> follower) = 0;
};

}  // namespace flumeway
