#include "game/race/flow/phases/RaceManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/leaderboard/WorldwideLeaderboardScreen.h"
#include "game/race/braids/downhill/DownhillBraidRaces.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(RaceManager, defaultSceneLength, defaultBotsNumber)

namespace {

const PlayerPrefsInt score("Score", 0, false);
const PlayerPrefsInt highestMilestone("HighestLevelMilestone");  // that was reported

bool HasWorldwideLeaderboard() {
    if (!FeatureManager::HasConfiguration()) return false;
    const HybridMetaRemoteConfiguration& meta = FeatureManager::Configuration().HybridMeta.Config();
    return meta.WorldwideLeaderboardEnabled &&
           FeatureManager::CurrentLevel() >= meta.WorldwideLeaderboardFirstTimeAppearance;
}

}  // namespace

void RaceManager::OnCreate() {
    SingletonMB::OnCreate();
    EventBus::OnRaceStart.Add(this, &RaceManager::OnRaceStart);
    RaceDeterminism::StepStarted().Add(this, &RaceManager::OnRaceStep);
    RaceDeterminism::RaceClockStarted().Add(this, &RaceManager::OnRaceClockStarted);
}

// Preparation.

void RaceManager::SetRaceNumber(int value) {
    const int before = std::exchange(raceNumber, value);
    if (before == value) return;
    EventBus::OnLevelNumberChanged.Raise(value);
    if (before >= 0) TrackLevelMilestone();
}

// Once each: a cup that begins anew goes back, and comes by again.
void RaceManager::TrackLevelMilestone() const {
    const bool isMilestone = Level() == 20 || Level() == 30 || Level() == 50;
    if (!isMilestone || Level() <= highestMilestone.Value()) return;
    highestMilestone.SetValue(Level());
    TolvexBrume::TrackCustomEventWithContext(Format("level_achieved_{0}", Level()));
}

void RaceManager::LoadData() {
    const RaceSettings& settings = DataManager::GetRaceSettings();
    const std::optional<RaceInCups>& inCups = RaceInCups::Played();
    SetRaceNumber(inCups ? Max(0, inCups->raceNumber - 1) : settings.RaceNum);
    if (inCups) {
        LevelCupRaceNumber = inCups->raceNumber - 1;
        GenerateNewScene = inCups->raceNumber != settings.LastGeneratedRaceNum + 1;
    } else {
        LevelCupRaceNumber = raceNumber;
        GenerateNewScene =
            LevelManager::CurrentMode() == LevelMode::Slingshot || settings.LastGeneratedRaceNum != raceNumber;
    }
    ResolveLevelSeed();
    RecordCupRaceSeed();
}

void RaceManager::CalculateRaceHardness() {
    constexpr float LengthWithoutSetting = 2000;
    const int race = DownhillBraidRaces::GenerationRaceNumber(Level()) - 1;
    ObstaclesEnabled = BoostersEnabled = race != 0 && race != 1;
    SceneLength = defaultSceneLength;
    if (FeatureManager::IsOn(&FeatureConfiguration::EarlyRaceEaseConfig)) {
        const EarlyRaceEaseRemoteConfig& ease = FeatureManager::Configuration().EarlyRaceEaseConfig.Config();
        const std::optional<RaceInCups>& inCups = RaceInCups::Played();
        const int number = inCups ? DownhillBraidRaces::GenerationRaceNumber(inCups->raceNumber)
                                  : DataManager::GetRaceSettings().ComingRace();
        if (ease.IsTargetRace(number)) SceneLength *= ease.GetSceneLengthMultiplierForRace(number);
    }
    if (SceneLength <= 0) SceneLength = LengthWithoutSetting;
    BotsAmount = defaultBotsNumber;
}

