#include "game/meta/shop/menu/RewardBubbleController.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(RewardBubbleController)

void RewardBubbleController::TryShow() { NOT_BUILT_YET(); }
void RewardBubbleController::Hide() { NOT_BUILT_YET(); }

}  // namespace flumeway
