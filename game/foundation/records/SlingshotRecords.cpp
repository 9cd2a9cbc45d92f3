#include "game/foundation/records/SlingshotRecords.h"

#include "engine/core/Format.h"

namespace flumeway {

FIELDS(SlingshotRemoteConfig, IsEnabled, FirstTimeAppearance, ShowAfterCup, MinLevelToShowAfterCup, TicketsAmountForRv,
       FsAfterNext, FsAfterXJumps, FsAfterXJumpsCooldown, MaxNumberOfTickets, TicketsAutoAdded,
       TicketRefreshTimerMinutes, LastReachablePoolLevel, HasNewSlingshotFtue, SlingshotEventCooldownHours,
       SlingshotNewCurrencyActive, SlingshotPoolRewardsJson, SlingshotNewBestBonusMultiplier, EnableRVUpgradeButton)
FIELDS(SlingshotEventRemoteConfig, IsEnabled, FirstTimeAppearance, StartDate, EndDate, RewardSkinId,
       TitleTranslationKey, StartDate2, EndDate2, RewardSkinId2, Title2TranslationKey, ShowEndOfEventPopup)

namespace {

std::string DefaultPoolRewards() {
    constexpr int coinsOfSlingshot[] = {2000, 11000, 37000, 75000};  // the last one for later pools too
    constexpr int pools = 14;
    engine::Json list = engine::Json::Array();
    const auto reward = [](const char* type, int amount) {
        return engine::Json::Object({{"_rewardType", type}, {"_rewardAmount", amount}});
    };
    for (int pool = 1; pool <= pools; ++pool) {
        engine::Json rewards = engine::Json::Array({reward("coins", 700 + 100 * pool), reward("slingshotticket", 6)});
        if (pool < pools) rewards.Add(reward("slingcoin", coinsOfSlingshot[std::min(pool, 4) - 1]));
        list.Add(engine::Json::Object({{"_poolNumber", pool}, {"_rewards", rewards}}));
    }
    return engine::Json::Object({{"SlingshotPoolsRewards", list}}).ToText();
}

}  // namespace

SlingshotRemoteConfig::SlingshotRemoteConfig() {
    static const std::string rewards = DefaultPoolRewards();
    SlingshotPoolRewardsJson = rewards;
}

}  // namespace flumeway
