// The two records of every race, and the events on its way.
#include "engine/core/FormatCulture.h"

#include "engine/data/JsonWithKinds.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/rider/RiderPowerUps.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/meta/shop/chests/ChestRoomManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/quality/QualityController.h"
#include "game/presentation/quality/RenderPerfReport.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/intertwined/IntertwinedBraids.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceContextSnapshot.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/SceneManager.h"
#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

namespace {

const PlayerPrefsInt GameCount{"GameCount"};
Static<Json> startedRace{Json::Object()};  // what was told of it: by its end, the cup may have moved on

void AddValues(Json& context, AnalyticsController::Values values) {
    for (const auto& [key, value] : values) context.Set(key, value);
}

int CountGame() {
    GameCount.SetValue(Min(GameCount.Value(), INT32_MAX - 1) + 1);
    return GameCount.Value();
}

void SendGameStarted(Json context) {
    TolvexBrume::OnGameStarted({.level = std::to_string(CupManager::Instance()->CurrentCupNumber()),
                                .eventContextProperties = std::move(context)});
}

int TotalRaces() { return DataManager::GetRaceSettings().ComingRace(); }

void AddLevelMechanics(Json& context) {
    if (!FeatureManager::IsOn(&FeatureConfiguration::LevelMechanics)) return;
    const int mask = int(LevelMechanicsManager::Instance()->GetActiveLevelMechanics());
    std::string names;
    for (int bit = 1; bit <= int(LevelMechanicType::AirBooster); bit *= 2)
        if (mask & bit) names += (names.empty() ? "" : ", ") + std::string(EnumName(LevelMechanicType(bit)));
    context.Set("level_mechanics", names.empty() ? "None" : names);
}

void AddMultiLane(Json& context) {
    if (FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration))
        context.Set("multi_lane", int(SceneManager::MultiLaneRequested()));
}

void AddSlingshotStanding(Json& context) {
    const int tickets = CurrencyManager::Instance()->GetBalance(CurrencyType::SlingshotTicket);
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    AddValues(context, {{"slingshot_tickets_balance", std::to_string(tickets)},
                        {"slingshot_level", std::to_string(mode.CurrentLevel() + 1)},
                        {"slingshot_game_count", std::to_string(mode.TotalAttempts())}});
}

void AddChestKey(Json& context) {
    context.Set("keys_appeared", int(ChestRoomManager::Instance()->KeySpawned));
    context.Set("keys_collected", int(ChestRoomManager::Instance()->KeyCollected));
}

void AddStartedRace(Json& context) {
    for (const char* const key : {"total_races", "level", "cup_index", "race_number", "level_mechanics"})
        if (startedRace->Has(key)) context.Set(key, (*startedRace)[key]);
}

void AddChaseCameraContext(Json& context, const std::string& cameraMode) {
    if (!cameraMode.empty()) context.Set("camera_mode", cameraMode);
}

void AddAbContext(Json& context, const Json& abContext) {
    if (abContext.Size() > 0) context.Set("ab_context", ToTextWithKinds(abContext));
}

void AddRaceContext(Json& context) {
    const std::optional<RaceContextSnapshot>& race = RaceContextSnapshot::Last();
    if (!race) return;
    AddValues(context, {{"race_slot", race->raceSlot},
                        {"cup_number", race->cupNumber},
                        {"race_in_cup", race->raceInCup},
                        {"levels_per_cup", race->levelsPerCup},
                        {"attempt_in_slot", race->attemptInSlot},
                        {"seed_source", EnumName(race->seedSource)},
                        {"seed_salt", race->seedSalt}});
}

std::string BraidRaceTypeName(BraidRaceType type) { return ToLower(EnumName(type)); }

void AddBraidContext(Json& context, const TrackBraids& braids, const PathFollower& player) {
    const int sections = int(braids.BraidSections().size());
    AddValues(context, {{"braid_sections", sections},
                        {"braid_choices", BraidRouter::ChoicesForSections(player.BraidChoices(), sections)},
                        {"braid_skip_reason", braids.BraidSkipReason()},
                        {"braid_race_type", BraidRaceTypeName(braids.BuiltBraidRaceType())},
                        {"braid_race_roll", BraidRaceTypeName(braids.RolledBraidRaceType())}});
}

