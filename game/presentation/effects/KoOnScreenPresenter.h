// Shows a rival whom the player has knocked out: it is thrown out of the picture, comes back through an upper corner,
// hits the camera's glass, and slides off it. For that its visible figure is borrowed and hung on the camera; one
// record holds all that must be given back. Whatever ends the show early raises the generation, which makes later
// steps void.
//
// The race feels it, since who is thrown comes down elsewhere. So whom it throws, and where to, is decided in the
// race's steps and by its clock, and never by the camera. What only shows goes on by frames.
//
// The .cpp files are named for what they hold: Lens has all that happens at the camera.
#pragma once

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/picture/Animator.h"
#include "game/presentation/effects/KoOnScreenImpactFeedback.h"

namespace flumeway {

class CharController;
class ThinsNearby;
enum class CharacterStatus;

enum class EKoLensPhase {
    WorldSpaceEjecting = 0,
    WaitingCameraSequenceStart = 1,
    WaitingLensStart = 2,
    ApproachingLens = 3,
    OnLensArrived = 4,
    OnLensPlayingHit = 5,
    OnLensFrozen = 6,
    LensSlidingToBottom = 7,
    Dismissed = 8
};
enum class EKoLensCorner { BottomLeft = 0, BottomRight = 1 };
ENUM_NAMES(EKoLensCorner, BottomLeft, BottomRight)

struct KoLensEntry {
    struct TransformLayerSnapshot {
        engine::Ref<engine::SceneObject> targetTransform;
        int originalLayer = 0;
    };

    engine::Ref<CharController> charController;
    EKoLensPhase phase = EKoLensPhase::WorldSpaceEjecting;

    // What was borrowed, as it was.
    engine::Ref<engine::SceneObject> visual;  // none until it hangs on the camera
    engine::Ref<engine::SceneObject> originalParent;
    engine::Vector3 originalLocalPosition, originalLocalScale;
    engine::Quaternion originalLocalRotation;
    std::string originalVisualName;
    bool hasRenamedVisualForLens = false, wasVisualActive = false;
    std::vector<TransformLayerSnapshot> effectCameraLayerSnapshots;
    bool hasEffectCameraLayerApplied = false;
    engine::Ref<ThinsNearby> thinsNearby;  // rests while he hangs on the camera
    engine::Ref<engine::Animator> animator;
    float animatorSpeed = 1;
    bool applyRootMotion = false, animatorEnabled = true;

    // Thrown out of the picture.
    float raceTime = 0;             // of the knock-out, then of the launch
    float worldEjectStartTime = 0;  // the same by the game's clock
    bool hasAppliedWorldEjectBoost = false, wasOnScreenAtEjectStart = false;
    float ejectSideSign = 0;  // 1 to the right, -1 to the left, 0 before the launch
    float ejectHorizontalSpeed = 0;
    engine::Vector3 ejectWorldDirection;

    // On the glass.
    EKoLensCorner lensCorner = EKoLensCorner::BottomLeft;
    engine::Vector3 lensLocalPosition;
    engine::ClipPlayer clipPlayable;
    bool hasFrozenLensHitAnimation = false;
    engine::Ref<ScreenCrack> screenCrackInstance;
};

class KoOnScreenPresenter : public engine::Component {
    COMPONENT_TYPE(KoOnScreenPresenter, engine::Component)

public:
    using Racer = engine::Ref<CharController>;

    bool _enableDebugLogs = true;
    bool _shouldCancelLensWhenPlayerLeavesTube = true;
    int _koSlamInterval = 3;  // so many knock-outs after one that was shown, the next is shown whatever the time

    // Thrown out of the picture. Metres per second; shares of the picture.
    float _worldEjectMinSeconds = 0.35f, _worldEjectMaxSeconds = 2.5f;
    float _worldEjectUpBoost = 6, _worldEjectSideBoost = 10;
    float _worldEjectOffScreenMargin = 0.08f;
    float _launchShakeDuration = 0.1f, _launchShakeStrength = 0.12f;  // of the camera: seconds, metres
    int _launchShakeVibrato = 8;                                      // swings in a second

    // Where it comes back, and how long it waits there.
    float _preLensCornerTopViewportY = 0.86f, _preLensCornerSideViewportOffsetX = 0.72f, _preLensCornerLocalZ = 2;
    float _postPreLensFlyWaitSeconds = 0;

    // On the glass.
    engine::Vector3 _lensLocalPosition{0, -0.2f, 2.5f};  // its z counts
    engine::Vector2 _lensViewportBottomLeft{0.27f, 0.11f}, _lensViewportBottomRight{0.96f, 0.11f};
    float _lensReferenceAspect = 0.5625f;     // in wider pictures it is smaller
    bool _shouldUseRandomLensCorner = false;  // the one on the side to which it was thrown; else the next
    EKoLensCorner _testLensCorner = EKoLensCorner::BottomLeft;
    engine::Vector3 _lensHoldLocalEuler{-77.2f, 150.2f, 0};
    float _lensScaleMultiplier = 1;
    engine::Vector2 _lensStackOffset{0.35f, 0.25f};
    float _lensHitShakeDuration = 0.14f, _lensHitShakeStrength = 0.22f;
    int _lensHitShakeVibrato = 12;
    engine::Ref<ScreenCrack> _screenCrack;
    engine::Ref<engine::Canvas> _screenCrackCanvas;  // stands by itself once the game runs
    engine::Ref<engine::RectTransform> _screenCrackCanvasRect;

