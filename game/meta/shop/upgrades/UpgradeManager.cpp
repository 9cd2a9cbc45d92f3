/*
 * Runs the panel that holds the three upgrade buttons: it decides when the panel and each button
 * can be seen, looks up prices and values, and keeps the stored levels and the one video offer in
 * the preferences. The menu event opens the panel and steps the tutorial; the start button hides
 * it and copies the levels for the race. Between those, OnFrame watches the coins and a routine
 * refreshes the buttons each second. Under HybridMeta it hides the panel and disables itself
 * before subscribing to any event.
 */
#include "game/meta/shop/upgrades/UpgradeManager.h"

#include "engine/data/Preferences.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/shop/upgrades/UpgradeButton.h"
#include "game/presentation/effects/CoinAnimator.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(UpgradeInfos, price, value)
FIELDS(UpgradePricesListSO, prices)
FIELDS(UpgradeInfoManager, glidePrices, damagePrices, passiveIncomePrices)
FIELDS(UpgradeManager, killHelperValue, popup, popupButton, tutorialMask, upgradeCanvasGroup, upgradeInfoManager,
       gliderButton, damageButton, passiveIncomeButton, coinAnimator, coinFrom, coinTo, coinAnimationDivide,
       coinAnimationSpeed)

namespace {

using Upgrading = UpgradeManager::UpgradeType;
// The types that have a button. GetCurrentStandartFree looks them up in this order, and
// SaveStandartFree clears exactly these.
constexpr Upgrading OfferedUpgrades[] = {Upgrading::Glide, Upgrading::Damage, Upgrading::PassiveIncome};

std::string StandartFreeKey(Upgrading type) { return "StandartFree" + std::string(EnumName(type)); }

}  // namespace

// Levels count from 1. With three entries, level 3 gives the third and level 4 gives -1 for both
// fields, which is what IsLastLevel looks for.
UpgradeInfos UpgradePricesListSO::GetUpgradeInfosAtIndex(int level) const {
    return level >= 1 && level <= int(prices.size()) ? prices[size_t(level - 1)] : UpgradeInfos::GetNull();
}

// Counts from 0, unlike the method above, and clamps: with three prices, -1 gives the first and 5
// the last. The list must not be empty, or at() throws.
int UpgradePricesListSO::GetPriceAtIndex(int index) const {
    return prices.at(std::min(size_t(std::max(index, 0)), prices.size() - 1)).price;
}

void UpgradeTutorial::Step() const {
    const int races = DataManager::GetRaceSettings().RaceNum;
    if (races < 1 || races > int(popups.size())) return;
    // Closed before the key is tested, so a popup left from the race before goes away even if this
    // one was shown already.
    Close();
    // Race 2 uses "TutorialShow2" and the second popup. UpgradeUIHandler steps through the same
    // keys, so a popup shown by one panel is not shown again by the other.
    const std::string key = "TutorialShow" + std::to_string(races);
    if (Preferences::GetInt(key) == 1) return;
    Preferences::SetInt(key, 1);
    ShowPart(mask, true);
    ShowPart(popups[size_t(races - 1)], true);
}

void UpgradeTutorial::Close() const {
    ShowPart(mask, false);
    ClosePopups();
}

void UpgradeTutorial::ClosePopups() const {
    for (const Ref<SceneObject>& one : popups) ShowPart(one, false);
}

void UpgradeManager::OnCreate() {
    SingletonMB::OnCreate();
    // A duplicate must not subscribe, or each event would be handled twice.
    if (IsDuplicateInstance()) return;
    if (FeatureManager::IsOn(&FeatureConfiguration::HybridMeta)) {
        HideUpgradeCanvas();
        return SetEnabled(false);
    }
    EventBus::OnMainMenuShow.Add(this, &UpgradeManager::ShowUpgradeCanvas);
    EventBus::OnMainMenuShow.Add(this, &UpgradeManager::OpenTutorialForAutoShop);
    EventBus::OnStartButton.Add(this, &UpgradeManager::OnShowcaseShown);
    EventBus::OnFinishJumpStart.AddOwned(this, [this](auto...) { isFinishTube = true; });
    EventBus::OnRaceStart.AddOwned(this, [this] { isFinishTube = false; });
    EventBus::OnSettingPanelEnabled.AddOwned(this, [this](bool isOpen) { ChangeActivityOfCanvasGroup(!isOpen); });
}

void UpgradeManager::OnStart() { StartRoutine(CheckEverySecond()); }

// Catches what no event tells the buttons, above all whether a video is ready. It calls CheckFlow
// directly, past the buttons' own test for being enabled, and needs all three references set.
Routine UpgradeManager::CheckEverySecond() {
    co_await Seconds(1);
    lastMoney = int(DataManager::GetCoins());
    while (true) {
        co_await Seconds(1);
        gliderButton->CheckFlow();
        damageButton->CheckFlow();
        passiveIncomeButton->CheckFlow();
        CheckPopUpRVButtonStatus();
    }
}