void AddIntertwinedContext(Json& context, const TrackBraids& braids, const PathFollower& player) {
    const IntertwinedBraids& lanes = braids.Intertwined();
    const IntertwinedAnalytics::PerkRides rides = lanes.CountIntertwinedPerkRides(player.BraidChoices());
    for (const auto& [key, count] : {std::pair("braid_switches", player.BraidFloorSwitches()),
                                     {"braid_boost_lanes", rides.boost},
                                     {"braid_hazard_lanes", rides.hazard},
                                     {"braid_waterfall_sections", lanes.IntertwinedWaterfallSections()},
                                     {"braid_forks", lanes.IntertwinedForks()},
                                     {"braid_section_misses", lanes.IntertwinedSectionMisses()}})
        context.Set(key, braids.IsIntertwinedRace() ? count : 0);
}

// Also before the level at which lanes first appear.
void AddLanes(Json& context, const CharController& player) {
    const FeatureConfiguration& features = FeatureManager::Configuration();
    const TrackBraids& braids = LevelManager::Instance()->DefaultLevelGenerator->Braids();
    const bool isIntertwined = features.IntertwinedLanes.Record()->GetIsEnabledValue();
    if (isIntertwined || features.BraidedLanes.Record()->GetIsEnabledValue())
        AddBraidContext(context, braids, *player.pathFollower);
    if (isIntertwined) AddIntertwinedContext(context, braids, *player.pathFollower);
}

void AddSharkUpgrades(Json& context, PowerTiersRuntime& runtime) {
    const PowerTiersSession* const session = runtime.Session();
    const SharkUpgradeProgress upgrades = runtime.SharkUpgrades();
    const int level =
        session ? session->SharkLevel : PowerTiersRuntime::SharkLevels().GetLevel(upgrades.TotalUpgrades());
    AddValues(context, {{"shark_speed_level", upgrades.GetLevel(SharkUpgradeType::Speed)},
                        {"shark_duration_level", upgrades.GetLevel(SharkUpgradeType::Duration)},
                        {"shark_charge_level", upgrades.GetLevel(SharkUpgradeType::Charge)},
                        {"shark_level", level},
                        {"shark_tutorial", int(session && session->IsSharkTutorialShown)},
                        {"power_sharks_cancelled", session ? session->SharkCancelledCount : 0}});
}

void AddTiers(Json& context, PowerTiersRuntime& runtime) {
    const PowerTiersSession* const session = runtime.Session();
    const auto seconds = [&](int tier) {
        return AnalyticsController::FormatSeconds(session ? session->GetTierSeconds(tier) : 0);
    };
    AddValues(context, {{"power_level", runtime.Progress().Level()},
                        {"power_tier_count", session ? session->Unlocks().TierCount() : 0},
                        {"power_tier_max", session ? session->MaxTierReached : 0},
                        {"power_tier_seconds", Format("[{0}, {1}, {2}]", seconds(1), seconds(2), seconds(3))}});
}

void AddPowerTiersContext(Json& context) {
    PowerTiersRuntime& runtime = *PowerTiersRuntime::Instance();
    const PowerTiersSession* const session = runtime.Session();
    if (session ? session->IsSharkUpgradesMode : PowerTiersRuntime::IsSharkUpgradesEnabled())
        AddSharkUpgrades(context, runtime);
    else AddTiers(context, runtime);
    std::string split;
    for (int source = 0; source < PowerTiersSession::ChargeSourceCount; ++source)
        split += (source == 0 ? "[" : ", ") +
                 AnalyticsController::FormatPoints(session ? session->GetCharge(PowerChargeSource(source)) : 0);
    AddValues(context,
              {{"power_sharks", session ? session->SharkCount : 0},
               {"power_shark_kills", session ? session->SharkKills : 0},
               {"power_first_seconds", AnalyticsController::FormatSeconds(session ? session->FirstPlaceSeconds : 0)},
               {"power_bot_shark", AnalyticsController::FormatSeconds(session ? session->BotSharkSecond : -1)},
               {"power_charge_split", split + "]"},
               {"power_skip_reason", runtime.SkipReason()}});
}

