// What a run pays. It stands in the ledger from the end of the run on, and is paid once, however the player goes on.
#pragma once

#include "game/meta/shop/economy/OwedRewards.h"

namespace flumeway {

class SlingshotRunReward {
public:
    void Owe(int amount);
    int Amount() const { return amount; }
    bool IsPending() const { return entry != 0; }
    void Multiply(int multiplier);  // while it is pending
    void Pay(OwedRewards::Origin origin);
    static void PayLateVideo(int surplus);  // that answered when the player had taken the plain coins and gone on

private:
    int amount = 0;
    int entry = 0;
};

}  // namespace flumeway