    // The clip that it plays there; frames of a thirtieth of a second.
    engine::Ref<engine::ClipSet> _koScreenHitClips;
    std::string _koScreenHitClip;
    int _lensHitImpactFrame = 16;
    int _lensHitDisplayFrame = -1;  // that it keeps; -1: the last
    float _lensHitClipSpeedMultiplier = 1;

    // And off it.
    float _lensHoldBeforeBottomExitSeconds = 0.1f, _lensBottomExitDurationSeconds = 0.1f;
    float _lensBottomExitViewportY = -0.41f;

    bool IsTrackingSpecialKo(Racer racer) const;

    float GetLensHitImpactTimeSeconds() const;
    float GetLensHitDisplayTimeSeconds() const;
    float GetLensHitClipSpeedMultiplier() const;
    float GetAspectScale() const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnPhysicsStep() override;
    void OnLateFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void OnPlayerKill(int killNumber, Racer knockedOut);
    void OnRaceStart();
    void OnGameCompleted() { ClearAllLensEntries("OnGameCompleted"); }
    void OnDie() { ClearAllLensEntries("OnDie"); }
    void OnMainMenuReady(int) { ClearAllLensEntries("onMainMenuReady"); }
    void OnCharacterStatusChange(Racer racer, CharacterStatus previous, CharacterStatus current);

    engine::Ref<engine::Camera> GameplayCamera() const;
    bool IsCharacterOffScreen(Racer racer) const;
    float GetCornerSideSign(Racer racer) const;
    static bool IsEntryStillValid(const KoLensEntry& entry);
    KoLensEntry* Find(Racer racer, std::initializer_list<EKoLensPhase> phases);  // null: there is none
    static std::string Text(engine::Vector3 v) {
        return engine::Format("({0:0.00}, {1:0.00}, {2:0.00})", v.x, v.y, v.z);
    }
    template <class... Args>
    void LogDebug(std::string_view pattern, const Args&... args) const {
        if (_enableDebugLogs) engine::Log::Info("{0}", "[KoOnScreen] " + engine::Format(pattern, args...));
    }

    float LongestShowSeconds() const;
    bool TryApplyWorldEjectBoost(KoLensEntry& entry);
    void UpdateWorldSpaceEject(KoLensEntry& entry);
    static void TryApplyEffectCameraLayer(KoLensEntry& entry);
    static void CloseGlider(const engine::SceneObject& visual);
    static void TakeOffTransports(const KoLensEntry& entry);
    void ReturnLensEntry(KoLensEntry& entry);
    void Dismiss(KoLensEntry& entry);  // returns and forgets it
    void ClearAllLensEntries(std::string_view reason);
    void Later(float seconds, Racer racer, void (KoOnScreenPresenter::*step)(Racer));

    // At the camera.
    engine::Vector3 ViewportToCameraLocal(float x, float y, float depth) const;
    engine::Vector3 GetStackedLensLocalPosition(EKoLensCorner corner, int stackIndex) const;
    EKoLensCorner PickLensCorner(const KoLensEntry& entry) const;
    void ApplyLensHoldLocalRotation(const KoLensEntry& entry) const;
    void PlaceOnLens(KoLensEntry& entry) const;
    static bool CaptureVisualForCameraSpace(KoLensEntry& entry, engine::SceneObject& camera);
    void BeginCameraSequenceEntry(Racer racer);
    void BeginLensApproach(Racer racer);
    void OnLensApproachComplete(Racer racer);
    void BeginLensHitAnimation(KoLensEntry& entry);
    void BeginLensBottomExit(Racer racer);
    void OnLensBottomExitComplete(Racer racer);
    void UpdateOnLens(KoLensEntry& entry, engine::Vector3 shake);
    void Fly(const KoLensEntry& entry, engine::Vector3 to, float seconds, engine::Ease ease,
             void (KoOnScreenPresenter::*then)(Racer));

    engine::Ref<engine::AnimationClip> HitClip() const;
    static void EnsureLensAnimatorCaptured(KoLensEntry& entry);
    static void PrepareLensAnimatorForHold(KoLensEntry& entry);
    static void PrepareLensAnimatorForHit(KoLensEntry& entry);
    float PlayKoScreenHitAnimation(KoLensEntry& entry, float clipSpeed);
    static void SnapHitAnimation(KoLensEntry& entry, float time, float speed);
    void TryFreezeLensHitAnimationAtDisplayFrame(KoLensEntry& entry);
    void FreezeKoScreenHitAnimation(KoLensEntry& entry);
    void PlayKoLensHitImpactFeedback(Racer racer);

    std::vector<KoLensEntry> _trackedKos;  // oldest first; one at a time as things are
    MotionGroup _lensMotions;
    KoOnScreenImpactFeedback _impactFeedback;
    bool _hasLoggedMissingCamera = false;
    // By the race's clock.
    int _koCountSinceLastSlam = 0;
    float _lastSlamTime = -engine::Infinity;  // may lie a moment ahead
    float _lensFreeTime = -engine::Infinity;
    int _lensSequenceGeneration = 0;
};

}  // namespace flumeway
