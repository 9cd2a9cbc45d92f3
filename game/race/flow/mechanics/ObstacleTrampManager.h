// Lines a stretch of track with what riders must avoid, at random gaps. Closed and downward tubes have obstacles of
// their own. All chance comes from the engine's source, so the caller opens a LevelRandom scope.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class MovingObstacleConfiguration;

class ObstacleTrampManager : public SingletonMB<ObstacleTrampManager> {
    COMPONENT_TYPE(ObstacleTrampManager, SingletonMB<ObstacleTrampManager>)

public:
    using Template = engine::Ref<engine::SceneObject>;

    std::vector<Template> LeftObstacles, CenterObstacles, RightObstacles;
    Template JetstreamGO;  // throws riders up
    std::vector<Template> ClosedTubeObstacles;
    engine::Vector2 ObstaclesDeltaDistance{60, 110};  // shortest and longest gap; the first must be above 0
    engine::Ref<MovingObstacleConfiguration> MovingObstacleConfig;

    void Spawn(float startingPosition, const TubeList* lane = nullptr);        // none: the level's track
    int NumberOfObstaclesSpawned() const { return numberOfObstaclesSpawned; }  // by the last Spawn
    void SetObstacleCount(int count) { numberOfObstaclesSpawned = count; }

private:
    using Tube = engine::Ref<TubeSceneController>;
    struct Spot {  // on a tube's spline
        Tube tube;
        float localPercent = 0;
        engine::Pose place;
    };
    static bool FindSpot(float offset, const TubeList* lane, Spot& spot);
    void SpawnObstacles(const Spot& spot);
    void SpawnObstaclesDownward(const Spot& spot);
    Template ChooseObstacle(const TubeSceneController& tube, bool isMovingObstacle);
    Template RandomStaticObstacle() const;
    Template NextClosedTubeObstacle();
    void Sink(engine::SceneObject& obstacle, engine::Vector3 down);

    int numberOfObstaclesSpawned = 0;
    int currentClosedTubeObstacleIndex = -1;
};

}  // namespace flumeway
