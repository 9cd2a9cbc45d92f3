#include "game/modes/slingshot/run/SlingshotController.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/rules/SlingshotStatsManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/LoopingSfx.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/GameInputManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotInputController)
FIELDS(SlingshotController, bandAnchor1, bandAnchor2, pole1, pole2, pouch, lineRenderer1, lineRenderer2, _stretchLoop,
       _stretchMaxVolume, _stretchMinPitch, _stretchMaxPitch)

void SlingshotInputController::OnFrame() {
    if (!TouchActive) return;
    const GameInputManager& input = *GameInputManager::Instance();
    if (input.PointerDown) OnTouchDown.Raise(input.PointerPosition);
    if (input.PointerUp) OnTouchUp.Raise(input.PointerPosition);
    if (input.PointerHeld) OnTouchDrag.Raise(input.PointerPosition);
}

void SlingshotController::OnEnable() { Listen(EventBus::OnGameplayAudioStop, &SlingshotController::StopStretchSound); }

void SlingshotController::OnDisable() { EndAiming(); }

// A call takes the finger's touch away: that is no shot.
void SlingshotController::OnApplicationFocus(bool hasFocus) {
    if (!hasFocus && EndAiming()) SnapBack(GameInputManager::Instance()->PointerPosition);
}

// Setting up.

void SlingshotController::SetupSlingshotStats(float planeRotation) {
    constexpr float PlaneBelowTips = 0.75f;
    const float height = _slingshotStatsManager->Height.Value();
    const auto atHeight = [](Vector3 value, float y) { return Vector3(value.x, y, value.z); };
    for (const Ref<SceneObject>& tip : {bandAnchor1, bandAnchor2})
        tip->SetLocalPosition(atHeight(tip->LocalPosition(), height));
    for (const Ref<SceneObject>& pole : {pole1, pole2}) {
        pole->SetLocalPosition(atHeight(pole->LocalPosition(), -1 - height));
        pole->SetLocalScale(atHeight(pole->LocalScale(), 2 * (height + 1)));
    }
    const Vector3 normal = Quaternion::AngleAxis(-Abs(planeRotation), Vector3::Right()) * Vector3::Up();
    _interactionPlane = Plane::Through(Owner().Position() + Vector3::Up() * (height - PlaneBelowTips), normal);
}

void SlingshotController::Initialize(Ref<Camera> camera, Ref<CharController> playerRider) {
    Owner().SetActive(true);
    _mainCamera = camera;
    _characterController = playerRider;
    if (!playerRider) {
        Log::Error("SlingshotPlayerController not found!");
        return SetEnabled(false);
    }
    _playerTransform = playerRider->charRigidContainer;
    if (!_inputController) {
        _inputController = GetComponent<SlingshotInputController>();
        if (!_inputController) _inputController = &Owner().AddComponent<SlingshotInputController>();
        _inputController->OnTouchDown.Add(this, &SlingshotController::HandleDragStart);
        _inputController->OnTouchDrag.Add(this, &SlingshotController::HandleDragging);
        _inputController->OnTouchUp.Add(this, &SlingshotController::ReleaseSlingshot);
    }
    EnableInput(true);
}

void SlingshotController::Reset() {
    if (!_characterController) return;
    bandMotion.Cancel();
    if (const std::optional<Vector3> rest = PointOnPlane(SpawnOnScreen())) {
        DragStartPosition = *rest;
        lineRenderer1->SetEnabled(true);
        lineRenderer2->SetEnabled(true);
    }
    UpdateBandsAndPlayer(SpawnOnScreen());
}

void SlingshotController::EnableInput(bool isWanted) {
    _isInputRequested = isWanted;
    ApplyInputState();
}

void SlingshotController::SetInputBlocked(bool isBlocked) {
    _isInputBlocked = isBlocked;
    ApplyInputState();
}

void SlingshotController::ApplyInputState() {
    if (_inputController) _inputController->TouchActive = _isInputRequested && !_isInputBlocked;
    else Log::Warning("SlingshotInputController is not initialized, cannot enable input.");
}

