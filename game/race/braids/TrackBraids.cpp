#include "game/race/braids/TrackBraids.h"

#include "engine/core/Profiler.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/catalog/CatalogBraids.h"
#include "game/race/braids/custom/CustomBraids.h"
#include "game/race/braids/downhill/DownhillBraids.h"
#include "game/race/braids/intertwined/IntertwinedBraids.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr float BraidCoinMargin = 25, BraidCoinSpacing = 90, BraidCoinDistance = 8;
constexpr int BraidCoinsPerCluster = 5;
constexpr float BraidObstacleStart = 10, IntertwinedHazardPassOffset = 18;

const BraidedLanesRemoteConfig& BraidedSettings() { return FeatureManager::Configuration().BraidedLanes.Config(); }
const IntertwinedLanesRemoteConfig& WovenSettings() {
    return FeatureManager::Configuration().IntertwinedLanes.Config();
}

}  // namespace

TrackBraids::TrackBraids(SceneManager& track)
    : works(std::make_unique<LaneWorks>(track)),
      catalog(std::make_unique<CatalogBraids>(*works)),
      downhill(std::make_unique<DownhillBraids>(*works)),
      intertwined(std::make_unique<IntertwinedBraids>(*works)),
      custom(std::make_unique<CustomBraids>(*works, *catalog)) {}

TrackBraids::~TrackBraids() = default;

// Laying.

void TrackBraids::ResolveIntertwinedRace() { intertwined->ResolveIntertwinedRace(); }
bool TrackBraids::IntertwinedRaceRequested() { return IntertwinedBraids::IntertwinedRaceRequested(); }

void TrackBraids::PlanLanes() {
    static ProfilerMarker marker("Braid.Plan");
    const ProfilerMarker::Scope scope(marker);
    DeleteBraidTubes();
    if (downhill->PlanDownhillBraids()) return intertwined->NoteDownhillRaceForIntertwined();
    if (!intertwined->TryPlanIntertwinedRace() && !catalog->PlanBraidSection()) intertwined->NoteNonIntertwinedRace();
}

void TrackBraids::PrewarmBraidPrefabs() { catalog->Prewarm(); }
bool TrackBraids::TryStepBraid() { return catalog->TryStepBraid(); }
void TrackBraids::ApplyDownhillJump(TubeSceneController& tube) { downhill->ApplyDownhillJump(tube); }

void TrackBraids::MiddleTubeJoined() {
    downhill->TryBuildDownhillBraid();
    intertwined->TryBuildIntertwinedSection();
}

bool TrackBraids::HasWaitingMeshes() const { return works->HasWaitingMeshes(); }
void TrackBraids::BuildWaitingMesh() { works->BuildWaitingMesh(); }
int TrackBraids::AuthoredTubeCount() const { return catalog->AuthoredTubeCount(); }
float TrackBraids::IntertwinedExtraLength() const { return intertwined->IntertwinedExtraLength(); }

void TrackBraids::FinishBraidTrack() {
    catalog->FinishBraidTrack();
    downhill->FinishDownhillTrack();
    intertwined->FinishIntertwinedTrack();
    while (HasWaitingMeshes()) BuildWaitingMesh();
}

void TrackBraids::CompleteBraidSections() {
    for (const std::shared_ptr<BraidSection>& section : works->sections) {
        if (!section->LastMainNode) continue;
        section->Complete();
        SpawnBraidStrandContent(*section);
    }
    downhill->ReportDownhillBraids();
}

// Coins lie at the same share of every lane, however long it is.
void TrackBraids::SpawnBraidStrandContent(const BraidSection& section) {
    const bool isCustom = works->plannedType == BraidRaceType::Custom, isWoven = IsIntertwinedRace();
    const bool hasCoins = isCustom  ? works->track.Content().SpawnsRandomCollectables()
                          : isWoven ? WovenSettings().CoinsOnStrands
                                    : BraidedSettings().CoinsOnStrands;
    const bool hasObstacles = !isCustom && RaceManager::Instance()->ObstaclesEnabled &&
                              (isWoven ? WovenSettings().ObstaclesOnLanes : BraidedSettings().ObstaclesOnStrands);
    if (!hasCoins && !hasObstacles) return;

    ObstacleTrampManager& obstacles = *ObstacleTrampManager::Instance();
    const int countOfTrack = obstacles.NumberOfObstaclesSpawned();
    const IntertwinedSection* const woven = intertwined->TryGetIntertwinedSection(section);
    const float span = section.EndDistance() - section.StartDistance();
    const LevelRandom::Scope scope;
    for (int chain = section.IsNested ? 1 : 0; chain < BraidRouter::ChainCount; ++chain) {
        const TubeList tubes(section.PiecesOf(chain).begin(), section.PiecesOf(chain).end());
        if (tubes.empty()) continue;
        float length = 0;
        for (const Tube& tube : tubes) length += tube->Length();
        for (float at = BraidCoinMargin; hasCoins && at < span - BraidCoinMargin; at += BraidCoinSpacing)
            CoinSpawnManager::Instance()->SpawnCoins(length * at / span, BraidCoinsPerCluster, BraidCoinDistance,
                                                     &tubes);
        if (!hasObstacles) continue;
        if (chain != BraidRouter::MainChain) obstacles.Spawn(BraidObstacleStart, &tubes);
        if (!woven || woven->HazardSlot < 0 || BraidRouter::ChainForSplitSlot(woven->HazardSlot) != chain) continue;
        for (int pass = 1; pass < WovenSettings().HazardObstacleMultiplier; ++pass)
            obstacles.Spawn(BraidObstacleStart + IntertwinedHazardPassOffset * float(pass), &tubes);
    }
    obstacles.SetObstacleCount(countOfTrack);
}

