/*
 * Drives a second set of upgrade buttons, whose levels sit behind IUpgradeSpec. A controller
 * builds its spec when the coins rise above the last sum it noted, then CheckButtonStatus picks
 * between price and video. OnClick pays or shows the video, and both ways end in Perform, which
 * raises the level and tells the subscribed controllers which type it was. UpgradeUIHandler shows
 * the canvas in the menu and hides it when a race starts.
 */
#include "game/meta/shop/upgrades/UpgradeSpecs.h"

#include "engine/data/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AdsController.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(UpgradeSpecPricesList, prices)
FIELDS(UpgradeSpecSettings, rewardedVideoCount)
FIELDS(UpgradeSpecButtonController, popup, upgradeType, settings, priceList, coinText, lvlText, btn, coinImage,
       videoImage_NotEnoughMoney, videoImage_IsSameIndex)
METHODS(UpgradeSpecButtonController, OnClick)
FIELDS(UpgradeUIHandler, tutorialMask, UpgradeCanvas, gliderButton, damageButton, passiveIncomeButton)

namespace {

class StoredUpgradeSpec : public IUpgradeSpec {
public:
    explicit StoredUpgradeSpec(std::string_view key) : key(key) {}
    void UpgradeSpec() override { Preferences::SetInt(key, Preferences::GetInt(key) + 1); }
    int GetUpgradeProgress() const override { return Preferences::GetInt(key); }

private:
    std::string key;
};

class DamageUpgradeSpec final : public StoredUpgradeSpec {
public:
    using StoredUpgradeSpec::StoredUpgradeSpec;
    // Read from the copy that UpgradeManager takes when a race starts, not from the preferences,
    // so the manager's instance must exist.
    int GetUpgradeProgress() const override { return UpgradeManager::Instance()->damageLevel; }
};

}  // namespace

std::unique_ptr<IUpgradeSpec> UpgradeSpecFactory::CreateUpgradeSpec(UpgradeSpecType type) {
    if (type == UpgradeSpecType::Damage) return std::make_unique<DamageUpgradeSpec>(EnumName(type));
    if (type == UpgradeSpecType::Glide || type == UpgradeSpecType::PassiveIncome)
        return std::make_unique<StoredUpgradeSpec>(EnumName(type));
    // Other types have no spec. The controller keeps the null, and CheckButtonStatus and OnClick
    // then do nothing.
    return nullptr;
}

int UpgradeSpecPricesList::GetPriceAtIndex(int index) const {
    // Beyond the list the last price goes on: with five prices, index 7 costs the same as index 4.
    // An empty list throws.
    return prices.at(std::min(size_t(std::max(index, 0)), prices.size() - 1));
}

void UpgradeSpecButtonController::OnCreate() {
    UpgradeSpecEvents::OnUpgradePerformed.Add(this, &UpgradeSpecButtonController::CheckButtonStatus);
}

void UpgradeSpecButtonController::OnFrame() {
    const int money = int(DataManager::GetCoins());
    // Only a rise refreshes the button from here; upgrades reach it through the event.
    if (money <= lastMoney) return;
    lastMoney = money;
    Init();
}

void UpgradeSpecButtonController::Init() {
    upgrade = UpgradeSpecFactory::CreateUpgradeSpec(upgradeType);
    // Passes its own type as the one performed, so a button may offer a video before anything was
    // upgraded.
    CheckButtonStatus(upgradeType);
}

void UpgradeSpecButtonController::CheckButtonStatus(ButtonType performed) {
    if (!upgrade || !IsActiveAndEnabled()) return;
    const UpgradeSpecChecker checker{*upgrade, *priceList, int(DataManager::GetCoins())};
    const int level = upgrade->GetUpgradeProgress();
    const bool hasEnoughMoney = checker.CanUpgrade(), isVideoLevel = settings.IsVideoLevel(level);
    // A video needs three things: this type was the one performed, a video is ready, and either
    // the level is a video level or the coins are short. After another type's upgrade the button
    // therefore falls back to its price.
    isRV = performed == upgradeType && TolvexBrume::IsRewardedVideoAvailable() && (isVideoLevel || !hasEnoughMoney);
    btn->SetInteractable(isRV || hasEnoughMoney);
    coinText->SetText(isRV ? "FREE" : std::to_string(checker.Price()));
    // The stored count starts one lower than the level shown, so 0 reads "LVL 1".
    lvlText->SetText("LVL " + std::to_string(level + 1));
    ShowPart(coinImage, !isRV);
    ShowPart(videoImage_IsSameIndex, isRV && isVideoLevel);
    ShowPart(videoImage_NotEnoughMoney, isRV && !isVideoLevel);
}

void UpgradeSpecButtonController::OnClick() {
    if (!upgrade) return;
    if (isRV) {
        AdsController::Instance()->ShowRewarded(
            [self = Ref<UpgradeSpecButtonController>(this)](bool ok) {
                if (self) self->VideoCallback(ok);
            },
            "upgrade_spec_rv");
        return;
    }
    // Paid before Perform, which raises the count that picks the price.
    DataManager::AddCoins(-priceList->GetPriceAtIndex(upgrade->GetUpgradeProgress()));
    Perform();
    // Lowered to what is left, or later gains would go unnoticed until they passed the old sum.
    // After paying 80 of 100 it is 20, so reaching 50 refreshes the button.
    lastMoney = int(DataManager::GetCoins());
}

void UpgradeSpecButtonController::VideoCallback(bool ok) {
    if (ok) Perform();
}

void UpgradeSpecButtonController::Perform() {
    ShowPart(popup, false);
    if (const Ref<UpgradeUIHandler> handler = Scenes::FindComponent<UpgradeUIHandler>())
        ShowPart(handler->tutorialMask, false);
    // The level goes up before the event, so that listeners read the new one.
    upgrade->UpgradeSpec();
    UpgradeSpecEvents::CallUpgradePerformed(upgradeType);
}

void UpgradeUIHandler::OnCreate() {
    UpgradeCanvas->SetEnabled(false);
    EventBus::OnStartButton.AddOwned(this, [this] { UpgradeCanvas->SetEnabled(false); });
    EventBus::OnMainMenuShow.Add(this, &UpgradeUIHandler::OnMainMenuShow);
}

void UpgradeUIHandler::OnMainMenuShow() {
    UpgradeCanvas->SetEnabled(true);
    // The popups must stand in the order glide, damage, passive income, because Step picks them by
    // the number of races.
    UpgradeTutorial{tutorialMask, {gliderButton->popup, damageButton->popup, passiveIncomeButton->popup}}.Step();
}

}  // namespace flumeway