void SlingshotController::Disable() {
    EnableInput(false);
    Owner().SetActive(false);
}

// Geometry.

Vector3 SlingshotController::SpawnPosition() const { return (bandAnchor1->Position() + bandAnchor2->Position()) / 2; }

Vector3 SlingshotController::SpawnPositionAt(float height) const {
    return Owner().Position() + Vector3::Up() * (height + 1);
}

Vector2 SlingshotController::SpawnOnScreen() const { return _mainCamera->WorldToScreen(SpawnPosition()).XY(); }

float SlingshotController::MaxLaunchVelocity() const { return _slingshotStatsManager->Velocity.Value(); }

float SlingshotController::DistanceToSpawn() const { return Distance(_playerTransform->Position(), SpawnPosition()); }

float SlingshotController::ForwardDistanceToSpawn() const {
    return Abs(_playerTransform->Position().z - SpawnPosition().z);
}

Vector3 SlingshotController::GetForwardDragVector() const {
    return ProjectOnPlane(Vector3::Down(), _interactionPlane.normal).Normalized() * MaxDragDistance;
}

std::optional<Vector3> SlingshotController::PointOnPlane(Vector2 screenPoint) const {
    const Ray ray = _mainCamera->ScreenRay(screenPoint);
    float way = 0;
    return _interactionPlane.Raycast(ray, way) ? std::optional(ray.At(way)) : std::nullopt;
}

Vector3 SlingshotController::GetDragVector(Vector2 screenPoint) const {
    constexpr float HighestBelowTips = 0.5f;  // nobody pulls forward
    const Vector3 highest = bandAnchor1->Position() + Vector3::Down() * HighestBelowTips;
    const float maxScreenY = _mainCamera->WorldToScreen(highest).y;
    const std::optional<Vector3> point = PointOnPlane({screenPoint.x, Min(screenPoint.y, maxScreenY)});
    return point ? ClampLength(*point - DragStartPosition, MaxDragDistance) : Vector3();
}

float SlingshotController::PullFraction() const { return Min(dragVector.Length() / MaxDragDistance, 1.0f); }

// The pull.

void SlingshotController::HandleDragStart(Vector2 screenPoint) {
    constexpr float HighestStart = 0.75f;  // of the screen
    if (_characterController->GetCharacterStatus() != CharacterStatus::InSlingshot ||
        screenPoint.y > HighestStart * float(Screen::Height()) || GetDragVector(screenPoint).Length() > MinDragDistance)
        return;
    bandMotion.Cancel();
    UpdateBandsAndPlayer(screenPoint);  // nothing is left of the last pull
    isAiming = true;
    StartStretchSound();
    OnSlingshotAimStarted.Raise();
}

void SlingshotController::HandleDragging(Vector2 screenPoint) {
    if (!isAiming) return;
    UpdateBandsAndPlayer(screenPoint);
    UpdateHaptic();
}

void SlingshotController::UpdateBandsAndPlayer(Vector2 screenPoint) {
    dragVector = GetDragVector(screenPoint);
    if (NearlyEqual(dragVector, {})) return;
    UpdateStretchSound();
    _playerTransform->SetPosition(DragStartPosition + dragVector);
    if (dragVector.LengthSquared() > 0.01f) _playerTransform->LookAt(DragStartPosition);
    DrawBands(_playerTransform->Position());
}

void SlingshotController::DrawBands(Vector3 centre) {
    lineRenderer1->points.assign({bandAnchor1->Position(), centre});
    lineRenderer2->points.assign({bandAnchor2->Position(), centre});
    if (pouch) pouch->SetPlace(centre, Quaternion::LookRotation(-dragVector));
}

// Letting go.

bool SlingshotController::EndAiming() {
    const bool wasAiming = std::exchange(isAiming, false);
    UpdateHaptic();
    StopStretchSound();
    return wasAiming;
}

void SlingshotController::ReleaseSlingshot(Vector2 screenPoint) {
    if (!EndAiming()) return;
    if (dragVector.Length() < MinDragDistance) SnapBack(screenPoint);
    else if (CurrencyManager::Instance()->IsEnoughBalance(CurrencyType::SlingshotTicket, 1)) Fire();
    else OnSlingshotReleasedFail.Raise(FailReason::NotEnoughCurrency);
}

