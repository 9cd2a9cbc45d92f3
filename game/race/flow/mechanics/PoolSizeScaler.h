// Makes the finish pool of the first cup larger or smaller, for a test with new players. The island grows round the
// pool's near edge at the height of its water, so that riders land where they always do.
#pragma once

#include "engine/scene/SceneObject.h"

#include <vector>

namespace flumeway {

struct PoolSizeFeature {
    static float GetSizeMultiplier();  // 1: as it is authored
};

class PoolSizeScaler {
public:
    using Object = engine::Ref<engine::SceneObject>;
    static constexpr const char* PoolWaterTag = "poolWater";

    // `anchor` is where the near edge stays, at the water's height.
    void Apply(Object environmentRoot, engine::Vector3 anchor, float multiplier);
    void Reset(Object environmentRoot, engine::Vector3 anchor);

private:
    struct Compensated {  // keeps its size
        Object object;
        engine::Vector3 scale;
    };
    bool Resolve(const Object& root);  // whether it has a pool; measures it at first sight
    void Measure(engine::SceneObject& root);
    void Compensate(const Object& object);

    std::vector<Compensated> _compensated;
    Object _environmentRoot;  // measured last
    engine::Vector3 _baseScale{1, 1, 1};
    float _entryEdgeLocalZ = 0, _waterSurfaceLocalY = 0;
    bool _hasPool = false;
};

}  // namespace flumeway
