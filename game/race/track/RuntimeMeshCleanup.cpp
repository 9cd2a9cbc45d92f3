#include "game/race/track/RuntimeMeshCleanup.h"

#include "engine/core/Log.h"

namespace flumeway {

void RuntimeMeshCleanup::ReleaseTubeMeshes(engine::Ref<engine::SceneObject>) { NOT_BUILT_YET(); }
void RuntimeMeshCleanup::ReleaseOrphanRuntimeMeshes(engine::Ref<engine::SceneObject>) { NOT_BUILT_YET(); }

}  // namespace flumeway
