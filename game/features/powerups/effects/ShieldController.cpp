#include "game/features/powerups/effects/ShieldController.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/presentation/effects/FxManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"

namespace flumeway {

using namespace engine;

FIELDS(ShieldController, growEffect)

void ShieldController::SetTarget(CharController& rider) {
    const HumanoidController::GiantShieldClass& giant = rider.charVisualController->humanoidController->GiantShield;
    isDisabled = false;
    if (!targetTransfom) {
        targetTransfom = &rider.charRigidController->Owner();
        localScaleCache = targetTransfom->LocalScale();
    }
    scaleSeconds = giant.ScaleUpDownDuration;
    _scaleMotions.Kill();
    _scaleMotions.Track(ScaleTo(Vector3::One() * giant.ScaleUpSize).Start());
    FxManager::Instance()->Play(growEffect, targetTransfom->Position(), targetTransfom->Rotation(), targetTransfom);
    _expiryHandle.Cancel();
    _expiryHandle = After(
        PowerUpsManager::Instance()->GetGiantTime(), *this, [this] { DisablePowerUp(); }, TweenClock::Physics);
}

Tween ShieldController::ScaleTo(Vector3 scale) {
    const Ref<SceneObject> body = targetTransfom;
    return Tween(body->LocalScale(), scale, scaleSeconds, [=](Vector3 value) { body->SetLocalScale(value); })
        .Link(body)
        .Clock(TweenClock::Physics);  // his size decides whom he touches
}

void ShieldController::DisablePowerUp() {
    if (!TryDisable()) return;
    _expiryHandle.Cancel();
    _scaleMotions.Kill();
    const auto rest = [self = Ref(this)] {
        if (!self) return;
        self->targetTransfom = nullptr;
        self->Owner().SetActive(false);
    };
    if (targetTransfom) _scaleMotions.Track(ScaleTo(localScaleCache).OnComplete(rest).Start());
    else rest();
}

}  // namespace flumeway
