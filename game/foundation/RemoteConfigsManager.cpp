/*
 * Reads the camera's remote record when the manager is created and keeps it for the getter. A
 * record can arrive as separate fields or as one JSON text; a text that isn't blank takes
 * precedence, and a broken one falls back to the fields.
 */
#include "game/foundation/RemoteConfigsManager.h"

#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/texts/PlainText.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

FIELDS(RemoteConfig, JsonText)
FIELDS(TubeCameraPosition, tubeType, position, rotation)
FIELDS(CameraPositionRemoteConfig, IsEnabled, CameraAirPosition, CameraAirRotation, CameraAirTransitionDuration,
       AirDeltaPosY, CameraLandingDuration, CamXFollowReaction, TubePositions, NewControlEnabled, AirControlMultiplier,
       PlayerRotationWithoutChangeCameraPositionLimit, LocalCameraFollowerRotationDivider, DisableControlOnJump,
       DisableControlOnLand, BackToCenter, JumpRotationTime, PowerUpOffsetPosition, FlyingSpeed,
       NewFlyingControlEnabled, CameraStartPosition, CameraStartRotation)
FIELDS(RemoteConfigsManager)

namespace {

template <class T>
std::unique_ptr<T> GetItemOrDefault() {
    auto record = std::make_unique<T>(TolvexBrume::GetItemOrDefault<T>());
    const std::string text = record->JsonText;
    if (PlainText::IsBlank(text)) return record;
    try {
        // The text is read into a fresh record, so an error halfway through leaves `record`
        // untouched to be returned, and no values from the separate fields mix with those of the
        // text.
        auto whole = std::make_unique<T>();
        OverwriteFromJson(*whole, text, TypeName<T>());
        return whole;
    } catch (const JsonError& error) {
        Log::Error("{0}: {1}", TypeName<T>(), error.what());
        return record;
    }
}

}  // namespace

// The getter dereferences this pointer unchecked, so a default record stands here until OnCreate
// replaces it. A duplicate instance keeps the default.
RemoteConfigsManager::RemoteConfigsManager()
    : cameraPositionRemoteConfig(std::make_unique<CameraPositionRemoteConfig>()) {}
// Defined here because the header only declares CameraPositionRemoteConfig, and unique_ptr needs
// the whole type to delete it.
RemoteConfigsManager::~RemoteConfigsManager() = default;

void RemoteConfigsManager::OnCreate() {
    SingletonMB::OnCreate();
    if (!IsDuplicateInstance()) cameraPositionRemoteConfig = GetItemOrDefault<CameraPositionRemoteConfig>();
}

}  // namespace flumeway
