// Effects that stick to a racer's body.
#include "engine/interface/Label.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/space/Collider.h"
#include "game/foundation/motion/Vibration.h"
#include "game/presentation/effects/FxManager.h"
#include "game/presentation/effects/NewVFXRuntimeSwap.h"
#include "game/race/riders/CharRigidController.h"

namespace flumeway {

using namespace engine;

float CharRigidController::GetCharRadius() const {
    return sphereCollider ? sphereCollider->Radius() * Owner().LocalScale().x : 0;
}

void CharRigidController::BumpSpark(Vector3 position) {
    const Ref<FxManager> effects = FxManager::Registered();
    if (!bumpSparkFx || !effects) return;
    if (BumpSparkContainer) BumpSparkContainer->SetPosition(position);
    effects->Play(bumpSparkFx, position, (BumpSparkContainer ? *BumpSparkContainer : Owner()).Rotation());
}

void CharRigidController::BumpTrail() {
    constexpr float BUMP_TRAIL_RATE_OVER_DISTANCE = 20;
    if (bumpParticle) bumpParticle->rateOverDistance = BUMP_TRAIL_RATE_OVER_DISTANCE;
}

void CharRigidController::StopBumpTrail() {
    if (bumpParticle) bumpParticle->rateOverDistance = 0;
}

bool CharRigidController::TryBeginBumpTrailFollowing(Transform target) {
    if (!bumpParticle || !target) return false;
    SceneObject& trail = bumpParticle->Owner();
    trailPlace = TrailPlace{trail.Parent(), trail.LocalPosition(), trail.LocalScale(), trail.LocalRotation()};
    trail.SetParent(target.Get(), true);
    BumpTrail();
    return true;
}

void CharRigidController::EndBumpTrailFollowing() {
    StopBumpTrail();
    const auto place = std::exchange(trailPlace, std::nullopt);
    if (!place || !place->parent || !bumpParticle) return;
    SceneObject& trail = bumpParticle->Owner();
    trail.SetParent(place->parent.Get(), false);
    trail.SetLocalPlace(place->position, place->rotation);
    trail.SetLocalScale(place->scale);
}

void CharRigidController::OnDisable() {
    if (_activeElectricFx) _activeElectricFx->Despawn();
    _activeElectricFx = nullptr;
    EndBumpTrailFollowing();
}

void CharRigidController::SetElectricVFX(bool on) {
    if (!on) {
        if (_activeElectricFx) _activeElectricFx->StopAndAutoDespawn();
        _activeElectricFx = nullptr;
        return;
    }
    const Ref<FxObject> effect = electricFxV2Prefab ? electricFxV2Prefab : electricFxPrefab;
    const Ref<FxManager> effects = FxManager::Registered();
    if (!_activeElectricFx && effect && effects)
        _activeElectricFx = effects->Play(effect, Owner().Position(), Owner().Rotation(), &Owner());
}

void CharRigidController::PlayPooledFx(const Ref<FxObject>& effect) {
    const Ref<FxManager> effects = FxManager::Registered();
    if (effect && effects) effects->Play(effect, Owner().Position(), Owner().Rotation());
}

Ref<NewVFXRuntimeSwap> CharRigidController::NewVfx() {
    if (_newVfxRuntime) return _newVfxRuntime;
    _newVfxRuntime = FindAbove<NewVFXRuntimeSwap>();
    if (_newVfxRuntime) _newVfxRuntime->EnsureSpawned();
    return _newVfxRuntime;
}

// The answer is always yes: the racer's older trails stay hidden.
bool CharRigidController::IsNewWaterBoostVisibilityHandled(bool show, bool perfectLanding) {
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->IsWaterBoostVisibilityHandled(show, perfectLanding);
    return true;
}

void CharRigidController::SetNewVfxCharacterTrailSuppressed(bool suppressed) {
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->SetCharacterTrailSuppressed(suppressed);
}

void CharRigidController::HideWaterTrails(bool hidden) {
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->HideWaterTrails(hidden);
}

void CharRigidController::ShowTubeMiddleSplash(bool on) {
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->IsWaterRideSplashVisibilityHandled(on);
    if (TubeMiddleWaterEffects) TubeMiddleWaterEffects->SetActive(false);
}

void CharRigidController::AddMultiplier() {
    constexpr float MULTIPLIER_PUNCH_SCALE = 0.3f, MULTIPLIER_PUNCH_DURATION = 0.4f;
    ++multiplierCount;
    if (!multiplierText) return;
    multiplierText->SetText("Coins x" + std::to_string(multiplierCount));
    _multiplierPunchHandle.Cancel();
    _multiplierPunchHandle = Vibration::PunchScale(&multiplierText->Owner(), Vector3::One() * MULTIPLIER_PUNCH_SCALE,
                                                   MULTIPLIER_PUNCH_DURATION);
}

}  // namespace flumeway
