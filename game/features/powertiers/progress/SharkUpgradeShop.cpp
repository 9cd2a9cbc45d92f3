/*
 * Sells shark upgrades for coins or for a watched video. Either way the progress raises the level
 * in the record first, and OnBought then saves and reports it. Coins are taken between the two, so
 * that the save comes after the payment.
 */
#include "game/features/powertiers/progress/SharkUpgradeShop.h"

#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

int SharkUpgradeShop::Coins() { return PowerLevelShop::GetBalance(CurrencyType::Coins); }
bool SharkUpgradeShop::IsAdAvailable() { return TolvexBrume::IsRewardedVideoAvailable(); }
bool SharkUpgradeShop::IsRvWhenShort() { return PowerUpsManager::Config().SwitchToRVWhenNotEnoughCurrency; }
// Comes by value, yet its Data is a reference, so a purchase on this temporary reaches the record.
SharkUpgradeProgress SharkUpgradeShop::Progress() const { return _runtime.SharkUpgrades(); }

bool SharkUpgradeShop::ShowBadge() const {
    const SharkUpgradeProgress progress = Progress();
    for (const SharkUpgradeType type : {SharkUpgradeType::Speed, SharkUpgradeType::Duration, SharkUpgradeType::Charge})
        if (progress.CanBuyWithCoins(type, Coins())) return true;
    return false;
}

bool SharkUpgradeShop::TryBuyWithCoins(SharkUpgradeType type) {
    int price = 0;
    // The price comes back from the purchase itself, because asking afterwards would give that of
    // the next step.
    if (!Progress().TryBuyWithCoins(type, Coins(), price)) return false;
    if (price > 0)
        CurrencyManager::Instance()->RemoveBalance(CurrencyType::Coins, price, TransactionPlacement::shark_upgrade);
    OnBought(type, CoinsPayMethod);
    return true;
}

bool SharkUpgradeShop::TryWatchRv(SharkUpgradeType type, std::function<void(bool)> done) {
    // Refuses at the maximum alone; whether the player is short of coins is not asked here.
    if (Progress().IsMaxLevel(type)) return false;
    const auto watched = [runtime = Ref(&_runtime), type, done](bool isEarned) {
        // TryBuyWithRv tests the maximum again, since the level can have changed while the video
        // ran. If it has reached the top, `done` hears false although the video was earned.
        const bool isBought = isEarned && runtime && runtime->SharkUpgrades().TryBuyWithRv(type);
        // Goes through the runtime just tested, not through this shop, which the callback does not
        // hold.
        if (isBought) runtime->SharkShop().OnBought(type, RvPayMethod);
        if (done) done(isBought);
    };
    return AdsController::Instance()->ShowRewarded(watched, RvPlacement);
}

void SharkUpgradeShop::OnBought(SharkUpgradeType type, std::string_view payMethod) {
    _runtime.SavePurchase();
    // Read after the purchase, so the new level is reported.
    AnalyticsController::SharkUpgradeBought(type, GetLevel(type), payMethod,
                                            DataManager::GetRaceSettings().RaceNum + 1);
    // The total is 1 right after the first upgrade of any type, which makes that purchase the
    // first.
    PowerLevelShop::ReportMissions(Progress().TotalUpgrades() == 1);
}

}  // namespace flumeway