void RaceManager::SaveData() {
    if (LevelManager::CurrentMode() == LevelMode::Slingshot) return;
    RaceSettings settings = DataManager::GetRaceSettings();
    settings.LastSavedSeed = int(CurrentLevelSeed);
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    const std::optional<RaceInCups>& inCups = RaceInCups::Played();
    settings.LastGeneratedRaceNum =
        elimination && elimination->IsEnabled() && inCups ? inCups->raceNumber - 1 : raceNumber;
    DataManager::SetRaceSettings(settings);
}

void RaceManager::Initialize() {
    SetRaceNumber(DataManager::GetRaceSettings().RaceNum);
    finished.clear();
    racing.clear();
    RacingCharacterStatuses.clear();
    _reviveRankIndex.reset();
    if (const Ref<BotManager> bots = BotManager::Registered())
        for (const Ref<BotController>& bot : bots->Bots)
            if (bot && bot->Owner().IsActive()) racing.push_back(bot->characterController);
    if (const Racer player = PlayerController::Rider()) racing.push_back(player);
    ForceUpdateRacePositions();
}

// Ranking.

void RaceManager::OnRaceStep() {
    constexpr float SortInterval = 0.15f;  // seconds
    if (!GameManager::GameStarted() || !IsRaceActive || racing.empty()) return;
    const float now = RaceDeterminism::Time();
    if (!sortDirty && now < nextSortTime) return;
    sortDirty = false;
    nextSortTime = now + SortInterval;
    ForceUpdateRacePositions();
}

void RaceManager::ForceUpdateRacePositions() {
    SortRacers();
    PublishPositions();
}

// Equal racers keep their order.
void RaceManager::SortRacers() {
    std::erase(racing, nullptr);
    for (const Racer& racer : racing)
        if (racer->pathFollower) racer->pathFollower->RefreshRaceSortDistance();
    const Ref<LevelManager> level = LevelManager::Registered();
    rankByRemaining = level && level->DefaultLevelGenerator && level->DefaultLevelGenerator->LaneCount() > 1;
    for (size_t i = 1; i < racing.size(); ++i)  // they are nearly in order; and no memory is asked for
        for (size_t at = i; at > 0 && RanksBefore(racing[at], racing[at - 1]); --at)
            std::swap(racing[at], racing[at - 1]);
}

bool RaceManager::RanksBefore(const Racer& a, const Racer& b) const {
    const int first = FinishIndex(a), second = FinishIndex(b);
    if (first >= 0 || second >= 0) return first >= 0 && (second < 0 || first < second);
    const PathFollower &x = *a->pathFollower, &y = *b->pathFollower;
    return rankByRemaining ? x.RaceSortRemaining < y.RaceSortRemaining : x.RaceSortDistance > y.RaceSortDistance;
}

void RaceManager::PublishPositions() {
    for (int i = 0; i < int(racing.size()); ++i) {
        const Racer racer = racing[size_t(i)];
        if (auto* const bot = dynamic_cast<BotCharController*>(racer.Get())) {
            if (bot->botController) bot->botController->SetRacePosition(i);
        } else if (const Ref<PlayerController> player = PlayerController::Registered()) {
            player->SetRacePosition(i);
        }
    }
}

int RaceManager::RankOf(const Racer& racer) const {
    const auto found = std::find(racing.begin(), racing.end(), racer);
    return racer && found != racing.end() ? int(found - racing.begin()) : -1;
}
int RaceManager::FinishIndex(const Racer& racer) const {
    const auto found = std::find(finished.begin(), finished.end(), racer);
    return racer && found != finished.end() ? int(found - finished.begin()) : -1;
}

RaceManager::Racer RaceManager::GetLeaderNotFinished() const {
    const auto found =
        std::find_if(racing.begin(), racing.end(), [this](const Racer& racer) { return racer && !HasFinished(racer); });
    return found != racing.end() ? *found : nullptr;
}

