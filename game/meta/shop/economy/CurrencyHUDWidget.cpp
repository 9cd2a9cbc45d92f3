#include "game/meta/shop/economy/CurrencyHUDWidget.h"

#include "engine/core/Time.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

FIELDS(CurrencyHUDWidget, currencyType, currencyImage, quantityText, addButtonObject)
METHODS(CurrencyHUDWidget, OnAddButtonClicked)

Ref<SceneObject> CurrencyHUDWidget::IconTransform() const { return currencyImage ? &currencyImage->Owner() : nullptr; }
Ref<Button> CurrencyHUDWidget::AddButton() const {
    return addButtonObject ? addButtonObject->GetComponent<Button>() : nullptr;
}
void CurrencyHUDWidget::SetAddButtonObjectActive(bool active) {
    if (addButtonObject) addButtonObject->SetActive(active);
}

void CurrencyHUDWidget::OnStart() {
    CurrencyManager& currencies = *CurrencyManager::Instance();
    ShowBalance(currencies.GetBalance(currencyType));
    currencies.CurrencyBalanceChanged.Add(this, &CurrencyHUDWidget::OnCurrencyBalanceChanged);
}

// A count ends with its object's activity.
void CurrencyHUDWidget::OnEnable() {
    if (const Ref<CurrencyManager> currencies = CurrencyManager::Registered())
        ShowBalance(currencies->GetBalance(currencyType));
}

void CurrencyHUDWidget::ShowBalance(int balance) {
    currentBalance = balance;
    if (quantityText) quantityText->SetText(FormatQuantity(balance));
}

void CurrencyHUDWidget::OnCurrencyBalanceChanged(CurrencyType type, int, Ref<SceneObject> origin) {
    constexpr float UntilIconsArrive = 1.15f;
    if (type != currencyType) return;
    if (counting.IsRunning()) {
        StopRoutine(counting);
        ShowBalance(increaseQuantityTargetBalance);
    }
    const int balance = CurrencyManager::Instance()->GetBalance(currencyType);
    if (balance < currentBalance || !Owner().IsActiveInTree()) return ShowBalance(balance);
    increaseQuantityTargetBalance = balance;
    counting = StartRoutine(CountTo(balance, origin ? UntilIconsArrive : 0));
}

// Each frame starts from what it shows, so the count slows down towards its end. Pauses don't hold it.
Routine CurrencyHUDWidget::CountTo(int target, float delay) {
    constexpr float Duration = 1;
    if (delay > 0) co_await UnscaledSeconds(double(delay));
    for (float elapsed = 0; elapsed < Duration; elapsed += Time::UnscaledDelta()) {
        const double way = double(target) - currentBalance;
        ShowBalance(int(std::nearbyint(currentBalance + way * double(elapsed / Duration))));
        co_await NextFrame();
    }
    ShowBalance(target);
}

void CurrencyHUDWidget::OnAddButtonClicked() {
    NavigationBar::Instance()->OpenTab<IAPShopScreen>();
    if (const Ref<IAPShopScreen> shop = IAPShopScreen::Loaded()) shop->Focus(currencyType);
}

}  // namespace flumeway
