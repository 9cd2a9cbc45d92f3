// Blades that turn across the slide.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

namespace flumeway {

class MovingObstacleConfiguration : public engine::DataAsset {
    OBJECT_TYPE(MovingObstacleConfiguration, engine::DataAsset)

public:
    std::vector<engine::Ref<engine::SceneObject>> obstaclePrefabs;
    int _spawnChance = 5;      // in eleven, one more
    float _rotationSpeed = 1;  // turns in the blades' own duration

    engine::Ref<engine::SceneObject> GetObstaclePrefab() const;
    int GetRotationDirection();  // 1 and -1 by turns, as long as the program runs

private:
    int direction = 1;
};

class MovingObstacleBlades : public engine::Component {
    COMPONENT_TYPE(MovingObstacleBlades, engine::Component)

public:
    void Initialize(float rotationSpeed);
};

}  // namespace flumeway
