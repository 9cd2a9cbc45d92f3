#include "game/race/track/RacingLaneBuild.h"

#include "engine/core/Random.h"
#include "engine/picture/Material.h"
#include "game/race/braids/LaneWorks.h"
#include "game/race/track/GenerationTuning.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr float LaneLateralSpacing = 35, LaneStackHeight = 25;
constexpr float PoolCentreOffset = 15, LaneFinishHeight = 15;
constexpr float LaneArrivalDistance = 30;  // twice that where nothing more fits
constexpr float FinishClearance = 10;      // a slide's width
constexpr size_t LanePatternMaxElements = 400;
constexpr int LaneMaxBacktracks = 6;
constexpr float LaneBackfoldAllowance = 30, LaneMaxHeadingErrorDegrees = 100;
// Scores.
constexpr float LaneSteerWeight = 1.5f, LaneHeightWeight = 1.5f, LaneFinishAlignDistance = 200;
constexpr float LaneCrossingBonus = 40, LaneRepeatPenalty = 60, PatternRequiredBonus = 200;
constexpr int MinPatternsPerLane = 2;

}  // namespace

RacingLaneBuild::RacingLaneBuild(SceneManager& track, PatternTubes& patterns, int laneIndex, TubeList& lane)
    : track(track),
      patterns(patterns),
      LaneIndex(laneIndex),
      Lane(lane),
      material(track.Braids().Works().colours.ResolveLaneMaterial(laneIndex)),
      _obstacleGrid(GenerationTuning::LaneCrossClearance),
      OwnGrid(GenerationTuning::LaneCrossClearance) {
    const SceneObject& start = track.StartingTube()->Owner();
    const TubeSceneController& finish = *track.FinishTube();
    if (const auto geometry = track.m_FinishTubeObject
                                  ? patterns.Catalogue().TryGetPrefabGeometry(track.m_FinishTubeObject)
                                  : std::nullopt)
        _trampForwardLength = geometry->ExitOffset.XZ().Length();
    const Vector3 heading = finish.GetLastPointDirection() * Vector3(1, 0, 1);
    Target = finish.GetLastPointPosition() +
             (heading.LengthSquared() > 0.0001f ? heading.Normalized() : start.Forward()) * PoolCentreOffset;
    TargetY = finish.Owner().Position().y + LaneFinishHeight;
    if (track.m_FinishTubeObject) PatternTubes::AddTubeSamples(finish, finishSamples);
    for (Vector3& sample : finishSamples) sample = finish.Owner().ToLocal(sample);

    const SceneManager::Tube first = track.PopPooledTube(track.m_FirstTubeObject);
    first->SetPosition(1, track.StartingTube());
    first->SetWorldPose(start.Position() +
                            start.Right() * (LaneLateralSpacing * float(SceneManager::LaneSignedRank(laneIndex))) +
                            Vector3::Up() * (LaneStackHeight * float(laneIndex)),
                        start.Rotation());
    AddLaneTube(first);
    if (const Choice opening = patterns.Catalogue().OpeningChoice(SceneManager::DownwardOnly())) Take(opening);
}

void RacingLaneBuild::CollectLaneObstaclePoints() {
    for (int index = 0; index < track.LaneCount(); ++index) {
        if (index == LaneIndex) continue;
        std::vector<Vector3> samples;
        for (const SceneManager::Tube& tube : *track.GetLaneSequence(index))
            PatternTubes::AddTubeSamples(*tube, samples);
        _obstacleGrid.AddRange(samples);
        if (index == 0) _mainLaneSamples = std::move(samples);
    }
}

bool RacingLaneBuild::StepRacingLane() {
    if (Lane.size() > LanePatternMaxElements) return false;
    if (Pending.empty()) {
        const Situation at = FindSituation();
        const Choice choice = at.distance > LaneArrivalDistance ? SelectLaneChoice(at) : nullptr;
        if (!choice) {
            Arrived = at.distance <= 2 * LaneArrivalDistance && HasRoomForFinish(at.entry, at.yaw);
            return !Arrived && BacktrackLane();
        }
        Take(choice);
        patterns.RecordPatternUse(*choice);
    }
    const SceneManager::Tube tube = track.PopPooledTube(Pending.front());
    Pending.pop_front();
    SceneManager::ApplyCutTubeMechanic(*tube);
    tube->SetPosition(int(Lane.size()) + 1, Lane.back());
    AddLaneTube(tube);
    SyncOwnPoints();
    return true;
}

