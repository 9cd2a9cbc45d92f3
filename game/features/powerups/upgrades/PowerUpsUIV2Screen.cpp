/*
 * Runs the upgrade tab, either by handing its area to a panel or by filling it with slots and
 * selling random upgrades. A purchase goes from the click through payment or video to Upgrade,
 * which stores the result before ShowPurchase plays the roulette and UpgradeWidgetSequence the
 * celebration. isShowingPurchase holds back refreshes and further clicks until the last toast is
 * done, and then OnUpgradeToasterAnimationDone clears it and gives back the bars and the button.
 * Upgrades that come from elsewhere enter at UpgradeWidgetSequence and skip the roulette.
 */
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"

#include "engine/core/Random.h"
#include "engine/interface/ShineEffect.h"
#include "engine/picture/ParticleSystem.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powertiers/ui/PowerLevelPanel.h"
#include "game/features/powertiers/ui/SharkUpgradePanel.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/interface/InterfaceComponents.h"
#include "game/foundation/interface/InterfaceHelpers.h"
#include "game/foundation/motion/Vibration.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/services/AdsController.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/widgets/RisingToast.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpsUIV2Screen, widgetsParent, widgetPrefab, upgradeButton, rvUpgradeButton, upgradeButtonGrayscale,
       upgradeButtonCostText, upgradeButtonCurrencyIcon, upgradeNotificationObject, upgradeFXParticleSystem,
       cantBuyToaster, upgradeToaster, descriptionToaster, powerLevelPanelPrefab, sharkUpgradePanelPrefab,
       backgroundGradient, backgroundPattern)
METHODS(PowerUpsUIV2Screen, OnUpgradeButtonClicked)

bool PowerUpsUIV2Screen::IsTabUnlocked() {
    return PowerUpsManager::Config().IsUiEnabled(FeatureManager::CurrentLevel());
}

void PowerUpsUIV2Screen::OnCreate() {
    UIScreen::OnCreate();
    // The shark panel wins when both features are on. Either panel returns early, so no slots are
    // made and no events are subscribed.
    if (PowerTiersRuntime::IsSharkUpgradesEnabled())
        return CopyOf(*sharkUpgradePanelPrefab, &HidePanelSiblings())
            .DressBackground(backgroundGradient, backgroundPattern);
    if (PowerTiersRuntime::IsPowerLevelEnabled()) return ShowPowerLevelPanel();

    InstantiatePowerUpsWidgets();
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    // Subscribed only after the slots exist, because the handlers work on them.
    powers.AllPowerUpsV2Reset.Add(this, &PowerUpsUIV2Screen::RefreshUpgradeButtonAndNotifications);
    powers.PowerUpV2Upgrade.Add(this, &PowerUpsUIV2Screen::OnPowerUpUpgrade);
    CurrencyManager::Instance()->CurrencyBalanceChanged.Add(this, &PowerUpsUIV2Screen::OnCurrencyBalanceChanged);
}

void PowerUpsUIV2Screen::ShowPowerLevelPanel() { CopyOf(*powerLevelPanelPrefab, &HidePanelSiblings()); }

void PowerUpsUIV2Screen::InstantiatePowerUpsWidgets() {
    // Makes one slot for each catalogue entry, in the same order. ResetForFreeContent pairs them
    // by index.
    for (size_t i = 0; i < PowerUpsManager::Instance()->powerUpsV2Configuration->powerUpSettings.size(); ++i)
        widgets.push_back(&CopyOf(*widgetPrefab, widgetsParent.Get()));
    ResetForFreeContent();
}

void PowerUpsUIV2Screen::OnPowerUpUpgrade(PowerUpType type) {
    // During a purchase the roulette leads to the celebration itself, so the event must not start
    // a second one. The 0 means that no XP is credited here.
    if (!isShowingPurchase) UpgradeWidgetSequence(type, 0);  // it came from elsewhere
}

void PowerUpsUIV2Screen::OnCurrencyBalanceChanged(CurrencyType type, int, Ref<SceneObject>) {
    if (type == PowerUpsManager::UpgradeCurrency()) RefreshUpgradeButtonAndNotifications();
}

