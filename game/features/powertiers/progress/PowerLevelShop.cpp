/*
 * Carries a purchase of a power level from the player's choice to its end. TryBuy finds the card
 * in a fresh offer, lets the progress change the record, takes the coins or gems, and then
 * OnBought saves and reports to analytics and missions. TryWatchRv shows a video first, banks it
 * when it was earned and goes on to the same TryBuy. Prices and unlock levels come from the
 * runtime's config at each call.
 */
#include "game/features/powertiers/progress/PowerLevelShop.h"

#include "engine/core/Static.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/cards/PowerCardRecipes.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

namespace {
// Set with the first warning, so that later calls do not repeat it in the log.
Static<bool> _hasWarnedUnlockLevels;
}  // namespace

PowerLevelPrices PowerLevelShop::Prices() {
    const PowerTiersRemoteConfig& config = PowerTiersRuntime::Config();
    // The result looks into the config's own tables, so the config is taken by reference; with a
    // local copy the spans would dangle.
    return {config.CoinPrices, config.RvCounts, config.GemPrices};
}

PowerTierUnlockLevels PowerLevelShop::UnlockLevels() {
    const int speed = PowerTiersRuntime::Config().SpeedTierFromLevel;
    const int flying = PowerTiersRuntime::Config().FlyingTierFromLevel;
    // The flag is touched only once the levels are found too high, so a good config does not use
    // up the warning.
    if (PowerTierUnlockLevels::IsAboveCatalog(speed, flying) && !std::exchange(*_hasWarnedUnlockLevels, true))
        Log::Warning(
            "[PowerTiers] SpeedTierFromLevel {0} / FlyingTierFromLevel {1} are past the catalogue's {2} / {3}: capped "
            "there.",
            speed, flying, PowerCardRecipes::SpeedTierLevel, PowerCardRecipes::FlyingTierLevel);
    return PowerTierUnlockLevels::Capped(speed, flying);
}

int PowerLevelShop::GetBalance(CurrencyType type) {
    // None stands for videos, which have no balance here: the progress counts them in its bank.
    return type == CurrencyType::None ? 0 : CurrencyManager::Instance()->GetBalance(type);
}

CurrencyType PowerLevelShop::ToBalanceType(PowerCardCurrency currency) {
    return currency == PowerCardCurrency::Coins  ? CurrencyType::Coins
           : currency == PowerCardCurrency::Gems ? CurrencyType::Gems
                                                 : CurrencyType::None;
}

PowerLevelOffer PowerLevelShop::GetOffer() const {
    const PowerLevelProgress& progress = _runtime.Progress();
    return PowerLevelOffer::Compute(progress, GetBalance(CurrencyType::Coins), GetBalance(CurrencyType::Gems), Prices(),
                                    progress.GetOfferedCards(Prices(), _runtime.CatalogData(), UnlockLevels()));
}

bool PowerLevelShop::TryBuy(std::string_view cardId) {
    // The offer is kept through the purchase, because the record moves on to the next level in it
    // and a new offer would hold other cards and prices.
    const PowerLevelOffer offer = GetOffer();
    const PowerOfferedCard* const offered = PowerLevelProgress::TryFind(offer.Cards, cardId);
    if (!offered) return false;
    const CurrencyType type = ToBalanceType(offered->Card.currency);
    if (!_runtime.Progress().TryBuy(cardId, GetBalance(type), Prices(), _runtime.CatalogData(), UnlockLevels()))
        return false;
    // Videos have already left the bank in the progress's TryBuy, and a free card needs no
    // transaction.
    if (offered->Price > 0 && type != CurrencyType::None)
        CurrencyManager::Instance()->RemoveBalance(type, offered->Price, TransactionPlacement::power_level_up);
    OnBought(offered->Card, PowerLevelPayMethods::Get(offered->Card.currency, offered->Price));
    return true;
}

void PowerLevelShop::OnBought(const PowerCard& card, std::string_view payMethod) {
    // Read after the purchase, so this is the level just reached: 1 for the first one bought.
    const int level = _runtime.Progress().Level();
    _runtime.SavePurchase();
    AnalyticsController::PowerLevelBought(level, card.id, payMethod, card.rarity,
                                          DataManager::GetRaceSettings().RaceNum + 1);
    ReportMissions(level == 1);
}

void PowerLevelShop::ReportMissions(bool isFirst) {
    PowerUpsManager& powers = *PowerUpsManager::Instance();
    powers.PowerUpV2Upgrade.Raise(PowerUpType::Shark);
    // A first purchase reports both missions, the unlock and the upgrade.
    if (isFirst) powers.ReportMission(MissionsType::Unlock_Powerup, PowerUpType::Shark);
    powers.ReportMission(MissionsType::Upgrade_Powerup, PowerUpType::Shark);
}

bool PowerLevelShop::TryWatchRv(std::string cardId, std::function<void(bool)> done) {
    // No video is shown when the bank already covers the step or no level is left.
    if (!_runtime.Progress().CanBankRv(Prices())) return false;
    // The answer comes after this call has returned, so the callback owns its card id and tests
    // the runtime before using it.
    const auto watched = [runtime = Ref(&_runtime), cardId, done](bool isEarned) {
        const bool isBanked = isEarned && runtime && runtime->Progress().TryBankRv(Prices());
        // TryBuy saves when it succeeds. When it does not, the banked video must be saved here or
        // it would be lost: at a price of 3, a bank going from 1 to 2 buys nothing yet.
        if (isBanked && !runtime->Shop().TryBuy(cardId)) runtime->SavePurchase();
        // Tells whether the video was banked, even if no card was bought with it.
        if (done) done(isBanked);
    };
    return AdsController::Instance()->ShowRewarded(watched, RvPlacement);
}

}  // namespace flumeway
