// Effects that stick to a racer's body.
#include "engine/interface/Label.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/space/Collider.h"
#include "game/foundation/motion/Vibration.h"
#include "game/presentation/FxManager.h"
#include "game/presentation/NewVFXRuntimeSwap.h"
#include "game/race/riders/CharRigidController.h"

namespace flumeway {

using namespace engine;

float CharRigidController::GetCharRadius() const { return sphereCollider ? sphereCollider->Radius() * Owner().LocalScale().x : 0; }

void CharRigidController::BumpSpark(Vector3 position) {
    const Ref<FxManager> effects = FxManager::Registered();
    if (!bumpSparkFx || !effects) return;
    if (BumpSparkContainer) BumpSparkContainer->SetPosition(position);
    effects->Play(bumpSparkFx, position, (BumpSparkContainer ? *BumpSparkContainer : Owner()).Rotation());
}

void CharRigidController::BumpTrail() {
    constexpr float RateOverDistance = 20;
    if (bumpParticle) bumpParticle->rateOverDistance = RateOverDistance;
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
    if (activeElectricFx) activeElectricFx->Despawn();
    activeElectricFx = nullptr;
    EndBumpTrailFollowing();
}

void CharRigidController::SetElectricVFX(bool on) {
    if (!on) {
        if (activeElectricFx) activeElectricFx->StopAndAutoDespawn();
        activeElectricFx = nullptr;
        return;
    }
    const Ref<FxObject> effect = electricFxV2Prefab ? electricFxV2Prefab : electricFxPrefab;
    const Ref<FxManager> effects = FxManager::Registered();
    if (!activeElectricFx && effect && effects) activeElectricFx = effects->Play(effect, Owner().Position(), Owner().Rotation(), &Owner());
}

void CharRigidController::PlayPooledFx(const Ref<FxObject>& effect) {
    const Ref<FxManager> effects = FxManager::Registered();
    if (effect && effects) effects->Play(effect, Owner().Position(), Owner().Rotation());
}

Ref<NewVFXRuntimeSwap> CharRigidController::NewVfx() {
    if (newVfxRuntime) return newVfxRuntime;
    newVfxRuntime = GetComponentInParent<NewVFXRuntimeSwap>();
    if (newVfxRuntime) newVfxRuntime->EnsureSpawned();
    return newVfxRuntime;
}

// The answer is always yes: the racer's older trails stay hidden.
bool CharRigidController::IsNewWaterBoostVisibilityHandled(bool show, bool perfectLanding) {
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->IsWaterBoostVisibilityHandled(show, perfectLanding);
    return true;
}

void CharRigidController::SetNewVfxCharacterTrailSuppressed(bool suppressed) {
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->SetCharacterTrailSuppressed(suppressed);
}

void CharRigidController::ShowTubeMiddleSplash(bool on) {
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->IsWaterRideSplashVisibilityHandled(on);
    if (TubeMiddleWaterEffects) TubeMiddleWaterEffects->SetActive(false);
}

void CharRigidController::AddMultiplier() {
    constexpr float PunchScale = 0.3f, PunchSeconds = 0.4f;
    ++multiplierCount;
    if (!multiplierText) return;
    multiplierText->SetText("Coins x" + std::to_string(multiplierCount));
    multiplierPunchHandle.Cancel();
    multiplierPunchHandle = Vibration::PunchScale(&multiplierText->Owner(), Vector3::One() * PunchScale, PunchSeconds);
}

}  // namespace flumeway