void UpgradeManager::OnFrame() {
    const int money = int(DataManager::GetCoins());
    // Raised on any change of the whole coins, spending included, so that the buttons compare
    // their prices again.
    if (std::exchange(lastMoney, money) != money) EventBus::OnMoneyEarned.Raise();
    if (isStart) return;
    const int races = DataManager::GetRaceSettings().RaceNum;
    // One more button appears after each of the first three races, in the order of the tutorial's
    // popups, so a popup points at the button that has just come up.
    ShowPart(gliderButton, races > 0);
    ShowPart(damageButton, races > 1);
    ShowPart(passiveIncomeButton, races > 2);
}

int UpgradeManager::StoredLevel(UpgradeType type) { return Preferences::GetInt(EnumName(type), 1); }

// The price is that of the present level and buys the next one. With entries of price 0, value 10
// and price 50, value 12, level 1 gives 10, 12 and price 0; level 2 gives 12, -1 and price 50, and
// so is the last. Types other than Glide and Damage read the passive income list.
ButtonInfos UpgradeManager::GetButtonInfo(UpgradeType type, int level) const {
    const UpgradeInfoManager& lists = upgradeInfoManager;
    const UpgradePricesListSO& list = *(type == UpgradeType::Glide    ? lists.glidePrices
                                        : type == UpgradeType::Damage ? lists.damagePrices
                                                                      : lists.passiveIncomePrices);
    const UpgradeInfos now = list.GetUpgradeInfosAtIndex(level);
    return {level, now.value, list.GetUpgradeInfosAtIndex(level + 1).value, now.price};
}

UpgradeManager::UpgradeType UpgradeManager::GetCurrentStandartFree() {
    for (const UpgradeType type : OfferedUpgrades)
        if (Preferences::GetInt(StandartFreeKey(type)) == 1) return type;
    return UpgradeType::Null;
}

// Clearing all first keeps at most one offer stored.
void UpgradeManager::SaveStandartFree(UpgradeType type) {
    for (const UpgradeType other : OfferedUpgrades) Preferences::SetInt(StandartFreeKey(other), 0);
    Preferences::SetInt(StandartFreeKey(type), 1);
}

void UpgradeManager::ChangeActivityOfCanvasGroup(bool state) {
    // The object stays active, so its buttons go on working out their state. At alpha 0 it would
    // still catch touches, which is why both input flags go with it.
    upgradeCanvasGroup->interactable = upgradeCanvasGroup->blocksRaycasts = state;
    upgradeCanvasGroup->alpha = state ? 1 : 0;
}

void UpgradeManager::ShowUpgradeCanvas() { ChangeActivityOfCanvasGroup(DataManager::GetRaceSettings().RaceNum >= 1); }

void UpgradeManager::OnShowcaseShown() {
    HideUpgradeCanvas();
    isStart = true;
    // Copied so that a race has fixed levels to read, whatever the preferences hold later.
    glideLevel = StoredLevel(UpgradeType::Glide);
    damageLevel = StoredLevel(UpgradeType::Damage);
    passiveIncomeLevel = StoredLevel(UpgradeType::PassiveIncome);
}

UpgradeTutorial UpgradeManager::Tutorial() const {
    // Step picks by the number of races, so this order has to match the order in which OnFrame
    // reveals the buttons.
    return {tutorialMask, {gliderButton->popup, damageButton->popup, passiveIncomeButton->popup}};
}

void UpgradeManager::OpenTutorialForAutoShop() {
    ChangeActivityOfCanvasGroup(true);
    isStart = false;
    Tutorial().Step();
}

void UpgradeManager::CheckPopUpRVButtonStatus() {
    if (popup && popup->IsActiveInTree()) ShowPart(popupButton, TolvexBrume::IsRewardedVideoAvailable());
}

void UpgradeManager::AnimateCoin(int amount) {
    constexpr int Fewest = 5, Most = 250;
    // With a divide of 10, 300 coins fly as 30 pictures, 20 as the fewest, 5, and 5000 as the
    // most, 250. A divide of 0 is taken as 1.
    coinAnimator->Animate(std::clamp(amount / std::max(1, coinAnimationDivide), Fewest, Most), coinFrom, coinTo);
    coinAmount = amount;
}

void UpgradeManager::StartAnimate() { StartRoutine(PayInSteps(coinAmount)); }

Routine UpgradeManager::PayInSteps(int amount) {
    constexpr int Step = 10;
    for (int64_t paid = 0; paid <= amount; paid += Step) {
        DataManager::AddCoins(Step);
        co_await Seconds(coinAnimationSpeed);
    }
}

}  // namespace flumeway