// Panels refresh themselves whenever they are shown.
SceneObject& PowerUpsUIV2Screen::HidePanelSiblings() {
    // The siblings are hidden while the argument for CopyOf is evaluated, before the panel exists,
    // so the new panel isn't hidden with them.
    SceneObject& area = *upgradeButton->Owner().Parent();
    for (SceneObject* const sibling : area.Children()) sibling->SetActive(false);
    return area;
}

void PowerUpsUIV2Screen::ResetForFreeContent() {
    const std::vector<PowerUpSettings>& catalogue =
        PowerUpsManager::Instance()->powerUpsV2Configuration->powerUpSettings;
    // Slots are set up again in place and none are created, so this may run repeatedly as long as
    // the catalogue keeps its length.
    for (size_t i = 0; i < widgets.size(); ++i)
        widgets[i]->Initialize(catalogue[i].type, catalogue[i].iconSprite,
                               [this](PowerUpUIV2Widget& slot) { SetDescriptionToasterActive(slot); });
    RefreshUpgradeButtonAndNotifications();
}

void PowerUpsUIV2Screen::SetDescriptionToasterActive(const PowerUpUIV2Widget& slot) {
    descriptionToaster->ShowAt(slot.Owner().Position(),
                               PowerUpsManager::Instance()->GetPowerUpDescription(slot.PowerUp()));
}

void PowerUpsUIV2Screen::PreOpen() {
    // Removes the final frame that an earlier celebration left on its slot.
    for (const Slot& slot : widgets) slot->SetSelectionState(PowerUpUIV2Widget::SelectionState::None, true);
    RefreshUpgradeButtonAndNotifications();
}

void PowerUpsUIV2Screen::OnClosed() {
    UIScreen::OnClosed();
    for (const Ref<RisingToast>& toaster : {cantBuyToaster, upgradeToaster, descriptionToaster}) toaster->Hide();
}

void PowerUpsUIV2Screen::RefreshUpgradeButtonAndNotifications() {
    // A refresh during the show would bring the button back and reveal the new state too early.
    // With a panel there are no slots and nothing to refresh.
    if (widgets.empty() || isShowingPurchase) return;
    const CurrencyType currency = PowerUpsManager::UpgradeCurrency();
    const bool isOffered = !PowerUpsManager::Instance()->AreAllPowerUpsV2MaxedOut();
    const bool canBuy = PowerUpsManager::Instance()->CanBuyUpgrade();
    // The video button is used when video is the currency itself, or when the player can't pay and
    // the configuration allows the switch. At most one of the two buttons is shown.
    const bool asksForVideo =
        currency == CurrencyType::RV || (!canBuy && PowerUpsManager::Config().SwitchToRVWhenNotEnoughCurrency);
    upgradeButton->Owner().SetActive(isOffered && !asksForVideo);
    rvUpgradeButton->Owner().SetActive(isOffered && asksForVideo);
    upgradeNotificationObject->SetActive(canBuy);
    NavigationBar::Instance()->SetNotificationActive<PowerUpsUIV2Screen>(canBuy);
    // Icon, price and shine belong to the currency button, so they are left alone while it is
    // hidden.
    if (!upgradeButton->Owner().IsActive()) return;
    upgradeButtonCurrencyIcon->SetSprite(CurrencyManager::Instance()->GetView(currency)->Icon);
    upgradeButtonCostText->SetText(std::to_string(PowerUpsManager::UpgradeCost()));
    upgradeButton->GetComponent<ShineEffect>()->SetEnabled(canBuy);
    // A grey button is still shown, and a click on it leads to the toast about missing currency.
    if (canBuy) upgradeButtonGrayscale->Revert();
    else upgradeButtonGrayscale->Apply(true);
}

// A purchase.

void PowerUpsUIV2Screen::OnUpgradeButtonClicked() {
    if (isShowingPurchase) return;
    // Payment is tried first. Only when it fails do the two video settings decide between a video
    // and the toast.
    if (PowerUpsManager::TryPayForUpgrade()) return Upgrade();
    if (PowerUpsManager::Config().BuyWithRV || PowerUpsManager::Config().SwitchToRVWhenNotEnoughCurrency) RVBuy();
    else SetCantBuyToasterActive();
}

void PowerUpsUIV2Screen::RVBuy() {
    // The screen may be destroyed before the video ends, so the callback tests its reference
    // before using it.
    const auto watched = [self = Ref(this)](bool success) {
        if (self) self->OnRVWatched(success);
    };
    AdsController::Instance()->ShowRewarded(watched, "powerup_v2_upgrade");
}

