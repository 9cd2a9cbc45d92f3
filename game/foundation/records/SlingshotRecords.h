// The slingshot mode and its dated event.
#pragma once

#include "game/foundation/Feature.h"

namespace flumeway {

struct SlingshotRemoteConfig : FeatureRecord<SlingshotRemoteConfig> {
    SlingshotRemoteConfig();

    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    bool ShowAfterCup = true;
    int MinLevelToShowAfterCup = 3;
    int TicketsAmountForRv = 2;
    bool FsAfterNext = false;
    int FsAfterXJumps = 0;          // 0: never
    int FsAfterXJumpsCooldown = 0;  // seconds
    int MaxNumberOfTickets = 10;
    int TicketsAutoAdded = 1;
    int TicketRefreshTimerMinutes = 60;
    int LastReachablePoolLevel = 14;  // 0: there is no end game
    bool HasNewSlingshotFtue = false;
    int SlingshotEventCooldownHours = 72;
    bool SlingshotNewCurrencyActive = false;
    std::string SlingshotPoolRewardsJson;
    float SlingshotNewBestBonusMultiplier = 1;
    bool EnableRVUpgradeButton = false;
    static const engine::FieldTable& Fields();
};

// Two windows of days, "dd/MM/yyyy", first and last day included; the first window is looked at first.
struct SlingshotEventRemoteConfig : FeatureRecord<SlingshotEventRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    std::string StartDate = "01/11/2026";
    std::string EndDate = "30/11/2026";
    std::string RewardSkinId = "character_39";
    std::string TitleTranslationKey = "SLINGSHOT_WINTER_EVENT_TITLE";
    std::string StartDate2 = "01/12/2026";
    std::string EndDate2 = "31/12/2026";
    std::string RewardSkinId2 = "character_40";
    std::string Title2TranslationKey = "SLINGSHOT_WINTER_EVENT_TITLE";
    bool ShowEndOfEventPopup = true;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
