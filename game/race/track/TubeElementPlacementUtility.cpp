#include "game/race/track/TubeElementPlacementUtility.h"

#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(ObstacleElementComponent, Address, UseSplineAnchor, AnchorTubeIndex, AnchorSplinePercent, LocalOffsetFromSpline,
       LocalEulerAngles)

namespace {

using Utility = TubeElementPlacementUtility;

Vector3 OffsetFrom(const SceneObject& element, const Utility::Tube& tube, float percent, bool isObstacle) {
    const SceneObject& frame = tube->Owner();
    const Vector3 offset = frame.ToLocal(element.Position()) -
                           frame.ToLocal(Utility::GetPlacementOnTube(tube, percent, isObstacle).position);
    return isObstacle ? WideTubeLateral::UnscaleLocalX(offset, tube) : offset;
}

Vector3 PlaceFrom(const Utility::Tube& tube, float percent, Vector3 offset, bool isObstacle) {
    const SceneObject& frame = tube->Owner();
    const Vector3 anchor = frame.ToLocal(Utility::GetPlacementOnTube(tube, percent, isObstacle).position);
    return frame.ToWorld(anchor + (isObstacle ? WideTubeLateral::ScaleLocalX(offset, tube) : offset));
}

Utility::Anchor CaptureSplineAnchor(const SceneObject& element, const Utility::Tubes& tubes,
                                    const Utility::Tube& startTube, bool isObstacle) {
    Utility::Anchor anchor = Utility::CaptureElementOrientation(element, startTube);
    const Utility::Tube best = Utility::FindBestAnchorTube(element.Position(), tubes, isObstacle, anchor.splinePercent);
    anchor.tubeIndex = Utility::GetTubeIndex(tubes, best);
    if (best) anchor.localOffsetFromSpline = OffsetFrom(element, best, anchor.splinePercent, isObstacle);
    return anchor;
}

Utility::Anchor CaptureOnKnownTube(const SceneObject& element, const Utility::Tube& tube, float percent,
                                   bool isObstacle) {
    Utility::Anchor anchor{.splinePercent = percent};
    const Quaternion spline = tube ? Utility::GetPlacementOnTube(tube, percent, isObstacle).rotation : Quaternion();
    anchor.localEulerAngles = (spline.Inverse() * element.Rotation()).ToEuler();
    if (tube) anchor.localOffsetFromSpline = OffsetFrom(element, tube, percent, isObstacle);
    return anchor;
}

Pose ResolveOnAnchor(const Utility::Tube& tube, float percent, Vector3 offset, Vector3 eulerAngles, bool isObstacle) {
    const Quaternion turn = Quaternion::Euler(eulerAngles);
    if (!tube) return {offset, turn};
    return {PlaceFrom(tube, percent, offset, isObstacle),
            Utility::GetPlacementOnTube(tube, percent, isObstacle).rotation * turn};
}

Pose ResolveSaved(const ElementPlacement& placement, const Utility::Tubes& tubes, const Utility::Tube& startTube,
                  bool isObstacle) {
    const Quaternion turn =
        (startTube ? startTube->Owner().Rotation() : Quaternion()) * Quaternion::Euler(placement.LocalEulerAngles);
    const Utility::Tube anchor =
        placement.UseSplineAnchor ? Utility::GetTubeByIndex(tubes, placement.AnchorTubeIndex) : nullptr;
    if (anchor) return {PlaceFrom(anchor, placement.AnchorSplinePercent, placement.LocalPosition, isObstacle), turn};
    return {startTube ? startTube->Owner().ToWorld(placement.LocalPosition) : placement.LocalPosition, turn};
}

}  // namespace

Pose TubeElementPlacementUtility::GetPlacementOnTube(Tube tube, float percent, bool applyObstacleSurfaceOffset) {
    if (!tube || !tube->splineComputer) return {{}, Quaternion(0, 0, 0, 0)};
    percent = Clamp01(percent);
    const bool isForward = !tube->IsBackward();
    const SplineSample sample = tube->splineComputer->Curve().Evaluate(isForward ? percent : 1 - percent);
    Pose place{sample.position, sample.Rotation()};
    if (applyObstacleSurfaceOffset) {
        const bool isDeep = tube->GetTubeType() == TubeType::Downward && !tube->isDownwardStartOrEnd;
        const Vector3 down = sample.up * -(isDeep ? DownwardObstacleSurfaceOffset : ObstacleSurfaceOffset);
        place.position += {down.x, down.y * WideTubeLateral::TubeHeightMultiplier(), down.z};
    }
    return place;
}