void TrackBraids::RestoreBraidStrandObstacles() {
    for (const Tube& tube : works->sideTubes)
        if (tube)
            for (const Ref<ObstacleController>& obstacle : tube->Owner().FindAllBelow<ObstacleController>(true))
                obstacle->ResetObstacle();
}

void TrackBraids::DeleteBraidTubes() {
    works->Clear();
    catalog->Reset();
    downhill->Reset();
    intertwined->Reset();
    custom->Reset();
}

// Riding.

TrackBraids* TrackBraids::WithSections() {
    const Ref<LevelManager> level = LevelManager::Registered();
    TrackBraids* const braids =
        level && level->DefaultLevelGenerator ? &level->DefaultLevelGenerator->Braids() : nullptr;
    return braids && braids->HasBraidSections() ? braids : nullptr;
}

const std::vector<std::shared_ptr<BraidSection>>& TrackBraids::BraidSections() const { return works->sections; }
const std::vector<TrackBraids::Tube>& TrackBraids::SideTubes() const { return works->sideTubes; }

bool TrackBraids::ContainsSection(const Section& section) const {
    return std::find(works->sections.begin(), works->sections.end(), section) != works->sections.end();
}

TrackBraids::Section TrackBraids::FindBraidSectionByEntry(Tube tube) const {
    for (const std::shared_ptr<BraidSection>& section : works->sections)
        if (section->IsComplete() && section->EntryTube == tube) return section;
    return nullptr;
}

bool TrackBraids::TryFindBraidPiece(Tube tube, Section& section, int& chain, int& piece) const {
    section = nullptr;
    chain = piece = -1;
    for (const std::shared_ptr<BraidSection>& one : works->sections) {
        if (!one->IsComplete() || !one->TryFindPiece(tube, chain, piece)) continue;
        section = one;
        return true;
    }
    return false;
}

bool TrackBraids::IsDownhillBraidRace() const { return downhill->IsDownhillBraidRace(); }
bool TrackBraids::IsIntertwinedRace() const { return BuiltBraidRaceType() == BraidRaceType::Intertwined; }
bool TrackBraids::IsCustomBraidRace() const { return BuiltBraidRaceType() == BraidRaceType::Custom; }

float TrackBraids::BraidSideRollThresholdDeg() const {
    return IsIntertwinedRace() ? WovenSettings().SideRollThresholdDeg : BraidedSettings().SideRollThresholdDeg;
}

int TrackBraids::BotSlot(const BraidSection& section, int racerStream) const {
    const uint32_t seed = RaceManager::Instance()->CurrentLevelSeed;
    if (const IntertwinedSection* const woven = intertwined->TryGetIntertwinedSection(section))
        return IntertwinedBotPolicy::PickSlot(IntertwinedBotPolicy::UnitValue(seed, racerStream, section.Index),
                                              woven->BoostSlot, WovenSettings());
    const BraidedLanesRemoteConfig& settings = BraidedSettings();
    return BraidRouter::WeightedSlot(BraidRouter::HashedUnitValue(seed, racerStream, section.Index),
                                     settings.BotWeightLeft, settings.BotWeightCentre, settings.BotWeightRight);
}

BraidRaceType TrackBraids::BuiltBraidRaceType() const {
    return HasBraidSections() ? works->plannedType : BraidRaceType::None;
}
BraidRaceType TrackBraids::RolledBraidRaceType() const { return works->rolledType; }
const std::string& TrackBraids::BraidSkipReason() const { return works->skipReason; }

}  // namespace flumeway
