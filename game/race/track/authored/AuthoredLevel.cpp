#include "game/race/track/authored/AuthoredLevel.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/presentation/quality/QualityController.h"
#include "game/race/braids/custom/CustomBraidCurves.h"
#include "game/race/braids/custom/CustomBraids.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr int ElementsPerFrame = 4, BakedTubesPerFrame = 12;

std::vector<std::string> BuildLaneElementIds(const CustomLevelData& level, const CustomLevelData::Lane& lane) {
    std::vector<std::string> ids = lane.HasStart ? level.StartElements : std::vector<std::string>();
    ids.insert(ids.end(), lane.Elements.begin(), lane.Elements.end());
    if (lane.HasFinish) ids.insert(ids.end(), level.FinishElements.begin(), level.FinishElements.end());
    return ids;
}

void ProcessMechanics(LevelMechanicProcessingType pass, const TubeList& lane) {
    if (!FeatureManager::IsOn(&FeatureConfiguration::LevelMechanics)) return;
    const LevelRandom::Scope scope;
    LevelMechanicsManager::Instance()->Process(pass, lane.back(), lane);
}

}  // namespace

// Its parts are routines of their own, which outlive it when it is stopped: they end when their track has gone.
Routine AuthoredLevel::GenerateCustomLevelAsync(Level level) {
    track.CurrentCustomLevelId = level->Name();
    track.PlayerStartOffset = level->PlayerStartOffset;
    track.ForcedPlayerPosition = level->ForcedPlayerPosition;
    FtueLevelAnalyticsTracker::OnCustomLevelLoaded(track.CurrentCustomLevelId);

    if (level->HasBakedLevel() && !level->HasBraidSections() && !QualityController::PrefersRuntimeLevelBuild())
        co_await LoadBakedLevelAsync(level);
    if (!_bakedLevelInstance && level->HasLanes()) co_await BuildLanesLevelAsync(level);
    if (track.Tubes().empty()) co_await BuildElementListAsync(level);
    co_await track.BuildWaitingMeshes();

    track.Content().PlaceLevelCollectables(level);
    const Task<> decoration = track.Content().SpawnDecoElementsAsync(level);
    co_await decoration;
    track.AllTubesLoaded();
}

// Baked.

Routine AuthoredLevel::LoadBakedLevelAsync(Level level) {
    const int generation = track.LevelContentGeneration();
    const AssetHandle<SceneObject> load = Assets::Load<SceneObject>(level->BakedLevelTemplate);
    co_await load;
    if (!track.IsCurrentLevelContentGeneration(generation)) co_return;
    if (!load.Succeeded()) {
        Log::Error("The baked template of level '{0}' could not be loaded; falling back to the run-time build.",
                   level->Name());
        co_return;
    }
    _bakedLevelHandle = load;
    _bakedLevelInstance = &Copy(*load.Result(), {}, {}, &track.Transform());
    _bakedLevelInstance->SetLocalScale(Vector3::One());
    if (const Ref<BakedLevelInfo> info = _bakedLevelInstance->GetComponent<BakedLevelInfo>()) AdoptBakedLanes(*info);
    if (track.Tubes().empty()) {
        Log::Error("Baked level '{0}' is missing BakedLevelInfo/lane data; cannot load.", level->Name());
        track.Lanes().Clear();
        ReleaseBakedLevel();
        co_return;
    }
    // Slides have no meshes in their files, and their width is the race's.
    const TubeList slides = track.AllSlides();
    int count = 0;
    for (const Tube& tube : slides) {
        if (count++ % BakedTubesPerFrame == 0) co_await NextFrame();
        if (!track.IsCurrentLevelContentGeneration(generation)) co_return;
        if (!tube->fixedMaterial) tube->SetMaterial(ColorManager::TubeMaterial(), true);
        tube->ResampleSplinesAndRebuildMesh();
    }
}

void AuthoredLevel::AdoptBakedLanes(const BakedLevelInfo& info) {
    track.PlayerLaneIndex = Clamp(info.PlayerLaneIndex, 0, Max(int(info.Lanes.size()) - 1, 0));
    for (const BakedLevelInfo::BakedLane& baked : info.Lanes) {
        TubeList& lane = track.Lanes().AddLane();
        float way = 0;
        for (int i = 0; i < int(baked.Tubes.size()); ++i) {
            const Tube tube = baked.Tubes[i];
            if (!tube) continue;
            tube->Initialize(tube->GetConfiguredTubeType(), false);
            SceneManager::ApplySegmentMetadata(tube, tube->Owner().Name(), i);
            tube->SetDistanceFromStart(std::exchange(way, way + tube->Length()));
            lane.push_back(tube);
            if (baked.IsReferenceLane) track.AppendTube(tube);
        }
        if (lane.empty()) continue;
        if (baked.HasFinish) lane.back()->isLaneFinishEnd = true;
        if (!baked.IsReferenceLane) continue;
        track.startingTube = lane.front();
        track.finishTube = lane.back();
    }
}

