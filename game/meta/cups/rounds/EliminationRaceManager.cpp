// The rules of a round, and how it ends.
#include "game/meta/cups/rounds/EliminationRaceManager.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/results/EliminationRaceScreen.h"
#include "game/meta/cups/showcase/EliminationRaceEnvironmentManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(EliminationRaceManager, eliminationEnvironment)

namespace {

const EliminationRaceRemoteConfiguration& RoundRecord() {
    return FeatureManager::Configuration().EliminationRace.Config();
}
const CupData& CupOfRound() { return *CupManager::Instance()->CurrentCup(); }

}  // namespace

void EliminationRaceManager::OnStart() {
    RoundRewards::SettleEarlierLaunch();
    if (IsEnabled()) Initialize();
}

// Rounds that were won count only while the game runs, unless each is saved.
void EliminationRaceManager::Initialize() {
    CupManager& cups = *CupManager::Instance();
    cups.EnsureAreaCupsConfigured();
    const bool keepsRounds = CupManager::IsAreasActive() || cups.ShouldSaveProgressPerRace();
    if (!keepsRounds || LevelRace() <= 0) {
        cups.ResetCurrentCupProgress();
        FtueRaceHelper::ClearSavedStartPosition();
    }
    // Not in the frame of the finish.
    EventBus::OnCountDownStart.AddOwned(this,
                                        [] { ScreenManager::Instance()->PreloadScreenAsync<EliminationRaceScreen>(); });
    OnInitialized.Raise();
}

// The rules.

bool EliminationRaceManager::IsEnabled() const { return FeatureManager::IsOn(&FeatureConfiguration::EliminationRace); }
bool EliminationRaceManager::EnableOnboardingCup() const {
    return RoundRecord().EnableOnboardingCup && !CupManager::IsAreasActive() &&
           CupManager::Instance()->CurrentCupNumber() == 1;
}
bool EliminationRaceManager::ChangeLevelToRound() const { return IsEnabled() && RoundRecord().ChangeLevelToRound; }
int EliminationRaceManager::LevelRace() const { return CupOfRound().GetProgress(); }
bool EliminationRaceManager::IsFirstRace() const { return CupManager::IsAreasActive() || LevelRace() == 1; }
bool EliminationRaceManager::IsLastRace() const {
    return _qualificationEnded ? JustCompletedLastRace() : CupOfRound().IsLastRace();
}

int EliminationRaceManager::GetPlayerStartAmount() const {
    if (CupManager::IsAreasActive()) return CupManager::AreaPlayersPerRace();
    return EnableOnboardingCup() ? RoundRecord().OnboardingPlayerStartAmount : RoundRecord().PlayerStartAmount;
}
int EliminationRaceManager::GetPlayersCount() const {
    const int wanted = IsFirstRace() ? GetPlayerStartAmount() : GetQualifyingSpotAt(LevelRace() - 2);
    const int most = GameManager::LargestField();
    if (wanted > most && std::exchange(refusedField, wanted) != wanted)
        Log::Error("A race of {0} riders is set, and the slides have room for {1}; so many start", wanted, most);
    return Min(wanted, most);
}

int EliminationRaceManager::GetMainPlayerPosition() const {
    if (IsFirstRace()) return GetPlayersCount() / 2;
    int saved = 0;
    const int position = FtueRaceHelper::TryGetSavedStartPositionIndex(saved) ? saved : _mainPlayerPosition;
    return Clamp(position, 0, GetPlayersCount() - 1);
}

// A race that unlocks an area is still judged by the area that it was run in.
const CupData& EliminationRaceManager::JudgedCup() const {
    return area.completedCup ? *area.completedCup : CupOfRound();
}

const std::vector<int>& EliminationRaceManager::GetQualifyingSpots() const {
    const std::vector<int>& onboarding = RoundRecord().OnboardingQualifyingSpots;
    if (EnableOnboardingCup() && !onboarding.empty()) return onboarding;
    const std::vector<int>& own = JudgedCup().Settings.qualifyingSpots;
    return own.empty() ? RoundRecord().QualifyingSpots : own;
}

int EliminationRaceManager::GetQualifyingSpotAt(int round) const {
    // A cup may leave some of its rounds to the record.
    for (const std::vector<int>* const spots : {&GetQualifyingSpots(), &RoundRecord().QualifyingSpots})
        if (const int count = SpotsOfRace(*spots, round); count > 0) return count;
    return 1;
}

bool EliminationRaceManager::IsFinishPositionQualified(int position) const {
    return position < GetQualifyingSpotAt((_qualificationEnded ? _lastCompletedRaceLevel : LevelRace()) - 1);
}

bool EliminationRaceManager::IsQualifyingFieldFull() const {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!IsEnabled() || !race || QualificationTarget() < 1 || FtueRaceHelper::IsFtueCupRace()) return false;
    const int others = int(race->FinishedCharacters().size()) - (race->GetPlayerFinishPosition() >= 0 ? 1 : 0);
    return others >= QualificationTarget();
}

