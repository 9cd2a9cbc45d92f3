// The areas of the progression map as cups.
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"

namespace flumeway {

using namespace engine;

namespace {

ProgressionMapRemoteConfig& MapRecord() { return FeatureManager::Configuration().ProgressionMap.Config(); }
int MapIteration() { return Max(1, ProgressionMapProgress::Iteration()); }

CupSettings CreateAreaSettings(std::string name, const ProgressionArea& area) {
    const int races = area._levels >= 1 ? area._levels : Max(1, int(area._qualifyingSpots.size()));
    return {std::move(name), area._worldId, races, area._qualifyingSpots};
}

CupSettings CreateLoopedAreaSettings(std::string name, std::string worldId) {
    constexpr int WithoutPositions = 3;
    const std::vector<int>& positions = MapRecord().LoopedQualifyingPositions;
    CupSettings settings{std::move(name), std::move(worldId), Max(1, MapRecord().LoopedAreasLevels), {}};
    for (int race = 0; race < settings.levels; ++race)
        settings.qualifyingSpots.push_back(positions.empty() ? WithoutPositions : SpotsOfRace(positions, race));
    return settings;
}

}  // namespace

bool CupManager::IsAreasActive() { return FeatureManager::IsOn(&FeatureConfiguration::ProgressionMap); }
int CupManager::AreaPlayersPerRace() { return MapRecord().AreaPlayersPerRace; }
bool CupManager::ReturnToMenuAfterEachRace() { return IsAreasActive() && MapRecord().ReturnToMenuAfterEachRace; }

bool CupManager::CreateAreaCups(int pass) {
    for (const ProgressionArea& area : MapRecord().GetProgressionAreas()) {
        const std::string& name = area._areaName.empty() ? area._areaId : area._areaName;
        const std::string& id = area._areaId.empty() ? area._worldId : area._areaId;
        cups.emplace_back(pass < 2 ? CreateAreaSettings(name, area) : CreateLoopedAreaSettings(name, area._worldId),
                          pass, CupData::Options{.isAreaCup = true, .progressId = "area_" + id});
    }
    return !cups.empty();
}

bool CupManager::HasAreaCupsOfMapIteration() const {
    return !cups.empty() && cups.front().IsAreaCup() && iteration.Value() == MapIteration();
}

void CupManager::EnsureAreaCupsConfigured() {
    if (IsAreasActive() && !HasAreaCupsOfMapIteration()) SyncAreaCupsFromProgress(false);
}
void CupManager::SyncAreaFromProgressionMap() {
    if (IsAreasActive()) SyncAreaCupsFromProgress(false);
}

void CupManager::SyncAreaCupsFromProgress(bool resetCurrentAreaProgress) {
    if (!HasAreaCupsOfMapIteration()) {
        iteration.SetValue(MapIteration());
        CreateCups(MapIteration());
    }
    ApplyAreaIndex(ProgressionMapProgress::AreaIndex(), resetCurrentAreaProgress);
}

void CupManager::ApplyAreaIndex(int areaIndex, bool resetCurrentAreaProgress) {
    currentCupIndex = Clamp(areaIndex, 0, CupCount() - 1);
    for (int i = 0; i < CupCount(); ++i) {
        CupData& cup = cups[size_t(i)];
        if (i < currentCupIndex) cup.Complete();
        else if (i > currentCupIndex && cup.IsUnlocked()) cup.ResetProgress(true);
    }
    if (resetCurrentAreaProgress || !Current().IsUnlocked()) Current().ResetProgress(false);
    SetCupNumber(ProgressionMapProgress::UnlockedAreaOrdinal() + 1);
}

void CupManager::AdvanceUnlockedArea() {
    ReportCurrentCupCompleted();
    TrackCupCompleteAdjustOnce();
    SyncAreaCupsFromProgress(true);
    OnCupUnlocked.Raise(Current());
}

}  // namespace flumeway