void PowerUpsUIV2Screen::OnRVWatched(bool success) {
    if (success) Upgrade();
}

void PowerUpsUIV2Screen::SetCantBuyToasterActive() {
    // Repeated clicks don't restart a toast that is still visible.
    if (cantBuyToaster->IsShown()) return;
    const RectTransform& button = *RectTransform::Of(upgradeButton->Owner());
    // The offset is in the button's own space, so the toast appears one button height above its
    // origin at whatever scale.
    cantBuyToaster->ShowAt(button.Owner().ToWorld({0, button.Height(), 0}),
                           PowerTiersText::GetNotEnough(PowerUpsManager::UpgradeCurrency()));
}

void PowerUpsUIV2Screen::Upgrade() {
    constexpr size_t Highlights = 11;
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    // Set before the level changes, so that events raised on the way neither refresh the button
    // nor start another celebration.
    isShowingPurchase = true;
    std::vector<Slot> roulette(Highlights);
    // The whole roulette is drawn in advance, since its last slot names the power-up passed to the
    // manager below.
    for (Slot& slot : roulette) slot = GetRandomPowerUpWidget();
    // The level is stored here, before anything is shown. The celebration follows the type that is
    // returned.
    const PowerUpType type = powers.UpgradeRandomPowerUpLevel(roulette.back()->PowerUp());
    powers.PowerUpsV2RandomSelectionStart.Raise();
    SetBarsInteractable(false);
    SetUpgradeButtonInactive();
    // The XP amount is settled now but credited only at the end of the celebration.
    ShowPurchase(std::move(roulette), type, PowerUpsManager::OweUpgradeXp());
}

void PowerUpsUIV2Screen::SetUpgradeButtonInactive() {
    // Picks the visible button and captures it, so the callback below hides the same one even if
    // the choice has changed by then.
    const Ref<SceneObject> button = &(upgradeButton->Owner().IsActive() ? upgradeButton : rvUpgradeButton)->Owner();
    // Finishes a growth that is still running, so that two motions don't scale the same button.
    buttonMotion.Complete();
    buttonMotion = PartMotions::Scale(button, 1, 0, 0.1f)
                       .Ease(Ease::OutSine)
                       .OnComplete([=] {
                           // Once hidden, the button returns to full size, so a later showing
                           // without a motion doesn't find it at scale 0.
                           button->SetActive(false);
                           button->SetLocalScale(Vector3::One());
                       })
                       .Start();
}

PowerUpsUIV2Screen::Slot PowerUpsUIV2Screen::GetRandomPowerUpWidget() {
    const int count = int(widgets.size());
    // Draws again until the slot differs from the last one. The test for more than one slot
    // prevents an endless loop when there is only one. The index outlives a purchase, so the next
    // roulette doesn't begin on the slot where this one ended.
    int drawn = Random::Range(0, count);
    while (drawn == previousRandomWidgetIndex && count > 1) drawn = Random::Range(0, count);
    previousRandomWidgetIndex = drawn;
    return widgets[size_t(drawn)];
}

// A task, so that it frees the bars again whatever becomes of the screen meanwhile.
Task<> PowerUpsUIV2Screen::ShowPurchase(std::vector<Slot> roulette, PowerUpType type, int owedXp) {
    using enum PowerUpUIV2Widget::SelectionState;
    constexpr float Slowing = 0.005f, LastSeconds = 0.75f;
    float seconds = 0.05f;
    for (size_t i = 0; i < roulette.size(); ++i) {
        // The first two highlights last 0.05 s. Then each step grows by 0.005 s more than the one
        // before: 0.055, 0.065, 0.08 and so on to 0.23 for the tenth. The eleventh holds for 0.75
        // s, which makes about 1.85 s in all.
        if (i > 1) seconds = i + 1 == roulette.size() ? LastSeconds : seconds + Slowing * float(i - 1);
        roulette[i]->SetSelectionState(Selected, true);
        co_await Seconds(seconds);
        // The screen may be gone after any wait. The bars are shared with other screens and must
        // be freed, while the upgrade itself is already stored.
        if (!IsAlive()) {
            SetBarsInteractable(true);
            co_return;
        }
        roulette[i]->SetSelectionState(None, true);
    }
    UpgradeWidgetSequence(type, owedXp);
}