void AuthoredLevel::ReleaseBakedLevel() {
    Destroy(_bakedLevelInstance);
    _bakedLevelHandle.Release();
}

// Built from their elements.

AuthoredLevel::Tube AuthoredLevel::PlaceElement(const CustomLevelData& level, const Step& step, TubeList& lane) {
    const bool isTrack = &lane == &track.Tubes(), isCurve = CustomBraidCurves::IsToken(step.id);
    const Tube before = lane.empty() ? nullptr : lane.back();
    const Tube tube =
        !isCurve ? track.SpawnLevelElement(step.id)
                 : track.Braids().Custom().BuildCustomCurveTube(
                       CustomBraidCurves::Get(level.Curves, step.id), before,
                       Format(isTrack ? "Element {0} ('{1}')" : "Lane element {0} ('{1}')", step.index, step.id));
    if (!tube) return nullptr;
    SceneManager::ApplySegmentMetadata(tube, step.id, isTrack ? step.index + 1 : step.index);
    lane.push_back(tube);
    if (isTrack) track.AddSceneLength(tube->Length());
    if (isCurve) return tube;
    if (isTrack) SceneManager::SetOffScreenEntryActive(tube, false);
    using enum LevelMechanicProcessingType;
    ProcessMechanics(!before ? PreProcess : step.isLast ? PostProcess : Default, lane);
    SceneManager::ApplyCutTubeMechanic(*tube);
    tube->SetPosition(int(lane.size()) - 1, before, before ? Vector3() : step.offset);
    return tube;
}

Routine AuthoredLevel::BuildElementListAsync(Level level) {
    const int generation = track.LevelContentGeneration();
    track.PrewarmRuntimeTubePools();
    track.Braids().Custom().PlanCustomBraidSections(level);
    track.startingTube = track.PopPooledTube(track.m_FirstTubeObject);
    SceneManager::ApplySegmentMetadata(track.startingTube, track.m_FirstTubeObject->Name(), 0);
    track.AppendTube(track.startingTube);
    ProcessMechanics(LevelMechanicProcessingType::PreProcess, track.Tubes());
    track.startingTube->SetPosition(0, nullptr);

    const int count = int(level->Elements.size());
    Tube last;
    for (int i = 0; i < count; ++i) {
        if (i > 0 && i % ElementsPerFrame == 0) co_await NextFrame();
        if (!track.IsCurrentLevelContentGeneration(generation)) co_return;
        last = PlaceElement(*level, {level->Elements[i], i, i + 1 == count}, track.EditTubes());
        track.Braids().Custom().PlaceCustomBraidSectionAfter(i);
    }
    if (!last)
        Log::Warning("Level '{0}' ends without its last element; the tube before it is the finish.", level->Name());
    track.finishTube = track.Tubes().back();
}

// The first lane with a start is the track and the player's. It takes its time; the others are built at once when that
// is done, or when somebody asks for them.
Routine AuthoredLevel::BuildLanesLevelAsync(Level level) {
    const int generation = track.LevelContentGeneration();
    const auto withStart = std::ranges::find(level->Lanes, true, &CustomLevelData::Lane::HasStart);
    track.PlayerLaneIndex = withStart == level->Lanes.end() ? 0 : int(withStart - level->Lanes.begin());
    for (int index = 0; index < int(level->Lanes.size()); ++index) {
        const CustomLevelData::Lane authored = level->Lanes[index];
        const std::vector<std::string> ids = BuildLaneElementIds(*level, authored);
        const auto place = [this, level, ids, authored](int i, TubeList& lane) {
            const Tube tube = PlaceElement(*level, {ids[i], i, i + 1 == int(ids.size()), authored.Offset}, lane);
            if (i + 1 == int(ids.size()) && authored.HasFinish && !lane.empty()) lane.back()->isLaneFinishEnd = true;
            return tube;
        };
        if (index != track.PlayerLaneIndex) {
            track.Lanes().AddLane([place, count = int(ids.size())](TubeList& lane) {
                for (int i = 0; i < count; ++i) place(i, lane);
            });
            continue;
        }
        TubeList& sequence = track.Lanes().AddLane();
        TubeList lane;  // nobody is to ride half of it
        for (int i = 0; i < int(ids.size()); ++i) {
            const Tube tube = place(i, lane);
            if (tube) track.AppendTube(tube);
            if (tube && lane.size() % ElementsPerFrame == 0) co_await NextFrame();
            if (!track.IsCurrentLevelContentGeneration(generation)) co_return;
        }
        if (lane.empty()) continue;
        sequence = lane;
        track.startingTube = lane.front();
        track.finishTube = lane.back();
        track.AlignFinishTubeWithStart();
    }
    if (track.Tubes().empty()) {
        Log::Error("Level '{0}' has no tube in the player's lane; it is built from its list of elements.",
                   level->Name());
        track.Lanes().Clear();
    }
    for (int index = 0; index < track.LaneCount(); ++index) track.GetLaneSequence(index);
}

}  // namespace flumeway