void RacingLaneBuild::FinishRacingLane() {
    if (!Arrived) return;
    if (track.m_FinishTubeObject) {
        const SceneManager::Tube finish = track.PopPooledTube(track.m_FinishTubeObject);
        finish->SetPosition(int(Lane.size()) + 1, Lane.back());
        SceneManager::SetFinishKillZoneActive(finish, false);
        AddLaneTube(finish);
    }
    Lane.back()->isLaneFinishEnd = true;
}

// All lanes aim at one point: a finish that would run through another slide there makes a dead end.
bool RacingLaneBuild::HasRoomForFinish(Vector3 entry, float yaw) const {
    const Pose frame{entry, Quaternion::Euler(0, yaw, 0)};
    return std::ranges::none_of(finishSamples, [&](Vector3 sample) {
        const Vector3 point = frame.Point(sample);
        return _obstacleGrid.AnyWithin(point, FinishClearance) || OwnGrid.AnyWithin(point, FinishClearance);
    });
}

void RacingLaneBuild::AddLaneTube(Ref<TubeSceneController> tube) {
    if (material) tube->SetMaterial(material, true);
    Lane.push_back(tube);
}

void RacingLaneBuild::SyncOwnPoints() {
    const auto first = std::next(Lane.begin(), std::ptrdiff_t(OwnSampledCount));
    float after = 0;
    for (auto tube = first; tube != Lane.end(); ++tube) after += (*tube)->Length();
    std::vector<Vector3> samples;
    for (auto tube = first; tube != Lane.end() && (after -= (*tube)->Length()) >= GenerationTuning::LaneOwnRunway;
         ++tube) {
        PatternTubes::AddTubeSamples(**tube, samples);
        ++OwnSampledCount;
    }
    OwnGrid.AddRange(samples);
}

// Choosing.

RacingLaneBuild::Situation RacingLaneBuild::FindSituation() const {
    const Pose exit = Lane.back()->LastPoint();
    const Vector3 way = (Target - exit.position) * Vector3(1, 0, 1);
    const Vector3 target = way.LengthSquared() >= 1 ? Target - way.Normalized() * _trampForwardLength : Target;
    return {exit.position, exit.rotation.ToEuler().y, target, (target - exit.position).XZ().Length(),
            SideOfMain(exit.position)};
}

RacingLaneBuild::Choice RacingLaneBuild::SelectLaneChoice(const Situation& at) {
    const PatternCatalogue& catalogue = patterns.Catalogue();
    if (BridgeRemaining >= 1) {
        const Choice bridge = SelectLaneFrom({&catalogue.Bridges()}, at, false);
        return bridge ? bridge : SelectLaneFrom({&catalogue.Patterns()}, at, false);
    }
    const Choice fresh = SelectLaneFrom({&catalogue.Patterns(), &catalogue.Elements()}, at, true);
    return fresh ? fresh : SelectLaneFrom({&catalogue.Patterns(), &catalogue.Elements()}, at, false);
}

RacingLaneBuild::Choice RacingLaneBuild::SelectLaneFrom(std::initializer_list<const Choices*> lists,
                                                        const Situation& at, bool excludeRecent) {
    const size_t remembered = Min(Groups.size(), excludeRecent ? GenerationTuning::RecentSegmentMemory : 1);
    const std::span<const Choice> recent = std::span(Groups).last(remembered);
    Choice best;
    float bestScore = 0;
    for (const Choices* const list : lists)
        for (const Choice& choice : *list) {
            if ((choice->IsPattern && std::ranges::count(recent, choice) > 0) ||
                Banned.contains({Groups.size(), choice->Id}))
                continue;
            const std::optional<float> score = Score(*choice, at);
            if (!score || (best && *score <= bestScore)) continue;
            best = choice;
            bestScore = *score;
        }
    return best;
}