void PowerUpsUIV2Screen::UpgradeWidgetSequence(PowerUpType type, int owedXp) {
    const auto found = std::ranges::find_if(widgets, [=](const Slot& slot) { return slot->PowerUp() == type; });
    // Without a slot for the type there is nothing to celebrate, so the purchase ends at once and
    // the controls come back.
    if (found == widgets.end()) return OnUpgradeToasterAnimationDone();
    const Slot slot = *found;
    // The slot keeps its old look until this runs, although the new level is already stored. It is
    // captured by value because the sequence outlives this call.
    const auto reveal = [=, this] {
        slot->UnlockPowerUp();
        slot->SetSelectionState(PowerUpUIV2Widget::SelectionState::SelectedFinal, true);
        PlayUpgradeFx(*slot);
    };
    slot->Blink();
    // Counted from the first blink, the slot is revealed at 1 s, its level and bar move at 1.5 s,
    // the toast appears at 2 s and the XP is credited at 2.5 s. Link ties the sequence to this
    // screen.
    Sequence()
        .Interval(1)
        .Call(reveal)
        .Interval(0.5f)
        .Call([=] { slot->RefreshLevelTextAndFillbar(true); })
        .Interval(0.5f)
        .Call([=, this] { SetUpgradeToasterActive(*slot); })
        .Interval(0.5f)
        .Call([=] {
            if (owedXp != 0) OwedRewards::Credit(owedXp, &slot->Owner());
        })
        .Link(*this)
        .Start();
}

void PowerUpsUIV2Screen::PlayUpgradeFx(const PowerUpUIV2Widget& slot) {
    // The effect's object is switched on and moved to the slot before it plays, because one system
    // serves all slots.
    upgradeFXParticleSystem->Owner().SetActive(true);
    upgradeFXParticleSystem->Owner().SetPosition(slot.Owner().Position());
    upgradeFXParticleSystem->Play();
}

std::string PowerUpsUIV2Screen::GetUpgradeToasterLocalizedText(PowerUpType type) {
    const PowerUpsManager& powers = *PowerUpsManager::Instance();
    return PowerUpTextFormatter::UpgradeToaster(powers.GetPowerUpDefinition(type),
                                                powers.GetPowerUpCurrentLevelAddedEffect(type),
                                                powers.GetUpgradeUnitText(type));
}

void PowerUpsUIV2Screen::SetUpgradeToasterActive(const PowerUpUIV2Widget& slot) {
    // The end of this toast, not the end of the sequence, finishes the purchase.
    upgradeToaster->ShowAt(slot.Owner().Position(), GetUpgradeToasterLocalizedText(slot.PowerUp()),
                           [this] { OnUpgradeToasterAnimationDone(); });
    Vibration::BumpScale(&upgradeToaster->text->Owner(), PowerUpUIV2Widget::BUMP_SCALE, 0.2f);
}

void PowerUpsUIV2Screen::OnUpgradeToasterAnimationDone() {
    if (!PowerUpsManager::Registered()) return;  // the game ends
    // Reads and clears the flag in one step. It must be cleared before the refresh, which returns
    // at once while it is set.
    const bool wasBought = std::exchange(isShowingPurchase, false);
    RefreshUpgradeButtonAndNotifications();
    // An upgrade from elsewhere never blocked the bars or shrank the button, so there is nothing
    // to restore.
    if (!wasBought) return;
    SetBarsInteractable(true);
    // Chosen after the refresh, because the purchase may have used up the currency and put the
    // video button in place of the other.
    buttonMotion =
        PartMotions::Scale(&(upgradeButton->Owner().IsActive() ? upgradeButton : rvUpgradeButton)->Owner(), 0, 1, 0.2f)
            .Ease(Ease::OutSine)
            .Start();
}

void PowerUpsUIV2Screen::SetBarsInteractable(bool isInteractable) {
    // Both bars are blocked and freed together, so each path that ends a purchase has to come back
    // here with true.
    NavigationBar::Instance()->SetInteractable(isInteractable);
    CurrencyHUD::Instance()->SetInteractable(isInteractable);
}

}  // namespace flumeway