int RaceManager::GetPlayerRacePosition() const { return RankOf(PlayerController::Rider()); }
int RaceManager::GetPlayerFinishPosition() const { return FinishIndex(PlayerController::Rider()); }
bool RaceManager::HasFinished(const Racer& racer) const { return FinishIndex(racer) >= 0; }

// The finish.

void RaceManager::OnCharReachFinishLine(Racer racer) {
    if (!racer || HasFinished(racer)) return;
    finished.push_back(racer);
    if (racer->IsPlayer())
        for (const Racer& other : racing)
            if (other && !HasFinished(other)) finished.push_back(other);
    sortDirty = true;
}

void RaceManager::StopActiveRace() { IsRaceActive = sortDirty = false; }

void RaceManager::RaceFinished(bool isRaceFinishedWithTrigger) {
    if (!std::exchange(IsRaceActive, false)) return;
    if (isRaceFinishedWithTrigger) ForceUpdateRacePositions();
    const int position = GetPlayerFinishPosition();
    if (const Ref<PlayerController> player = PlayerController::Registered()) player->SetRacePosition(position);
    const Ref<ScoreManager> scores = ScoreManager::Registered();
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    if (scores && position == 0 && LevelManager::IsNormalMode() && !(elimination && elimination->IsEnabled()))
        scores->RegisterRacePassed();
    EventBus::OnFinishPosition.Raise(position);
    if (!scores) return;
    const int coins = int(scores->PlayerRacePositionBonusCoins(false));
    if (HasWorldwideLeaderboard()) AssignScore(coins);
}

void RaceManager::AssignScore(int raceScore) {
    constexpr int ScoreForNone = 10;
    lastRaceScore = raceScore;
    score.Add(raceScore);
    if (score.Value() == 0) score.SetValue(ScoreForNone);
    if (HasWorldwideLeaderboard())
        ApplyWorldwideLeaderboardScore(UIManager::Instance()->GetScreen<WorldwideLeaderboardScreen>());
}
void RaceManager::ApplyWorldwideLeaderboardScore(Ref<WorldwideLeaderboardScreen> screen) const {
    if (screen) screen->SetPlayerScore(score.Value(), lastRaceScore);
}

void RaceManager::MissionsReport(int playerPos, bool isWinRace) {
    using Missions = MissionsReportController;
    using Parameter = MissionsReportParamType;
    Missions::ReportMission(MissionsType::Race_Rank, {{Parameter::Rank, std::to_string(playerPos)}});
    if (playerPos == 0) Missions::ReportMission(MissionsType::Race_Rank_First);
    if (!isWinRace) return;
    const Ref<ScoreManager> scores = ScoreManager::Registered();
    if (scores && scores->FreeJumps() == 0) Missions::ReportMission(MissionsType::WinRace_NoJump);
    const Ref<CardManager> cards = CardManager::Registered();
    if (!cards) return;
    Missions::ReportMission(MissionsType::WinRace_Character,
                            {{Parameter::Character_Name, cards->SelectedCardName(CardType::Character)}});
    Missions::ReportMission(MissionsType::WinRace_Floatie,
                            {{Parameter::Floaty_Name, cards->SelectedCardName(CardType::Floatie)}});
    Missions::ReportMission(MissionsType::WinRace_Glider,
                            {{Parameter::Glider_Name, cards->SelectedCardName(CardType::Glider)}});
}

int RaceManager::GetCurrentProgressionLevel() {
    const int racesWon = DataManager::GetRaceSettings().RaceNum;
    const int level = RaceInCups::Played() ? RaceInCups::Played()->raceNumber : racesWon + 1;
    // An area without enough stars begins anew at its first race. What the player has unlocked stays open.
    return RaceInCups::Current() && RaceInCups::Current()->isAreaCup ? Max(level, racesWon) : level;
}
int RaceManager::GetCompletedRacesCount() {
    const Ref<ScoreManager> scores = ScoreManager::Registered();
    return scores ? scores->RacesPassedCount() : 0;
}

}  // namespace flumeway
