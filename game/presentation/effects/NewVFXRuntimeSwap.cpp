#include "game/presentation/effects/NewVFXRuntimeSwap.h"

#include "engine/picture/Animator.h"
#include "engine/picture/Lines.h"
#include "engine/scene/Scene.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/Utilities.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/effects/CharacterTrail.h"
#include "game/presentation/effects/CharacterTrailFxRootHandSampler.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/sdk/TolvexBrume.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

FIELDS(NewVFXRuntimeSwap, _waterRideSplashFxRoot, _characterTrailFxRoot, _newWaterRideSplashPrefab,
       _newWaterBoostPrefab, _newWaterBoostPerfectLandingPrefab, _newCharacterTrailPrefab, _characterTrailLength,
       _playerTrailTintColor, _rigBoneProfile, _leftCharacterTrailEmitLocalOffset, _rightCharacterTrailEmitLocalOffset)

namespace {

bool AreNewTrailsEnabled() { return FeatureManager::Configuration().NewVFX.Config().IsNewTrailsEnabled(); }
bool IsCorePolishEnabled() { return FeatureManager::Configuration().CorePolishConfig.Config().IsFeatureEnabled(); }

void SpawnInto(Ref<SceneObject>& slot, const Ref<SceneObject>& prefab, const Ref<SceneObject>& parent) {
    if (slot || !prefab || !parent) return;
    slot = &Copy(*prefab, parent.Get());
    slot->SetActive(false);
}

void Show(const Ref<SceneObject>& object, bool on) {
    if (object && object->IsActive() != on) object->SetActive(on);
}

Ref<SceneObject> HumanoidRoot(const Ref<CharController>& racer) {
    const Ref<CharVisualController> visual = racer ? racer->charVisualController : nullptr;
    return visual && visual->humanoidController ? &visual->humanoidController->Owner() : nullptr;
}

}  // namespace

Ref<CharacterTrailFxRootHandSampler> NewVFXRuntimeSwap::HandTrail::Sampler() const {
    return object ? object->GetComponent<CharacterTrailFxRootHandSampler>() : nullptr;
}

void NewVFXRuntimeSwap::OnCreate() { _baseCharacterScale = Owner().LocalScale().x; }

void NewVFXRuntimeSwap::OnEnable() {
    Listen(EventBus::OnCharacterStatusChange, &NewVFXRuntimeSwap::OnCharacterStatusChange);
    Listen(EventBus::OnFinishJumpStart_CharController, &NewVFXRuntimeSwap::OnFinishJumpStart);
    Listen(EventBus::OnCharacterInstantiate, &NewVFXRuntimeSwap::OnCharacterInstantiate);
    ListenToOwner();
}

void NewVFXRuntimeSwap::OnDisable() { _hasEnsuredTrailEventSubscriptions = false; }

void NewVFXRuntimeSwap::ListenToOwner() {
    const Racer racer = FindRacer();
    if (_hasEnsuredTrailEventSubscriptions || !racer) return;
    _hasEnsuredTrailEventSubscriptions = true;
    Listen(racer->OnGliderStateChange, &NewVFXRuntimeSwap::OnGliderStateChange);
    if (const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered())
        Listen(slingshot->OnPhaseChanged, &NewVFXRuntimeSwap::OnSlingshotPhaseChanged);
}

NewVFXRuntimeSwap::Racer NewVFXRuntimeSwap::FindRacer() {
    if (charController) return charController;
    const Ref<CharRigidController> body = GetComponent<CharRigidController>();
    return charController = body ? body->charController : nullptr;
}

// ---- water

void NewVFXRuntimeSwap::EnsureSpawned() {
    if (!_hasEnsuredWaterTreatmentSpawned) {
        SpawnInto(_spawnedWaterRideSplash, _newWaterRideSplashPrefab, _waterRideSplashFxRoot);
        SpawnInto(_spawnedWaterBoost, _newWaterBoostPrefab, _characterTrailFxRoot);
        SpawnInto(_spawnedWaterBoostPerfectLanding, _newWaterBoostPerfectLandingPrefab, _characterTrailFxRoot);
        _hasEnsuredWaterTreatmentSpawned = true;
    }
    ApplyCharacterTrailVisibility(std::nullopt);
}