TubeElementPlacementUtility::Tube TubeElementPlacementUtility::FindBestAnchorTube(Vector3 worldPosition,
                                                                                  const Tubes& tubes,
                                                                                  bool applyObstacleSurfaceOffset,
                                                                                  float& percent) {
    Tube best;
    percent = 0.5f;
    float nearest = Infinity;
    for (const Tube& tube : tubes) {
        if (!tube || !tube->splineComputer) continue;
        for (int i = 0; i <= AnchorSampleSteps; ++i) {
            const float at = float(i) / AnchorSampleSteps;
            const float square =
                (GetPlacementOnTube(tube, at, applyObstacleSurfaceOffset).position - worldPosition).LengthSquared();
            if (square >= nearest) continue;
            nearest = square;
            best = tube;
            percent = at;
        }
    }
    return best;
}

int TubeElementPlacementUtility::GetTubeIndex(const Tubes& tubes, Tube tube) {
    const auto found = tube ? std::find(tubes.begin(), tubes.end(), tube) : tubes.end();
    return found == tubes.end() ? -1 : int(found - tubes.begin());
}

TubeElementPlacementUtility::Tube TubeElementPlacementUtility::GetTubeByIndex(const Tubes& tubes, int index) {
    return index >= 0 && index < int(tubes.size()) ? tubes[size_t(index)] : nullptr;
}

TubeElementPlacementUtility::Anchor TubeElementPlacementUtility::CaptureElementOrientation(const SceneObject& element,
                                                                                           Tube startTube) {
    if (!startTube)
        return {.localEulerAngles = element.Rotation().ToEuler(), .legacyLocalPosition = element.Position()};
    const SceneObject& start = startTube->Owner();
    return {.localEulerAngles = (start.Rotation().Inverse() * element.Rotation()).ToEuler(),
            .legacyLocalPosition = start.ToLocal(element.Position())};
}

TubeElementPlacementUtility::Anchor TubeElementPlacementUtility::CaptureDecoSplineAnchor(const SceneObject& element,
                                                                                         const Tubes& tubes,
                                                                                         Tube startTube) {
    return CaptureSplineAnchor(element, tubes, startTube, false);
}
TubeElementPlacementUtility::Anchor TubeElementPlacementUtility::CaptureObstacleSplineAnchor(const SceneObject& element,
                                                                                             const Tubes& tubes,
                                                                                             Tube startTube) {
    return CaptureSplineAnchor(element, tubes, startTube, true);
}
TubeElementPlacementUtility::Anchor TubeElementPlacementUtility::CaptureDecoOffsetOnKnownTube(
    const SceneObject& element, Tube anchorTube, float percent) {
    return CaptureOnKnownTube(element, anchorTube, percent, false);
}
TubeElementPlacementUtility::Anchor TubeElementPlacementUtility::CaptureObstacleOffsetOnKnownTube(
    const SceneObject& element, Tube anchorTube, float percent) {
    return CaptureOnKnownTube(element, anchorTube, percent, true);
}

Pose TubeElementPlacementUtility::ResolveDecoPlacementOnAnchor(Tube anchorTube, float percent, Vector3 offset,
                                                               Vector3 eulerAngles) {
    return ResolveOnAnchor(anchorTube, percent, offset, eulerAngles, false);
}
Pose TubeElementPlacementUtility::ResolveObstaclePlacementOnAnchor(Tube anchorTube, float percent, Vector3 offset,
                                                                   Vector3 eulerAngles) {
    return ResolveOnAnchor(anchorTube, percent, offset, eulerAngles, true);
}
Pose TubeElementPlacementUtility::ResolveSavedPlacement(const DecoElementPlacement& placement, const Tubes& tubes,
                                                        Tube startTube) {
    return ResolveSaved(placement, tubes, startTube, false);
}
Pose TubeElementPlacementUtility::ResolveSavedPlacement(const ObstaclePlacement& placement, const Tubes& tubes,
                                                        Tube startTube) {
    return ResolveSaved(placement, tubes, startTube, true);
}

}  // namespace flumeway
