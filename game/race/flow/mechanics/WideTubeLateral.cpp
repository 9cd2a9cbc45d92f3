#include "game/race/flow/mechanics/WideTubeLateral.h"

#include "engine/scene/SceneObject.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

float WideTubeLateral::PlacementScale() {
    if (!FeatureManager::IsOn(&FeatureConfiguration::WideTube)) return 1;
    return FeatureManager::Configuration().WideTube.Config().GetLateralPlacementScale();
}

float WideTubeLateral::GetPlacementScale(Tube tube) { return IsClosedTube(tube) ? 1 : PlacementScale(); }

bool WideTubeLateral::IsClosedTube(Tube tube) { return tube && tube->ShouldUseClosedTubeMesh(); }

Vector3 WideTubeLateral::ScaleLocalX(Vector3 localPosition, Tube tube) {
    return {localPosition.x * GetPlacementScale(tube), localPosition.y, localPosition.z};
}

Vector3 WideTubeLateral::UnscaleLocalX(Vector3 localPosition, Tube tube) {
    const float scale = GetPlacementScale(tube);
    return {localPosition.x / (scale > std::numeric_limits<float>::min() ? scale : 1), localPosition.y,
            localPosition.z};
}

void WideTubeLateral::ApplyToLocalScaleX(Ref<SceneObject> object, Tube tube) {
    const float scale = GetPlacementScale(tube);
    if (!object || Approximately(scale, 1)) return;
    const Vector3 before = object->LocalScale();
    object->SetLocalScale({before.x * scale, before.y, before.z});
}

bool WideTubeLateral::IsLateralAxisAligned(Vector3 localEulerAngles) {
    const float yaw = Abs(DeltaAngle(0, localEulerAngles.y));
    return yaw < 45 || yaw > 135;
}

float WideTubeLateral::TubeHeightMultiplier() {
    if (!FeatureManager::HasConfiguration()) return WideTubeRemoteConfig().TubeHeightMultiplier;
    return FeatureManager::Configuration().WideTube
               ? FeatureManager::Configuration().WideTube.Config().TubeHeightMultiplier
               : 1;
}

}  // namespace flumeway
