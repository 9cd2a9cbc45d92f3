/*
 * Stages the knock-outs of the player: OnPlayerKill accepts or refuses one and keeps an entry for
 * it, OnPhysicsStep throws the racer towards a corner, and OnLateFrame waits until it has left the
 * picture before the part on the lens begins. The physics steps run on the race's clock, while the
 * frames run on the ordinary one and decide what is shown. What an entry borrows from the racer,
 * such as layers, parent and animator settings, goes back through ReturnLensEntry. Delayed steps
 * carry a generation number, so clearing the entries makes them void.
 */
#include "game/presentation/effects/KoOnScreenPresenter.h"

#include "engine/core/Time.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Scene.h"
#include "game/foundation/FeatureConfiguration.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/meta/shop/transports/Transports.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(KoOnScreenPresenter, _enableDebugLogs, _shouldCancelLensWhenPlayerLeavesTube, _koSlamInterval,
       _worldEjectMinSeconds, _worldEjectMaxSeconds, _worldEjectUpBoost, _worldEjectSideBoost,
       _worldEjectOffScreenMargin, _launchShakeDuration, _launchShakeStrength, _launchShakeVibrato,
       _preLensCornerTopViewportY, _preLensCornerSideViewportOffsetX, _preLensCornerLocalZ, _postPreLensFlyWaitSeconds,
       _lensLocalPosition, _lensViewportBottomLeft, _lensViewportBottomRight, _lensReferenceAspect,
       _shouldUseRandomLensCorner, _testLensCorner, _lensHoldLocalEuler, _lensScaleMultiplier, _lensStackOffset,
       _lensHitShakeDuration, _lensHitShakeStrength, _lensHitShakeVibrato, _screenCrack, _screenCrackCanvas,
       _screenCrackCanvasRect, _koScreenHitClips, _koScreenHitClip, _lensHitImpactFrame, _lensHitDisplayFrame,
       _lensHitClipSpeedMultiplier, _lensHoldBeforeBottomExitSeconds, _lensBottomExitDurationSeconds,
       _lensBottomExitViewportY)

namespace {

constexpr const char* EFFECT_CAMERA_LAYER = "TransparentFX";
constexpr float CAMERA_CORNER_EJECT_FORWARD_BLEND = 0.35f;

const NewVFXRemoteConfiguration& Settings() { return FeatureManager::Configuration().NewVFX.Config(); }
// The test for a configuration has to come first, because Settings reads from it.
bool IsOn() { return FeatureManager::HasConfiguration() && Settings().IsNewKoOnScreenEnabled(); }

std::string NameOf(const Ref<SceneObject>& object) { return object ? object->Name() : "null"; }
std::string NameOf(const Ref<CharController>& racer) { return racer ? racer->Owner().Name() : "null"; }

Ref<CharController> Player() {
    const Ref<PlayerController> player = PlayerController::Registered();
    return player ? player->characterController : nullptr;
}

Vector3 SamplePosition(const CharController& racer) {
    // The physics body goes before the visual, and the racer's own object comes last, so all tests
    // of the picture judge the same point.
    if (racer.charRigidController) return racer.charRigidController->Body().Position();
    return (racer.CharVisualContainer ? *racer.CharVisualContainer : racer.Owner()).Position();
}

void RememberLayers(SceneObject& object, std::vector<KoLensEntry::TransformLayerSnapshot>& layers) {
    // Each object's layer is noted separately, because children may lie on other layers than their
    // parent.
    layers.push_back({&object, object.Layer()});
    for (SceneObject* const child : object.Children()) RememberLayers(*child, layers);
}

}  // namespace

void KoOnScreenPresenter::OnCreate() {
    // The shake values are copied here, so changing the fields later has no effect on the
    // feedback.
    _impactFeedback.Initialize(_lensMotions, [this](std::string text) { LogDebug("{0}", text); },
                               {_screenCrack, _screenCrackCanvasRect},
                               {_launchShakeDuration, _launchShakeStrength, _launchShakeVibrato},
                               {_lensHitShakeDuration, _lensHitShakeStrength, _lensHitShakeVibrato});
    // The screen's own space, not that of a camera which moves.
    if (_screenCrackCanvas) _screenCrackCanvas->Owner().SetParent(nullptr, false);
}
void KoOnScreenPresenter::OnDestroy() {
    // The canvas was taken out of this object's tree in OnCreate and so would outlive it.
    if (_screenCrackCanvas) Destroy(&_screenCrackCanvas->Owner());
}

