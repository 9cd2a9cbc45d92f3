// The stored balances, and the ways in which something can be paid.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

enum class CurrencyType {
    None = 0,
    Coins = 1,
    Gems = 2,
    UnusedSlot3 = 3,
    IAP = 4,   // a purchase in the store
    Time = 5,  // free once a waiting time has passed
    RV = 6,    // a rewarded video
    XP = 7,
    SlingshotTicket = 8,
    SlingCoin = 9,
};
ENUM_NAMES(CurrencyType, None, Coins, Gems, UnusedSlot3, IAP, Time, RV, XP, SlingshotTicket, SlingCoin)

}  // namespace flumeway
