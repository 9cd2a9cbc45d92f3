/*
 * Picks the next tube of a track by weighing the templates against the place and heading that the
 * chain has reached. A call first serves queued ramp parts, then may queue another ramp if the
 * track lies too high, and otherwise scores the free segments. In downward-only mode the ramp
 * parts are chosen directly, and scoring serves just the bridges between them. Shapes begin as
 * guesses from names and give way to measurements handed in through MeasureSegmentShape. The first
 * choice of a track resets the level's state, while candidates and shapes outlive it.
 */
#include "game/race/track/LinearTubes.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/race/track/GenerationTuning.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;
using namespace GenerationTuning;

namespace {

constexpr std::array RampPartNames{"downwardtubestart", "downwardtubemiddle", "downwardtubeend"};
// These count middle parts only: with a start and an end found as well, the opening ramp has 6
// tubes and a mini ramp 4.
constexpr int OpeningRampMiddleCount = 4, MiniRampMiddleCount = 2;
constexpr int ForcedTurnSlotRange = 3;
constexpr int MinDistinctSegmentsPerLevel = 6;
constexpr float DownwardOnlyBridgeChance = 0.5f;

std::string Lower(std::string text) {
    for (char& c : text)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return text;
}
bool Contains(const std::string& text, std::string_view part) { return text.find(part) != std::string::npos; }

}  // namespace

float LinearTubes::EstimateTurnSign(const std::string& name) {
    // Expects a lower-case name with the letter set apart by spaces, so "curve l 90" gives -1. A
    // name with both marks, or neither, counts as straight.
    const bool left = name.ends_with(" l") || Contains(name, " l "),
               right = name.ends_with(" r") || Contains(name, " r ");
    return left == right ? 0.0f : left ? -1.0f : 1.0f;
}

int LinearTubes::LegacyIndex() { return track.TubePatterns(); }

void LinearTubes::BuildLinearCandidates() {
    _linearCandidates.clear();
    std::set<std::string> plainNames;
    for (int i = 0; i < int(track.m_TubeObjects.size()); ++i) {
        const SceneManager::Template& prefab = track.m_TubeObjects[size_t(i)];
        if (!prefab) continue;
        const std::string name = Lower(prefab->Name());
        // Ramp parts stay out of the free choice because they only make sense in order, which the
        // queue or the downward-only selection provides.
        if (Contains(name, "360") || Contains(name, "downwardtube")) continue;
        _linearCandidates.push_back(i);
        _segmentKeys[i] = name;
        const bool isDown = Contains(name, "down");
        const SegmentShape shape{EstimateTurnSign(name), isDown ? 1.0f : 0.0f, Contains(name, "90"), isDown};
        const SegmentShape& known = _segmentShapes.try_emplace(i, shape).first->second;
        if (!known.IsSharpTurn && !known.IsDownSegment) plainNames.insert(name);
    }
    // Templates with the same lower-case name count once. With 4 plain names the target is 4, so
    // the bonus for unused segments can't chase variety that doesn't exist.
    _distinctSegmentTarget = Min(int(plainNames.size()), MinDistinctSegmentsPerLevel);
    if (int(plainNames.size()) < MinDistinctSegmentsPerLevel)
        Log::Warning(
            "Linear level generation has only {0} freely-placeable segment types available (wanted {1}); levels will "
            "repeat. Add more segments to m_TubeObjects.",
            plainNames.size(), MinDistinctSegmentsPerLevel);
}

void LinearTubes::BeginTrack() {
    _recentSegments.clear();
    _usedSegmentKeys.clear();
    _pendingRampParts.clear();
    EnqueueRampParts(OpeningRampMiddleCount);
    _freeSegmentsPlaced = 0;
    _mainHasTurn = false;
    // With a slot of 2, the first two free segments may be straight, and the third must turn if
    // neither of them did.
    _mainForcedTurnSlot = Random::Range(0, ForcedTurnSlotRange);
}

int LinearTubes::SelectLinearTubeIndex() {
    if (_linearCandidates.empty()) BuildLinearCandidates();
    // FindSituation dereferences both the starting tube and the last tube, so without them the
    // choice falls back to the track's own patterns.
    if (_linearCandidates.empty() || !track.startingTube || track.tubes.empty()) return LegacyIndex();

    const bool isFirstChoice = track.tubes.size() <= 1;
    if (isFirstChoice) BeginTrack();
    const bool isDownwardOnly = SceneManager::DownwardOnly();
    if (isDownwardOnly) {
        bool placeBridge = false;
        const int index = SelectDownwardOnlyIndex(placeBridge);
        if (!placeBridge) return index;
    }
    if (!_pendingRampParts.empty()) return TakePendingRampPart();

    const Situation at = FindSituation();
    // A track that never sinks fast enough must end all the same: no new ramp once it is long enough.
    if (at.isTooHigh && !isDownwardOnly && !track.HasReachedMinStartFinishDistance()) {
        EnqueueRampParts(MiniRampMiddleCount);
        if (!_pendingRampParts.empty()) return TakePendingRampPart();
    }
    // The first choice comes this far only if no ramp part was found to queue; a down segment is
    // then asked for in place of the opening ramp.
    const int best = SelectFreeSegment(at, isFirstChoice);
    if (best < 0) return LegacyIndex();
    ++_freeSegmentsPlaced;
    if (_segmentShapes[best].TurnSign != 0) _mainHasTurn = true;
    RememberSegment(best);
    _usedSegmentKeys.insert(_segmentKeys[best]);
    return best;
}

