// The one place where the game turns what happens into events for the maker's analytics. An event is sent once the
// change that it tells of is made: most carry the player's balances, equipment and progress along.
#pragma once

#include "engine/data/Json.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/Transactions.h"

namespace flumeway {

class CardData;
class CardPack;
class ChestroomConfig;
class LeaguesStepData;
class MissionsData;
enum class ChestRoomChestRewardType;
enum class EChestRoomClosedBy;
enum class EChestRoomKeysSource;
enum class EChestRoomOpenSource;
enum class MissionsDifficulty;
enum class MissionsRewardType;
enum class PowerCardRarity;
enum class ScreenPlacement;
enum class SharkUpgradeType;

struct AnalyticsController {
    using Text = std::string_view;
    static constexpr AnalyticsProvider Providers[] = {AnalyticsProvider::TolvexAnalytics};  // where its events go

    // Interstitials and rewarded videos by the place where they are shown.
    static constexpr Text BeforeLeaderboard = "before_leaderboard";
    static constexpr Text AfterDeath = "after_death";
    static constexpr Text HombeBUuttoFS = "home_button_fs";
    static constexpr Text SlingshotButtonPressed = "slingshot_button_pressed";
    static constexpr Text Revive = "revive";
    static constexpr Text DoubleCoinLeaderboard = "double_coin_leaderboard";
    static constexpr Text StartBoost = "start_boost";
    static constexpr Text LeaderboardHybridMetaRV = "leaderboard_rv_hybrid_meta";
    static constexpr Text UnlockMission = "unlock_mission";

    // Names of events.
    static constexpr Text CardCollected = "card_collected";
    static constexpr Text CardUpgraded = "card_upgraded";
    static constexpr Text GemReviveShown = "gem_revive_shown";
    static constexpr Text GemReviveUsed = "gem_revive_used";
    static constexpr Text FreeReviveShown = "free_revive_shown";
    static constexpr Text FreeReviveUsed = "free_revive_used";
    static constexpr Text DownhillBraidsBuilt = "downhill_braids_built";
    static constexpr Text LeaguesStepCompleted = "leagues_step_completed";
    static constexpr Text ChestKeySpawned = "chest_key_spawned";
    static constexpr Text ChestKeyCollected = "chest_key_collected";
    static constexpr Text SpecialOfferPromptShown = "special_offer_prompt_shown";
    static constexpr Text SpecialOfferPromptBought = "special_offer_prompt_bought";
    static constexpr Text CardOfferOnCardsScreenClicked = "card_offer_on_cards_screen_clicked";
    static constexpr Text OpenRarityCardPack = "open_rarity_cardpack";
    static constexpr Text StartBoostTouch = "start_boost_touch";
    static constexpr Text FtueJumpDeath = "ftue_jump_death";
    static constexpr Text FtueLevelComplete = "ftue_level_complete";
    static constexpr Text AgeInquiry = "age_inquiry";

    // What most events begin with; a new object each time, to add to.
    static engine::Json GetDefaultContext();
    static engine::Json GetSlingshotDefaultContext(int numAttempts);

    using Values = std::initializer_list<engine::Json::Member>;
    static void Track(Text eventName, Values values = {}, engine::Json context = GetDefaultContext());

    static std::string FormatSeconds(float seconds);        // "12.5"
    static std::string FormatPoints(float points);          // "0.25"
    static std::string FormatTimingSeconds(float seconds);  // "3.00"
    // Kept for callers that trace a race's report: they log nothing.
    static void LogRaceTiming(int /*gameLengthMs*/, const class RaceTimingTracker&) {}
    static void LogIfOverQirContextLimit(Text /*eventName*/, const engine::Json& /*context*/) {}
    static float RoundAnalyticsSeconds(float seconds);  // to hundredths, halves to even

    // For marketing: how much a player has played after one day and after two, and milestones.
    static constexpr int D0_TAGGED_PLAYTIME_THRESHOLD = 19;  // minutes, as the next
    static constexpr int D1_TAGGED_PLAYTIME_THRESHOLD = 27;
    static constexpr int D0_TAGGED_SESSION_THRESHOLD = 4;
    static constexpr int D1_TAGGED_SESSION_THRESHOLD = 6;
    static void TrackD0PlayTime(int playtime);
    static void TrackD1PlayTime(int playtime);
    static void TrackD0SessionCount(int sessionCount);
    static void TrackD1SessionCount(int sessionCount);
    static void TrackD0PlaytimeTaggedUser();
    static void TrackD1PlaytimeTaggedUser();
    static void TrackD0SessionCountTaggedUser();
    static void TrackD1SessionCountTaggedUser();
    static void TrackCupCompleteAdjust(int cupNumber);
    static void TrackReachPoolAdjust(int poolNumber);
    static void SendAdjustEvent(Text adjustCustomEventToken, const engine::Json& customVariables = {});
    static void SendAdjustEvent(Text iosEvent, Text androidEvent,
                                const engine::Json& customVariables);  // sends the second

    // Things that change hands; after the balance has changed.
    static void TrackCurrencyReceived(TransactionItem item, int amount, TransactionPlacement placement,
                                      TransactionSubPlacement subPlacement = TransactionSubPlacement::Null);
    static void TrackCurrencySpent(TransactionItem item, int amount, TransactionPlacement placement,
                                   TransactionSubPlacement subPlacement = TransactionSubPlacement::Null);
    static void OnItemTransaction(ItemTransactionParameters parameters);