void KoOnScreenPresenter::OnEnable() {
    _hasLoggedMissingCamera = false;
    Listen(EventBus::OnPlayerKill, &KoOnScreenPresenter::OnPlayerKill);
    Listen(EventBus::OnRaceStart, &KoOnScreenPresenter::OnRaceStart);
    Listen(EventBus::OnGameCompleted, &KoOnScreenPresenter::OnGameCompleted);
    Listen(EventBus::OnDie, &KoOnScreenPresenter::OnDie);
    Listen(EventBus::OnCharacterStatusChange, &KoOnScreenPresenter::OnCharacterStatusChange);
    Listen(GameManager::onMainMenuReady, &KoOnScreenPresenter::OnMainMenuReady);
    LogDebug("OnEnable — listening for player KOs.");
}
void KoOnScreenPresenter::OnDisable() { ClearAllLensEntries("OnDisable"); }

bool KoOnScreenPresenter::IsTrackingSpecialKo(Racer racer) const {
    return racer && std::ranges::any_of(_trackedKos, [&](const KoLensEntry& entry) {
               return entry.charController == racer && entry.phase != EKoLensPhase::Dismissed;
           });
}

KoLensEntry* KoOnScreenPresenter::Find(Racer racer, std::initializer_list<EKoLensPhase> phases) {
    // The pointer leads into the vector and holds only until an entry is added or erased.
    for (KoLensEntry& entry : _trackedKos)
        if (entry.charController == racer && std::ranges::count(phases, entry.phase) > 0) return &entry;
    return nullptr;
}

// What the player does.

void KoOnScreenPresenter::OnPlayerKill(int killNumber, Racer knockedOut) {
    // The refusals before the cadence test leave its counter and times alone, so such a kill does
    // not bring the next show nearer.
    if (!IsOn()) {
        const bool has = FeatureManager::HasConfiguration();
        return LogDebug(
            "OnPlayerKill — ignored kill #{0}: HasNewKoOnScreen is off (IsEnabled={1}, HasNewKoOnScreen={2}).",
            killNumber, has && Settings().IsEnabled, has && Settings().HasNewKoOnScreen);
    }
    if (!knockedOut) return LogDebug("OnPlayerKill — ignored kill #{0}: knockedOutCharController is null.", killNumber);
    const std::string name = NameOf(knockedOut);
    if (!knockedOut->CharVisualContainer)
        return LogDebug("OnPlayerKill — ignored kill #{0} on {1}: CharVisualContainer is null.", killNumber, name);
    if (std::ranges::count(_trackedKos, knockedOut, &KoLensEntry::charController) > 0)
        return LogDebug("OnPlayerKill — ignored duplicate for {0}.", name);
    const Racer player = Player();
    if (player && player->isFinishJump()) return;
    // A missing player counts as off the tube.
    if (_shouldCancelLensWhenPlayerLeavesTube && !(player && player->IsOnTube()))
        return LogDebug("OnPlayerKill — ignored kill #{0} on {1}: player is not on the tube.", killNumber, name);

    const float now = RaceDeterminism::Time(), sinceLast = now - _lastSlamTime;
    // While the last slam still lies ahead, sinceLast is not positive and the kill isn't counted.
    // Afterwards either enough kills or enough time lets one through: with an interval of 3 and a
    // cooldown of 10, two kills 4 seconds after the slam are blocked and the third passes, while
    // after 10 seconds the first one does.
    if (sinceLast > 0 && ++_koCountSinceLastSlam < _koSlamInterval && sinceLast < Settings().KoCooldownSeconds)
        return LogDebug("OnPlayerKill — cadence blocked for {0} (kill #{1}, countSinceLast={2}, cooldown={3:0.0}s).",
                        name, killNumber, _koCountSinceLastSlam, sinceLast);
    // A kill refused here has already been counted above and stays counted.
    if (now < _lensFreeTime)
        return LogDebug("OnPlayerKill — lens busy, skipped {0} (kill #{1}, countSinceLast={2}).", name, killNumber,
                        _koCountSinceLastSlam);
    // This has to come before the times are set, because clearing resets the time at which the
    // lens is free.
    ClearAllLensEntries("OnPlayerKill");  // its last frames may be a little late
    _koCountSinceLastSlam = 0;
    // The slam is noted for the earliest moment it can happen, not for the kill: a kill at 20 with
    // 1 second of flight and a delay of 0.5 gives 21.5, and the cooldown runs from there.
    _lastSlamTime = now + _worldEjectMinSeconds + Settings().PostKoOffScreenDelaySeconds;
    _lensFreeTime = now + LongestShowSeconds();

    KoLensEntry entry;
    entry.charController = knockedOut;
    entry.raceTime = now;
    // The entry keeps two start times, since the throw is measured by the race's clock and the
    // picture by the ordinary one. Both are set anew when the throw succeeds.
    entry.worldEjectStartTime = float(Time::Now());
    entry.wasVisualActive = knockedOut->CharVisualContainer->IsActive();
    entry.wasOnScreenAtEjectStart = GameplayCamera() && !IsCharacterOffScreen(knockedOut);
    _trackedKos.push_back(entry);
    if (knockedOut->charRigidController) knockedOut->charRigidController->BumpTrail();
    LogDebug(
        "OnPlayerKill — tracking {0} after kill #{1}. Corner eject pending (after launch). onScreenAtKill={2}. "
        "trackedCount={3}.",
        name, killNumber, entry.wasOnScreenAtEjectStart, _trackedKos.size());
}

