// What the player has earned or paid for, but not received yet: rewards are credited while they are shown, and a show
// can be skipped, or the game can end in it.
//
//     currencies->RemoveBalance(CurrencyType::Gems, price, placement);         // in one call chain, and so
//     const int entry = OwedRewards::Owe(CurrencyType::Coins, 500, placement);  // stored together or not at all
//     ... when the coins have flown in:
//     OwedRewards::Credit(entry, icon);
//
// What is left is credited quietly when the main menu opens. A show that comes later changes nothing then.
#pragma once

#include "game/foundation/CurrencyType.h"
#include "game/services/Transactions.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

struct OwedReward {
    std::string kind;  // a currency's name, or what another room has added
    std::string id;    // of a card, for instance
    int amount = 1;
    std::string placement;  // for analytics
    int entry = 0;          // set by the ledger
    static const engine::FieldTable& Fields();
};

class OwedRewards {
public:
    using Origin = engine::Ref<engine::SceneObject>;  // where on screen it comes from, or none
    // Gives the reward to the player, in this call. False: it cannot be given now and stays owed. That is asked first,
    // so an exception comes too late to take the reward back.
    using Give = std::function<bool(const OwedReward& reward, Origin origin)>;

    static void AddKind(std::string kind, Give give);  // currencies are known

    static int Owe(OwedReward reward);  // the entry's number
    static int Owe(CurrencyType type, int amount, TransactionPlacement placement);
    static bool Credit(int entry, Origin origin = nullptr);  // false: it was credited before, or cannot be now
    static bool Withdraw(int entry);  // something else takes its place; false: it is not owed any more
    static void CreditAll();
    static std::vector<OwedReward> All();
};

}  // namespace flumeway
