// Whoever builds the level of the current mode. Its properties may be read at any time, also while a
// level is still being built.
#pragma once

#include "engine/core/Object.h"

#include <vector>

namespace flumeway {

class TubeSceneController;
using TubeList = std::vector<engine::Ref<TubeSceneController>>;

class ILevelGenerator {
public:
    virtual ~ILevelGenerator() = default;
    virtual const TubeList& Tubes() const = 0;  // the main track, in riding order
    virtual engine::Ref<TubeSceneController> FinishTube() const = 0;  // none until it is placed
};

}  // namespace flumeway
