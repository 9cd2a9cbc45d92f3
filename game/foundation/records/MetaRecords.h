// What steers the game around the race: cups, worlds, missions, leagues, cards, seasons.
#pragma once

#include "game/foundation/Feature.h"
#include "game/foundation/records/RecordTable.h"

namespace flumeway {

// Always on, whatever its fields say.
struct HybridMetaRemoteConfiguration : FeatureRecord<HybridMetaRemoteConfiguration> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    bool KillCountEnabled = false;
    float ReviveCountDownDuration = 5;  // seconds
    int RvCardPackCapCount = 2;
    int RvCardCount = 2;
    bool ChestRoomEnabled = true;
    bool WorldwideLeaderboardEnabled = true;
    int WorldwideLeaderboardFirstTimeAppearance = 6;
    std::string DiscordUrl = "https://community.flumeway.example/";  // the community button opens it

    bool GetIsEnabledValue() const override { return true; }
    int GetFirstTimeAppearanceValue() const override { return 0; }
    static const engine::FieldTable& Fields();
};

struct GemReviveRemoteConfiguration : FeatureRecord<GemReviveRemoteConfiguration> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    int BaseGemsCost = 3;
    int GemsCostMultiplier = 2;  // for each earlier paid revive
    int NumberOfReviveUntilCostCap = 5;
    std::string GemsProductId = "smallgems";
    bool ShowCurrencyBar = true;
    bool ReplaceFirstRV = false;  // the first revive of a race costs gems too
    static const engine::FieldTable& Fields();
};

struct MissionsRemoteConfiguration : FeatureRecord<MissionsRemoteConfiguration> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 9;
    int UiFirstTimeAppearance = 10;
    int CountDownDuration = 12;  // hours
    int CoinsRewardAmount = 250;
    int GemsRewardAmount = 15;
    std::string CardpackRewardType = "endlevelcardpacks";
    int CardpackRewardAmount = 6;
    int RewardResetCap = 2;
    int FirstRewardTarget = 1;
    int SecondRewardTarget = 3;
    int ThirdRewardTarget = 5;
    bool GemsUnlock = false;
    int GemsUnlockPrice = 15;

    bool IsUiEnabled(int currentLevel) const { return IsEnabled && currentLevel >= UiFirstTimeAppearance; }
    static const engine::FieldTable& Fields();
};

struct SpecialMissionRequirements {
    std::string missionId;
    int goalAmount = 1;
    static const engine::FieldTable& Fields();
};

struct SpecialMissionsRemoteConfiguration : FeatureRecord<SpecialMissionsRemoteConfiguration> {
    static std::string DefaultSpecialMissionsInOrderJson() { return RecordTable("special-missions"); }

    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    std::string EventId;
    std::string StartDate = "20/10/2025";  // dd/MM/yyyy, UTC
    int UnlockLevel = 1;
    int DurationDays = 3;
    int MissionsRequiredForFinalReward = 5;
    int CountDownDuration = 12;  // hours
    bool GemsUnlock = false;
    int GemsUnlockPrice = 15;
    int CoinsRewardAmount = 250;
    int GemsRewardAmount = 15;
    int GemsFallbackRewardAmount = 100;
    std::string RewardCardId = "character_38";
    int StartFomoCharacterAfterEventDurationPercentage = 15;
    int FomoBotsNumber = 5;
    int EpicCardPackFallbackAmount = 3;
    std::string SpecialMissionsInOrder = DefaultSpecialMissionsInOrderJson();
    int FirstRewardTarget = 1;
    int SecondRewardTarget = 3;
    int ThirdRewardTarget = 5;
    bool AutoStartEnabled = false;  // every week on the day below, in place of StartDate
    std::string AutoStartDay = "Tuesday";
    void ParseOrderedMissions();                                          // once, after it was read
    const std::vector<SpecialMissionRequirements>& GetOrderedMissions();  // unchecked; may be empty
    static const engine::FieldTable& Fields();

private:
    std::vector<SpecialMissionRequirements> _orderedMissions;
    bool _orderedMissionsParsed = false;
};

// One row of the table below: how a locked skin can be had. With nothing set, it is found in packs.
struct SkinMission {
    std::string skinId;
    std::string missionId;  // empty: it has no mission
    int missionGoal = 1;
    std::string missionGoalParam;  // a card or a league, where the goal is one
    bool unlockedInEvent = false;
    bool canBePurchased = false;
    int purchaseGemPrice = 0;
    static const engine::FieldTable& Fields();
};

struct MainMenuMission {
    std::string missionId;
    int missionGoal = 0;
    static const engine::FieldTable& Fields();
};

