#include "game/meta/shop/economy/MoneyControl.h"

#include "game/foundation/Utilities.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"

namespace flumeway {

using namespace engine;

FIELDS(MoneyControl)

void MoneyControl::OnStart() {
    Utilities::Invoke(
        *this, [this] { lastMoney = int(DataManager::GetCoins()); }, 1.0f);
}

void MoneyControl::OnFrame() {
    const int money = int(DataManager::GetCoins());
    if (std::exchange(lastMoney, money) != money) EventBus::OnMoneyEarned.Raise();
}

}  // namespace flumeway