float KoOnScreenPresenter::LongestShowSeconds() const {
    const Ref<AnimationClip> clip = HitClip();
    // Adds up the longest time of each part, so the lens is not given to another racer too early.
    // A clip of 2 seconds at double speed counts as 1; without a clip that part is 0.
    return _worldEjectMaxSeconds + Settings().PostKoOffScreenDelaySeconds + _postPreLensFlyWaitSeconds +
           (clip ? clip->length / GetLensHitClipSpeedMultiplier() : 0) + _lensHoldBeforeBottomExitSeconds +
           _lensBottomExitDurationSeconds;
}

void KoOnScreenPresenter::OnRaceStart() {
    ClearAllLensEntries("OnRaceStart");
    _koCountSinceLastSlam = 0;
    // Minus infinity makes the time since the last slam endless, so the cooldown can't block the
    // first kill of a race.
    _lastSlamTime = -Infinity;
}

void KoOnScreenPresenter::OnCharacterStatusChange(Racer racer, CharacterStatus, CharacterStatus current) {
    // Only the player's own status matters; other racers may leave the tube without ending the
    // show.
    if (_shouldCancelLensWhenPlayerLeavesTube && racer && racer == Player() && current != CharacterStatus::OnTube)
        ClearAllLensEntries("PlayerLeftTube");
}

// Where racers are in the picture.

Ref<Camera> KoOnScreenPresenter::GameplayCamera() const {
    const Ref<CameraController> rig = CameraController::Registered();
    return rig ? rig->camera : nullptr;
}

bool KoOnScreenPresenter::IsCharacterOffScreen(Racer racer) const {
    const Ref<Camera> camera = GameplayCamera();
    // Without a camera nobody counts as gone, so the eject then ends by its time limit at the
    // latest.
    if (!camera || !racer) return false;
    const Vector3 seen = camera->WorldToViewport(SamplePosition(*racer));
    const float least = -_worldEjectOffScreenMargin, most = 1 + _worldEjectOffScreenMargin;
    // The margin widens the picture on all sides: with 0.1, a racer at 1.05 is still inside and
    // one at 1.15 is out. A point behind the camera is out wherever it projects to.
    return seen.z <= 0 || seen.x < least || seen.x > most || seen.y < least || seen.y > most;
}

