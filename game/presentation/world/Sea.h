// The sea: a flat disc out to the horizon, finer towards its middle, in the colours of the environment.
#pragma once

#include "engine/scene/SceneObject.h"

namespace flumeway {

// `hole`: round the middle, for what lies deeper. `scale`: of its waves and colours, smaller where it is seen from
// close by.
engine::SceneObject& MakeSea(engine::SceneObject& parent, float hole = 0, float scale = 1);

}  // namespace flumeway
