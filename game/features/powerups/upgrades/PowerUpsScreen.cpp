/*
 * Gathers the rows below the screen once at start and keeps the navigation bar's notification and
 * lock in step with them. Row events and coin changes both lead to UpdateNotification, which asks
 * the ladders again instead of tracking changes. Focus and the notification share the search for
 * the first affordable row.
 */
#include "game/features/powerups/upgrades/PowerUpsScreen.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/upgrades/PowerUpWidget.h"
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"
#include "game/foundation/interface/ScrollRectExtensions.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/ui/navigation/NavigationBar.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpsScreen, scrollView)

void PowerUpsScreen::OnStart() {
    UIScreen::OnStart();
    enabledPowerUpWidgets = Owner().FindAllBelow<PowerUpWidget>(true);
    for (const Ref<PowerUpWidget>& widget : enabledPowerUpWidgets) {
        // Either event may change whether something is affordable, so both recompute the
        // notification from scratch.
        widget->UpgradeCanBeBought.Add(this, &PowerUpsScreen::UpdateNotification);
        widget->UpgradeBought.Add(this, &PowerUpsScreen::UpdateNotification);
    }
    CurrencyManager::Instance()->CurrencyBalanceChanged.AddOwned(this,
                                                                 [this](CurrencyType type, int, Ref<SceneObject>) {
                                                                     if (type == CurrencyType::Coins)
                                                                         UpdateNotification();
                                                                 });
    // The level number is ignored, since IsTabUnlocked looks up the current level itself. That
    // lets the same function serve the event and the direct call below.
    const auto updateLock = [](int) {
        NavigationBar::Instance()->SetUnlockedState<PowerUpsScreen>(PowerUpsUIV2Screen::IsTabUnlocked());
    };
    EventBus::OnLevelNumberChanged.AddOwned(this, updateLock);
    // The event reports only later changes, so the present state is applied by hand.
    updateLock(0);
    UpdateNotification();
}

void PowerUpsScreen::OnOpened() {
    UIScreen::OnOpened();
    CameraController::Instance()->SetCameraActive(true);
}

Ref<PowerUpWidget> PowerUpsScreen::GetFirstUpgradablePowerUpWidget() const {
    // The order of the gathered list decides which row wins when several are affordable.
    for (const Ref<PowerUpWidget>& widget : enabledPowerUpWidgets)
        if (widget->Ladder().HasEnoughCoinsToBuyNextUpgrade()) return widget;
    return nullptr;
}

void PowerUpsScreen::UpdateNotification() {
    // Needs an affordable row here and also a power-up in the manager's V2 set that is not yet
    // maxed out.
    NavigationBar::Instance()->SetNotificationActive<PowerUpsScreen>(
        CanUpgradeAnyPowerup() && !PowerUpsManager::Instance()->AreAllPowerUpsV2MaxedOut());
}

void PowerUpsScreen::Focus() {
    // The row is looked up inside the delayed call, so the choice fits the coins at that moment.
    // Without an affordable row the list doesn't scroll.
    After(0, *this, [this] {
        if (const Ref<PowerUpWidget> widget = GetFirstUpgradablePowerUpWidget())
            ScrollRectExtensions::FocusOnItem(scrollView, *RectTransform::Of(widget->Owner()));
    });
}

void PowerUpsScreen::SetS12PowerUpsNewGameObjectActive(bool isActive) {
    // Relies on the enum order: every type from Ghost to Wave is included, and other rows keep
    // their state.
    for (const Ref<PowerUpWidget>& widget : enabledPowerUpWidgets)
        if (widget->powerUpType >= PowerUpType::Ghost && widget->powerUpType <= PowerUpType::Wave)
            widget->SetNewGameObjectActive(isActive);
}

}  // namespace flumeway
