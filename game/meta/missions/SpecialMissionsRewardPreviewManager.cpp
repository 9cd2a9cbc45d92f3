/*
 * Defines the singleton component behind the reward preview; it registers no fields.
 */
#include "game/meta/missions/SpecialMissionsRewardPreviewManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SpecialMissionsRewardPreviewManager)

void SpecialMissionsRewardPreviewManager::OnStart() { NOT_BUILT_YET(); }

}  // namespace flumeway
