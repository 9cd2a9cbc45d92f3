// Where a distance lies along a chain of tubes.
#pragma once

#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

struct PathFollowerUtils {
    struct Place {
        engine::Ref<TubeSceneController> tube;  // none beyond the chain
        float distanceBefore = 0;               // the length of the tubes before it; of the whole chain without one
    };
    static Place FindTube(const TubeList& tubes, float distance);
    static Place FindTube(const TubeList& tubes, engine::Ref<TubeSceneController> target);
    static Place FindTube(float distance);  // along the current level's main track
    static Place FindTube(engine::Ref<TubeSceneController> target);
};

}  // namespace flumeway