void AddRivals(Json& context) {
    const SmartBotRubberBanding& rivals = *SmartBotRubberBanding::Instance();
    AddValues(context, {{"rival_band", rivals.RaceRivalBand},
                        {"rival_wins", rivals.RaceRivalWins},
                        {"rival_pace_offset", rivals.RaceRivalPaceOffset},
                        {"win_streak", rivals.RaceWinStreak},
                        {"streak_chaser_armed", rivals.RaceStreakChaserArmed},
                        {"streak_chaser_shown", rivals.RaceStreakChaserShown()},
                        {"streak_chaser_count", rivals.RaceStreakChaserCount},
                        {"streak_chasers_shown", rivals.RaceStreakChasersShown}});
}

// The keys of the experiments that this player takes part in.
Json ExperimentsAtFinish(const CharController& player) {
    Json experiments = Json::Object();
    AddMultiLane(experiments);
    AddLanes(experiments, player);
    if (PowerTiersRuntime::IsCohortEnabled()) AddPowerTiersContext(experiments);
    if (FeatureManager::IsOn(&FeatureConfiguration::SmartBots)) AddRivals(experiments);
    const Ref<CameraController> camera = CameraController::Registered();
    const bool hasMode = camera && !camera->ChaseCameraMode().empty();
    AddChaseCameraContext(experiments,
                          hasMode ? camera->ChaseCameraMode() : CameraController::PreviewChaseCameraMode());
    SkylineCupRuntime::AddRaceFinishContext(experiments);
    return experiments;
}

}  // namespace

void AnalyticsController::EliminationRaceGameStart() {
    RaceContextSnapshot::Capture();
    RenderPerfReport::StartRace();
    Json context = GetDefaultContext();
    context.Set("total_races", TotalRaces());
    AddLevelMechanics(context);
    AddMultiLane(context);
    AddSlingshotStanding(context);
    AddValues(context, {{"levelNumber", CountGame()}, {"level_seed", std::to_string(LevelRandom::Seed())}});
    AddChaseCameraContext(context, CameraController::PreviewChaseCameraMode());
    AddRaceContext(context);
    Json experiments = Json::Object();
    SkylineCupRuntime::AddRaceStartContext(experiments);
    AddAbContext(context, experiments);
    startedRace = context;
    SendGameStarted(std::move(context));
    ScoreManager::Instance()->RaceTiming.PrepareForRace();
}

void AnalyticsController::GameStart() {
    Json context = GetDefaultContext();
    AddValues(context, {{"total_races", TotalRaces()},
                        {"shark_used", GameManager::Instance()->SharkUsed},
                        {"levelNumber", CountGame()}});
    SendGameStarted(std::move(context));
}

void AnalyticsController::EliminationRaceGameEnd(bool isQualified) {
    ScoreManager& score = *ScoreManager::Instance();
    const CupManager& cups = *CupManager::Instance();
    const CharController& player = *PlayerController::Rider();
    const PowerupTracker& powerUps = player.GetComponent<RiderPowerUps>()->Tracker;
    Json context = GetDefaultContext();
    AddValues(context, {{"total_races", TotalRaces()},
                        {"qualified_position", RaceManager::Instance()->GetPlayerFinishPosition() + 1},
                        {"completion_percentage", score.PlayerCompletionPercentage()},
                        {"kills", player.Tally().killedAmount},
                        {"time_on_tube", score.CurrentGameTimeSpentOnTube()},
                        {"time_in_air", score.CurrentGameTotalAirTime()},
                        {"powerups_used", powerUps.ToString()},
                        {"jump_out_of_tube_count", score.FreeJumps()},
                        {"landed_on_tube_count", score.LandedOnTube()},
                        {"perfect_landed_on_tube_count", score.PerfectLandingCount()},
                        {"speed_boost_used", score.CurrentGameNbSpeedBoostUsed()},
                        {"obstacle_count", ObstacleTrampManager::Instance()->NumberOfObstaclesSpawned()},
                        {"obstacle_hit", score.CurrentGameNbObstaclesHit()},
                        {"jetstreams_used", score.CurrentGameNbJetStreamUsed()},
                        {"coin_collected", player.Tally().CoinsCollected},
                        {"gem_collected", player.Tally().GemsCollected}});
    AddChestKey(context);
    context.Set("jump_out_of_tube_manual", player.Tally().NumberOfDeliberateJumps);
    AddSlingshotStanding(context);
    AddLevelMechanics(context);
    AddStartedRace(context);
    // A round is reported again when it is left, and its track is gone by then.
    if (!startedRace->Has("experiments")) startedRace->Set("experiments", ExperimentsAtFinish(player));
    AddAbContext(context, (*startedRace)["experiments"]);
    // An area is won by its stars, and the number has moved on by now.
    const bool winsCup =
        isQualified && !CupManager::IsAreasActive() && EliminationRaceManager::Instance()->IsLastRace();
    AddValues(context, {{"gameCount", GameCount.Value()},
                        {"level_seed", std::to_string(LevelRandom::Seed())},
                        {"cupCount", cups.CurrentCupNumber() + int(winsCup) - 1}});
    const GameFinishedParameters finished{
        .level = context["level"].AsText(),
        .status = isQualified,
        .score = float(score.CurrentGameBonusCoins()),
        .gameEndReason = std::string(EnumName(GameManager::Instance()->gameEndReason)),
        .egpsUsed = player.Tally().ReviveCount,
        .nbInGameBoostersUsed = powerUps.GetTotalCount(),
        .eventContextProperties = context};
    score.RaceTiming.End();
    TolvexBrume::OnGameFinished(finished);
    TrackRenderPerf(int(context["total_races"].AsInteger()));
}

