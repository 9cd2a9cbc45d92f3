// The launcher. A finger pulls the rider back along a tilted plane; letting go spends a ticket and tells the velocity
// of the shot, which the mode gives to the rider. Screen points are pixels from the lower left.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Lines.h"
#include "engine/scene/Component.h"

namespace flumeway {

class CharController;
class LoopingSfx;
class SlingshotStatsManager;

class SlingshotInputController : public engine::Component {
    COMPONENT_TYPE(SlingshotInputController, engine::Component)

public:
    engine::Event<engine::Vector2> OnTouchDown, OnTouchUp, OnTouchDrag;  // in this order within a frame
    bool TouchActive = false;

protected:
    void OnFrame() override;
};

class SlingshotController : public engine::Component {
    COMPONENT_TYPE(SlingshotController, engine::Component)

public:
    enum class FailReason { NotEnoughCurrency = 0, NotEnoughDrag = 1 };

    static constexpr float MaxDragDistance = 6;
    static constexpr float MinDragDistance = 3.25f;  // for a shot; a pull begins no further from the pouch
    static constexpr float BandAnimDuration = 0.2f;

    engine::Event<> OnSlingshotAimStarted;
    engine::Event<engine::Vector3, bool> OnSlingshotReleased;  // the velocity, and whether the shot is critical
    engine::Event<FailReason> OnSlingshotReleasedFail;

    // In this order; the last three again whenever the height changes.
    void SetStatsManager(const SlingshotStatsManager& stats) { _slingshotStatsManager = &stats; }
    void SetupSlingshotStats(float planeRotation);
    void Initialize(engine::Ref<engine::Camera> camera, engine::Ref<CharController> playerRider);
    void Reset();

    void EnableInput(bool isWanted);
    void SetInputBlocked(bool isBlocked);  // by a popup
    void Disable();

    engine::Vector3 SpawnPosition() const;  // between the tips of the bands
    engine::Vector2 SpawnOnScreen() const;  // there the rider rests, and a pull begins
    engine::Vector3 SpawnPositionAt(float height) const;
    engine::Vector3 DragStartPosition;             // where the pouch rests
    engine::Vector3 GetForwardDragVector() const;  // the full straight pull
    float MaxLaunchVelocity() const;
    float DistanceToSpawn() const;  // of the rider
    float ForwardDistanceToSpawn() const;

    engine::Vector3 GetRandomVelocity(engine::Vector3 direction, float minAngle, float maxAngle, float magnitude) const;
    static engine::Vector3 RotateVelocity(engine::Vector3 vector, float degrees);  // to the left

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnApplicationFocus(bool hasFocus) override;

private:
    struct Shot {
        engine::Vector3 velocity;
        bool isCritical;
    };

    void ApplyInputState();
    void HandleDragStart(engine::Vector2 screenPoint);
    void HandleDragging(engine::Vector2 screenPoint);
    bool EndAiming();  // whether it was so
    void ReleaseSlingshot(engine::Vector2 screenPoint);
    void SnapBack(engine::Vector2 from);
    void Fire();
    Shot GetLaunchVelocity(engine::Vector3 direction, float magnitude) const;

    std::optional<engine::Vector3> PointOnPlane(engine::Vector2 screenPoint) const;
    engine::Vector3 GetDragVector(engine::Vector2 screenPoint) const;
    float PullFraction() const;
    void UpdateBandsAndPlayer(engine::Vector2 screenPoint);
    void DrawBands(engine::Vector3 centre);

    void UpdateHaptic();
    void StartStretchSound();
    void UpdateStretchSound();
    void StopStretchSound();

    // What its template sets.
    engine::Ref<engine::SceneObject> bandAnchor1, bandAnchor2;
    engine::Ref<engine::SceneObject> pole1, pole2;
    engine::Ref<engine::SceneObject> pouch;  // may be none
    engine::Ref<engine::LineRenderer> lineRenderer1, lineRenderer2;
    engine::Ref<LoopingSfx> _stretchLoop;
    float _stretchMaxVolume = 1;
    float _stretchMinPitch = 0.9f;
    float _stretchMaxPitch = 1.15f;

    const SlingshotStatsManager* _slingshotStatsManager = nullptr;  // the mode's, which outlives this
    engine::Ref<CharController> _characterController;
    engine::Ref<engine::SceneObject> _playerTransform;
    engine::Ref<engine::Camera> _mainCamera;
    engine::Ref<SlingshotInputController> _inputController;
    bool _isInputRequested = true;
    bool _isInputBlocked = false;

    engine::Plane _interactionPlane;
    bool isAiming = false;
    engine::Vector3 dragVector;
    engine::TweenHandle bandMotion;

    bool _hapticEnabled = false;
    float _previousPullT = 0;
    double _lastDragMovementTime = 0;
};

}  // namespace flumeway
