#include "game/race/braids/LaneMeasures.h"

#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float BaseDescentDegrees = 2.8624053f, BraidEntryPitchToleranceDeg = 4.5f;
constexpr int DownhillMinSamples = 8;

}  // namespace

LaneLine LaneMeasures::SampleCentreLine(const TubeSceneController& tube) {
    const SplineCurve& curve = tube.splineComputer->Curve();
    const int steps = Max(DownhillMinSamples, CeilToInt(tube.Length()));
    const bool isBackward = tube.IsBackward();
    LaneLine line;
    for (int i = 0; i <= steps; ++i)
        line.push_back(curve.Evaluate(double(isBackward ? steps - i : i) / steps).position);
    return line;
}

LaneEnd LaneMeasures::EntryOf(const Tube& tube) {
    return {tube->GetFirstPointPosition(), tube->GetFirstPointDirection()};
}
LaneEnd LaneMeasures::ExitOf(const Tube& tube) { return {tube->GetLastPointPosition(), tube->GetLastPointDirection()}; }

bool LaneMeasures::LeavesAtMergeSlope(const TubeSceneController& tube) {
    const float descent = Asin(Clamp(-tube.GetLastPointDirection().y, -1.0f, 1.0f)) * RadiansToDegrees;
    return Abs(descent - BaseDescentDegrees) <= BraidEntryPitchToleranceDeg;
}

bool LaneMeasures::IsBraidEntryTube(const Tube& tube) {
    return tube && tube->GetTubeType() == TubeType::Normal && !tube->isFirstScene && !tube->isFinishScene &&
           !tube->isCutTube && !tube->isCutTubeEnd && !tube->isDownwardStartOrEnd && !tube->isClosedTubeType &&
           !tube->isBooster && !tube->isBrake && !tube->isBraidStrand && LeavesAtMergeSlope(*tube);
}

}  // namespace flumeway
