#include "game/services/GooglePromotionController.h"

#include "engine/core/Log.h"

namespace flumeway {

void GooglePromotionController::TryShow() { NOT_BUILT_YET(); }
void GooglePromotionController::CancelPendingShow() { NOT_BUILT_YET(); }
void GooglePromotionController::HideBanner() { NOT_BUILT_YET(); }
void GooglePromotionController::HandleApplicationResumed() { NOT_BUILT_YET(); }

}  // namespace flumeway