    // Races. Indices of races count from 1.
    static void EliminationRaceGameStart();
    static void EliminationRaceGameEnd(bool isQualified);
    static void GameStart();  // the older, shorter record of a start
    static void TrackRenderPerf(int raceNumber);
    static void TrackGemReviveShown();
    static void TrackGemReviveUsed(int totalReviveCount, int gemReviveCount, int gemCost);
    static void TrackFreeReviveShown();
    static void TrackFreeReviveUsed();
    static void SharkModeFinished(float startTime, int kills);
    static void TrackDownhillBraidsBuilt(int designRace, uint32_t designSeed, uint32_t playedSeed, int braidsBuilt,
                                         int partsMissed);
    static void TrackFtueJumpDeath(Text levelId, Text segmentId, int totalTries, int revives, bool isAutomatic,
                                   float timestampSeconds);
    static void TrackFtueLevelComplete(Text levelId, int totalTries, float timestampSeconds, bool levelWon);
    static void TrackStartBoost(bool result);
    static void PlayerStartNullRef(Text refName, bool isDuplicateInstance, bool isFocused, bool hasScoreManager,
                                   bool hasTouchManager, Text loadedScenes);

    // Chest room.
    static void TrackChestRoomKeySpawned(int raceIndex);
    static void TrackChestRoomKeyCollected(int raceIndex);
    static void TrackChestRoomPanelView(EChestRoomOpenSource source, int keysHeld);
    static void TrackChestRoomChestOpened(int pickIndex, ChestRoomChestRewardType rewardType, int rewardValue,
                                          Text productId, const ChestroomConfig& config, int keysRemaining,
                                          bool rvWatched, EChestRoomKeysSource keysSource, int rvRound);
    static void TrackChestRoomKeysRefilled(int rvRound, int keysGranted, int keysBefore, int chestsRemaining);
    static void TrackChestRoomClosed(int picksSpentEntry, int picksSpentRv, int rvRoundsCompleted, int keysRemaining,
                                     int durationMs, EChestRoomClosedBy closedBy);

    // Offers, cards, power-ups.
    static void TrackSpecialOfferPromptShown(int raceIndex);
    static void TrackSpecialOfferPromptBought(int raceIndex);
    static void TrackCardOfferOnCardsScreenClicked(int raceIndex);
    static void CardDealPurchased(Text cardId, int raceIndex);
    static void TrackCardCollected(const CardData& cardData, int cardCount, Text placement);
    static void TrackCardUpgraded(const CardData& cardData);
    static void TrackRarityCardPack(const CardPack& cardPack, const std::vector<const CardData*>& cards,
                                    ScreenPlacement screenPlacement);
    static void TrackVanitySelected(Text vanityType, Text vanityId);
    static void PowerUpUpgradeBought(Text powerUpType, int powerUpLevel);
    static void PowerUpUpgradeBought(Text powerUpType, int powerUpLevel, int raceIndex);
    static void PowerLevelBought(int level, Text cardId, Text payMethod, PowerCardRarity rarity, int raceIndex);
    static void SharkUpgradeBought(SharkUpgradeType type, int level, Text payMethod, int raceIndex);

    // Leagues and missions.
    static void TrackLeaguesStepCompleted(const LeaguesStepData& stepData);
    static void TrackMissionComplete(const MissionsData& missionsData);
    static void TrackMissionsReward(MissionsRewardType missionsRewardType, int amount);
    static void TrackMissionsUnlock(MissionsDifficulty missionsDifficulty, int amount);  // gems
    static void TrackSpecialMissionComplete(const MissionsData& missionsData);
    static void TrackSpecialMissionClaimed(const MissionsData& missionsData);
    static void TrackSpecialMissionsReward(MissionsRewardType missionsRewardType, Text rewardId);

    // Menus.
    static void TrackEventScreenShow(Text screenName, Text source, bool manualOpen);
    static void TrackEventUserEnrolled(Text popupName, bool enrolled);
    static void TrackEventFinished(Text screenName, int starsResult, Text opponentsResults);
    static void TrackAgeEntered(Text ageEntered);
    static void TrackRvMeterMultiplierUsed(int multiplier, int coinsValue);
    static void TrackAvatarChanged();
    static void TrackNavigationTabSelected(Text tabId);
    static void TrackPlayerRatingPopupShown();
    static void TrackPlayerRatingLog(int rating);
    static void TrackPlayerRatingReviewFlow(Text outcome, Text detail, bool storeFallbackOpened);

    // Slingshot mode.
    static void TrackSlingshotGameStart(int slingshotLevel, int numAttempts);
    static void TrackSlingshotGameFinish(int slingshotLevel, int numAttempts, int gameLengthMiliSeconds,
                                         int objectiveReached, int distanceReached, int completionPercentage);
    static void TrackSlingshotButtonPressed(int numAttempts);
    static void TrackSlingshotTryAgain(int numAttempts);
    static void TrackSlingshotEndOfEventPopupShown(int numAttempts, bool hasReward, Text rewardSkinId);
    static void TrackSlingshotEndOfEventPopupContinue(int numAttempts, bool hasReward, Text rewardSkinId);
    static void TrackSlingshotFtueStep(Text step, Text completedVia, int slingshotLevel, int numAttempts);
};

}  // namespace flumeway
