/*
 * Lists the fields of the records that steer the game around the race, and turns the text of the
 * ordered special missions into rows. The defaults stand in the header as member initialisers, and
 * the tables here only name the members. The missions are read late: the first GetOrderedMissions
 * runs ParseOrderedMissions, and later calls hand out the kept list. The list belongs to the
 * record, so a returned reference must not outlive it.
 */
#include "game/foundation/records/MetaRecords.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"

namespace flumeway {

// A new member needs a place in its record's list here as well as in the header. Private members
// such as _orderedMissions stay out, as they are worked out from the text and not read.
FIELDS(HybridMetaRemoteConfiguration, IsEnabled, FirstTimeAppearance, KillCountEnabled, ReviveCountDownDuration,
       RvCardPackCapCount, RvCardCount, ChestRoomEnabled, WorldwideLeaderboardEnabled,
       WorldwideLeaderboardFirstTimeAppearance, DiscordUrl)
FIELDS(GemReviveRemoteConfiguration, IsEnabled, FirstTimeAppearance, BaseGemsCost, GemsCostMultiplier,
       NumberOfReviveUntilCostCap, GemsProductId, ShowCurrencyBar, ReplaceFirstRV)
FIELDS(MissionsRemoteConfiguration, IsEnabled, FirstTimeAppearance, UiFirstTimeAppearance, CountDownDuration,
       CoinsRewardAmount, GemsRewardAmount, CardpackRewardType, CardpackRewardAmount, RewardResetCap, FirstRewardTarget,
       SecondRewardTarget, ThirdRewardTarget, GemsUnlock, GemsUnlockPrice)
FIELDS(SpecialMissionsRemoteConfiguration, IsEnabled, FirstTimeAppearance, EventId, StartDate, UnlockLevel,
       DurationDays, MissionsRequiredForFinalReward, CountDownDuration, GemsUnlock, GemsUnlockPrice, CoinsRewardAmount,
       GemsRewardAmount, GemsFallbackRewardAmount, RewardCardId, StartFomoCharacterAfterEventDurationPercentage,
       FomoBotsNumber, EpicCardPackFallbackAmount, SpecialMissionsInOrder, FirstRewardTarget, SecondRewardTarget,
       ThirdRewardTarget, AutoStartEnabled, AutoStartDay)
FIELDS(SkinMissionsRemoteConfig, IsEnabled, FirstTimeAppearance, SkinMissionsActive, SkinMissionsJson,
       ShopMissionSkinDiscount, ShopMissionsSkinRotationIntervalHours, MainMenuMissionsJson,
       CardPackGuarantedSkinsInOrderJson, CardPackSkinsPoolJson)
FIELDS(LeaguesRemoteConfig, IsEnabled, FirstTimeAppearance, XPRequirementBase, XPRequirementMultiplier, Pattern,
       RewardDefinition, XpRewardDefinition, CardpackRewardType, FasterAnimation, XpOnPowerUp, UiFirstTimeAppearance)
FIELDS(EliminationRaceRemoteConfiguration, IsEnabled, FirstTimeAppearance, PlayerStartAmount, QualifyingSpots,
       ChangeLevelToRound, EnableOnboardingCup, OnboardingPlayerStartAmount, OnboardingQualifyingSpots)
FIELDS(CupRemoteConfiguration, Json)
FIELDS(ProgressionMapRemoteConfig, IsEnabled, FirstTimeAppearance, MaxRaceStarsRewardPerRace, MaxLoseRaceStars,
       CanFallToPreviousArea, AreaPlayersPerRace, ReturnToMenuAfterEachRace, LoopedAreasLevels,
       LoopedQualifyingPositions, ProgressionAreasJson)
FIELDS(SkylineCupRemoteConfig, IsEnabled, FirstTimeAppearance, PinnedSeedsEnabled, CityEnabled, HighTierDetail,
       MidTierDetail, LowTierDetail, CityFogEnabled)
FIELDS(SeasonsRemoteConfig, IsEnabled, BaseSeasonIds, BaseSeasonStarts, EventIds, EventStarts, EventEnds)
FIELDS(CardRemoteConfiguration, CardMaxLevel, BaseCardCountRequirement, CardCountRequirementMultiplier,
       BaseCardUpgradePrice, CardUpgradePriceMultiplier, RarytyDropChances, Json)

struct SpecialMissionsList {
    // Gives the array a name to be read under, so the text is an object with Requirements in it
    // and not a bare array.
    std::vector<SpecialMissionRequirements> Requirements;
    static const engine::FieldTable& Fields();
};
// The row has a table of its own beside the list's, since reading the list goes down into its
// rows.
FIELDS(SpecialMissionRequirements, missionId, goalAmount)
FIELDS(SpecialMissionsList, Requirements)

void SpecialMissionsRemoteConfiguration::ParseOrderedMissions() {
    SpecialMissionsList list;
    try {
        // Empty text is a valid way to have no missions: it skips the reader and logs nothing.
        if (!SpecialMissionsInOrder.empty())
            engine::OverwriteFromJson(list, SpecialMissionsInOrder, "SpecialMissionsInOrder");
    } catch (const engine::JsonError& error) {
        // Only a JsonError is caught, and the method then goes on with what the list holds.
        // Another exception would leave before the flag below is set.
        engine::Log::Warning("Invalid SpecialMissionsInOrder: {0}", error.what());
    }
    // Replaces the old rows instead of adding to them, so a repeated parse makes no duplicates,
    // but pointers to single rows from before no longer hold.
    _orderedMissions = std::move(list.Requirements);
    // Set after empty or broken text too, so a bad text is warned about once and not at each
    // GetOrderedMissions. If the text changes later, ParseOrderedMissions has to be called again.
    _orderedMissionsParsed = true;
}

const std::vector<SpecialMissionRequirements>& SpecialMissionsRemoteConfiguration::GetOrderedMissions() {
    // The check and the parse take no lock, so the first call must not run on two threads at once.
    if (!_orderedMissionsParsed) ParseOrderedMissions();
    return _orderedMissions;
}

}  // namespace flumeway
