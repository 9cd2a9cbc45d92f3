/*
 * Books a run's coins in OwedRewards and later credits that entry; an entry of 0 means that
 * nothing is pending.
 */
#include "game/modes/slingshot/rules/SlingshotRunReward.h"

#include "game/modes/slingshot/SlingshotCurrency.h"

namespace flumeway {

using namespace engine;

void SlingshotRunReward::Owe(int value) {
    amount = value;
    entry = OwedRewards::Owe(SlingshotCurrency::Coins(), amount, TransactionPlacement::slingshot_end);
}

void SlingshotRunReward::Multiply(int multiplier) {
    // The old entry must be withdrawn before the larger one is booked, or both could be paid. If
    // that fails, the amount stays.
    if (IsPending() && multiplier > 1 && OwedRewards::Withdraw(entry)) Owe(amount * multiplier);
}

void SlingshotRunReward::Pay(OwedRewards::Origin origin) {
    // The entry is zeroed before the credit, so a second Pay does nothing.
    if (IsPending()) OwedRewards::Credit(std::exchange(entry, 0), origin);
}

void SlingshotRunReward::PayLateVideo(int surplus) {
    OwedRewards::Credit(OwedRewards::Owe(SlingshotCurrency::Coins(), surplus, TransactionPlacement::slingshot_end));
}

}  // namespace flumeway
