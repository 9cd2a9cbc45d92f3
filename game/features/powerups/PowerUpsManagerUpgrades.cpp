// Buying levels, giving them up again, and what missions ask about them.
#include "game/features/powerups/PowerUpsManager.h"

#include "game/features/powerups/upgrades/PowerUpWidget.h"
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"
#include "engine/core/Random.h"
#include "engine/data/Preferences.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

// The list must not be empty, since the index is drawn from its size; callers test for that first.
// The result points into the list and must not outlive it.
template <class T>
const T& AnyOneOf(const std::vector<T>& list) {
    return list[size_t(Random::Range(0, int(list.size())))];
}

}  // namespace

// RV goes before coins, and coins before gems, if several flags are set. Gems are what is left
// when neither flag is.
CurrencyType PowerUpsManager::UpgradeCurrency() {
    return Config().BuyWithRV ? CurrencyType::RV : Config().BuyWithCoins ? CurrencyType::Coins : CurrencyType::Gems;
}

// The price grows with the number of purchases over all power-ups, not with the level of one. With
// a base of 100 and 50 added, the third purchase finds a count of 2 and costs 200.
int PowerUpsManager::GetPowerUpV2UpgradeCostCoins() {
    return Config().CoinsBasePrice + Config().CoinsAddedPrice * Preferences::GetInt(PurchaseCountKey);
}
int PowerUpsManager::GetPowerUpV2UpgradeCostGems() {
    return Config().GemsBasePrice + Config().GemsAddedPrice * Preferences::GetInt(PurchaseCountKey);
}
// Knows nothing of RV, for which it would still give a coin or gem price, so both callers below
// test BuyWithRV before they ask.
int PowerUpsManager::UpgradeCost() {
    return Config().BuyWithCoins ? GetPowerUpV2UpgradeCostCoins() : GetPowerUpV2UpgradeCostGems();
}

bool PowerUpsManager::HasEnoughCurrencyToBuyUpgrade() {
    return Config().BuyWithRV || CurrencyManager::Instance()->IsEnoughBalance(UpgradeCurrency(), UpgradeCost());
}

// False means that nothing was taken, which is also the answer under RV. Call it before
// UpgradePowerUpV2: that raises the purchase count, and the price would already be the next one.
bool PowerUpsManager::TryPayForUpgrade() {
    if (Config().BuyWithRV || !HasEnoughCurrencyToBuyUpgrade()) return false;
    CurrencyManager::Instance()->RemoveBalance(UpgradeCurrency(), UpgradeCost(),
                                               TransactionPlacement::powerup_v2_upgrade);
    return true;
}

// Gives 0 and owes nothing unless the leagues' UI is enabled and their configuration grants XP for
// power-ups.
int PowerUpsManager::OweUpgradeXp() {
    if (!LeaguesManager::IsUiEnabled() || !FeatureManager::Configuration().Leagues.Config().XpOnPowerUp) return 0;
    return OwedRewards::Owe(CurrencyType::XP, LeaguesManager::XpRewards().UpgradePowerup,
                            TransactionPlacement::powerup_upgrade);
}

// Types at their maximum go into neither list. It only appends and never clears, so callers bring
// empty lists and may pass the same one twice.
void PowerUpsManager::GetLockedAndUnlockedUpgradablePowerUps(Types& locked, Types& unlocked) const {
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings) {
        const PowerUpType type = settings.type;
        if (IsRealPowerUp(type) && GetPowerUpV2CurrentLevel(type) < GetPowerUpV2MaxLevel(type))
            (IsPowerUpV2Locked(type) ? locked : unlocked).push_back(type);
    }
}

// One list serves for both locked and unlocked types, as only its emptiness matters.
bool PowerUpsManager::AreAllPowerUpsV2MaxedOut() const {
    Types upgradable;
    GetLockedAndUnlockedUpgradablePowerUps(upgradable, upgradable);
    return upgradable.empty();
}

// The size must be exactly 3. UpgradeRandomPowerUpLevel relies on that when it uses the purchase
// count, 0 to 2, as an index into the same list.
bool PowerUpsManager::AreFirstSecondAndThirdRiggedPowerUpsUpgradable() const {
    const std::vector<int>& order = Config().RiggedUpgradeOrderInPowerUpType;
    return order.size() == 3 && std::ranges::all_of(order, [this](int type) {
               return GetPowerUpV2CurrentLevel(PowerUpType(type)) < GetPowerUpV2MaxLevel(PowerUpType(type));
           });
}

