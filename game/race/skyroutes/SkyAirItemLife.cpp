/*
 * Moves and sounds air items while they wait, and winds up a racer's trail on landing. Spin, hover
 * and drift are endless tweens linked to their object. A landing guard listens for status changes
 * from Init until its racer reaches a tube, then stops the emission and destroys its object after
 * the fade. The stabilizer works beside it on a rocket's mount and corrects the rotation late in
 * each frame.
 */
#include "game/race/skyroutes/SkyAirItemLife.h"

#include "engine/core/Random.h"
#include "engine/picture/Lines.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"

namespace flumeway {

using namespace engine;

FIELDS(SkyAirItemIdle, _spinSeconds, _hoverHeight, _hoverSeconds)
FIELDS(SkyAirItemDrift, _distance, _speed)
FIELDS(SkyAirItemIdleSound, _idleSfx, _volume, _minDistance, _maxDistance)
FIELDS(SkyTrailLandingGuard)
FIELDS(SkyBackRocketStabilizer)

void SkyAirItemIdle::OnEnable() {
    const Ref<SceneObject> item = &Owner();
    const Vector3 angles = item->LocalEuler();
    // A loop ends 360 degrees past its start, which is the same pose, so the restart shows no
    // jump.
    _spin = Tween(angles.y, angles.y + 360, _spinSeconds,
                  [=](float yaw) {
                      item->SetLocalEuler({angles.x, yaw, angles.z});
                  })
                .Loops(-1)
                .Link(Owner())
                .Start();
    const Vector3 place = item->LocalPosition();
    // Half the time goes to each direction: at height 2 the defaults swing between 1.88 and 2.12,
    // 0.8 seconds up and 0.8 down.
    _hover = Tween(place.y - _hoverHeight, place.y + _hoverHeight, _hoverSeconds / 2,
                   [=](float height) {
                       item->SetLocalPosition({place.x, height, place.z});
                   })
                 .Ease(Ease::InOutSine)
                 .Loops(-1, LoopType::Yoyo)
                 .Link(Owner())
                 .Start();
}

void SkyAirItemIdle::OnDisable() {
    // OnEnable starts new tweens, so the old ones must end first.
    _spin.Cancel();
    _hover.Cancel();
}

void SkyAirItemDrift::OnStart() {
    constexpr float MAX_DISTANCE_METERS = 3;
    const float distance = Min(_distance, MAX_DISTANCE_METERS);
    // A speed of 0 would divide by zero in the duration below.
    if (distance <= 0 || _speed <= 0) return;
    const Ref<SceneObject> item = &Owner();
    // Read once, so an item that spins still drifts along the same line.
    const Vector3 centre = item->Position(), side = item->Right();
    // With the defaults, 4 metres at 1.5 metres per second take about 2.67 seconds each way.
    // Because of the easing, _speed is the average.
    Tween(-distance, distance, 2 * distance / _speed, [=](float offset) { item->SetPosition(centre + side * offset); })
        .Ease(Ease::InOutSine)
        .Loops(-1, LoopType::Yoyo)
        .Link(Owner())
        .Start();
}

void SkyAirItemIdleSound::Play() {
    const Ref<AudioClip> clip = AudioLibrary::GetSFXAudioClip(_idleSfx);
    if (!clip) return;
    // The source is set up on the first Play only; later changes to _volume or the distances don't
    // reach it.
    if (!_source) {
        _source = Owner().GetComponent<AudioSource>();
        if (!_source) return;
        const Ref<AudioManager> audio = AudioManager::Registered();
        _source->SetPlayOnEnable(false);
        _source->SetLooping(true);
        _source->SetVolume(_volume);
        _source->SetPositional(_minDistance, _maxDistance);
        if (audio) _source->SetGroup(audio->BusAmbient);
    }
    _source->SetClip(clip);
    _source->SetTime(Random::Value() * clip->Length());  // several of them don't sound as one
    _source->Play();
}

void SkyAirItemIdleSound::Stop() {
    if (_source) _source->Stop();
}

void SkyTrailLandingGuard::Init(Ref<CharController> racer, float fadeSeconds) {
    _character = racer;
    _fadeSeconds = fadeSeconds;
    EventBus::OnCharacterStatusChange.Add(this, &SkyTrailLandingGuard::OnCharacterStatusChange);
}

void SkyTrailLandingGuard::OnCharacterStatusChange(Ref<CharController> racer, CharacterStatus, CharacterStatus now) {
    if (racer != _character || now != CharacterStatus::OnTube) return;
    // Unsubscribes before the delayed destruction, so another landing during the fade can't run
    // this twice.
    EventBus::OnCharacterStatusChange.Remove(this, &SkyTrailLandingGuard::OnCharacterStatusChange);
    StopEmitting(Owner());
    if (GetComponent<SkyBackRocketStabilizer>()) Owner().SetActive(false);  // a rocket goes with its glider
    Destroy(&Owner(), _fadeSeconds);
}

// Static, so that BurnOut can also stop a flame that carries no guard.
void SkyTrailLandingGuard::StopEmitting(SceneObject& trail) {
    for (const Ref<ParticleSystem>& particles : trail.FindAllBelow<ParticleSystem>(true)) particles->Stop();
    for (const Ref<TrailRenderer>& ribbon : trail.FindAllBelow<TrailRenderer>(true)) ribbon->emitting = false;
}

void SkyBackRocketStabilizer::OnLateFrame() {
    // At a roll of 30 degrees the mount gets -30, which adds up to 0. If the glider is gone, the
    // last rotation stays.
    if (_glider) Owner().SetLocalRotation(_glider->LocalRotation().Inverse());
}

}  // namespace flumeway
