// The ways from the end-of-round screen to the road that the player takes, and the stops on them. Each stop calls
// `then` once: when the player leaves it, or at once where it is not due or cannot be shown.
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct RoundExits {
    using Then = std::function<void()>;

    static void ShowInterstitial(bool isQualified, Then then);
    static bool IsInterstitialAfterButtonDue();
    static void TryShowChestRoom(Then then);
    static void TryShowLeaderBoard(Then then);

    // Whole ways, to their end.
    static engine::Task<> GoOnInCup();  // after a round that was won
    static void LeaveCup();             // after one that was lost
    static engine::Task<> FinishCupCompleteFlow(bool skipInterstitial, bool awardCardPack);  // or with a new area
};

}  // namespace flumeway
