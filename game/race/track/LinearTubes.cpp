#include "game/race/track/LinearTubes.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr std::array RampPartNames{"downwardtubestart", "downwardtubemiddle", "downwardtubeend"};
constexpr float ConeHalfAngleTangent = 0.36397022f;  // of 20 degrees: the corridor towards the pool
constexpr float ConeMinHalfWidth = 60;
constexpr float TargetDescentRatio = 0.7f;  // per unit of way forward
constexpr float DescentBand = 80;
constexpr float MaxHeadingDeviationDegrees = 45;
constexpr int OpeningRampMiddleCount = 4, MiniRampMiddleCount = 2;
constexpr int ForcedTurnSlotRange = 3;
constexpr size_t RecentSegmentMemory = 4;
constexpr float RepeatPenalty = 35, VarietyJitter = 25, UnusedSegmentBonus = 40;
constexpr int MinDistinctSegmentsPerLevel = 6;
constexpr float DownwardOnlyBridgeChance = 0.5f;

std::string Lower(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return text;
}
bool Contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

bool IsDownwardOnly() {
    const FeatureConfiguration& features = FeatureManager::Configuration();
    return features.LevelGeneration && features.LevelGeneration.Config().downwardOnlyEnabled;
}

}  // namespace

float LinearTubes::EstimateTurnSign(const std::string& name) {
    const bool left = name.ends_with(" l") || Contains(name, " l "), right = name.ends_with(" r") || Contains(name, " r ");
    return left == right ? 0.0f : left ? -1.0f : 1.0f;
}

int LinearTubes::LegacyIndex() { return track.TubePatterns(); }

void LinearTubes::BuildLinearCandidates() {
    linearCandidates.clear();
    std::set<std::string> plainNames;
    for (int i = 0; i < int(track.m_TubeObjects.size()); ++i) {
        const SceneManager::Template& prefab = track.m_TubeObjects[size_t(i)];
        if (!prefab) continue;
        const std::string name = Lower(prefab->Name());
        if (Contains(name, "360") || Contains(name, "downwardtube")) continue;
        linearCandidates.push_back(i);
        segmentKeys[i] = name;
        const bool isDown = Contains(name, "down");
        const SegmentShape shape{EstimateTurnSign(name), isDown ? 1.0f : 0.0f, Contains(name, "90"), isDown};
        const SegmentShape& known = segmentShapes.try_emplace(i, shape).first->second;
        if (!known.IsSharpTurn && !known.IsDownSegment) plainNames.insert(name);
    }
    distinctSegmentTarget = Min(int(plainNames.size()), MinDistinctSegmentsPerLevel);
    if (int(plainNames.size()) < MinDistinctSegmentsPerLevel)
        Log::Warning("Linear level generation has only {0} freely-placeable segment types available (wanted {1}); levels will "
                     "repeat. Add more segments to m_TubeObjects.",
                     plainNames.size(), MinDistinctSegmentsPerLevel);
}

int LinearTubes::SelectLinearTubeIndex() {
    if (linearCandidates.empty()) BuildLinearCandidates();
    if (linearCandidates.empty() || !track.startingTube || track.tubes.empty()) return LegacyIndex();

    const bool isFirstChoice = track.tubes.size() <= 1;
    if (isFirstChoice) {
        recentSegments.clear();
        usedSegmentKeys.clear();
        pendingRampParts.clear();
        EnqueueRampParts(OpeningRampMiddleCount);
        freeSegmentsPlaced = 0;
        mainHasTurn = false;
        mainForcedTurnSlot = Random::Range(0, ForcedTurnSlotRange);
    }
    const bool isDownwardOnly = IsDownwardOnly();
    if (isDownwardOnly) {
        bool placeBridge = false;
        const int index = SelectDownwardOnlyIndex(placeBridge);
        if (!placeBridge) return index;
    }
    if (!pendingRampParts.empty()) return TakePendingRampPart();

    // Where the track has come to, seen from its start.
    const SceneObject& start = track.startingTube->Owner();
    const TubeSceneController& last = *track.tubes.back();
    const Vector3 way = last.GetLastPointPosition() - start.Position();
    const float forward = Dot(way, start.Forward()), lateral = Dot(way, start.Right()), drop = -way.y;
    const float halfWidth = Max(forward, 0.0f) * ConeHalfAngleTangent + ConeMinHalfWidth;
    const bool isTooHigh = drop < TargetDescentRatio * Max(forward, 0.0f) - DescentBand;

    Vector3 heading = last.GetLastPointDirection();
    heading.y = 0;
    const float deviation = heading.LengthSquared() > 0.0001f ? SignedAngle(start.Forward(), heading, Vector3::Up()) : 0;
    const float wantedTurn = deviation > MaxHeadingDeviationDegrees    ? -1
                             : deviation < -MaxHeadingDeviationDegrees ? 1
                             : lateral > halfWidth                     ? -1
                             : lateral < -halfWidth                    ? 1
                                                                       : 0;
    // A track that never sinks fast enough must end all the same: no new ramp once it is long enough.
    if (isTooHigh && !isDownwardOnly && !track.HasReachedMinStartFinishDistance()) {
        EnqueueRampParts(MiniRampMiddleCount);
        if (!pendingRampParts.empty()) return TakePendingRampPart();
    }

    const float sideways = halfWidth > 0.01f ? Abs(lateral) / halfWidth : 1;
    const float drift = Clamp01(Max(sideways, Abs(deviation) / MaxHeadingDeviationDegrees));
    const bool turnIsForced = !mainHasTurn && freeSegmentsPlaced >= mainForcedTurnSlot;

    int best = -1;
    float bestScore = 0;
    for (const int index : linearCandidates) {
        const SegmentShape& shape = segmentShapes[index];
        if (shape.IsDownSegment != isFirstChoice) continue;
        if (turnIsForced && shape.TurnSign == 0) continue;
        if (shape.IsSharpTurn && (wantedTurn == 0 || Sign(shape.TurnSign) != wantedTurn)) continue;

        float turn = 100 * wantedTurn * shape.TurnSign;
        if (wantedTurn == 0) {
            turn = -45 * drift * Abs(shape.TurnSign);
            if (Abs(lateral) > 1 && shape.TurnSign != 0) turn += 15 * drift * (lateral >= 0 ? -1.0f : 1.0f) * shape.TurnSign;
        }
        float score = (isTooHigh ? 60.0f : -30.0f) * shape.DropPerUnit + turn - RecentUsePenalty(index);
        if (int(usedSegmentKeys.size()) < distinctSegmentTarget && !usedSegmentKeys.contains(segmentKeys[index])) score += UnusedSegmentBonus;
        score += VarietyJitter * Random::Value();
        if (best >= 0 && score <= bestScore) continue;
        best = index;
        bestScore = score;
    }
    if (best < 0) {
        const auto plain = std::find_if(linearCandidates.begin(), linearCandidates.end(), [&](int index) {
            return !segmentShapes[index].IsSharpTurn && segmentShapes[index].IsDownSegment == isFirstChoice;
        });
        if (plain == linearCandidates.end()) return LegacyIndex();
        best = *plain;
    }
    ++freeSegmentsPlaced;
    if (segmentShapes[best].TurnSign != 0) mainHasTurn = true;
    RememberSegment(best);
    usedSegmentKeys.insert(segmentKeys[best]);
    return best;
}

