/*
 * Turns speed into things seen on the screen. The controllers take SpeedLerp() as their measure,
 * blend between a minimum and a maximum from _config in SetEffect, and return to a resting state
 * in ClearEffect; the one for the figure's animation only restores its normal pace.
 * TransformSpeedTracker stands apart from them: it keeps a short queue of timed positions and
 * derives speed and acceleration from it.
 */
#include "game/presentation/effects/SpeedEffects.h"

#include "engine/core/Time.h"
#include "engine/interface/Label.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Camera.h"
#include "game/foundation/interface/SceneDecorations.h"
#include "game/presentation/effects/ParticleSystemScaler.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/riders/PlayerController.h"

#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(SpeedFovController, _camera)
FIELDS(SpeedOnTubeCharacterAnimationController, _characterController)
FIELDS(SpeedPlayerParticleEffectController, _characterController, _speedEffects, _speedEffectObj, _trailRenderer,
       _textureScroll)
FIELDS(SpeedScreenParticleEffectController, _speedEffect)
FIELDS(TransformSpeedTracker, sampleDuration, updateInterval, speedText)

void SpeedFovController::SetEffect() { _camera->fieldOfView = Lerp(_config->MinFov, _config->MaxFov, SpeedLerp()); }
void SpeedFovController::ClearEffect() {
    if (_camera) _camera->fieldOfView = _config->MinFov;
}

// Looks the figure up anew at each call and gives null when a link on the way is missing, so
// callers check the result.
Ref<HumanoidController> SpeedOnTubeCharacterAnimationController::Figure() const {
    const Ref<CharVisualController> visual =
        _characterController ? _characterController->charVisualController : nullptr;
    return visual ? visual->humanoidController : nullptr;
}

void SpeedOnTubeCharacterAnimationController::OnRaceStart() {
    DynamicSpeedEffectController::OnRaceStart();
    const Ref<HumanoidController> figure = Figure();
    // Kept from the first race start that finds an animator; reading it again later could take a
    // changed pace for the original one.
    if (!_originalSpeed && figure && figure->animator) _originalSpeed = figure->animator->speed;
    Reset();
}

void SpeedOnTubeCharacterAnimationController::Reset() {
    const Ref<HumanoidController> figure = Figure();
    if (!figure) return;
    if (_originalSpeed && figure->animator) figure->animator->speed = *_originalSpeed;
    figure->StopBoostAnimation();
}

// While hidden, scale, trail and texture speed keep their last values; they are set again in the
// same call that shows the object.
void SpeedPlayerParticleEffectController::SetEffect() {
    const bool isSeen = SpeedLerp() > 0 && _characterController->GetCharacterStatus() == CharacterStatus::OnTube &&
                        !_characterController->charVisualController->IsSeenAside();
    if (_speedEffectObj) _speedEffectObj->SetActive(isSeen);
    if (!isSeen) return;
    for (const Ref<ParticleSystemScaler>& effect : _speedEffects) {
        effect->scaleFactor = Lerp(_config->MinPlayerParticlesScale, _config->MaxPlayerParticlesScale, SpeedLerp());
        effect->ApplyScale();
    }
    if (_trailRenderer)
        _trailRenderer->time =
            Lerp(_config->MinPlayerParticlesTrailTime, _config->MaxPlayerParticlesTrailTime, SpeedLerp());
    if (_textureScroll)
        _textureScroll->speedX = -Lerp(_config->MinPlayerParticlesTextureSpeed, _config->MaxPlayerParticlesTextureSpeed,
                                       SpeedLerp());  // backwards
}

void SpeedPlayerParticleEffectController::ClearEffect() {
    if (_speedEffectObj) _speedEffectObj->SetActive(false);
}

void SpeedScreenParticleEffectController::Set(float speed, int count) {
    _speedEffect->startSpeed = speed;
    _speedEffect->maximumParticles = count;
}

// Playing starts here and not in SetEffect, which only changes the numbers; after ClearEffect has
// stopped the system, this gets it going again. With a maximum of zero particles it shows nothing
// until the speed counts.
void SpeedScreenParticleEffectController::OnRaceStart() {
    DynamicSpeedEffectController::OnRaceStart();
    if (!SpeedGatedVisualsEnabled() || !_speedEffect) return;
    _speedEffect->Play();
    Set(0, 0);
}

void SpeedScreenParticleEffectController::SetEffect() {
    if (SpeedLerp() > 0)
        Set(Lerp(_config->MinSpeedLinesParticlesSpeed, _config->MaxSpeedLinesParticlesSpeed, SpeedLerp()),
            int(std::nearbyint(
                Lerp(_config->MinSpeedLinesParticlesCount, _config->MaxSpeedLinesParticlesCount, SpeedLerp()))));
    else Set(0, 0);
}

void SpeedScreenParticleEffectController::ClearEffect() {
    if (!_speedEffect) return;
    _speedEffect->Stop(true, ParticleStop::EmittingAndClear);
    Set(0, 0);
}

// A target that was set wins. Otherwise the player's body is looked up until there is one, and
// then kept.
Ref<SceneObject> TransformSpeedTracker::Target() {
    const Ref<PlayerController> player = _target ? nullptr : PlayerController::Instance();
    if (player && player->characterController) _target = player->characterController->charRigidContainer;
    return _target;
}

// Positions from before a pause in tracking must go, or the jump between them and the next one
// would count as speed.
void TransformSpeedTracker::Forget() {
    samples.clear();
    lastVelocity = {};
    if (speedText) speedText->SetText("");
}

// Velocity is the way between the oldest and the newest sample over the time between them: 15 m in
// 0.5 s give 30 m/s. Samples come every frame, but the results change only once updateInterval has
// passed. The sample just added has an age of zero, so the queue doesn't run empty for a
// sampleDuration of zero or more.
void TransformSpeedTracker::OnFrame() {
    const Ref<SceneObject> target = GameManager::GameStarted() ? Target() : nullptr;
    if (!target) return Forget();
    const double now = Time::Now();
    samples.push_back({target->Position(), now});
    while (now - samples.front().time > double(sampleDuration)) samples.pop_front();
    const double interval = now - lastUpdateTime, window = now - samples.front().time;
    if (interval < double(updateInterval) || samples.size() < 2) return;
    lastUpdateTime = now;
    // Samples that share one time give a window of zero, which must not become a divisor.
    if (window <= 0 || interval <= 0) return;
    const Vector3 velocity = (samples.back().position - samples.front().position) / float(window);
    speed = velocity.Length();
    // Taken from the change of the whole vector, so a turn at constant speed counts too: from 10
    // m/s along x to 10 m/s along z within 0.2 s gives about 70.7.
    acceleration = ((velocity - lastVelocity) / float(interval)).Length();
    lastVelocity = velocity;
    if (speedText)
        speedText->SetText(Format("Speed: {0} u/s\nAccel: {1:F1} u/s²", int(std::nearbyint(speed)), acceleration));
}

}  // namespace flumeway