// From a lane beside the pool the player has his place before the round ends, and everybody else has one with him.
bool EliminationRaceManager::IsPlayerOut() const {
    if (!IsEnabled() || !LevelManager::IsNormalMode()) return false;
    if (_qualificationEnded) return !IsMainPlayerQualified();
    const int arrived = RaceManager::Instance()->GetPlayerFinishPosition();
    return IsQualifyingFieldFull() && (arrived < 0 || !IsFinishPositionQualified(arrived));
}

std::string EliminationRaceManager::GetQualifiedText(int target) const {
    if (!IsLastRace() && !CupManager::IsAreasActive()) return Localization::TranslationOr("QUALIFIED", "Qualified");
    return target == 1 ? Localization::TranslationOr("WINNER", "Winner")
                       : Localization::TranslationOr("WINNERS", "Winners");
}

// Arrivals.

void EliminationRaceManager::ReportPlayerQualification(Ref<CharController> racer) {
    if (!IsEnabled() || _qualificationEnded || !LevelManager::IsNormalMode()) return;
    if (std::ranges::find(_reportedPlayers, racer) != _reportedPlayers.end()) return;
    _reportedPlayers.push_back(racer);
    SetQualifiedCount(1);
    if (!racer->IsPlayer()) return;
    SetAllPlayersInOrder(std::nullopt);
    EndRace(false);
}

void EliminationRaceManager::ForceCompleteRace(int playerPosition) {
    if (!IsEnabled() || _qualificationEnded) return;
    _qualifiedCount = 0;
    _reportedPlayers.clear();
    const Ref<CharController> rider = PlayerController::Instance()->characterController;
    RaceManager::Instance()->OnCharReachFinishLine(rider);
    rider->pathFollower->StopFollow();
    rider->StopCharacter();
    GameManager::Instance()->RaceFinished(false);
    SetAllPlayersInOrder(playerPosition < 0 ? std::nullopt : std::optional(playerPosition));
    EndRace(true);
}

// A new player always gets on, so one place stays free until he has arrived.
void EliminationRaceManager::SetQualifiedCount(int increment) {
    const bool isPlaceKept = FtueRaceHelper::IsFtueCupRace() && RaceManager::Instance()->GetPlayerFinishPosition() < 0;
    _qualifiedCount = Min(_qualifiedCount + increment, QualificationTarget() - isPlaceKept);
    OnQualifiedUpdate.Raise(_qualifiedCount);
}

// With the player's arrival the race manager has given everybody a place.
void EliminationRaceManager::SetAllPlayersInOrder(std::optional<int> forcedPosition) {
    const RaceManager& race = *RaceManager::Instance();
    const int arrived = race.GetPlayerFinishPosition();
    _mainPlayerPosition = forcedPosition.value_or(arrived);
    if (!forcedPosition && FtueRaceHelper::IsFtueCupRace()) FtueRaceHelper::EnsurePlayerQualifies(_mainPlayerPosition);

    for (const Ref<CharController>& racer : race.FinishedCharacters()) _allPlayers.push_back(racer->GetProfile());
    const int count = int(_allPlayers.size());
    _mainPlayerPosition = Min(_mainPlayerPosition, count - 1);
    if (arrived >= 0 && _mainPlayerPosition >= 0)
        std::swap(_allPlayers[size_t(arrived)], _allPlayers[size_t(_mainPlayerPosition)]);

    _qualifiedPlayers.assign(_allPlayers.begin(), _allPlayers.begin() + Max(0, Min(QualificationTarget(), count - 1)));
    if (!IsMainPlayerQualified()) return;
    if (size_t(_mainPlayerPosition) < _qualifiedPlayers.size())
        _qualifiedPlayers.erase(_qualifiedPlayers.begin() + _mainPlayerPosition);
    if (!CupManager::IsAreasActive()) FtueRaceHelper::SaveNextRaceStartPosition(_mainPlayerPosition);
}

// The end.

void EliminationRaceManager::EndRace(bool forced) {
    if (_qualificationEnded) return;
    CupManager::Instance()->EnsureAreaCupsConfigured();
    _lastCompletedRaceLevel = LevelRace();
    _levelsAtCompletedRace = CupOfRound().Settings.levels;
    GameManager::StopGameplayAudio();
    _qualificationEnded = true;
    GameManager::Instance()->DisableTouch();

    const bool isQualified = IsMainPlayerQualified();
    isProgressDue = isQualified;
    _useWinnerBannerForQualified = isQualified && (CupManager::IsAreasActive() || CupOfRound().IsAreaCup());
    if (isQualified) BookQualification();
    RaceManager::MissionsReport(_mainPlayerPosition, isQualified);
    ApplyAreaRaceResult();
    rewards.Owe(_mainPlayerPosition, isQualified && IsAreaOrCupComplete());
    ShowScreenAsync(isQualified, _mainPlayerPosition, forced);
}

void EliminationRaceManager::BookQualification() {
    CupManager& cups = *CupManager::Instance();
    ScoreManager::RegisterRacePassed();
    if (JustCompletedLastRace()) RaceManager::ClearCupRaceSeeds();
    IncreaseRaceNum();
    if (!CupManager::IsAreasActive() && cups.ShouldSaveProgressPerRace() && !JustCompletedLastRace())
        cups.AddCurrentCupProgress();
    EventBus::PlayerQualifiedEvent.Raise();
}

