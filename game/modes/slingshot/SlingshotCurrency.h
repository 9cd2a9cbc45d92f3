// What the slingshot mode is paid in: coins, or coins of its own.
#pragma once

#include "game/foundation/CurrencyType.h"

namespace flumeway {

struct SlingshotCurrency {
    static bool IsNewActive();  // it has coins of its own
    static CurrencyType Coins() { return IsNewActive() ? CurrencyType::SlingCoin : CurrencyType::Coins; }
};

}  // namespace flumeway