bool NewVFXRuntimeSwap::IsWaterRideSplashVisibilityHandled(bool show) {
    if (_spawnedWaterRideSplash && _spawnedWaterRideSplash->IsActive() == show) return true;  // asked in every step
    EnsureSpawned();
    Show(_spawnedWaterRideSplash, show);
    return true;
}

bool NewVFXRuntimeSwap::IsWaterBoostVisibilityHandled(bool show, bool perfectLanding) {
    EnsureSpawned();
    const bool isPerfect = show && perfectLanding && _spawnedWaterBoostPerfectLanding;
    Show(_spawnedWaterBoost, show && !isPerfect);
    Show(_spawnedWaterBoostPerfectLanding, isPerfect);
    return true;
}

void NewVFXRuntimeSwap::HideWaterTrails(bool hidden) { Show(_characterTrailFxRoot, !hidden); }

// ---- hand trails

bool NewVFXRuntimeSwap::EnsureCharacterTrailPrefabsSpawned() {
    if (!AreNewTrailsEnabled()) return false;
    SpawnInto(left.object, _newCharacterTrailPrefab, _characterTrailFxRoot);
    SpawnInto(right.object, _newCharacterTrailPrefab, _characterTrailFxRoot);
    if (!left.object && !right.object) return false;
    const Racer racer = FindRacer();
    if (!std::exchange(_hasEnsuredCharacterTrailsSpawned, true) && racer && racer->IsPlayer()) {
        const int layer = Layers::Find("TransparentFX");
        for (const HandTrail* const trail : {&left, &right})
            if (trail->object && layer >= 0) trail->object->SetLayerOfTree(layer);
    }
    ListenToOwner();
    if (const Transform root = std::exchange(_pendingHumanoidRootForTrailBind, nullptr)) {
        BindCharacterTrailsOnFxRoot(root);
        UpdateCharacterTrailVisibility(std::nullopt);
    }
    HideLegacyTrails();
    return true;
}

void NewVFXRuntimeSwap::HideLegacyTrails() {
    const Racer racer = FindRacer();
    if (AreNewTrailsEnabled() && racer && racer->charTrails) Show(racer->charTrails, false);
}

bool NewVFXRuntimeSwap::IsCharacterTrailReady(const HandTrail& trail) {
    const Ref<CharacterTrailFxRootHandSampler> sampler = trail.Sampler();
    return sampler && _characterTrailFxRoot && trail.object->Parent() == _characterTrailFxRoot &&
           sampler->isEmitConfigured() && sampler->IsEmitAnchorMatch(HumanoidRoot(FindRacer())) &&
           trail.object->GetComponent<CharacterTrailLengthDriver>();
}

void NewVFXRuntimeSwap::EnsureCharacterTrailsPlaced() {
    if (!_characterTrailFxRoot || (IsCharacterTrailReady(left) && IsCharacterTrailReady(right))) return;
    if (const Transform root = HumanoidRoot(FindRacer())) BindCharacterTrailsOnFxRoot(root);
}

void NewVFXRuntimeSwap::BindCharacterTrailsOnFxRoot(Transform humanoidRoot) {
    if (!humanoidRoot) return;
    CharacterHandBoneBinding hands;
    if (!CharacterHandBoneResolver::TryResolveHandBones(humanoidRoot, _rigBoneProfile, hands)) {
        const std::string& rig = humanoidRoot->Name();
        if (HumanoidRoot(FindRacer()) && rig != _reportedUnresolvedRigSkinName) {
            _reportedUnresolvedRigSkinName = rig;
            TolvexBrume::LogException(std::logic_error("NewVFXRuntimeSwap: no hand bones on skin rig '" + rig +
                                                       "'. Character trail suppressed."));
        }
        return;
    }
    PlaceCharacterTrail(left, humanoidRoot, hands.leftHand, true);
    PlaceCharacterTrail(right, humanoidRoot, hands.rightHand, false);
    TryApplyCharacterTrailColors();
}

