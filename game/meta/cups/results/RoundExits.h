// What lies between the end-of-round screen and the road that the player takes. Each stop calls `then` once: when the
// player leaves it, or at once where it is not due or cannot be shown.
#pragma once

#include <functional>

namespace flumeway {

struct RoundExits {
    using Then = std::function<void()>;

    static void ShowInterstitial(bool isQualified, Then then);
    static bool IsInterstitialAfterButtonDue();
    static void TryShowChestRoom(Then then);
    static void TryShowLeaderBoard(Then then);

    // Whole ways, to their end.
    static void GoOnInCup();                                      // after a round that was won
    static void LeaveCup();                                       // after one that was lost
    static void ContinueAfterCupCompleteAds(bool awardCardPack);  // after the last one, or with a new area
};

}  // namespace flumeway