// Neither the excluded type nor the last one, as far as the list allows.
PowerUpType PowerUpsManager::GetRiggedRandomPowerUpType(const Types& types, PowerUpType excluded) const {
    // Works on a copy and drops the excluded type first, so that wish outranks the other. From
    // Freeze and Shock, with Freeze excluded and Shock drawn last time, Freeze goes and Shock is
    // given again, because the last entry is never erased.
    Types wanted = types;
    for (const PowerUpType unwanted : {excluded, previousRandomPowerUpType})
        if (wanted.size() > 1) std::erase(wanted, unwanted);
    return wanted.empty() ? PowerUpType::None : AnyOneOf(wanted);
}

// The first three purchases follow the configured order, and later ones are drawn. The rigged
// branch ignores the excluded type and leaves previousRandomPowerUpType as it was. The count
// itself moves on in UpgradePowerUpV2.
PowerUpType PowerUpsManager::UpgradeRandomPowerUpLevel(PowerUpType excluded) {
    const int purchases = Preferences::GetInt(PurchaseCountKey);
    PowerUpType type = PowerUpType::None;
    // All three are tested each time, so a single one at its maximum ends the fixed order, even if
    // its turn is past. The lower bound keeps a negative saved count from becoming a huge index.
    if (purchases >= 0 && purchases < 3 && AreFirstSecondAndThirdRiggedPowerUpsUpgradable()) {
        type = PowerUpType(Config().RiggedUpgradeOrderInPowerUpType[size_t(purchases)]);
    } else {
        Types locked, unlocked;
        GetLockedAndUnlockedUpgradablePowerUps(locked, unlocked);
        // Chooses between raising an unlocked type and unlocking a new one. The chance counts only
        // when both lists have entries: at 30, a draw of 0.25 gives 25 and improves, while 0.4
        // gives 40 and unlocks. With both lists empty the result is None.
        const bool improves =
            locked.empty() ||
            (!unlocked.empty() && Random::Value() * 100 < Config().ChanceToUpgradeUnlockedPowerUpInPercentage);
        type = previousRandomPowerUpType = GetRiggedRandomPowerUpType(improves ? unlocked : locked, excluded);
    }
    if (type == PowerUpType::None) Log::Error("PowerUpManager: Can't increment power-up of type {0}", EnumName(type));
    else UpgradePowerUpV2(type);
    return type;
}

// The saved key itself tells whether the type is owned. Without it the purchase is an unlock and
// writes level 0, so the first real upgrade writes level 1.
void PowerUpsManager::UpgradePowerUpV2(PowerUpType type) {
    const std::string key = GetPlayerPrefPowerUpKey(type);
    const bool isUnlock = !Preferences::Has(key);
    const int level = isUnlock ? 0 : GetPowerUpV2CurrentLevel(type) + 1;
    // Leaves before anything is saved, so a type at its maximum neither raises the price nor sends
    // an event or a mission report.
    if (level > GetPowerUpV2MaxLevel(type)) return;
    Preferences::SetInt(key, level);
    Preferences::SetInt(PurchaseCountKey, Preferences::GetInt(PurchaseCountKey) + 1);
    // Level and count are both written before the flush, and the event comes after them, so that
    // its listeners read the new values.
    PlayerPrefsFlush::FlushNow();
    PowerUpV2Upgrade.Raise(type);
    AnalyticsController::PowerUpUpgradeBought(EnumName(type), level, DataManager::GetRaceSettings().RaceNum + 1);
    ReportMission(isUnlock ? MissionsType::Unlock_Powerup : MissionsType::Upgrade_Powerup, type);
}

// The count goes back to 0 as well, which brings back the base price and lets the rigged order
// start again.
void PowerUpsManager::ResetAllPowerUpsV2ForFreeContent() {
    for (const PowerUpSettings& settings : powerUpsV2Configuration->powerUpSettings) {
        const PowerUpType type = settings.type;
        if (!IsRealPowerUp(type)) continue;
        // With the gauge test configured, each type's settings decide what stays; otherwise it is
        // these three fixed types.
        const bool stays = IsGaugeAbConfigured() ? IsPowerUpInitiallyUnlocked(settings)
                                                 : type == PowerUpType::Freeze || type == PowerUpType::Shock ||
                                                       type == PowerUpType::Giant;
        // Level 0 is an unlocked power-up at its lowest level. Only deleting the key makes the
        // next purchase an unlock again.
        if (stays) Preferences::SetInt(GetPlayerPrefPowerUpKey(type), 0);
        else Preferences::Delete(GetPlayerPrefPowerUpKey(type));
    }
    Preferences::SetInt(PurchaseCountKey, 0);
    // The screen may not exist. It is told last, when the saved values are already the new ones.
    if (const Ref<PowerUpsUIV2Screen> screen = UIManager::Instance()->GetScreen<PowerUpsUIV2Screen>())
        screen->ResetForFreeContent();
}