void AnalyticsController::TrackRenderPerf(int raceNumber) {
    if (const auto context = RenderPerfReport::TryTakeRaceContext(raceNumber, QualityController::QualityLevelName()))
        Track(RenderPerfReport::EventName, {}, *context);
}

void AnalyticsController::TrackGemReviveShown() { Track(GemReviveShown); }
void AnalyticsController::TrackGemReviveUsed(int totalReviveCount, int gemReviveCount, int gemCost) {
    Track(GemReviveUsed,
          {{"total_revive_count", totalReviveCount}, {"gem_revive_count", gemReviveCount}, {"gem_cost", gemCost}});
}
void AnalyticsController::TrackFreeReviveShown() { Track(FreeReviveShown); }
void AnalyticsController::TrackFreeReviveUsed() { Track(FreeReviveUsed); }
void AnalyticsController::TrackStartBoost(bool result) { Track(StartBoostTouch, {{"is_successful", result}}); }

void AnalyticsController::TrackDownhillBraidsBuilt(int designRace, uint32_t designSeed, uint32_t playedSeed,
                                                   int braidsBuilt, int partsMissed) {
    Track(DownhillBraidsBuilt, {{"design_race", designRace},
                                {"design_seed", designSeed},
                                {"played_seed", playedSeed},
                                {"braids_built", braidsBuilt},
                                {"parts_missed", partsMissed}});
}

void AnalyticsController::TrackFtueJumpDeath(Text levelId, Text segmentId, int totalTries, int revives,
                                             bool isAutomatic, float timestampSeconds) {
    Track(FtueJumpDeath, {{"level_id", levelId},
                          {"segment_id", segmentId},
                          {"total_tries", totalTries},
                          {"revives", revives},
                          {"is_automatic", isAutomatic},
                          {"timestamp", RoundAnalyticsSeconds(timestampSeconds)}});
}

void AnalyticsController::TrackFtueLevelComplete(Text levelId, int totalTries, float timestampSeconds, bool levelWon) {
    Track(FtueLevelComplete, {{"level_id", levelId},
                              {"total_tries", totalTries},
                              {"timestamp", RoundAnalyticsSeconds(timestampSeconds)},
                              {"level_won", levelWon}});
}

void AnalyticsController::PlayerStartNullRef(Text refName, bool isDuplicateInstance, bool isFocused,
                                             bool hasScoreManager, bool hasTouchManager, Text loadedScenes) {
    Track("player_start_nullref",
          {{"missing_ref", refName},
           {"is_duplicate_instance", int(isDuplicateInstance)},
           {"is_focused", int(isFocused)},
           {"has_score_manager", int(hasScoreManager)},
           {"has_touch_manager", int(hasTouchManager)},
           {"loaded_scenes", loadedScenes}},
          Json::Object());
}

}  // namespace flumeway
