#include "game/race/flow/phases/FtueRaceHelper.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int FirstCup = 1;
const PlayerPrefsInt nextStartPosition("FtueNextRaceStartPositionIndex", -1, false);
const PlayerPrefsInt directStartConsumed("FtueDirectRaceStartConsumed", 0, false);

bool IsRaceOfFirstCup() {
    const std::optional<RaceInCups>& race = RaceInCups::Played();
    return race && race->cupNumber == FirstCup && LevelManager::Registered();
}

}  // namespace

bool FtueRaceHelper::IsFtueFeatureEnabled() { return FeatureManager::IsOn(&FeatureConfiguration::NewFTUEConfig); }
bool FtueRaceHelper::IsFtueCupRace() { return IsFtueFeatureEnabled() && IsRaceOfFirstCup(); }
bool FtueRaceHelper::IsFtueCupRaceWithinFirstThreeRaces() {
    if (!IsFtueCupRace()) return false;
    const int race = RaceInCups::Current()->raceInCup;
    return race >= 1 && race <= 3;
}

// Whether the flow for new players is on doesn't matter here.
bool FtueRaceHelper::IsDirectRaceStartEnabled() {
    if (!FeatureManager::HasConfiguration() || !FeatureManager::Configuration().NewFTUEConfig.Record()) return false;
    const NewFTUERemoteConfig& record = FeatureManager::Configuration().NewFTUEConfig.Config();
    return record.DirectRaceStart && FeatureManager::CurrentLevel() >= record.FirstTimeAppearance;
}
bool FtueRaceHelper::IsDirectRaceStartCupRace() { return IsDirectRaceStartEnabled() && IsRaceOfFirstCup(); }
bool FtueRaceHelper::IsDirectRaceStartConsumed() { return directStartConsumed.Value() == 1; }
void FtueRaceHelper::MarkDirectRaceStartConsumed() {
    if (IsDirectRaceStartConsumed()) return;
    directStartConsumed.SetValue(1);
    PlayerPrefsFlush::RequestFlush();
}
bool FtueRaceHelper::ShouldAutoStartDirectRace() { return IsDirectRaceStartCupRace() && !IsDirectRaceStartConsumed(); }

int FtueRaceHelper::GetQualificationTarget() {
    constexpr int WithoutElimination = 16;
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    if (!elimination || !elimination->IsEnabled()) return WithoutElimination;
    return elimination->GetQualifyingSpotAt(race ? race->raceInCup - 1 : 0);
}
int FtueRaceHelper::GetQualificationFloorIndex(int playerPositionIndex) {
    return playerPositionIndex < 3 ? 2 : GetQualificationTarget() - 1;
}
void FtueRaceHelper::EnsurePlayerQualifies(int& position) {
    const int target = GetQualificationTarget();
    if (position >= target) position = target - 1;
}
int FtueRaceHelper::PlaceBeforeFinish(int place, float metresLeft) {
    constexpr float MetresForEachPlace = 40;  // more than a second
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    if (!IsFtueCupRace() || !elimination || !elimination->IsEnabled()) return place;
    return Min(place, GetQualificationTarget() - 1 + int(metresLeft / MetresForEachPlace));
}

bool FtueRaceHelper::ShouldPersistStartPositionPerRace() {
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    return IsFtueFeatureEnabled() && FeatureManager::Configuration().NewFTUEConfig.Config().SaveProgressPerRace &&
           race && race->cupNumber == FirstCup;
}
void FtueRaceHelper::SaveNextRaceStartPosition(int index) {
    if (!ShouldPersistStartPositionPerRace()) return;
    nextStartPosition.SetValue(index);
    PlayerPrefsFlush::RequestFlush();
}
bool FtueRaceHelper::TryGetSavedStartPositionIndex(int& index) {
    index = ShouldPersistStartPositionPerRace() ? nextStartPosition.Value() : -1;
    return index >= 0;
}
void FtueRaceHelper::ClearSavedStartPosition() {
    if (!nextStartPosition.HasValue()) return;
    nextStartPosition.Clean();
    PlayerPrefsFlush::RequestFlush();
}

}  // namespace flumeway
