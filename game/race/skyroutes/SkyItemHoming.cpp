#include "game/race/skyroutes/SkyItemHoming.h"

#include "engine/core/Log.h"

namespace flumeway {

bool SkyItemHoming::IsReady() { NOT_BUILT_YET(); return false; }
void SkyItemHoming::ChaseAndDestroy(engine::SceneObject& item) { NOT_BUILT_YET(); engine::Destroy(&item); }

}  // namespace flumeway