float KoOnScreenPresenter::GetCornerSideSign(Racer racer) const {
    const Ref<Camera> camera = GameplayCamera();
    if (!camera || !racer) return 1;
    const Vector3 seen = camera->WorldToViewport(SamplePosition(*racer));
    // Behind the camera left and right are swapped, so the value is mirrored: 0.2 becomes 0.8 and
    // gives the right side, 1.
    return (seen.z < 0 ? 1 - seen.x : seen.x) >= 0.5f ? 1 : -1;
}

bool KoOnScreenPresenter::IsEntryStillValid(const KoLensEntry& entry) {
    return entry.charController && entry.charController->Owner().IsActiveInTree() &&
           entry.charController->CharVisualContainer;
}

// Each step: the race's part.

void KoOnScreenPresenter::OnPhysicsStep() {
    for (KoLensEntry& entry : _trackedKos) {
        // This window limits first the attempts and then the holding. With 0.5 seconds, a racer
        // knocked out at 10 and set free at 10.2 is thrown then and held until 10.7, because the
        // throw restarts raceTime. One that isn't free by 10.5 is not thrown.
        if (RaceDeterminism::Time() - entry.raceTime > _worldEjectMinSeconds || !IsEntryStillValid(entry)) continue;
        if (!entry.hasAppliedWorldEjectBoost) entry.hasAppliedWorldEjectBoost = TryApplyWorldEjectBoost(entry);
        else
            entry.charController->charRigidController->HoldLaunchDirection(entry.ejectWorldDirection,
                                                                           entry.ejectHorizontalSpeed);
    }
}

// Thrown towards an upper corner of the picture. False while the slide still carries it.
bool KoOnScreenPresenter::TryApplyWorldEjectBoost(KoLensEntry& entry) {
    constexpr float CameraPitch = 25;  // degrees, over a slide
    const Racer racer = entry.charController, player = Player();
    // A kinematic body does not take a velocity; the next physics step tries again.
    if (!racer->charRigidController || !player || racer->charRigidController->Body().IsKinematic()) return false;

    const SceneObject& slide = player->pathFollower->Owner();
    // The view is built from the slide's yaw and a fixed pitch instead of the real camera, so the
    // throw does not depend on what the camera happens to do.
    const Quaternion view = Quaternion::Euler(CameraPitch, slide.Euler().y, 0);
    // The racer goes to the side of the slide on which it already is; exactly in the middle counts
    // as right.
    const float side = Dot(view * Vector3::Right(), SamplePosition(*racer) - slide.Position()) >= 0 ? 1 : -1;
    // To the right this is (1, 1, 0.35) in the view's space, which normalizes to about (0.69,
    // 0.69, 0.24): up and outward, and a little forward.
    const Vector3 corner = view * Vector3(side, 1, CAMERA_CORNER_EJECT_FORWARD_BLEND);
    const Vector3 direction = corner.Normalized();
    const Vector3 velocity = direction * _worldEjectSideBoost + Vector3::Up() * _worldEjectUpBoost;
    racer->charRigidController->OverrideLaunchVelocity(velocity);
    _impactFeedback.PlayLaunchFeedback();

    entry.ejectWorldDirection = direction;
    entry.ejectSideSign = side;
    // The speed is taken after the upward boost but without its height, and goes to
    // HoldLaunchDirection in the steps that follow.
    entry.ejectHorizontalSpeed = velocity.XZ().Length();
    // Both clocks and the test of the picture start again at the throw, so time spent still on the
    // slide does not shorten the flight.
    entry.raceTime = RaceDeterminism::Time();
    entry.worldEjectStartTime = float(Time::Now());
    entry.wasOnScreenAtEjectStart = !IsCharacterOffScreen(racer);
    LogDebug("TryApplyWorldEjectBoost — {0} sideSign={1}, cornerDir={2}, launchVel={3}, onScreenAtLaunch={4}.",
             NameOf(racer), side, Text(direction), Text(velocity), entry.wasOnScreenAtEjectStart);
    TryApplyEffectCameraLayer(entry);
    return true;
}

// Each frame: what only shows.