LinearTubes::Situation LinearTubes::FindSituation() const {
    const SceneObject& start = track.startingTube->Owner();
    const TubeSceneController& last = *track.tubes.back();
    const Vector3 way = last.GetLastPointPosition() - start.Position();
    const float forward = Dot(way, start.Forward()), drop = -way.y;
    // The corridor widens with the distance covered, so the same sideways offset matters less
    // further along. Behind the start it keeps its minimum width.
    const float halfWidth = Max(forward, 0.0f) * ConeHalfAngleTangent + ConeMinHalfWidth;
    Vector3 heading = last.GetLastPointDirection();
    heading.y = 0;
    // The heading was flattened above, so only sideways deviation counts; one that points almost
    // straight down has no usable direction and is taken as on course.
    const float deviation =
        heading.LengthSquared() > 0.0001f ? SignedAngle(start.Forward(), heading, Vector3::Up()) : 0;

    Situation at;
    // The band lets the track lag a little behind the ideal slope. Were the ratio 0.2 and the band
    // 2, a track 100 units ahead would be too high with a drop below 18.
    at.isTooHigh = drop < TargetDescentRatio * Max(forward, 0.0f) - DescentBand;
    at.lateral = Dot(way, start.Right());
    // Heading is corrected before position: a track that points too far right is turned left even
    // if it lies left of the corridor.
    at.wantedTurn = deviation > MaxHeadingDeviationDegrees    ? -1
                    : deviation < -MaxHeadingDeviationDegrees ? 1
                    : at.lateral > halfWidth                  ? -1
                    : at.lateral < -halfWidth                 ? 1
                                                              : 0;
    const float sideways = halfWidth > 0.01f ? Abs(at.lateral) / halfWidth : 1;
    // The worse of the two measures counts: 0.3 of the half width and 0.5 of the allowed deviation
    // give a drift of 0.5.
    at.drift = Clamp01(Max(sideways, Abs(deviation) / MaxHeadingDeviationDegrees));
    return at;
}

int LinearTubes::SelectFreeSegment(const Situation& at, bool isDown) {
    const bool turnIsForced = !_mainHasTurn && _freeSegmentsPlaced >= _mainForcedTurnSlot;
    int best = -1;
    float bestScore = 0;
    for (const int index : _linearCandidates) {
        const SegmentShape& shape = _segmentShapes[index];
        if (shape.IsDownSegment != isDown) continue;
        if (turnIsForced && shape.TurnSign == 0) continue;
        // Sharp turns are used only to correct the course, and only towards the wanted side.
        if (shape.IsSharpTurn && (at.wantedTurn == 0 || Sign(shape.TurnSign) != at.wantedTurn)) continue;
        const float score = ScoreOf(index, at) + VarietyJitter * Random::Value();
        // Scores can be negative, so the first acceptable candidate must win without being
        // compared to the initial 0.
        if (best >= 0 && score <= bestScore) continue;
        best = index;
        bestScore = score;
    }
    if (best >= 0) return best;
    // A segment that isn't sharp can fail above only because a turn was forced. That demand is
    // dropped here, and the first such segment is taken.
    const auto plain = std::ranges::find_if(_linearCandidates, [&](int index) {
        return !_segmentShapes[index].IsSharpTurn && _segmentShapes[index].IsDownSegment == isDown;
    });
    return plain == _linearCandidates.end() ? -1 : *plain;
}

float LinearTubes::ScoreOf(int index, const Situation& at) {
    const SegmentShape& shape = _segmentShapes[index];
    float turn = 100 * at.wantedTurn * shape.TurnSign;
    if (at.wantedTurn == 0) {
        // While on course a turn costs more the closer the track is to the edge, and one back to
        // the centre costs less. At drift 0.8 and 5 units to the right, a left turn scores -36 +
        // 12 = -24 and a right turn -36 - 12 = -48.
        turn = -45 * at.drift * Abs(shape.TurnSign);
        if (Abs(at.lateral) > 1 && shape.TurnSign != 0)
            turn += 15 * at.drift * (at.lateral >= 0 ? -1.0f : 1.0f) * shape.TurnSign;
    }
    // A segment that drops 0.5 per unit gains 30 when the track is too high and loses 15
    // otherwise.
    const float score = (at.isTooHigh ? 60.0f : -30.0f) * shape.DropPerUnit + turn - RecentUsePenalty(index);
    const bool isNew =
        int(_usedSegmentKeys.size()) < _distinctSegmentTarget && !_usedSegmentKeys.contains(_segmentKeys[index]);
    return isNew ? score + UnusedSegmentBonus : score;
}

