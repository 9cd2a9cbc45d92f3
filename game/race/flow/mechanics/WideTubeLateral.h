// Spreads what stands across a slide as far as the slide was widened for the race. Closed tubes keep their width.
#pragma once

#include "engine/core/Maths.h"
#include "engine/core/Object.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class TubeSceneController;

struct WideTubeLateral {
    using Tube = engine::Ref<TubeSceneController>;

    static float PlacementScale();
    static float GetPlacementScale(Tube tube);
    static bool IsClosedTube(Tube tube);
    static engine::Vector3 ScaleLocalX(engine::Vector3 localPosition, Tube tube);  // in the tube's frame
    static engine::Vector3 UnscaleLocalX(engine::Vector3 localPosition, Tube tube);
    static void ApplyToLocalScaleX(engine::Ref<engine::SceneObject> object, Tube tube);
    static bool IsLateralAxisAligned(engine::Vector3 localEulerAngles);  // looks along the slide or back
    static float TubeHeightMultiplier();  // of what stands on the floor; 1 while slides are plain
};

}  // namespace flumeway
