#include "game/meta/cups/cups/CupManager.h"

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(CupManager, cupConfiguration)

// The list.

void CupManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    RaceInCups::Set({});  // until the list stands
    if (!highestTrackedCupComplete.HasValue()) highestTrackedCupComplete.SetValue(Max(0, CurrentCupNumber() - 1));
    if (!cupConfiguration) return Log::Error("No CupConfiguration assigned to CupManager.");
    ReadConfiguration();
    if (IsAreasActive()) {
        SyncAreaCupsFromProgress(false);
    } else {
        CreateCupsOfStoredPass();
        RestoreCurrentCupFromCupNumber();
        for (int i = 0; i < CupCount(); ++i) {
            CupData& cup = cups[size_t(i)];
            if (i < currentCupIndex) cup.Complete();
            else if (i > currentCupIndex && cup.IsUnlocked()) cup.ResetProgress(true);
        }
        TellRace();
    }
    OnInitialized.Raise();
    if (const Ref<UIManager> interface = UIManager::Registered())
        interface->OnScreenOpened.Add(this, &CupManager::CheckPopupConditions);
}

void CupManager::ReadConfiguration() {
    std::vector<CupSettings>& list = cupConfiguration->_cupSettings;
    if (!cupConfiguration->IsPlayable()) {
        Log::Warning("[CupManager] {0} needs cups with at least one race each; one cup is played instead.",
                     cupConfiguration->Name());
        list = {{.name = "Beach Cup", .worldId = "01_beach"}};
    }
    for (const CupSettings& cup : list) builtInCupNames.push_back(cup.name);
    const std::string& remote = FeatureManager::Configuration().Cups.Config().Json;
    if (remote.empty()) return;
    const std::vector<CupSettings> builtIn = list;
    cupConfiguration->ImportFromJson(remote);
    if (cupConfiguration->IsPlayable()) return;
    Log::Warning("[CupManager] The remote cups need at least one cup, and a race in each; the built-in ones stay.");
    list = builtIn;
}

void CupManager::CreateCups(int pass) {
    cups.clear();
    currentCupIndex = 0;
    if (!IsAreasActive() || !CreateAreaCups(pass))
        for (const CupSettings& settings : cupConfiguration->_cupSettings)
            cups.emplace_back(settings, pass, CupData::Options{.legacyName = GetBuiltInCupName(CupCount())});
    if (!cups.front().IsUnlocked()) cups.front().AddProgress();
    TellRace();
}

// The pass and the cup number tell of the same place: one that cannot be true is worked out from the other. They may
// come from a time with the map's areas, or with fewer cups.
void CupManager::CreateCupsOfStoredPass() {
    const auto isDamaged = [](const PlayerPrefsInt& stored, int least) {
        constexpr int BeyondAnyPlayer = 1'000'000;
        const int value = Preferences::GetInt(stored.Key(), -1);
        return stored.HasValue() && (value < least || value >= BeyondAnyPlayer);
    };
    const int cupsPerPass = int(cupConfiguration->_cupSettings.size());
    const bool isNumberDamaged = isDamaged(currentCupNumber, 1);
    const int passOfNumber = isNumberDamaged ? 1 : (CurrentCupNumber() - 1) / cupsPerPass + 1;
    const bool isOfAnotherList = !isNumberDamaged && Max(iteration.Value(), 1) != passOfNumber;
    if (isDamaged(iteration, 0) || isOfAnotherList) iteration.SetValue(passOfNumber);
    CreateCups(iteration.Value());
    while (std::ranges::all_of(cups, &CupData::IsCompleted)) {
        iteration.Add(1);
        CreateCups(iteration.Value());
    }
    currentCupIndex = GetCurrentCupIndex();
    const int cupsBefore = Max(0, iteration.Value() - 1) * cupsPerPass;
    if (!isNumberDamaged && CurrentCupNumber() > cupsBefore + currentCupIndex) return;
    const auto won = std::find_if(cups.rbegin(), cups.rend(), [](const CupData& cup) { return cup.IsCompleted(); });
    const int afterWon = int(cups.rend() - won) % CupCount();  // an earlier cup's progress may be damaged, too
    currentCupNumber.SetValue(cupsBefore + Max(currentCupIndex, afterWon) + 1);
}

int CupManager::GetCurrentCupIndex() {
    const auto open = std::ranges::find_if(cups, [](const CupData& cup) { return !cup.IsCompleted(); });
    if (open == cups.end()) return 0;
    if (!open->IsUnlocked()) open->AddProgress();
    return int(open - cups.begin());
}

// The cup number is the second witness of where the player stands. It only ever moves the place forward.
void CupManager::RestoreCurrentCupFromCupNumber() {
    const int target = Max(0, CurrentCupNumber() - 1) % CupCount();
    if (currentCupIndex >= target) return;
    for (int i = 0; i < target; ++i) cups[size_t(i)].Complete();
    currentCupIndex = target;
    if (!Current().IsUnlocked()) Current().AddProgress();
}

// Questions.

const CupData* CupManager::CurrentCup() const { return cups.empty() ? nullptr : &cups[size_t(currentCupIndex)]; }
int CupManager::CurrentCupNumber() const { return currentCupNumber.Value(); }
int CupManager::CurrentRaceInCup() const { return cups.empty() ? 1 : CurrentCup()->GetProgress(); }

