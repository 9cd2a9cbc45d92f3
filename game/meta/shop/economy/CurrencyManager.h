// The player's balances. Every change names where it happened, for analytics, and is told to all that show balances:
//
//     CurrencyManager::Instance()->AddBalance(CurrencyType::Coins, 50, TransactionPlacement::level_end, coinIcon);
//     CurrencyManager::Instance()->CurrencyBalanceChanged.Add(this, &CurrencyHUD::OnBalanceChanged);
//
// Types without a stored balance are logged and change nothing.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/CurrencyType.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/services/Transactions.h"

namespace engine {
class Sprite;
}

namespace flumeway {

// One stored balance. Changes made here are told to nobody: CurrencyManager::RefreshBalance follows them.
class Currency {
public:
    Currency(flumeway::CurrencyType type, int defaultBalance);
    CurrencyType GetCurrencyType() const { return type; }
    const PlayerPrefsInt& Balance() const { return balance; }

    int GetBalance() const { return balance.Value(); }
    void AddBalance(int quantity);
    void RemoveBalance(int quantity);  // never below 0
    void SetBalance(int quantity) { balance.SetValue(quantity); }
    void ResetBalance() { SetBalance(0); }

private:
    CurrencyType type;
    PlayerPrefsInt balance;
};

struct CurrencyView {  // how a currency looks in the interface
    CurrencyType Type = CurrencyType::None;
    engine::Ref<engine::Sprite> Icon;
    static const engine::FieldTable& Fields();
};

class CurrencyManager : public SingletonMB<CurrencyManager> {
    COMPONENT_TYPE(CurrencyManager, SingletonMB<CurrencyManager>)

public:
    using Transform = engine::Ref<engine::SceneObject>;
    CurrencyManager();

    struct StartingConfig {    // what a new player is given
        std::string _feature;  // type of a feature's record: given only while that is enabled. Empty: always
        int _amount = 0;
        CurrencyType Currency = CurrencyType::None;

        int GetAmount() const;
        static const engine::FieldTable& Fields();
    };

    std::vector<StartingConfig> _startingCurrencies;  // given once, when the game is loaded
    std::vector<CurrencyView> currencyViews;
    // The type, the change (0: only draw again), and where on screen a gain came from, or none.
    engine::Event<CurrencyType, int, Transform> CurrencyBalanceChanged;

    int GetBalance(CurrencyType type);  // 0 for a type without a balance
    int GetBalance(TransactionItem item);
    bool IsEnoughBalance(CurrencyType type, int quantity) { return GetBalance(type) >= quantity; }
    void AddBalance(CurrencyType type, int quantity, TransactionPlacement placement, Transform origin = nullptr);
    void RemoveBalance(CurrencyType type, int quantity, TransactionPlacement placement);
    void SetBalance(CurrencyType type, int quantity, TransactionPlacement placement, Transform origin = nullptr);
    void RefreshBalance(CurrencyType type);  // the balance was changed behind the manager's back

    Currency* GetCurrency(CurrencyType type);              // null for a type without a balance
    const CurrencyView* GetView(CurrencyType type) const;  // null where there is none

    void GiveStartingAmounts();  // once in a player's life, also where earlier starts ended before it
    bool IsInitialCurrencyGiven() const { return startingCurrenciesGiven.Value(); }

    // These throw std::out_of_range for what has no counterpart.
    static TransactionItem CurrencyTypeToTransactionItem(CurrencyType currencyType);
    static CurrencyType TransactionItemToCurrencyType(TransactionItem transactionItem);

protected:
    void OnCreate() override;

private:
    void OnMainMenu();
    void Received(CurrencyType type, int quantity, TransactionPlacement placement, Transform origin);

    std::vector<flumeway::Currency> Currencies;
    PlayerPrefsBool startingCurrenciesGiven{"StartingCurrenciesGiven"};
};

}  // namespace flumeway
