// Where authored things stand: a tube, a share of the way along it (in the direction of travel), and an offset in the
// tube's frame. The Capture functions are for tools that save levels, Resolve for the game that builds them.
#pragma once

#include "game/race/track/CustomLevelData.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

struct WideTubeRemoteConfig;

struct TubeElementPlacementUtility {
    using Tube = engine::Ref<TubeSceneController>;
    using Tubes = std::vector<Tube>;
    static constexpr int AnchorSampleSteps = 20;
    // Obstacles stand on the floor, so far below the spline before slides are made higher.
    static constexpr float ObstacleSurfaceOffset = 1.3f, DownwardObstacleSurfaceOffset = 1.4f;

    struct Anchor {
        int tubeIndex = -1;
        float splinePercent = 0.5f;
        engine::Vector3 localOffsetFromSpline;
        engine::Vector3 localEulerAngles;     // from the start tube; of a known anchor: from the spline
        engine::Vector3 legacyLocalPosition;  // from the start tube
    };

    static engine::Pose GetDecoPlacementOnTube(Tube tube, float percent) {
        return GetPlacementOnTube(tube, percent, false);
    }
    static engine::Pose GetObstaclePlacementOnTube(Tube tube, float percent) {
        return GetPlacementOnTube(tube, percent, true);
    }
    static engine::Pose GetPlacementOnTube(Tube tube, float percent, bool applyObstacleSurfaceOffset);
    static Tube FindBestAnchorTube(engine::Vector3 worldPosition, const Tubes& tubes, bool applyObstacleSurfaceOffset,
                                   float& percent);
    static int GetTubeIndex(const Tubes& tubes, Tube tube);  // -1 for a stranger
    static Tube GetTubeByIndex(const Tubes& tubes, int index);

    static Anchor CaptureDecoSplineAnchor(const engine::SceneObject& element, const Tubes& tubes, Tube startTube);
    static Anchor CaptureObstacleSplineAnchor(const engine::SceneObject& element, const Tubes& tubes, Tube startTube);
    static Anchor CaptureDecoOffsetOnKnownTube(const engine::SceneObject& element, Tube anchorTube, float percent);
    static Anchor CaptureObstacleOffsetOnKnownTube(const engine::SceneObject& element, Tube anchorTube, float percent);
    static engine::Vector3 CaptureDecoLocalOffsetFromSpline(const engine::SceneObject& element, Tube anchorTube,
                                                            float percent) {
        return CaptureDecoOffsetOnKnownTube(element, anchorTube, percent).localOffsetFromSpline;
    }
    static engine::Vector3 CaptureObstacleLocalOffsetFromSpline(const engine::SceneObject& element, Tube anchorTube,
                                                                float percent) {
        return CaptureObstacleOffsetOnKnownTube(element, anchorTube, percent).localOffsetFromSpline;
    }
    // Only the angles and the legacy position, which are the same for both kinds.
    static Anchor CaptureElementOrientation(const engine::SceneObject& element, Tube startTube);

    static engine::Pose ResolveDecoPlacementOnAnchor(Tube anchorTube, float percent, engine::Vector3 offset,
                                                     engine::Vector3 eulerAngles);
    static engine::Pose ResolveObstaclePlacementOnAnchor(Tube anchorTube, float percent, engine::Vector3 offset,
                                                         engine::Vector3 eulerAngles);
    static engine::Pose ResolveSavedPlacement(const DecoElementPlacement& placement, const Tubes& tubes,
                                              Tube startTube);
    static engine::Pose ResolveSavedPlacement(const ObstaclePlacement& placement, const Tubes& tubes, Tube startTube);
};

// On a placed obstacle: where it came from.
class ObstacleElementComponent : public engine::Component {
    COMPONENT_TYPE(ObstacleElementComponent, engine::Component)

public:
    std::string Address;
    bool UseSplineAnchor = true;
    int AnchorTubeIndex = -1;
    float AnchorSplinePercent = 0.5f;
    engine::Vector3 LocalOffsetFromSpline, LocalEulerAngles;
};

}  // namespace flumeway