void KoOnScreenPresenter::OnLateFrame() {
    if (!IsOn()) return;
    const Ref<Camera> camera = GameplayCamera();
    if (!camera) {
        // The message appears once for each stretch without a camera; the flag is reset as soon as
        // there is one.
        if (!std::exchange(_hasLoggedMissingCamera, true))
            LogDebug("OnLateFrame — MainCamera is null, cannot place KO visuals.");
        return;
    }
    _hasLoggedMissingCamera = false;
    // The shake is the same for all entries, so it is worked out once before the loop.
    const Vector3 shake = KoOnScreenImpactFeedback::GetLensShakeCompensationLocalOffset(camera->Owner());
    // The loop runs backwards because Dismiss erases the current entry, which moves the later ones
    // but not those still to come.
    for (size_t i = _trackedKos.size(); i-- > 0;) {
        KoLensEntry& entry = _trackedKos[i];
        if (!IsEntryStillValid(entry)) {
            LogDebug("OnLateFrame — dropping invalid entry for {0}.", NameOf(entry.charController));
            Dismiss(entry);
        } else if (entry.phase == EKoLensPhase::WorldSpaceEjecting) {
            UpdateWorldSpaceEject(entry);
        } else {
            UpdateOnLens(entry, shake);
        }
    }
}

void KoOnScreenPresenter::UpdateWorldSpaceEject(KoLensEntry& entry) {
    CloseGlider(*entry.charController->CharVisualContainer);
    const float elapsed = float(Time::Now()) - entry.worldEjectStartTime;
    if (elapsed < _worldEjectMinSeconds) return;
    // The racer has to have been seen at the throw and be gone now; one that was out of the
    // picture all along can't leave it and waits for the time limit. With limits of 0.5 and 2
    // seconds, a racer gone after 0.3 is hidden at 0.5, and one that was not seen is hidden at 2.
    const bool offScreen = IsCharacterOffScreen(entry.charController),
               leftAfterKill = entry.wasOnScreenAtEjectStart && offScreen, timedOut = elapsed >= _worldEjectMaxSeconds;
    if (!leftAfterKill && !timedOut) return;
    const Racer racer = entry.charController;
    if (racer->charRigidController) racer->charRigidController->StopBumpTrail();
    racer->CharVisualContainer->SetActive(false);
    // The new phase keeps the next frame from coming here again and starting a second sequence.
    entry.phase = EKoLensPhase::WaitingCameraSequenceStart;
    const float wait = Settings().PostKoOffScreenDelaySeconds;
    LogDebug(
        "UpdateWorldSpaceEject — {0} left screen after {1:0.00}s (onScreenAtKill={2}, offScreen={3}, "
        "leftAfterKill={4}, timedOut={5}). Camera sequence in {6:0.00}s.",
        NameOf(racer), elapsed, entry.wasOnScreenAtEjectStart, offScreen, leftAfterKill, timedOut, wait);
    // The racer is passed on and not the entry, whose address may have changed by the time the
    // step runs.
    Later(wait, racer, &KoOnScreenPresenter::BeginCameraSequenceEntry);
}

void KoOnScreenPresenter::Later(float seconds, Racer racer, void (KoOnScreenPresenter::*step)(Racer)) {
    // Without a wait the step runs inside this call and may change the list, so a caller should
    // not use its entry afterwards.
    if (seconds <= 0) return (this->*step)(racer);
    // The number is copied now and compared when the wait is over; if the entries have been
    // cleared in between, the step is dropped.
    const int generation = _lensSequenceGeneration;
    _lensMotions.Track(Tween(seconds)
                           .Link(*this)
                           .OnComplete([=, this] {
                               if (generation == _lensSequenceGeneration) (this->*step)(racer);
                           })
                           .Start());
}

// Borrowed and given back.

void KoOnScreenPresenter::TryApplyEffectCameraLayer(KoLensEntry& entry) {
    const int layer = Layers::Find(EFFECT_CAMERA_LAYER);
    // A second pass would note the effect layer as the original one and so lose the real layers.
    // Without a layer of that name nothing is changed.
    if (entry.hasEffectCameraLayerApplied || layer < 0) return;
    RememberLayers(*entry.charController->CharVisualContainer, entry.effectCameraLayerSnapshots);
    for (const auto& snapshot : entry.effectCameraLayerSnapshots) snapshot.targetTransform->SetLayer(layer);
    entry.hasEffectCameraLayerApplied = true;
}

