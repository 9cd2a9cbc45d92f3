#include "game/presentation/camera/CameraDistanceBehaviours.h"

#include "engine/picture/Sprite.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/CollectableController.h"

namespace flumeway {

using namespace engine;

FIELDS(CameraDistanceBehaviour)
FIELDS(ActivateWithCameraDistance, _target, _distanceThreshold)
FIELDS(FadeWithCameraDistance, isUI, _canvasGroup, _render, _distanceRange, _alphaRange)
FIELDS(ScaleWithCameraDistance, _scaleDistanceRange, _scaleRange)
FIELDS(MoveWithCameraHeight, _heightRange, _startTransform, _endTransform, _moveLerpRange)

float DistanceUtils::GetMappedValue(float value, Vector2 inputRange, Vector2 outputRange) {
    return Lerp(outputRange.x, outputRange.y, InverseLerp(inputRange.x, inputRange.y, value));
}

void CameraDistanceBehaviour::OnCreate() {
    if (const Ref<CameraController> rig = CameraController::Registered()) _camera = rig->MainCamera();
}
float CameraDistanceBehaviour::DistanceToCamera() const {
    return Distance(_camera->Owner().Position(), Owner().Position());
}

void ActivateWithCameraDistance::OnLateFrame() {
    if (_camera && _target) _target->SetActive(DistanceToCamera() <= _distanceThreshold);
}

void FadeWithCameraDistance::OnCreate() {
    CameraDistanceBehaviour::OnCreate();
    if (IsWorldObject() && _render && _render->GetMaterial()) _baseColor = _render->GetMaterial()->MainColor();
}
void FadeWithCameraDistance::OnLateFrame() {
    if (!_camera) return;
    const float share = DistanceUtils::GetMappedValue(DistanceToCamera(), _distanceRange, _alphaRange);
    const float alpha = Lerp(_alphaRange.x, _alphaRange.y, share) * ShareOverFloor();
    if (isUI && _canvasGroup) _canvasGroup->alpha = alpha;
    if (!IsWorldObject() || !_render) return;
    if (auto* const sprite = dynamic_cast<SpriteRenderer*>(_render.Get())) sprite->color.a = alpha;
    else _render->Properties().SetColor("_Color", _baseColor.WithAlpha(alpha));
}

// What shines round a pickup reaches through the floor below it, and would show under the slide.
float FadeWithCameraDistance::ShareOverFloor() const {
    constexpr Vector2 Height{-3, -1};  // metres from the pickup, of the camera
    const Ref<CollectableController> pickup = isUI ? nullptr : FindAbove<CollectableController>();
    if (!pickup || pickup->isSkyRouteItem) return 1;
    const SceneObject& place = pickup->Owner();
    return InverseLerp(Height.x, Height.y, Dot(_camera->Owner().Position() - place.Position(), place.Up()));
}

void ScaleWithCameraDistance::OnLateFrame() {
    if (!_camera) return;
    if (!_initialScale) _initialScale = Owner().LocalScale();
    Owner().SetLocalScale(*_initialScale *
                          DistanceUtils::GetMappedValue(DistanceToCamera(), _scaleDistanceRange, _scaleRange));
}

void MoveWithCameraHeight::OnStart() {
    if (const Ref<GameManager> game = GameManager::Registered()) _ground = game->PoolWater();
}
void MoveWithCameraHeight::OnLateFrame() {
    if (!_camera || !_ground || !_startTransform || !_endTransform) return;
    const float height = Abs(_ground->Position().y - _camera->Owner().Position().y);
    const float way = DistanceUtils::GetMappedValue(height, _heightRange, _moveLerpRange);
    Owner().SetPosition(Lerp(_startTransform->Position(), _endTransform->Position(), way));
}

}  // namespace flumeway