void SlingshotController::SnapBack(Vector2 from) {
    bandMotion = Tween(from, SpawnOnScreen(), BandAnimDuration, [this](Vector2 point) { UpdateBandsAndPlayer(point); })
                     .Ease(Ease::InQuad)
                     .Link(*this)
                     .Start();
    OnSlingshotReleasedFail.Raise(FailReason::NotEnoughDrag);
}

void SlingshotController::Fire() {
    CurrencyManager::Instance()->RemoveBalance(CurrencyType::SlingshotTicket, 1,
                                               TransactionPlacement::slingshot_release);
    AudioLibrary::PlaySFX(SFXAudioType::slingshotRelease, PullFraction());
    bandMotion = Tween(_playerTransform->Position(), DragStartPosition, BandAnimDuration,
                       [this](Vector3 centre) { DrawBands(centre); })
                     .Ease(Ease::InQuad)
                     .Link(*this)
                     .Start();
    const Shot shot = GetLaunchVelocity(dragVector, PullFraction() * MaxLaunchVelocity());
    OnSlingshotReleased.Raise(shot.velocity, shot.isCritical);
}

SlingshotController::Shot SlingshotController::GetLaunchVelocity(Vector3 direction, float magnitude) const {
    const SlingshotStatRandomizerConfig::Draw luck = _slingshotStatsManager->GetRandomVelocityMultiplier();
    return {-direction.Normalized() * (magnitude * luck.multiplier), luck.isCritical};
}

Vector3 SlingshotController::GetRandomVelocity(Vector3 direction, float minAngle, float maxAngle,
                                               float magnitude) const {
    const Vector3 turned = RotateVelocity(direction.Normalized(), Random::Range(minAngle, maxAngle));
    return GetLaunchVelocity(turned, magnitude).velocity;
}

Vector3 SlingshotController::RotateVelocity(Vector3 vector, float degrees) {
    return Quaternion::AngleAxis(degrees, Vector3::Down()) * vector;
}

// What is felt and heard.

void SlingshotController::UpdateHaptic() {
    const bool isWanted = isAiming && dragVector.Length() >= MinDragDistance;
    const Ref<GameManager> game = GameManager::Registered();
    if (std::exchange(_hapticEnabled, isWanted) == isWanted || !game || !game->_hapticManager) return;
    if (isWanted) game->_hapticManager->ApplyHaptic(HapticEvent::CardPackSuspense);
    else game->_hapticManager->StopContinuousHaptic();
}

void SlingshotController::StartStretchSound() {
    const AudioLibrary::Clip clip = AudioLibrary::GetSFXAudioClip(SFXAudioType::slingshotStretchLoop);
    if (!_stretchLoop || !clip) return;
    _previousPullT = PullFraction();
    _lastDragMovementTime = Time::UnscaledNow();
    _stretchLoop->Play(clip, 0, _stretchMinPitch);
}

// The bands creak only while the finger moves.
void SlingshotController::UpdateStretchSound() {
    constexpr float STRETCH_PULL_DELTA_EPSILON = 0.002f;
    constexpr double STRETCH_SILENCE_DELAY = 0.06;
    if (!_stretchLoop || !_stretchLoop->IsPlaying()) return;
    const float pull = PullFraction();
    if (Abs(pull - std::exchange(_previousPullT, pull)) > STRETCH_PULL_DELTA_EPSILON)
        _lastDragMovementTime = Time::UnscaledNow();
    const bool isMoving = Time::UnscaledNow() - _lastDragMovementTime <= STRETCH_SILENCE_DELAY;
    _stretchLoop->SetVolume(isMoving ? pull * _stretchMaxVolume : 0);
    _stretchLoop->SetPitch(Lerp(_stretchMinPitch, _stretchMaxPitch, pull));
}

void SlingshotController::StopStretchSound() {
    if (_stretchLoop) _stretchLoop->Stop();
}

}  // namespace flumeway