// Unlike the reset for free content, this keeps no key at all, so the next purchase of each type
// is an unlock.
void PowerUpsManager::ResetAllPowerUpsV2() {
    Preferences::SetInt(PurchaseCountKey, 0);
    for (const PowerUpType type : RealPowerUpTypes) {
        Preferences::Delete(GetPlayerPrefPowerUpKey(type));
        AllPowerUpsV2Reset.Raise();
    }
}

// Writes the levels directly instead of going through UpgradePowerUpV2, so the purchase count and
// the price stay as they were, and no mission or analytics report is sent.
void PowerUpsManager::MaxOutAllPowerUpsV2() {
    for (const PowerUpType type : RealPowerUpTypes) {
        Preferences::SetInt(GetPlayerPrefPowerUpKey(type), GetPowerUpV2MaxLevel(type));
        PowerUpV2Upgrade.Raise(type);
    }
}

// For missions.

std::string PowerUpsManager::GetRandomUnlockedPowerUpV2Name() {
    const PowerUpType type = PowerTiersRuntime::IsPowerLevelEnabled() ? PowerUpType::Shark : GetRandomPowerUpV2();
    return type == PowerUpType::None ? "" : GetPowerUpName(type);
}

// Locked types count too, since an unlock is also a step up. Without power levels, there must be
// as many upgradable types as upgrades wanted.
std::string PowerUpsManager::GetUpgradablePowerUpV2(int wantedUpgrades, bool isGenericParameter) const {
    if (PowerTiersRuntime::IsPowerLevelEnabled()) return GetPowerUpName(PowerUpType::Shark);
    Types types, unlocked;
    GetLockedAndUnlockedUpgradablePowerUps(types, unlocked);
    types.insert(types.end(), unlocked.begin(), unlocked.end());
    // Asking for at least 1 also keeps an empty list away from AnyOneOf when wantedUpgrades is 0
    // or less.
    if (int(types.size()) < Max(wantedUpgrades, 1)) return Log::Warning("Cannot get random upgradable power-up"), "";
    const PowerUpType type = AnyOneOf(types);
    // For a generic parameter the drawn type must have room for all the upgrades by itself. At
    // level 3 of 5, 2 wanted fit (5 >= 5), but 3 do not (5 >= 6).
    return !isGenericParameter || GetPowerUpV2MaxLevel(type) >= wantedUpgrades + GetPowerUpV2CurrentLevel(type)
               ? GetPowerUpName(type)
               : "";
}

// Erases from a copy, so the registered widgets stay complete.
std::string PowerUpsManager::GetRandomPowerUp() const {
    std::vector<Ref<PowerUpWidget>> widgets = powerUpWidgets;
    std::erase_if(widgets, [](const Ref<PowerUpWidget>& widget) { return widget->Ladder().IsLocked(); });
    if (widgets.empty()) return Log::Warning("Cannot get random locked power-up"), "";
    return AnyOneOf(widgets)->GetPowerUpName();
}

// The same rules as GetUpgradablePowerUpV2, read from the widgets' ladders instead of the saved
// levels.
std::string PowerUpsManager::GetUpgradablePowerUp(int wantedUpgrades, bool isGenericParameter) const {
    std::vector<Ref<PowerUpWidget>> widgets = powerUpWidgets;
    std::erase_if(widgets, [](const Ref<PowerUpWidget>& widget) { return widget->Ladder().IsMaxedOut(); });
    if (int(widgets.size()) < Max(wantedUpgrades, 1)) return Log::Warning("Cannot get random upgradable power-up"), "";
    const PowerUpWidget& widget = *AnyOneOf(widgets);
    return !isGenericParameter || widget.Ladder().GetMaxLevel() >= wantedUpgrades + widget.Ladder().GetCurrentLevel()
               ? widget.GetPowerUpName()
               : "";
}

// The older page's widgets.

void PowerUpsManager::RegisterPowerUpWidget(Ref<PowerUpWidget> widget) {
    // The comparison makes the order of the enum matter: a type placed after Giant gets no widget
    // here. Null is refused, and a widget that registers twice is kept once.
    const bool isKept = widget && IsRealPowerUp(widget->powerUpType) && widget->powerUpType <= PowerUpType::Giant;
    if (isKept && std::ranges::count(powerUpWidgets, widget) == 0) powerUpWidgets.push_back(widget);
}

void PowerUpsManager::RefreshAllPowerUpWidgets() {
    for (const Ref<PowerUpWidget>& widget : powerUpWidgets) widget->RefreshWidget();
}

// If two widgets share a type, the one registered first is found.
Ref<PowerUpWidget> PowerUpsManager::GetPowerUpWidget(PowerUpType type) const {
    for (const Ref<PowerUpWidget>& widget : powerUpWidgets)
        if (widget->powerUpType == type) return widget;
    return nullptr;
}

}  // namespace flumeway