int CupManager::GetCurrentRaceNumber() const {
    if (cups.empty()) return 1;
    int raceNumber = 0;
    for (const CupData& cup : cups) raceNumber += cup.Settings.levels * Max(0, iteration.Value() - 1);
    for (const CupData& cup : cups) {
        if (!cup.IsCompleted()) return raceNumber + cup.GetProgress();
        raceNumber += cup.Settings.levels;
    }
    return raceNumber;
}

bool CupManager::ShouldSaveProgressPerRace() { return FtueRaceHelper::ShouldPersistStartPositionPerRace(); }

void CupManager::TellRace() const {
    std::vector<int> races;
    for (const CupData& cup : cups) races.push_back(cup.Settings.levels);
    RaceInCups::Set({.raceNumber = GetCurrentRaceNumber(),
                     .cupNumber = CurrentCupNumber(),
                     .raceInCup = CurrentRaceInCup(),
                     .cupIndex = currentCupIndex,
                     .pass = CurrentCup()->Iteration(),
                     .racesOfCups = std::move(races),
                     .isAreaCup = CurrentCup()->IsAreaCup(),
                     .worldId = CurrentCup()->GetWorldId(),
                     .worldIdBefore = cups[size_t(Max(0, currentCupIndex - 1))].GetWorldId()});
}

std::string CupManager::GetCurrentCupWorldId() { return cups.at(size_t(GetCurrentCupIndex())).GetWorldId(); }
std::string CupManager::GetPreviousCupWorldId() {
    return cups.at(size_t(Max(0, GetCurrentCupIndex() - 1))).GetWorldId();
}
std::string CupManager::GetNextCupName() {
    const int next = GetCurrentCupIndex() + 1;
    return next < CupCount() ? cups[size_t(next)].GetName()
                             : Format("{0} {1}", cups.at(0).Settings.name, iteration.Value() + 1);
}

const CupData* CupManager::GetCupWithWorldId(std::string_view worldId) const {
    const auto found = std::ranges::find(cups, worldId, &CupData::GetWorldId);
    return found == cups.end() ? nullptr : &*found;
}
bool CupManager::IsCupCompletedWithWorldId(std::string_view worldId) const {
    const CupData* const cup = GetCupWithWorldId(worldId);
    return cup && cup->IsCompleted();
}

std::string CupManager::GetBuiltInCupName(int index) const {
    return size_t(index) < builtInCupNames.size() ? builtInCupNames[size_t(index)] : std::string();
}
int CupManager::GetLevelsPerCup() const { return (cups.empty() ? CupSettings() : cups.front().Settings).levels; }

// Moving on.

void CupManager::AddCurrentCupProgress() {
    Current().AddProgress();
    TellRace();
    if (!Current().IsCompleted()) return OnCupChanged.Raise(Current());
    UnlockNextCup();
    SetCupNumber(CurrentCupNumber() + 1);
}

void CupManager::CompleteCurrentCup() {
    Current().Complete();
    TellRace();
    UnlockNextCup();
    CountCupWonToday();
    SetCupNumber(CurrentCupNumber() + 1);
}

void CupManager::ResetCurrentCupProgress() {
    Current().ResetProgress(false);
    TellRace();
    OnCupChanged.Raise(Current());
}

void CupManager::SetCupNumber(int value) {
    currentCupNumber.SetValue(value);
    TellRace();
}

void CupManager::UnlockNextCup() {
    ReportCurrentCupCompleted();
    TrackCupCompleteAdjustOnce();
    MoveOnTo(currentCupIndex + 1);
}

void CupManager::MoveOnTo(int index) {
    if (index < CupCount()) {
        CupData& next = cups.at(size_t(index));
        if (!next.IsUnlocked()) next.AddProgress();  // a question asked meanwhile may have unlocked it
        currentCupIndex = GetCurrentCupIndex();
        TellRace();
        return OnCupUnlocked.Raise(Current());
    }
    iteration.Add(1);
    CreateCups(iteration.Value());
    currentCupIndex = GetCurrentCupIndex();
    TellRace();
    OnInitialized.Raise();
}

void CupManager::ReportCurrentCupCompleted() const {
    MissionsReportController::ReportMission(MissionsType::Complete_Cup,
                                            {{MissionsReportParamType::Cup_Name, CurrentCup()->GetName()}});
}

void CupManager::TrackCupCompleteAdjustOnce() const {
    if (highestTrackedCupComplete.Value() >= CurrentCupNumber()) return;
    highestTrackedCupComplete.SetValue(CurrentCupNumber());
    AnalyticsController::TrackCupCompleteAdjust(CurrentCupNumber());
}

// Cheats and tools.

void CupManager::HardResetCupProgress() {
    for (CupData& cup : cups) cup.ForgetAllPasses();
    iteration.SetValue(1);
    currentCupNumber.SetValue(1);
    CupRouletteManager::ResetRouletteCup();
    ProgressionMapProgress::Reset();
    CreateCups(1);
    if (IsAreasActive()) SyncAreaCupsFromProgress(true);
    OnInitialized.Raise();
    OnCupChanged.Raise(Current());
}

void CupManager::SkipToNextLoopedBeachCup() {
    for (int left = CupCount(); left > 0; --left) {
        CompleteCurrentCup();
        if (currentCupIndex == 0) return;
    }
}

void CupManager::SetCurrentCup(int cupNumber) {
    Current().Complete();
    TellRace();
    UnlockCupByIndex(cupNumber);
    SetCupNumber(cupNumber);
}

void CupManager::UnlockCupByIndex(int index) {
    ReportCurrentCupCompleted();
    MoveOnTo(index);
}

}  // namespace flumeway
