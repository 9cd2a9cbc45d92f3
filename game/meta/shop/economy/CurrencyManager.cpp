#include "game/meta/shop/economy/CurrencyManager.h"

#include "engine/picture/Sprite.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/race/flow/EventBus.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(CurrencyView, Type, Icon)
FIELDS(CurrencyManager::StartingConfig, _feature, _amount, Currency)
FIELDS(CurrencyManager, _startingCurrencies, currencyViews)

namespace {

constexpr std::pair<CurrencyType, TransactionItem> items[] = {
    {CurrencyType::Coins, TransactionItem::coins},
    {CurrencyType::Gems, TransactionItem::gems},
    {CurrencyType::XP, TransactionItem::xp},
    {CurrencyType::SlingshotTicket, TransactionItem::slingshotTickets},
    {CurrencyType::SlingCoin, TransactionItem::slingCoins},
};

int Within(int64_t value) {  // what a balance can hold
    return int(std::clamp<int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

}  // namespace

Currency::Currency(CurrencyType type, int defaultBalance)
    : type(type), balance("Currency_Balance_" + std::string(EnumName(type)), defaultBalance) {}
void Currency::AddBalance(int quantity) { SetBalance(Within(int64_t(GetBalance()) + quantity)); }
void Currency::RemoveBalance(int quantity) {
    const int before = GetBalance();
    SetBalance(before < quantity ? 0 : Within(int64_t(before) - quantity));
}

int CurrencyManager::StartingConfig::GetAmount() const {
    if (_feature.empty()) return _amount;
    const FeatureConfig* const record = FeatureManager::Configuration().GetConfigOfType(_feature);
    if (record) return record->GetIsEnabledValue() ? _amount : 0;
    Log::Error("Didnt find config of type {0}", _feature);
    return 0;
}

CurrencyManager::CurrencyManager() {
    for (const auto& [type, item] : items) Currencies.emplace_back(type, 0);
}

void CurrencyManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    if (const Ref<ABTestLoader> loader = ABTestLoader::Registered())
        loader->OnGameLoaded.Add(this, &CurrencyManager::GiveStartingAmounts);
    EventBus::OnMainMenu.Add(this, &CurrencyManager::OnMainMenu);
}

void CurrencyManager::GiveStartingAmounts() {
    if (IsInitialCurrencyGiven()) return;
    startingCurrenciesGiven.SetValue(true);
    for (const StartingConfig& starting : _startingCurrencies)
        AddBalance(starting.Currency, starting.GetAmount(), TransactionPlacement::Null);
}

void CurrencyManager::OnMainMenu() { OwedRewards::CreditAll(); }

Currency* CurrencyManager::GetCurrency(CurrencyType type) {
    const auto found = std::ranges::find(Currencies, type, &flumeway::Currency::GetCurrencyType);
    if (found != Currencies.end()) return &*found;
    Log::Error("CurrencyManager: CurrencyType {0} is not found", EnumName(type));
    return nullptr;
}

const CurrencyView* CurrencyManager::GetView(CurrencyType type) const {
    const auto found = std::ranges::find(currencyViews, type, &CurrencyView::Type);
    if (found != currencyViews.end()) return &*found;
    Log::Error("CurrencyManager: No currency view found for currency type {0}", EnumName(type));
    return nullptr;
}

int CurrencyManager::GetBalance(CurrencyType type) {
    const Currency* const currency = GetCurrency(type);
    return currency ? currency->GetBalance() : 0;
}
int CurrencyManager::GetBalance(TransactionItem item) { return GetBalance(TransactionItemToCurrencyType(item)); }

void CurrencyManager::AddBalance(CurrencyType type, int quantity, TransactionPlacement placement, Transform origin) {
    Currency* const currency = GetCurrency(type);
    if (!currency) return;
    currency->AddBalance(quantity);
    Received(type, quantity, placement, origin);
}

void CurrencyManager::SetBalance(CurrencyType type, int quantity, TransactionPlacement placement, Transform origin) {
    Currency* const currency = GetCurrency(type);
    if (!currency) return;
    currency->SetBalance(quantity);
    Received(type, quantity, placement, origin);
}

void CurrencyManager::Received(CurrencyType type, int quantity, TransactionPlacement placement, Transform origin) {
    AnalyticsController::TrackCurrencyReceived(CurrencyTypeToTransactionItem(type), quantity, placement);
    CurrencyBalanceChanged.Raise(type, quantity, origin);
    const std::string amount = std::to_string(quantity);
    MissionsReportController::ReportCurrencyMission(type, {{MissionsReportParamType::Amount, amount}});
}

void CurrencyManager::RemoveBalance(CurrencyType type, int quantity, TransactionPlacement placement) {
    Currency* const currency = GetCurrency(type);
    if (!currency) return;
    currency->RemoveBalance(quantity);
    AnalyticsController::TrackCurrencySpent(CurrencyTypeToTransactionItem(type), quantity, placement);
    CurrencyBalanceChanged.Raise(type, -quantity, nullptr);
}

void CurrencyManager::RefreshBalance(CurrencyType type) {
    if (GetCurrency(type)) CurrencyBalanceChanged.Raise(type, 0, nullptr);
}

TransactionItem CurrencyManager::CurrencyTypeToTransactionItem(CurrencyType currencyType) {
    for (const auto& [type, item] : items)
        if (type == currencyType) return item;
    throw std::out_of_range(
        Format("currencyType: CurrencyManager: CurrencyType {0} is not found", EnumName(currencyType)));
}
CurrencyType CurrencyManager::TransactionItemToCurrencyType(TransactionItem transactionItem) {
    for (const auto& [type, item] : items)
        if (item == transactionItem) return type;
    throw std::out_of_range(
        Format("transactionItem: CurrencyManager: TransactionItem {0} is not found", EnumName(transactionItem)));
}

}  // namespace flumeway