std::optional<float> RacingLaneBuild::Score(const PatternChoice& choice, const Situation& at) const {
    using namespace GenerationTuning;
    const Pose frame{at.entry, Quaternion::Euler(0, at.yaw, 0)};
    const Vector3 exit = frame.Point(choice.ExitOffset), onwards = at.target - exit;
    const float distance = onwards.XZ().Length();
    if (choice.IsPattern && distance > at.distance + LaneBackfoldAllowance) return std::nullopt;
    const float headingError =
        distance > 1 ? Abs(DeltaAngle(at.yaw + choice.YawDelta, Atan2(onwards.x, onwards.z) * RadiansToDegrees)) : 0;
    if (headingError > LaneMaxHeadingErrorDegrees) return std::nullopt;
    const float floor = track.FinishTube()->Owner().Position().y;
    for (const Vector3 sample : choice.LocalSamples) {
        const Vector3 point = frame.Point(sample);
        if (point.y < floor || _obstacleGrid.AnyWithin(point, LaneCrossClearance) ||
            OwnGrid.AnyWithin(point, LaneCrossClearance))
            return std::nullopt;
    }
    if (distance <= LaneArrivalDistance && !HasRoomForFinish(exit, at.yaw + choice.YawDelta)) return std::nullopt;

    const float stacked = LaneStackHeight * float(LaneIndex) + _mainLaneSamples[NearestMainSample(exit)].y;
    const float height = Lerp(stacked, TargetY, 1 - distance / LaneFinishAlignDistance);
    float score = at.distance - distance - LaneSteerWeight * headingError - LaneHeightWeight * Abs(exit.y - height) -
                  patterns.CrossRacePenalty(choice);
    if (at.side * SideOfMain(exit) < 0) score += LaneCrossingBonus;
    if (!Groups.empty() && Groups.back()->Id == choice.Id) score -= LaneRepeatPenalty;
    if (choice.IsPattern) {
        score += PatternLengthBonus * float(choice.Prefabs.size()) + PatternPreferenceBonus;
        if (std::ranges::count(Groups, true, &PatternChoice::IsPattern) <= MinPatternsPerLane)
            score += PatternRequiredBonus;
    }
    return score + VarietyJitter * Random::Value();
}

void RacingLaneBuild::Take(const Choice& choice) {
    Groups.push_back(choice);
    Pending.assign(choice->Prefabs.begin(), choice->Prefabs.end());
    if (choice->IsPattern) DrawBridge();
    else if (BridgeRemaining >= 1) --BridgeRemaining;
}

void RacingLaneBuild::DrawBridge() {
    BridgeRemaining = Random::Range(GenerationTuning::BridgeMinElements, GenerationTuning::BridgeMaxElements + 1);
}

bool RacingLaneBuild::BacktrackLane() {
    if (Backtracks >= LaneMaxBacktracks || Groups.empty()) return false;
    ++Backtracks;
    const Choice undone = Groups.back();
    Groups.pop_back();
    for (size_t i = 0; i < undone->Prefabs.size(); ++i) {
        track.RecycleTube(Lane.back());
        Lane.pop_back();
    }
    Banned.insert({Groups.size(), undone->Id});
    BridgeRemaining = 0;
    if (!Groups.empty() && Groups.back()->IsPattern) DrawBridge();
    OwnGrid.Clear();
    OwnSampledCount = 0;
    SyncOwnPoints();
    return true;
}

size_t RacingLaneBuild::NearestMainSample(Vector3 point) const {
    const auto distance = [&](Vector3 sample) { return (sample - point).XZ().LengthSquared(); };
    return size_t(std::ranges::min_element(_mainLaneSamples, {}, distance) - _mainLaneSamples.begin());
}

int RacingLaneBuild::SideOfMain(Vector3 point) const {
    const size_t i = NearestMainSample(point);
    const Vector3 along =
        _mainLaneSamples[Min(i + 1, _mainLaneSamples.size() - 1)] - _mainLaneSamples[i > 0 ? i - 1 : 0];
    const Vector3 across = point - _mainLaneSamples[i];
    const float cross = along.x * across.z - along.z * across.x;
    return Abs(cross) < 1 ? 0 : int(Sign(cross));
}

}  // namespace flumeway