void EliminationRaceManager::IncreaseRaceNum() {
    RaceSettings settings = DataManager::GetRaceSettings();
    if (CupManager::Instance()->GetCurrentRaceNumber() <= settings.RaceNum) return;
    ++settings.RaceNum;
    DataManager::SetRaceSettings(settings);
    PlayerPrefsFlush::RequestFlush();
}

void EliminationRaceManager::ApplyAreaRaceResult() {
    if (!CupManager::IsAreasActive()) return;
    CupManager& cups = *CupManager::Instance();
    area.completedCup = CupOfRound();
    area.name = CupOfRound().GetNameWithoutIteration();
    if (_mainPlayerPosition < 0) return;

    const int spots = Max(0, EliminationScreenQualificationTarget()), place = _mainPlayerPosition + 1;
    const int mostStars = FeatureManager::Configuration().ProgressionMap.Config().MaxRaceStarsRewardPerRace;
    area.starsGained = IsMainPlayerQualified();
    area.stars = area.starsGained
                     ? ProgressionMapProgress::CalculateWinStars(mostStars, spots, place)
                     : ProgressionMapProgress::CalculateLoseStars(ProgressionMapProgress::GetCurrentMaxLoseStars(),
                                                                  spots, GetFinishFieldSize(), place);
    const int delta = area.starsGained ? area.stars : -area.stars;
    if (area.starsGained && !ProgressionMapProgress::WillUnlockNextArea(delta)) {
        if (JustCompletedLastRace()) cups.ResetCurrentCupProgress();
        else cups.AddCurrentCupProgress();
    }
    area.unlockedNext = ProgressionMapProgress::ApplyDelta(delta);
    if (!area.unlockedNext) return;
    cups.AdvanceUnlockedArea();
    area.unlockedCup = CupOfRound();
}

Task<> EliminationRaceManager::ShowScreenAsync(bool isQualified, int position, bool forced) {
    const Task<Ref<EliminationRaceScreen>> opening = UIManager::Instance()->OpenScreenAsync<EliminationRaceScreen>();
    const Ref<EliminationRaceScreen> screen = co_await opening;
    if (screen) screen->Show(isQualified, position, forced);
}

// The result.

int EliminationRaceManager::GetFinishFieldSize() const {
    return _allPlayers.empty() ? Max(1, GetPlayersCount()) : int(_allPlayers.size());
}
bool EliminationRaceManager::WasQualifiedForLastCompletedRace() const {
    return _mainPlayerPosition < EliminationScreenQualificationTarget();
}
bool EliminationRaceManager::IsAreaOrCupComplete() const {
    return CupManager::IsAreasActive() ? UnlockedNextArea() : JustCompletedLastRace();
}

void EliminationRaceManager::ShowEliminationEnvironment(int playerPosition) {
    eliminationEnvironment->Show(playerPosition);
    LevelManager::Instance()->DefaultLevelGenerator->Clear();
    CleanLevel();
}
void EliminationRaceManager::HideEliminationEnvironment() {
    if (eliminationEnvironment) eliminationEnvironment->Hide();
}
void EliminationRaceManager::CleanLevel() { BotManager::Instance()->DeleteBots(); }

// Before the next round.

void EliminationRaceManager::ResetPerLevel() {
    _qualificationEnded = _useWinnerBannerForQualified = false;
    _qualifiedCount = 0;
    _reportedPlayers.clear();
    area = {};
    rewards.PayRest();
    SetQualifiedCount(0);
    CopyQualifiedPlayersPreviousRace();
    _allPlayers.clear();
    _qualifiedPlayers.clear();
}

void EliminationRaceManager::ResetPerCup() {
    CupManager& cups = *CupManager::Instance();
    const bool isArea = CupManager::IsAreasActive();
    const bool startsAgain = IsEnabled() && !isArea && !cups.ShouldSaveProgressPerRace();
    isProgressDue = false;
    if (startsAgain) cups.ResetCurrentCupProgress();
    if (startsAgain || isArea) FtueRaceHelper::ClearSavedStartPosition();
    ResetPerLevel();
    int saved = 0;
    _mainPlayerPosition = FtueRaceHelper::TryGetSavedStartPositionIndex(saved) ? saved : 0;
}

void EliminationRaceManager::OnDestroy() { ClearQualifiedPlayersPreviousRace(); }

void EliminationRaceManager::CopyQualifiedPlayersPreviousRace() {
    ClearQualifiedPlayersPreviousRace();
    for (const Ref<PlayerProfile>& profile : _qualifiedPlayers)
        if (profile) _qualifiedPlayersPreviousRace.push_back(profile->Clone());
}

void EliminationRaceManager::ClearQualifiedPlayersPreviousRace() {
    for (const Ref<PlayerProfile>& profile : _qualifiedPlayersPreviousRace) Destroy(profile);
    _qualifiedPlayersPreviousRace.clear();
}

}  // namespace flumeway
