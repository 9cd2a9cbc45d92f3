#include "game/ui/stage/Camera3dToUIManager.h"

#include "game/race/flow/EventBus.h"

namespace flumeway {

using namespace engine;

FIELDS(Camera3dToUIManager, previewCam, textureSize)

void Camera3dToUIManager::OnStart() {
    EventBus::OnStartButton.Add(this, &Camera3dToUIManager::Disable);
    if (!ObjectToRender) SetCameraActive(false);
}

void Camera3dToUIManager::OnDestroy() {
    if (previewCam) Destroy(previewCam->target);
}

Ref<RenderTexture> Camera3dToUIManager::GetCameraTargetTexture() {
    if (!previewCam->target)
        previewCam->target = &RenderTexture::Create("Model in the interface", textureSize, textureSize);
    return previewCam->target;
}

Camera3dToUIManager::Model Camera3dToUIManager::Setup(const SceneObject& objectTemplate, float zDistance) {
    Owner().SetActive(true);
    Destroy(ObjectToRender);
    ObjectToRender = &Copy(objectTemplate, &Owner());
    ObjectToRender->SetLayerOfTree(Owner().Layer());
    const Vector3 place = ObjectToRender->LocalPosition();
    ObjectToRender->SetLocalPosition({place.x, place.y, zDistance});
    StartProjection();
    return ObjectToRender;
}

void Camera3dToUIManager::StartProjection() {
    GetCameraTargetTexture();  // without it the camera would draw on the screen
    SetCameraActive(true);
    if (ObjectToRender) ObjectToRender->SetActive(true);
}

void Camera3dToUIManager::StopProjection() {
    if (ObjectToRender) ObjectToRender->SetActive(false);
    SetCameraActive(false);
}

void Camera3dToUIManager::Disable() {
    Owner().SetActive(false);
    SetCameraActive(false);
}

}  // namespace flumeway