// Start part, middle parts with single other tubes between them, end part.
int LinearTubes::SelectDownwardOnlyIndex(bool& placeBridge) {
    const std::array parts{ResolveRampPartIndex(RampStart), ResolveRampPartIndex(RampMiddle), ResolveRampPartIndex(RampEnd)};
    const auto answer = [&](RampPart part) { return parts[part] >= 0 ? parts[part] : LegacyIndex(); };
    if (track.tubes.size() < 2) {
        downwardOnlyEnded = downwardOnlyLastWasBridge = false;
        pendingRampParts.clear();
        return answer(RampStart);
    }
    if (downwardOnlyEnded) return linearCandidates.empty() ? LegacyIndex() : linearCandidates.front();
    if (track.HasReachedMinStartFinishDistance()) {
        downwardOnlyEnded = true;
        return answer(RampEnd);
    }
    placeBridge = track.tubes.size() > 2 && !downwardOnlyLastWasBridge && Random::Value() < DownwardOnlyBridgeChance;
    downwardOnlyLastWasBridge = placeBridge;
    return placeBridge ? -1 : answer(RampMiddle);
}

int LinearTubes::ResolveRampPartIndex(RampPart part) {
    if (rampPartIndices[part] >= 0) return rampPartIndices[part];
    for (int i = 0; i < int(track.m_TubeObjects.size()); ++i) {
        const SceneManager::Template& prefab = track.m_TubeObjects[size_t(i)];
        const std::string name = prefab ? Lower(prefab->Name()) : "";
        if (!Contains(name, RampPartNames[part])) continue;
        segmentKeys[i] = name;
        segmentShapes.try_emplace(i, SegmentShape{.DropPerUnit = 1, .IsDownSegment = true});
        return rampPartIndices[part] = i;
    }
    Log::Warning("Linear level generation builds its descent from DownwardTubeStart -> Middle -> End, but no segment matching "
                 "'{0}' was found in m_TubeObjects; ramps will be incomplete.",
                 RampPartNames[part]);
    return -1;
}

bool LinearTubes::IsRampPartIndex(int index) const {
    return index >= 0 && std::find(rampPartIndices.begin(), rampPartIndices.end(), index) != rampPartIndices.end();
}

void LinearTubes::EnqueueRampParts(int middleCount) {
    const int start = ResolveRampPartIndex(RampStart), middle = ResolveRampPartIndex(RampMiddle), end = ResolveRampPartIndex(RampEnd);
    if (start >= 0) pendingRampParts.push_back(start);
    if (middle >= 0) pendingRampParts.insert(pendingRampParts.end(), size_t(middleCount), middle);
    if (end >= 0) pendingRampParts.push_back(end);
}

int LinearTubes::TakePendingRampPart() {
    const int index = pendingRampParts.front();
    pendingRampParts.pop_front();
    RememberSegment(index);
    usedSegmentKeys.insert(segmentKeys[index]);
    return index;
}

float LinearTubes::RecentUsePenalty(int index) const {
    float penalty = 0;
    for (size_t i = 0; i < recentSegments.size(); ++i)
        if (recentSegments[i] == index) penalty += float(i + 1) / float(recentSegments.size()) * RepeatPenalty;
    return penalty;
}

void LinearTubes::RememberSegment(int index) {
    recentSegments.push_back(index);
    if (recentSegments.size() > RecentSegmentMemory) recentSegments.pop_front();
}

void LinearTubes::MeasureSegmentShape(int index, const TubeSceneController& tube) {
    const auto known = segmentShapes.find(index);
    if (known == segmentShapes.end() || known->second.Measured) return;
    SegmentShape& shape = known->second;
    const Pose exit = tube.LastPoint();
    const Vector3 way = exit.position - tube.Owner().Position();
    const float run = way.XZ().Length(), turn = DeltaAngle(tube.Owner().Euler().y, exit.rotation.ToEuler().y);
    shape.DropPerUnit = run > 0.01f ? Max(0.0f, -way.y) / run : 0;
    shape.TurnSign = Abs(turn) < 3 ? 0 : Sign(turn);
    shape.Measured = true;
}

}  // namespace flumeway
