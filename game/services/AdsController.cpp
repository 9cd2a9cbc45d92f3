#include "game/services/AdsController.h"

namespace flumeway {

FIELDS(AdsController)
FIELDS(AudioAdsPositionController, rectTransform)

void AdsController::ShowInterstitial(std::optional<int>, std::function<void()> onComplete, bool, std::string_view, InterstitialCategory) {
    NOT_BUILT_YET();
    if (onComplete) onComplete();
}
bool AdsController::ShowRewarded(std::function<void(bool)>, std::string_view, bool) {
    NOT_BUILT_YET();
    return false;
}
bool AdsController::IsAdShowPending() const { return false; }
bool AdsController::IsRvInFlightProtectionEnabled() const { return false; }

}  // namespace flumeway
