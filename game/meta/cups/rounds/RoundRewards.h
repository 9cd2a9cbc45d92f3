// What a round earns: its coins, experience for a place on the podium, and for a won cup more experience, a card pack
// and the next cup. All of it is written into the ledger when the round ends; its screen pays each piece as it shows
// it. Paying twice gives nothing, and a game that ends in between settles the rest at its next launch.
#pragma once

#include "game/meta/shop/economy/OwedRewards.h"

namespace flumeway {

class RoundRewards {
public:
    using Origin = OwedRewards::Origin;

    void Owe(int position, bool winsCup);  // the place counts from 0
    int CountCoins();                      // anew: the dive into the pool still adds to them
    int Coins() const { return coins; }
    int CoinsForVideo(int multiplier) const { return GoldOfRound(multiplier); }

    // Before a video is offered, so that it promises no more than it gives. Coins() is the rest then.
    void PayPickedUpCoins(Origin origin);
    void PayCoins(Origin origin);
    void PayMultipliedCoins(int multiplier, Origin origin);  // in their place, for a video
    static void PayLateVideo(int surplus);  // that answered when the player had taken the plain coins and gone on
    void GiveXPforRank(Origin origin);
    void GiveXPforCupComplete(Origin origin);
    void OpenCardPack(std::function<void()> then);
    void CompleteCup();
    void PayRest();  // coins and experience that no screen came to show

    static void SettleEarlierLaunch();  // before the cup is set back to its first round

private:
    int GoldOfRound(int multiplier = 1) const;

    int place = -1;
    int coins = 0;
    // In the ledger; 0: none.
    int coinsEntry = 0;
    int rankEntry = 0;
    int cupExperienceEntry = 0;
    int packEntry = 0;
    int cupEntry = 0;
};

}  // namespace flumeway