struct SkinMissionsRemoteConfig : FeatureRecord<SkinMissionsRemoteConfig> {
    static std::string DefaultSkinMissionsJson() { return RecordTable("skin-missions"); }

    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    bool SkinMissionsActive = true;
    std::string SkinMissionsJson;      // rows over those of the built-in table
    int ShopMissionSkinDiscount = 30;  // percent
    int ShopMissionsSkinRotationIntervalHours = 24;
    std::string MainMenuMissionsJson = RecordTable("menu-missions");
    std::string CardPackGuarantedSkinsInOrderJson = RecordTable("first-pack-skins");
    std::string CardPackSkinsPoolJson = RecordTable("pack-skins");
    void ParseSkinMissions();  // these two once, after it was read
    void ParseCardPackConfig();
    void EnsureSkinMissionsParsed();
    void EnsureCardPackConfigParsed();
    const std::vector<SkinMission>& GetSkinMissions();
    const SkinMission* GetSkinMission(std::string_view skinId);     // may be null
    int GetSkinMissionShopOrder(std::string_view skinId);           // the largest number where it has none
    const std::vector<std::string>& GetCardPackGuarantedSkinIds();  // packs give these first, in this order
    const std::vector<std::string>& GetCardPackSkinPoolIds();
    const std::vector<MainMenuMission>& GetMainMenuMissions();  // by their goals
    static const engine::FieldTable& Fields();

private:
    std::vector<SkinMission> _skinMissions, _shopOrder;
    std::vector<MainMenuMission> _mainMenuMissions;
    std::vector<std::string> _cardPackGuarantedSkinIds, _cardPackSkinPoolIds;
    bool _skinMissionsParsed = false, _cardPackConfigParsed = false;
};

struct LeaguesRemoteConfig : FeatureRecord<LeaguesRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 6;
    float XPRequirementBase = 150;
    float XPRequirementMultiplier = 1.02f;
    std::vector<int> Pattern{0, 2, 1, 0, 2, 0, 1, 0, 0, 1};
    std::string RewardDefinition = RecordTable("league-rewards");
    std::string XpRewardDefinition;
    std::string CardpackRewardType = "largecardpacks";
    bool FasterAnimation = false;
    bool XpOnPowerUp = true;
    int UiFirstTimeAppearance = 7;

    bool IsUiEnabled(int currentLevel) const { return IsEnabled && currentLevel >= UiFirstTimeAppearance; }
    static const engine::FieldTable& Fields();
};

struct EliminationRaceRemoteConfiguration : FeatureRecord<EliminationRaceRemoteConfiguration> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    int PlayerStartAmount = 32;
    std::vector<int> QualifyingSpots{16, 8, 3};  // by race of a cup
    bool ChangeLevelToRound = true;
    bool EnableOnboardingCup = false;
    int OnboardingPlayerStartAmount = 16;
    std::vector<int> OnboardingQualifyingSpots{12, 6, 3};
    static const engine::FieldTable& Fields();
};

struct CupRemoteConfiguration : FeatureRecord<CupRemoteConfiguration> {  // always on
    std::string Json;                                                    // over the cups' data asset
    static const engine::FieldTable& Fields();
};

struct ProgressionArea;
struct ProgressionAreasList;

struct ProgressionMapRemoteConfig : FeatureRecord<ProgressionMapRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    int MaxRaceStarsRewardPerRace = 15;
    int MaxLoseRaceStars = 10;
    bool CanFallToPreviousArea = true;
    int AreaPlayersPerRace = 32;
    bool ReturnToMenuAfterEachRace = true;
    int LoopedAreasLevels = 3;
    std::vector<int> LoopedQualifyingPositions{3, 3, 3};
    std::string ProgressionAreasJson = RecordTable("map-areas");
    static const engine::FieldTable& Fields();

    const std::vector<ProgressionArea>& GetProgressionAreas() const;  // read from the text at the first call

private:
    mutable std::shared_ptr<ProgressionAreasList> _progressionAreas;
};

struct SkylineCupRemoteConfig : FeatureRecord<SkylineCupRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 1;
    bool PinnedSeedsEnabled = false;
    bool CityEnabled = false;
    int HighTierDetail = 2;
    int MidTierDetail = 2;
    int LowTierDetail = 1;
    bool CityFogEnabled = true;
    static const engine::FieldTable& Fields();
};

struct SeasonsRemoteConfig : FeatureRecord<SeasonsRemoteConfig> {
    static constexpr const char* DefaultSeasonId = "default";

    bool IsEnabled = false;
    // By index: a season and its first day, "MM-dd"; events also have a last day, which belongs to them.
    std::vector<std::string> BaseSeasonIds{"spring", "summer", "autumn", "winter"};
    std::vector<std::string> BaseSeasonStarts{"03-20", "06-21", "09-23", "12-22"};
    std::vector<std::string> EventIds;
    std::vector<std::string> EventStarts;
    std::vector<std::string> EventEnds;
    static const engine::FieldTable& Fields();
};

struct CardRemoteConfiguration : FeatureRecord<CardRemoteConfiguration> {  // always on
    int CardMaxLevel = 15;
    int BaseCardCountRequirement = 1;
    float CardCountRequirementMultiplier = 1.5f;
    int BaseCardUpgradePrice = 300;
    float CardUpgradePriceMultiplier = 1.05f;
    std::vector<float> RarytyDropChances{67, 27, 5, 1};
    std::string Json;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
