// The second half of the show: the borrowed figure flies at the camera, sticks to its glass and slides off.
#include "engine/picture/Camera.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/presentation/effects/KoOnScreenPresenter.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"

namespace flumeway {

using namespace engine;

namespace {

// Carries a thrown rival through the camera's part of the show by timed steps. Each step looks up
// the racer's entry by the phases it accepts, does its work, sets the next phase and books what
// follows with Later, so a late or repeated step finds no entry and does nothing. The hit clip
// already starts with the approach, timed so that its impact frame falls on the landing. Places
// are worked out from shares of the picture into the camera's space, and UpdateOnLens renews them
// while the figure sticks to the glass. All borrowed state sits in the KoLensEntry, and Dismiss
// ends its use.
constexpr float LENS_NEAR_CLIP_MARGIN = 0.15f;
constexpr float FALLBACK_LENS_APPROACH_DURATION_SECONDS = 0.35f;
constexpr float FALLBACK_CLIP_FRAME_RATE = 30;
// Keeps the speed above zero, since the steps divide clip times by it.
constexpr float MIN_LENS_HIT_CLIP_SPEED_MULTIPLIER = 0.05f;
constexpr const char* KO_LENS_VISUAL_NAME_SUFFIX = " [KO Lens]";

std::string NameOf(const KoLensEntry& entry) { return entry.charController->Owner().Name(); }

// Of who was frozen on his way: it would be round the lens.
void TakeOffIce(CharController& thrown) {
    const auto* const rival = dynamic_cast<BotCharController*>(&thrown);
    if (rival && rival->botController) rival->botController->ReturnFreezeSkinToPool();
}

}  // namespace

// Places in the camera's space.

Vector3 KoOnScreenPresenter::ViewportToCameraLocal(float x, float y, float depth) const {
    // The caller must have made sure of a camera; none is checked for here.
    const Ref<Camera> camera = GameplayCamera();
    // Half the picture's height at that depth, from the vertical field of view. With 60 degrees
    // and depth 2 it is about 1.15, so y = 0.86 gives 0.36 * 2 * 1.15, about 0.83 above the
    // middle. The width follows by the aspect. Shares below 0 or above 1 give places outside the
    // picture, which the entry and the exit rely on.
    const float halfHeight = Tan(camera->fieldOfView * 0.5f * DegreesToRadians) * depth;
    return {(x - 0.5f) * 2 * halfHeight * camera->Aspect(), (y - 0.5f) * 2 * halfHeight, depth};
}

Vector3 KoOnScreenPresenter::GetStackedLensLocalPosition(EKoLensCorner corner, int stackIndex) const {
    const Vector2 point = corner == EKoLensCorner::BottomRight ? _lensViewportBottomRight : _lensViewportBottomLeft;
    // Only z is read from _lensLocalPosition, and its sign is dropped. The margin keeps the
    // figure's origin beyond the near plane, in front of which nothing is drawn.
    const float depth = Max(Abs(_lensLocalPosition.z), GameplayCamera()->nearPlane + LENS_NEAR_CLIP_MARGIN);
    return ViewportToCameraLocal(point.x, point.y, depth) + Vector3(_lensStackOffset * float(stackIndex));
}

float KoOnScreenPresenter::GetAspectScale() const {
    const Ref<Camera> camera = GameplayCamera();
    const float aspect = camera ? camera->Aspect() : 0;
    // Only ever shrinks: an aspect of 0.75 gives 0.5625 / 0.75 = 0.75, while a narrower picture
    // than the reference stays at 1. Without a camera or a usable aspect it is 1 too.
    return aspect > 0 ? Min(_lensReferenceAspect / aspect, 1.0f) : 1;
}

// Below the corner through which he comes in: on his way across the picture he would cover the hero.
EKoLensCorner KoOnScreenPresenter::PickLensCorner(const KoLensEntry& entry) const {
    if (!_shouldUseRandomLensCorner) return _testLensCorner;
    // A sign of 0 counts as left.
    return entry.ejectSideSign > 0 ? EKoLensCorner::BottomRight : EKoLensCorner::BottomLeft;
}

void KoOnScreenPresenter::ApplyLensHoldLocalRotation(const KoLensEntry& entry) const {
    if (entry.visual) entry.visual->SetLocalRotation(Quaternion::Euler(_lensHoldLocalEuler));
}

void KoOnScreenPresenter::PlaceOnLens(KoLensEntry& entry) const {
    entry.visual->SetLocalPosition(entry.lensLocalPosition);
    ApplyLensHoldLocalRotation(entry);
}

bool KoOnScreenPresenter::CaptureVisualForCameraSpace(KoLensEntry& entry, SceneObject& camera) {
    const Ref<SceneObject> visual = entry.charController->CharVisualContainer;
    if (!visual) return false;
    // The original parent, pose and scale are saved on the first call alone, and before SetParent
    // below. A later call would otherwise record the camera as the parent to give the figure back
    // to.
    if (!entry.visual) {
        entry.visual = visual;
        entry.originalParent = visual->Parent();
        entry.originalLocalPosition = visual->LocalPosition();
        entry.originalLocalRotation = visual->LocalRotation();
        entry.originalLocalScale = visual->LocalScale();
        entry.thinsNearby = entry.charController->FindBelow<ThinsNearby>();
        if (entry.thinsNearby) entry.thinsNearby->SetEnabled(false);
    } else if (visual->Parent().Get() == &camera) {
        return true;
    }
    // The flag lets the suffix be added once; otherwise a repeated capture would save the suffixed
    // name as the original.
    if (!std::exchange(entry.hasRenamedVisualForLens, true)) {
        entry.originalVisualName = visual->Name();
        visual->SetName(entry.originalVisualName + KO_LENS_VISUAL_NAME_SUFFIX);
    }
    visual->SetParent(&camera, true);
    return true;
}

// The steps, one after the other.

void KoOnScreenPresenter::BeginCameraSequenceEntry(Racer racer) {
    const Ref<Camera> camera = GameplayCamera();
    KoLensEntry* const entry = Find(racer, {EKoLensPhase::WaitingCameraSequenceStart});
    if (!camera || !entry) return;
    // Dismiss removes the entry, so the pointer must not be used after it; hence the return at
    // once, here and in the other steps.
    if (!IsEntryStillValid(*entry)) return Dismiss(*entry);
    TryApplyEffectCameraLayer(*entry);
    if (!CaptureVisualForCameraSpace(*entry, camera->Owner())) return Dismiss(*entry);

    // Still 0 if the launch never set a side; the racer's own place then decides.
    if (entry->ejectSideSign == 0) entry->ejectSideSign = GetCornerSideSign(racer);
    // With an offset of 0.72 the share is 0.5 + 0.72 = 1.22 on the right or 0.5 - 0.72 = -0.22 on
    // the left. Both lie outside the picture's 0 to 1, so the figure's origin starts beyond the
    // side edge.
    const Vector3 corner = ViewportToCameraLocal(0.5f + _preLensCornerSideViewportOffsetX * entry->ejectSideSign,
                                                 _preLensCornerTopViewportY, _preLensCornerLocalZ);
    entry->visual->SetLocalPosition(corner);
    entry->visual->SetActive(true);
    CloseGlider(*entry->visual);
    TakeOffIce(*racer);
    // Stops the animator, so that he waits in a still pose until the approach starts the clip.
    PrepareLensAnimatorForHold(*entry);
    ApplyLensHoldLocalRotation(*entry);
    // Set before Later is called, since BeginLensApproach accepts no other phase.
    entry->phase = EKoLensPhase::WaitingLensStart;
    const bool trail =
        racer->charRigidController && racer->charRigidController->TryBeginBumpTrailFollowing(entry->visual);
    LogDebug("BeginCameraSequenceEntry — {0} appeared at corner {1}. Lens approach in {2:0.00}s. trail={3}.",
             NameOf(*entry), Text(corner), _postPreLensFlyWaitSeconds, trail);
    Later(_postPreLensFlyWaitSeconds, racer, &KoOnScreenPresenter::BeginLensApproach);
}

void KoOnScreenPresenter::BeginLensApproach(Racer racer) {
    const Ref<Camera> camera = GameplayCamera();
    KoLensEntry* const entry = Find(racer, {EKoLensPhase::WaitingLensStart});
    if (!camera || !entry) return;
    // Captured again, because the figure may have been hung elsewhere during the wait.
    if (!IsEntryStillValid(*entry) || !CaptureVisualForCameraSpace(*entry, camera->Owner())) return Dismiss(*entry);

    entry->lensCorner = PickLensCorner(*entry);
    entry->lensLocalPosition = GetStackedLensLocalPosition(entry->lensCorner, 0);
    // Taken from the saved scale and not from the present one, so that factors never pile up.
    entry->visual->SetLocalScale(entry->originalLocalScale * (_lensScaleMultiplier * GetAspectScale()));
    ApplyLensHoldLocalRotation(*entry);

    const float impact = GetLensHitImpactTimeSeconds(), speed = GetLensHitClipSpeedMultiplier();
    // Must come before the clip is played: it turns on the animator that the hold switched off.
    PrepareLensAnimatorForHit(*entry);
    const float clip = PlayKoScreenHitAnimation(*entry, speed);
    entry->phase = EKoLensPhase::ApproachingLens;
    // The flight lasts as long as the clip needs to reach its impact frame. Frame 16 lies at 16 /
    // 30 = 0.533 s, so speed 1 gives a flight of 0.533 s and speed 2 one of 0.267 s. Without an
    // impact time the fixed duration is used.
    const float approach = impact > 0 ? impact / speed : FALLBACK_LENS_APPROACH_DURATION_SECONDS;
    // Counted from now, not from the landing: flight, rest of the clip, then the hold. A clip of
    // 1.2 s at speed 1 with its impact at 0.533 s gives 0.533 + 0.667 + 0.1 = 1.3 s.
    const float exit = approach + Max(clip - impact, 0.0f) / speed + _lensHoldBeforeBottomExitSeconds;
    LogDebug(
        "BeginLensApproach — {0} from {1} to {2} ({3}) over {4:0.00}s. Impact frame {5} at {6:0.000}s, "
        "clipSpeed={7:0.00}. Bottom exit in {8:0.00}s.",
        NameOf(*entry), Text(entry->visual->LocalPosition()), Text(entry->lensLocalPosition),
        EnumName(entry->lensCorner), approach, _lensHitImpactFrame, impact, speed, exit);
    Later(exit, racer, &KoOnScreenPresenter::BeginLensBottomExit);
    if (racer->charRigidController) racer->charRigidController->SetNewVfxCharacterTrailSuppressed(true);
    Fly(*entry, entry->lensLocalPosition, approach, Ease::OutQuad, &KoOnScreenPresenter::OnLensApproachComplete);
}

void KoOnScreenPresenter::Fly(const KoLensEntry& entry, Vector3 to, float seconds, Ease ease,
                              void (KoOnScreenPresenter::*then)(Racer)) {
    // The motion keeps the figure's reference and not the entry, which lives in a vector and may
    // move or be erased before the flight ends.
    const Ref<SceneObject> visual = entry.visual;
    _lensMotions.Track(
        Tween(visual->LocalPosition(), to, seconds, [=](Vector3 place) { visual->SetLocalPosition(place); })
            .Ease(ease)
            .Link(visual)
            .Start());
    // The next step comes from this timer and not from the motion's end, so it can't count on the
    // figure being exactly at its goal.
    Later(seconds, entry.charController, then);
}

void KoOnScreenPresenter::OnLensApproachComplete(Racer racer) {
    KoLensEntry* const entry = Find(racer, {EKoLensPhase::ApproachingLens, EKoLensPhase::OnLensPlayingHit});
    if (!entry || !entry->visual) return;
    // Sets the exact place, whatever the flight's last frame left.
    PlaceOnLens(*entry);
    // The hit is already under way, so only the place is put right; going on would play the impact
    // again.
    if (entry->phase == EKoLensPhase::OnLensPlayingHit) return;
    if (racer->charRigidController) racer->charRigidController->EndBumpTrailFollowing();
    const float impact = GetLensHitImpactTimeSeconds();
    if (!entry->clipPlayable.IsValid()) {
        entry->phase = EKoLensPhase::OnLensArrived;
        LogDebug("OnLensApproachComplete — {0} on lens with no clip playable; starting hit anim now.", NameOf(*entry));
        return BeginLensHitAnimation(*entry);
    }
    // Must precede the feedback below, which gives a crack only to an entry in this phase or the
    // frozen one.
    entry->phase = EKoLensPhase::OnLensPlayingHit;
    // Sets the clip to the impact frame, so that pose and landing agree even if frames ran
    // unevenly. With no impact time the clip goes on from where it is.
    SnapHitAnimation(*entry, impact > 0 ? impact : entry->clipPlayable.Time(), GetLensHitClipSpeedMultiplier());
    PlayKoLensHitImpactFeedback(racer);
    LogDebug(
        "OnLensApproachComplete — {0} landed on lens. Impact frame={1}, display frame={2}, clipTime={3:0.000}s, "
        "clipSpeed={4:0.00}.",
        NameOf(*entry), _lensHitImpactFrame, _lensHitDisplayFrame, impact, GetLensHitClipSpeedMultiplier());
}

// Where the clip could not start on the way.
void KoOnScreenPresenter::BeginLensHitAnimation(KoLensEntry& entry) {
    PrepareLensAnimatorForHit(entry);
    ApplyLensHoldLocalRotation(entry);
    const float speed = GetLensHitClipSpeedMultiplier();
    float length = PlayKoScreenHitAnimation(entry, speed);
    if (length == 0 && HitClip()) length = HitClip()->length;
    const float exit = length / speed + _lensHoldBeforeBottomExitSeconds;
    // Set before the timers are booked, as both steps look for this phase.
    entry.phase = EKoLensPhase::OnLensPlayingHit;
    LogDebug("BeginLensHitAnimation — {0} playing hit anim ({1:0.00}s). Bottom exit in {2:0.00}s.", NameOf(entry),
             length / speed, exit);
    const Racer racer = entry.charController;
    Later(exit, racer, &KoOnScreenPresenter::BeginLensBottomExit);
    Later(GetLensHitImpactTimeSeconds() / speed, racer, &KoOnScreenPresenter::PlayKoLensHitImpactFeedback);
}

void KoOnScreenPresenter::BeginLensBottomExit(Racer racer) {
    KoLensEntry* const entry = Find(racer, {EKoLensPhase::OnLensPlayingHit, EKoLensPhase::OnLensFrozen});
    if (!entry || !entry->visual) return;
    // Leaves the phase at OnLensFrozen if there is a clip, and untouched if not; the slide's phase
    // is set below in either case.
    FreezeKoScreenHitAnimation(*entry);
    Vector3 exit = entry->lensLocalPosition;
    // Only the height is taken, so he slides straight down at the same depth. A share of -0.41
    // gives (-0.41 - 0.5) * 2 = -1.82 half heights, well below the picture's lower edge at -1.
    // Without a camera he stays in place for the slide's duration.
    if (GameplayCamera()) exit.y = ViewportToCameraLocal(0.5f, _lensBottomExitViewportY, exit.z).y;
    // From here on UpdateOnLens leaves the position alone; otherwise it would pull him back to the
    // glass against the motion.
    entry->phase = EKoLensPhase::LensSlidingToBottom;
    LogDebug("BeginLensBottomExit — {0} from {1} to bottom {2} over {3:0.00}s.", NameOf(*entry),
             Text(entry->lensLocalPosition), Text(exit), _lensBottomExitDurationSeconds);
    // The number is copied now, so the fade can tell whether the show it belongs to is still the
    // current one.
    _impactFeedback.FadeOutScreenCrack(
        entry->screenCrackInstance, _lensBottomExitDurationSeconds,
        [this, generation = _lensSequenceGeneration] { return generation == _lensSequenceGeneration; });
    Fly(*entry, exit, _lensBottomExitDurationSeconds, Ease::InQuad, &KoOnScreenPresenter::OnLensBottomExitComplete);
}

void KoOnScreenPresenter::OnLensBottomExitComplete(Racer racer) {
    KoLensEntry* const entry = Find(racer, {EKoLensPhase::LensSlidingToBottom});
    if (!entry || !entry->visual) return;
    // Copied first, because Dismiss forgets the entry that it is read from.
    const std::string name = NameOf(*entry);
    Dismiss(*entry);
    LogDebug("OnLensBottomExitComplete — {0} released after bottom exit.", name);
}

void KoOnScreenPresenter::UpdateOnLens(KoLensEntry& entry, Vector3 shake) {
    // Before the capture there is no borrowed figure to place.
    if (entry.phase == EKoLensPhase::WaitingCameraSequenceStart || !entry.visual) return;
    TakeOffTransports(entry);
    // Only these two phases hold a fixed place. While he approaches or slides, the motion from Fly
    // owns the position.
    if (entry.phase == EKoLensPhase::OnLensPlayingHit || entry.phase == EKoLensPhase::OnLensFrozen) {
        // Worked out anew on each call, so that he keeps his share of the picture when the field
        // of view or the aspect changes.
        entry.lensLocalPosition = GetStackedLensLocalPosition(entry.lensCorner, 0);
        // He moves against the shake: one of 0.1 to the right puts him 0.1 to the left of his
        // place. The stored place stays free of it, so the slide's goal isn't shifted.
        entry.visual->SetLocalPosition(entry.lensLocalPosition - shake);
        if (entry.phase == EKoLensPhase::OnLensPlayingHit) TryFreezeLensHitAnimationAtDisplayFrame(entry);
    }
    ApplyLensHoldLocalRotation(entry);
}

// He may land, and fall again, while he is on the glass.
void KoOnScreenPresenter::TakeOffTransports(const KoLensEntry& entry) {
    const Ref<TransportView> transports = TransportView::Of(*entry.charController);
    if (!transports) return;
    const Vector3 place = entry.visual->LocalPosition();  // a ring that goes sets its rider down
    for (const Ref<TransportModel> transport :
         {Ref<TransportModel>(transports->currentBuoy), Ref<TransportModel>(transports->currentGlider)})
        if (transport && transport->IsVisible()) transport->DisableModel();
    entry.visual->SetLocalPosition(place);
}

// Its hit.

Ref<AnimationClip> KoOnScreenPresenter::HitClip() const {
    return _koScreenHitClips ? _koScreenHitClips->Find(_koScreenHitClip) : nullptr;
}

float KoOnScreenPresenter::GetLensHitImpactTimeSeconds() const {
    const Ref<AnimationClip> clip = HitClip();
    // Without a clip, or with a frame below 1, the result is 0, which the approach reads as no
    // impact time.
    if (!clip || _lensHitImpactFrame < 1) return 0;
    // Frames are always counted at 30 a second, whatever rate the clip has. A frame past the end
    // gives the clip's length: frame 16 in a clip of 0.4 s yields 0.4, not 0.533.
    return Clamp(float(_lensHitImpactFrame) / FALLBACK_CLIP_FRAME_RATE, 0.0f, clip->length);
}
float KoOnScreenPresenter::GetLensHitDisplayTimeSeconds() const {
    const Ref<AnimationClip> clip = HitClip();
    if (!clip) return 0;
    // Any negative frame means the end. Unlike the impact frame, 0 is a real choice here: the
    // first pose.
    if (_lensHitDisplayFrame < 0) return clip->length;
    return Clamp(float(_lensHitDisplayFrame) / FALLBACK_CLIP_FRAME_RATE, 0.0f, clip->length);
}
float KoOnScreenPresenter::GetLensHitClipSpeedMultiplier() const {
    return Max(_lensHitClipSpeedMultiplier, MIN_LENS_HIT_CLIP_SPEED_MULTIPLIER);
}

void KoOnScreenPresenter::EnsureLensAnimatorCaptured(KoLensEntry& entry) {
    const Ref<CharVisualController> looks = entry.charController->charVisualController;
    // Captures once. A second capture, before the hit, would save the settings that the hold had
    // already changed, and he would be given back with his animator off.
    if (entry.animator || !looks || !looks->humanoidController || !looks->humanoidController->animator) return;
    entry.animator = looks->humanoidController->animator;
    entry.animatorSpeed = entry.animator->speed;
    entry.applyRootMotion = entry.animator->applyRootMotion;
    entry.animatorEnabled = entry.animator->IsEnabled();
}
void KoOnScreenPresenter::PrepareLensAnimatorForHold(KoLensEntry& entry) {
    EnsureLensAnimatorCaptured(entry);
    if (!entry.animator) return;
    entry.animator->applyRootMotion = false;
    entry.animator->SetEnabled(false);
}
void KoOnScreenPresenter::PrepareLensAnimatorForHit(KoLensEntry& entry) {
    EnsureLensAnimatorCaptured(entry);
    if (!entry.animator) return;
    entry.animator->SetEnabled(true);
    // The clip's pace is set on clipPlayable; the animator itself runs at its plain speed.
    entry.animator->speed = 1;
    entry.animator->applyRootMotion = false;
}

float KoOnScreenPresenter::PlayKoScreenHitAnimation(KoLensEntry& entry, float clipSpeed) {
    const Ref<AnimationClip> clip = HitClip();
    if (!clip || !entry.animator) {
        LogDebug("PlayKoScreenHitAnimation — skipped for {0} (clip={1}, animator={2}).", NameOf(entry), bool(clip),
                 bool(entry.animator));
        // 0 tells the caller that nothing started. Otherwise the clip's own length comes back, not
        // yet divided by the speed.
        return 0;
    }
    entry.clipPlayable = ClipPlayer(*entry.animator, *clip);
    SnapHitAnimation(entry, 0, clipSpeed);
    LogDebug("PlayKoScreenHitAnimation — {0} playing {1} at {2:0.00}x (clip={3:0.00}s).", NameOf(entry),
             _koScreenHitClip, clipSpeed, clip->length);
    return clip->length;
}

void KoOnScreenPresenter::SnapHitAnimation(KoLensEntry& entry, float time, float speed) {
    // Lets callers snap without checking whether a clip was ever started.
    if (!entry.clipPlayable.IsValid()) return;
    entry.clipPlayable.SetTime(time);
    entry.clipPlayable.SetSpeed(speed);
    // Moves time on by nothing, but shows the pose of the new time at once instead of with the
    // next update.
    entry.clipPlayable.Evaluate(0);
}

void KoOnScreenPresenter::TryFreezeLensHitAnimationAtDisplayFrame(KoLensEntry& entry) {
    // Allows for rounding: with a display time of 1.2 s, a clip standing at 1.1995 s counts as
    // there.
    constexpr float Early = 0.001f;  // seconds
    const float display = GetLensHitDisplayTimeSeconds();
    // Called for as long as the hit plays, so the flag keeps the freeze and its log to one time.
    // The phase stays OnLensPlayingHit, which BeginLensBottomExit accepts.
    if (entry.hasFrozenLensHitAnimation || !entry.clipPlayable.IsValid()) return;
    if (entry.clipPlayable.Time() + Early < display) return;
    SnapHitAnimation(entry, display, 0);
    entry.hasFrozenLensHitAnimation = true;
    LogDebug("TryFreezeLensHitAnimationAtDisplayFrame — {0} held at display time {1:0.000}s, holdEuler={2}.",
             NameOf(entry), display, Text(_lensHoldLocalEuler));
}

void KoOnScreenPresenter::FreezeKoScreenHitAnimation(KoLensEntry& entry) {
    if (!entry.clipPlayable.IsValid()) return;
    // Jumps to the display pose even if the clip hadn't reached it, so that he slides off in the
    // same pose each time.
    SnapHitAnimation(entry, GetLensHitDisplayTimeSeconds(), 0);
    entry.phase = EKoLensPhase::OnLensFrozen;
    LogDebug("FreezeKoScreenHitAnimation — {0} held on last frame.", NameOf(entry));
}

void KoOnScreenPresenter::PlayKoLensHitImpactFeedback(Racer racer) {
    // Comes before the lookup, so it plays even if the entry is gone; only the crack needs one.
    _impactFeedback.PlayLensHitFeedback();
    KoLensEntry* const entry = Find(racer, {EKoLensPhase::OnLensPlayingHit, EKoLensPhase::OnLensFrozen});
    // One crack for each entry: a second call repeats the feedback but spawns nothing over the
    // first.
    if (entry && entry->visual && !entry->screenCrackInstance)
        entry->screenCrackInstance = _impactFeedback.TrySpawnScreenCrack(*entry->visual);
}

}  // namespace flumeway
