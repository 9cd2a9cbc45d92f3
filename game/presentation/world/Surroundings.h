// What lies round a track: the sea with its islands and boats, clouds and balloons. A track comes down from hundreds of
// metres. So that its whole way looks like a ride over toy islands, what stands on the sea grows with its distance from
// the pool: seen from the start, far up, it is as large as seen from the finish.
#pragma once

#include "engine/picture/Environment.h"

namespace flumeway {

class EnvironmentController;
class SceneManager;
class WorldEnvironment;

class Surroundings : public engine::Component {
    COMPONENT_TYPE(Surroundings, engine::Component)

public:
    using Template = engine::Ref<engine::SceneObject>;

    Template startIsland, finishIsland;  // with an EnvironmentController; may be none
    std::vector<Template> islands, boats, clouds, balloons;
    int islandCount = 80, boatCount = 40;

    // A complete track's, as the world has them: a template in content/environments, else the beach. The same track has
    // the same ones each time.
    static engine::Ref<WorldEnvironment> Surround(const SceneManager& track, const std::string& worldId = {});

private:
    struct Spot {
        engine::Vector3 place;
        float radius;
    };
    void Arrange(const SceneManager& track);
    void PlaceIslands(const SceneManager& track);
    void PlaceOnSea(const std::vector<Template>& things, int count, float size);
    void PlaceInSky();
    engine::SceneObject& Put(const Template& thing, engine::Vector3 at, float yaw, float size);
    void PutFar(const std::vector<Template>& kinds, const Template& kind, int order, engine::Vector3 at, float yaw,
                float size);
    bool IsFree(const Spot& spot, float height) const;  // of other things, and of the slide above

    engine::Ref<engine::SceneObject> sea, things;
    engine::Ref<EnvironmentController> start, finish;
    std::vector<engine::Vector3> way;  // of the track, every few metres
    std::vector<Spot> taken;
    engine::Vector3 pool;  // at the sea's height
};

}  // namespace flumeway
