// A partner's offer, shown over the main menu.
#pragma once

namespace flumeway {

class GooglePromotionController {
public:
    void TryShow();
    void CancelPendingShow();
    void HideBanner();
    void HandleApplicationResumed();
};

}  // namespace flumeway