// Start part, middle parts with single other tubes between them, end part.
int LinearTubes::SelectDownwardOnlyIndex(bool& placeBridge) {
    const std::array parts{ResolveRampPartIndex(RampStart), ResolveRampPartIndex(RampMiddle),
                           ResolveRampPartIndex(RampEnd)};
    const auto answer = [&](RampPart part) { return parts[part] >= 0 ? parts[part] : LegacyIndex(); };
    if (track.tubes.size() < 2) {
        _downwardOnlyEnded = _downwardOnlyLastWasBridge = false;
        // BeginTrack has just queued the opening ramp; left there, its parts would be served in
        // place of the first bridges.
        _pendingRampParts.clear();
        return answer(RampStart);
    }
    if (_downwardOnlyEnded) return _linearCandidates.empty() ? LegacyIndex() : _linearCandidates.front();
    if (track.HasReachedMinStartFinishDistance()) {
        _downwardOnlyEnded = true;
        return answer(RampEnd);
    }
    // A bridge never follows the start part or another bridge directly. The random draw comes last
    // and happens only where a bridge is allowed, so moving it would change the tracks that a
    // given random state leads to.
    placeBridge = track.tubes.size() > 2 && !_downwardOnlyLastWasBridge && Random::Value() < DownwardOnlyBridgeChance;
    _downwardOnlyLastWasBridge = placeBridge;
    return placeBridge ? -1 : answer(RampMiddle);
}

int LinearTubes::ResolveRampPartIndex(RampPart part) {
    // Only a found index is remembered; a missing part is searched for, and warned about, on each
    // call.
    if (_rampPartIndices[part] >= 0) return _rampPartIndices[part];
    for (int i = 0; i < int(track.m_TubeObjects.size()); ++i) {
        const SceneManager::Template& prefab = track.m_TubeObjects[size_t(i)];
        const std::string name = prefab ? Lower(prefab->Name()) : "";
        if (!Contains(name, RampPartNames[part])) continue;
        _segmentKeys[i] = name;
        // The entry must exist for MeasureSegmentShape to replace this assumed slope, as it
        // ignores indices without a shape.
        _segmentShapes.try_emplace(i, SegmentShape{.DropPerUnit = 1, .IsDownSegment = true});
        return _rampPartIndices[part] = i;
    }
    Log::Warning(
        "Linear level generation builds its descent from DownwardTubeStart -> Middle -> End, but no segment matching "
        "'{0}' was found in m_TubeObjects; ramps will be incomplete.",
        RampPartNames[part]);
    return -1;
}

bool LinearTubes::IsRampPartIndex(int index) const {
    // Unresolved parts are stored as -1, so without the first test an index of -1 would pass for a
    // ramp part.
    return index >= 0 && std::find(_rampPartIndices.begin(), _rampPartIndices.end(), index) != _rampPartIndices.end();
}

void LinearTubes::EnqueueRampParts(int middleCount) {
    const int start = ResolveRampPartIndex(RampStart), middle = ResolveRampPartIndex(RampMiddle),
              end = ResolveRampPartIndex(RampEnd);
    if (start >= 0) _pendingRampParts.push_back(start);
    if (middle >= 0) _pendingRampParts.insert(_pendingRampParts.end(), size_t(middleCount), middle);
    if (end >= 0) _pendingRampParts.push_back(end);
}

int LinearTubes::TakePendingRampPart() {
    const int index = _pendingRampParts.front();
    _pendingRampParts.pop_front();
    RememberSegment(index);
    // Ramp names count as used too, and so fill part of the distinct segment target.
    _usedSegmentKeys.insert(_segmentKeys[index]);
    return index;
}

float LinearTubes::RecentUsePenalty(int index) const {
    float penalty = 0;
    // Recent uses weigh more. For tube 7 in a memory of 7, 4, 7 the penalty is (1/3 + 3/3) times
    // RepeatPenalty.
    for (size_t i = 0; i < _recentSegments.size(); ++i)
        if (_recentSegments[i] == index) penalty += float(i + 1) / float(_recentSegments.size()) * RepeatPenalty;
    return penalty;
}

void LinearTubes::RememberSegment(int index) {
    _recentSegments.push_back(index);
    if (_recentSegments.size() > RecentSegmentMemory) _recentSegments.pop_front();
}

void LinearTubes::MeasureSegmentShape(int index, const TubeSceneController& tube) {
    const auto known = _segmentShapes.find(index);
    // The first measurement of a template is final. IsSharpTurn and IsDownSegment keep what the
    // name told.
    if (known == _segmentShapes.end() || known->second.Measured) return;
    SegmentShape& shape = known->second;
    const Pose exit = tube.LastPoint();
    const Vector3 way = exit.position - tube.Owner().Position();
    const float run = way.XZ().Length(), turn = DeltaAngle(tube.Owner().Euler().y, exit.rotation.ToEuler().y);
    // A drop of 5 over a run of 20 gives 0.25; a climb counts as 0, as does a tube with hardly any
    // horizontal run.
    shape.DropPerUnit = run > 0.01f ? Max(0.0f, -way.y) / run : 0;
    shape.TurnSign = Abs(turn) < 3 ? 0 : Sign(turn);
    shape.Measured = true;
}

}  // namespace flumeway
