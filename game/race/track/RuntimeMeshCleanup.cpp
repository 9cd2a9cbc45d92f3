/*
 * Walks all slide generators below a root, inactive ones too, and has each let go of its meshes.
 */
#include "game/race/track/RuntimeMeshCleanup.h"

#include "engine/space/SlideGenerator.h"

namespace flumeway {

using namespace engine;

void RuntimeMeshCleanup::ReleaseTubeMeshes(Ref<SceneObject> root) {
    if (!root) return;
    for (const Ref<SlideGenerator>& generator : root->FindAllBelow<SlideGenerator>(true)) generator->ReleaseMeshes();
}

}  // namespace flumeway