void NewVFXRuntimeSwap::PlaceCharacterTrail(const HandTrail& trail, Transform humanoidRoot, Transform hand,
                                            bool isLeft) {
    if (!trail.object || !_characterTrailFxRoot) return;
    SceneObject& object = *trail.object;
    for (const Ref<TrailRenderer>& renderer : object.FindAllBelow<TrailRenderer>(true)) {
        renderer->SetEnabled(true);
        renderer->Clear();
    }
    object.SetParent(_characterTrailFxRoot.Get(), false);
    object.SetLocalPlace({}, {});

    const Racer racer = FindRacer();
    const bool nudges = IsCorePolishEnabled();
    CharacterTrailFxRootHandSampler& sampler = Utilities::GetOrAdd<CharacterTrailFxRootHandSampler>(object);
    Ref<Animator> animator = humanoidRoot->GetComponent<Animator>();
    if (!animator) animator = humanoidRoot->FindBelow<Animator>(true);
    sampler.SetFlightPoseSource(animator);
    sampler.SetEmitAnchor(humanoidRoot, hand, isLeft);
    sampler.SetCorePolishBankPivot(racer ? racer->CharVisualContainer : nullptr, nudges,
                                   nudges && racer && racer->IsPlayer());
    sampler.SetEmitLocalOffsetTweak(isLeft ? _leftCharacterTrailEmitLocalOffset : _rightCharacterTrailEmitLocalOffset);

    CharacterTrailLengthDriver& length = Utilities::GetOrAdd<CharacterTrailLengthDriver>(object);
    length.SetTargetTrailLength(_characterTrailLength);
    length.SetCharacterScaleSource(&Owner(), _baseCharacterScale);
}

void NewVFXRuntimeSwap::TryApplyCharacterTrailColors() {
    const Racer racer = FindRacer();
    if (!racer) return;
    Color tint = _playerTrailTintColor;
    if (racer->IsPlayer()) {
        if (tint == Color::White()) return;
    } else {
        const Ref<BotTrailColorSettings> colors = GetComponent<BotTrailColorSettings>();
        if (!colors || !colors->TryGetTrailTintColor(tint)) return;
    }
    for (const HandTrail* const trail : {&left, &right})
        if (trail->object) Utilities::GetOrAdd<CharacterTrailColorizer>(*trail->object).ApplyTint(tint);
}

void NewVFXRuntimeSwap::ApplyCharacterTrailVisibility(std::optional<CharacterStatus> status) {
    if (!EnsureCharacterTrailPrefabsSpawned()) return;
    EnsureCharacterTrailsPlaced();
    UpdateCharacterTrailVisibility(status);
}

void NewVFXRuntimeSwap::UpdateCharacterTrailVisibility(std::optional<CharacterStatus> status) {
    HideLegacyTrails();
    const bool isVisible = !_isCharacterTrailSuppressed && IsCharacterAirborne(status) && IsCharacterTrailReady(left) &&
                           IsCharacterTrailReady(right);
    if (isVisible && !_wasCharacterTrailVisible) {
        TryApplyCharacterTrailColors();
        NotifyCharacterTrailsAirborneShown();
    }
    _wasCharacterTrailVisible = isVisible;
    Show(left.object, isVisible);
    Show(right.object, isVisible);
}

bool NewVFXRuntimeSwap::IsGameplayAirStatus(CharacterStatus status) {
    return status == CharacterStatus::TrampolineJump || status == CharacterStatus::BumpedJump ||
           status == CharacterStatus::ControlJumped || status == CharacterStatus::CutTubeJumped;
}

bool NewVFXRuntimeSwap::ShouldResetTrailsForJump(CharacterStatus previous, CharacterStatus current) {
    return IsGameplayAirStatus(current) && previous != CharacterStatus::InSlingshot;
}

