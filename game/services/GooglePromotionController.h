// The main menu's way to a partner's offer. There is no partner, so no banner is ever pending or shown.
#pragma once

namespace flumeway {

class GooglePromotionController {
public:
    void TryShow() {}
    void CancelPendingShow() {}
    void HideBanner() {}
    void HandleApplicationResumed() {}
};

}  // namespace flumeway
