/*
 * Samples the curves of a lane's tubes into one list, in the order of the tubes, with flags, tube
 * index and roof height for each sample. Directions and distances need the neighbouring samples,
 * so ToSamples fills them in a second pass, once all tubes are appended.
 */
#include "game/race/skyroutes/SkyLaneBuilder.h"

#include "engine/picture/Renderer.h"
#include "engine/space/Spline.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

SkyLane SkyLaneBuilder::Build(int laneIndex, const TubeList& tubes) {
    SkyLane lane{laneIndex, {}};
    Ref<TubeSceneController> previous;
    int tubeIndex = 0;
    for (const Ref<TubeSceneController>& tube : tubes) {
        if (tube && tube->splineComputer) {
            // Must run before the tube is appended, while the last sample still belongs to the
            // tube before it, whose end is the lip.
            if (!lane.samples.empty() && IsRamp(previous, tube)) lane.samples.back().flags |= ESkyTubeFlags::RAMP_LIP;
            AppendTube(*tube, tubeIndex, lane.samples);
        }
        // Tubes that are null or have no curve are remembered and counted too. So no ramp is found
        // across such a gap, and the tube index remains the place in the given list.
        previous = tube;
        ++tubeIndex;
    }
    ToSamples(lane.samples);
    return lane;
}

bool SkyLaneBuilder::IsTunnel(const TubeSceneController& tube) {
    return tube.isClosedTubeType || tube.GetTubeType() == TubeType::Closed;
}

bool SkyLaneBuilder::IsCutSegment(const TubeSceneController& tube) {
    return tube.isCutTube || tube.isCutTubeEnd || tube.GetTubeType() == TubeType::Cut;
}

int SkyLaneBuilder::GetFlags(const TubeSceneController& tube) {
    const bool isDownward = tube.isDownwardTubeType || tube.GetTubeType() == TubeType::Downward;
    return (tube.isFirstScene ? ESkyTubeFlags::FIRST_SCENE : 0) |
           (tube.isFinishScene ? ESkyTubeFlags::FINISH_SCENE : 0) | (tube.isCutTube ? ESkyTubeFlags::CUT_TUBE : 0) |
           (tube.isCutTubeEnd ? ESkyTubeFlags::CUT_TUBE_END : 0) | (isDownward ? ESkyTubeFlags::DOWNWARD : 0) |
           (IsTunnel(tube) ? ESkyTubeFlags::CLOSED : 0);
}

// The joint of two tubes is one sample that carries the flags of both.
void SkyLaneBuilder::AppendTube(const TubeSceneController& tube, int tubeIndex, Samples& samples) {
    constexpr float GAP = SkyRouteConstants::MIN_SAMPLE_GAP;
    const size_t first = samples.size();
    // At least two intervals, so a short tube still gets a middle point. If the spacing were 4, a
    // tube of length 10 would have 3 intervals and 4 points, both ends included.
    const int flags = GetFlags(tube), count = Max(2, CeilToInt(tube.Length() / SkyRouteConstants::LANE_SAMPLE_SPACING));
    for (int i = 0; i <= count; ++i) {
        const float along = float(i) / float(count);
        const bool isForward = !tube.IsBackward();
        // A backward tube is read from its end to its start, so that its samples run on in the
        // direction of the lane.
        const Vector3 position = tube.splineComputer->Curve().Evaluate(isForward ? along : 1 - along).position;
        // A point closer than the gap to the last sample is not added; it only lends that sample
        // its flags. The sample keeps the tube index it had.
        if (!samples.empty() && (samples.back().position - position).LengthSquared() < GAP * GAP)
            samples.back().flags |= flags;
        else samples.push_back({.position = position, .forward = {}, .flags = flags, .tubeIndex = tubeIndex});
    }
    if (IsTunnel(tube)) ApplyRoofHeight(tube, samples, first);
}

void SkyLaneBuilder::ApplyRoofHeight(const TubeSceneController& tube, Samples& samples, size_t first) {
    const Ref<Renderer> mesh = tube.closedTubeMeshRenderer ? tube.closedTubeMeshRenderer : tube.meshRenderer;
    // Nothing was added if each point of the tube fell together with the sample before it; then
    // there is no sample to start from.
    if (!mesh || first == samples.size()) return;
    float highest = samples[first].position.y;
    for (size_t i = first; i < samples.size(); ++i) highest = Max(highest, samples[i].position.y);
    // The room between the tube's highest sample and the top of its mesh, the same for all its
    // samples: a top at 12 over a highest point of 9 gives 3. It is kept from going below 0.
    const float roof = Max(0.0f, mesh->WorldBounds().Max().y - highest);
    for (size_t i = first; i < samples.size(); ++i) samples[i].roofHeight = roof;
}

bool SkyLaneBuilder::IsRamp(Ref<TubeSceneController> tube, Ref<TubeSceneController> next) {
    // The tube before may be null, but the next one is used unchecked, so the caller must have
    // tested it.
    return tube && tube->splineComputer && tube->isCutTube && IsCutSegment(*next);
}

void SkyLaneBuilder::ToSamples(Samples& samples) {
    constexpr float MIN_FORWARD_SQR_MAGNITUDE = 0.0001f;
    for (size_t i = 0; i < samples.size(); ++i) {
        const Vector3 before = samples[i > 0 ? i - 1 : 0].position;
        // The direction runs from the sample before to the one after, which smooths bends; at both
        // ends the sample itself replaces the missing neighbour. A lone sample has no way at all
        // and gets the default forward.
        const Vector3 way = samples[Min(i + 1, samples.size() - 1)].position - before;
        samples[i].forward = way.LengthSquared() > MIN_FORWARD_SQR_MAGNITUDE ? way.Normalized() : Vector3::Forward();
        // Adds up the straight pieces between samples: points at 0, 3 and 7 on a line get
        // distances 3 and 7 after a first one of 0.
        if (i > 0) samples[i].distance = samples[i - 1].distance + Distance(before, samples[i].position);
    }
}

}  // namespace flumeway