bool NewVFXRuntimeSwap::IsCharacterAirborne(std::optional<CharacterStatus> status) {
    const Racer racer = FindRacer();
    if (_isPoolWaterEntered || !racer || racer->isFinishJump() || !racer->CharacterAlive()) return false;
    const CharacterStatus now = status.value_or(racer->GetCharacterStatus());
    if (now != CharacterStatus::InSlingshot || !SlingshotModeManager::IsFlying()) return IsGameplayAirStatus(now);
    return racer->charRigidController && !racer->charRigidController->Body().IsKinematic();
}

void NewVFXRuntimeSwap::NotifyCharacterTrailsAirborneShown() {
    for (const HandTrail* const trail : {&left, &right})
        if (const Ref<CharacterTrailFxRootHandSampler> sampler = trail->Sampler()) sampler->BeginAirborneCycle();
}

void NewVFXRuntimeSwap::ResetCharacterTrailsForJump() {
    _wasCharacterTrailVisible = false;
    NotifyCharacterTrailsAirborneShown();
}

void NewVFXRuntimeSwap::RefreshCharacterTrailEmitPositions() {
    for (const HandTrail* const trail : {&left, &right})
        if (const Ref<CharacterTrailFxRootHandSampler> sampler = trail->Sampler()) sampler->ApplyEmitWorldPosition();
}

void NewVFXRuntimeSwap::SetPoolWaterEntered(bool entered) {
    _isPoolWaterEntered = entered;
    RefreshCharacterTrailVisibility();
}

void NewVFXRuntimeSwap::SetCharacterTrailSuppressed(bool suppressed) {
    _isCharacterTrailSuppressed = suppressed;
    RefreshCharacterTrailVisibility();
}

// ---- what it hears

void NewVFXRuntimeSwap::OnCharacterStatusChange(Racer racer, CharacterStatus previous, CharacterStatus current) {
    if (!racer || racer != FindRacer()) return;
    if (ShouldResetTrailsForJump(previous, current)) ResetCharacterTrailsForJump();
    ApplyCharacterTrailVisibility(current);
}

void NewVFXRuntimeSwap::OnFinishJumpStart(Racer racer) {
    if (racer && racer == FindRacer()) RefreshCharacterTrailVisibility();
}

void NewVFXRuntimeSwap::OnGliderStateChange(bool opened) {
    if (opened) ResetCharacterTrailsForJump();
}

void NewVFXRuntimeSwap::OnSlingshotPhaseChanged(SlingshotPhase phase) {
    if (phase == SlingshotPhase::Flying) ApplyCharacterTrailVisibility(CharacterStatus::InSlingshot);
    else RefreshCharacterTrailVisibility();
}

// Heard by every racer, whoever's skin it is.
void NewVFXRuntimeSwap::OnCharacterInstantiate(Transform skin) {
    if (!skin) return;
    const Ref<HumanoidController> humanoid = skin->FindBelow<HumanoidController>(true);
    const Transform root = humanoid ? &humanoid->Owner() : skin.Get();
    if (!left.object && !right.object) {
        _pendingHumanoidRootForTrailBind = root;
        return;
    }
    const Racer racer = FindRacer();
    const Transform container = racer ? racer->CharVisualContainer : nullptr;
    if (!container || !skin->IsBelow(*container)) return;
    BindCharacterTrailsOnFxRoot(root);
    RefreshCharacterTrailVisibility();
}

void NewVFXRuntimeSwap::OnFrame() {
    const auto follow = [](HandTrail& trail, Vector3 offset) {
        const Ref<CharacterTrailFxRootHandSampler> sampler = offset == trail.appliedOffset ? nullptr : trail.Sampler();
        if (!sampler) return;
        trail.appliedOffset = offset;
        sampler->SetEmitLocalOffsetTweak(offset);
    };
    follow(left, _leftCharacterTrailEmitLocalOffset);
    follow(right, _rightCharacterTrailEmitLocalOffset);
}

void NewVFXRuntimeSwap::OnLateFrame() {
    if (!_wasCharacterTrailVisible) return;
    const Racer racer = FindRacer();
    if (SlingshotModeManager::IsFlying() || (racer && !racer->IsPlayer() && IsCorePolishEnabled()))
        RefreshCharacterTrailEmitPositions();
}

}  // namespace flumeway