// Who is thrown flies, and would open it: its wings would fill the picture.
void KoOnScreenPresenter::CloseGlider(const SceneObject& visual) {
    if (const Ref<TransportGlider> glider = visual.FindBelow<TransportGlider>()) glider->DisableModel();
}

void KoOnScreenPresenter::ReturnLensEntry(KoLensEntry& entry) {
    // The list is emptied as it is read, so the layers are given back once. Objects destroyed in
    // the meantime are passed over.
    for (const auto& snapshot : std::exchange(entry.effectCameraLayerSnapshots, {}))
        if (snapshot.targetTransform) snapshot.targetTransform->SetLayer(snapshot.originalLayer);
    const Racer racer = entry.charController;
    if (racer && racer->charRigidController) racer->charRigidController->SetNewVfxCharacterTrailSuppressed(false);
    entry.clipPlayable.End();
    if (racer && racer->charRigidController) racer->charRigidController->EndBumpTrailFollowing();
    KoOnScreenImpactFeedback::DestroyScreenCrack(entry.screenCrackInstance);
    // The comparison relies on the order in which the phases are declared.
    if (entry.phase >= EKoLensPhase::ApproachingLens)
        LogDebug("ReturnLensEntry — restoring {0} to parent {1}.", NameOf(racer), NameOf(entry.originalParent));
    if (entry.animator) {
        entry.animator->speed = entry.animatorSpeed;
        entry.animator->applyRootMotion = entry.applyRootMotion;
        entry.animator->SetEnabled(entry.animatorEnabled);
    }

    // The visual noted in the entry goes first, since that is the one to be moved back to its
    // parent. Otherwise the racer's own is used, which needs no new place.
    const Ref<SceneObject> visual = entry.visual ? entry.visual : racer ? racer->CharVisualContainer : nullptr;
    if (!visual) return;
    if (entry.hasRenamedVisualForLens) visual->SetName(entry.originalVisualName);
    if (entry.visual) {
        // If the former parent is gone, there is nowhere to put the visual back, so it is
        // destroyed.
        if (!entry.originalParent) return Destroy(visual);
        // The parent comes first, because the remembered place and scale are local to it.
        visual->SetParent(entry.originalParent.Get(), false);
        visual->SetLocalPlace(entry.originalLocalPosition, entry.originalLocalRotation);
        visual->SetLocalScale(entry.originalLocalScale);
    }
    // This undoes the hiding at the end of the throw, but leaves a visual hidden that was so
    // before the kill.
    visual->SetActive(entry.wasVisualActive);
    if (const Ref<HumanoidController> figure = visual->FindBelow<HumanoidController>()) figure->CatchUp();
    if (entry.thinsNearby) entry.thinsNearby->SetEnabled(true);
}

void KoOnScreenPresenter::Dismiss(KoLensEntry& entry) {
    ReturnLensEntry(entry);
    // The index comes from the entry's address, so the entry must be an element of the list itself
    // and not a copy. After this the reference no longer stands for it.
    _trackedKos.erase(_trackedKos.begin() + (&entry - _trackedKos.data()));
}

void KoOnScreenPresenter::ClearAllLensEntries(std::string_view reason) {
    // The times are reset before the early return, so they are also cleared when nothing is
    // tracked.
    _lensFreeTime = -Infinity;
    // With a slam noted for 21.5, clearing at 21 forgets it, and the next kill is not held up by a
    // cooldown for a show that was not seen.
    if (_lastSlamTime > RaceDeterminism::Time()) _lastSlamTime = -Infinity;  // it never came to that
    if (_trackedKos.empty()) return;
    LogDebug("ClearAllLensEntries — reason={0}, count={1}.", reason, _trackedKos.size());
    // The number rises before the motions are killed, so a step that still completes during the
    // clearing is already out of date.
    ++_lensSequenceGeneration;
    _lensMotions.Kill();
    while (!_trackedKos.empty()) Dismiss(_trackedKos.back());
}

}  // namespace flumeway
