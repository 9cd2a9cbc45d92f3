#include "game/race/riders/CharacterHelpers.h"

#include "engine/core/Random.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharacterVisualContainer.h"
#include "game/race/riders/DistanceFromCamera.h"
#include "game/race/riders/HumanoidController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(DistanceFromCamera)
FIELDS(AnimatorOptimizerByDistance)
FIELDS(AudienceCharController, animator)
FIELDS(GroundOffset, hips, yOffset, liftedClips)
FIELDS(CameraCinematicDatas, RotationSpeed, MovementDuration, MaxRotationAngle, GetReadyDuration,
       StartPositionOffsetMin, StartPositionOffsetMax)

void DistanceFromCamera::OnFrame() {
    const Ref<CameraController> camera = CameraController::Registered();
    if (GameManager::GameStarted() && camera && camera->MainCamera() && camera->MainCamera()->IsActiveAndEnabled())
        distance = camera->DistanceFromCamera(Owner());
}

void AnimatorOptimizerByDistance::OnStart() {
    distanceFromCamera = GetComponent<DistanceFromCamera>();
    characterVisualContainer = GetComponent<CharacterVisualContainer>();
    EventBus::OnRaceStart.Add(this, &AnimatorOptimizerByDistance::Activate);
    EventBus::OnGameCompleted.Add(this, &AnimatorOptimizerByDistance::Deactivate);
}

void AnimatorOptimizerByDistance::OnFrame() {
    if (!GameManager::GameStarted() || !isActivated || !distanceFromCamera) return;
    if (!animator && characterVisualContainer && characterVisualContainer->humanoidController)
        animator = characterVisualContainer->humanoidController->animator;
    const Ref<CameraController> camera = CameraController::Registered();
    if (!animator || !camera) return;
    const bool isNear = distanceFromCamera->GetDistanceFromCamera() < camera->animatorOptimizerDistance;
    if (animator->IsEnabled() != isNear) animator->SetEnabled(isNear);
}

void AudienceCharController::OnStart() { StartRoutine(StartDancing()); }

Routine AudienceCharController::StartDancing() {
    constexpr float LongestDelay = 2;
    co_await Seconds(Random::Range(0.0f, LongestDelay));
    if (animator) animator->Play(Random::Range(0, 2) == 0 ? "Dance1" : "Dance2");
}

void GroundOffset::OnEnable() {
    const auto isHips = [](const SceneObject& object) { return object.Name().ends_with("Hips"); };
    const std::function<SceneObject*(SceneObject&)> find = [&](SceneObject& object) -> SceneObject* {
        if (isHips(object)) return &object;
        for (SceneObject* const child : object.Children())
            if (SceneObject* const found = find(*child)) return found;
        return nullptr;
    };
    if (!hips) hips = find(Owner());
    if (!animator) animator = GetComponent<Animator>();
    _lastSetY.reset();
    _lastOffset = 0;
}

// The share of lifted clips in what plays now.
float GroundOffset::Lift() {
    if (!animator || liftedClips.empty()) return 0;
    float lift = 0, weights = 0;
    const auto add = [&](const std::vector<PlayingClip>& clips) {
        for (const PlayingClip& playing : clips) {
            if (!playing.clip) continue;
            const bool isLifted =
                std::find(liftedClips.begin(), liftedClips.end(), playing.clip->Name()) != liftedClips.end();
            lift += playing.weight * (isLifted ? yOffset : 0);
            weights += playing.weight;
        }
    };
    add(animator->CurrentClips());
    if (animator->IsInTransition()) add(animator->NextClips());
    if (weights > 0) _lastOffset = lift / weights;
    return _lastOffset;
}

void GroundOffset::OnLateFrame() {
    if (!hips) return;
    const float lift = Lift();
    const Vector3 at = hips->LocalPosition();
    if (!_lastSetY || !Approximately(at.y, *_lastSetY)) _lastRawY = at.y;
    _lastSetY = _lastRawY + lift;
    hips->SetLocalPosition({at.x, *_lastSetY, at.z});
}

}  // namespace flumeway
