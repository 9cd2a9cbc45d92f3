// Frees the meshes that were built for tubes during play, when the tubes go or are used again.
#pragma once

#include "engine/scene/SceneObject.h"

namespace flumeway {

struct RuntimeMeshCleanup {
    static void ReleaseTubeMeshes(engine::Ref<engine::SceneObject> root);  // of all below it; nothing for none
};

}  // namespace flumeway
