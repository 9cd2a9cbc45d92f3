// Draws one model at a time through a camera of its own into a texture that the interface shows. It stands far from
// everything else; its models take its layer.
#pragma once

#include "engine/picture/Camera.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class Camera3dToUIManager : public SingletonMB<Camera3dToUIManager> {
    COMPONENT_TYPE(Camera3dToUIManager, SingletonMB<Camera3dToUIManager>)

public:
    using Model = engine::Ref<engine::SceneObject>;

    Model Setup(const engine::SceneObject& objectTemplate, float zDistance);  // in place of the one before
    void StartProjection();
    void StopProjection();
    void Disable();  // until the next Setup
    void SetCameraActive(bool on) { previewCam->Owner().SetActive(on); }
    engine::Ref<engine::RenderTexture> GetCameraTargetTexture();  // always the same

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    engine::Ref<engine::Camera> previewCam;
    int textureSize = 1024;  // pixels each way
    Model ObjectToRender;
};

}  // namespace flumeway
