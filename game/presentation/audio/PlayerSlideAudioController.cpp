/*
 * Drives three loops from the player's state: two for sliding on the tube and one for flying.
 * Status changes switch between them, and while sliding OnFrame turns a smoothed speed into volume
 * and pitch. Status changes count only between the race's start or a revival and the stop of the
 * gameplay audio, which _isRaceStarted records. Starting the slide loops resets the smoothed
 * speed, so a start that should match the current speed applies it afterwards.
 */
#include "game/presentation/audio/PlayerSlideAudioController.h"

#include "engine/core/Time.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/LoopingSfx.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/PlayerCharController.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerSlideAudioController, _slideLoop, _slideSpeedLoop, _flyingLoop, _player, _slideLoopMinVolume,
       _slideLoopMaxVolume, _slideLoopPitch, _minSpeedForRamp, _maxSpeedForRamp, _slideSpeedMinVolume,
       _slideSpeedMaxVolume, _slideSpeedMinPitch, _slideSpeedMaxPitch, _speedSmoothing, _flyingVolume, _flyingPitch,
       _flyingStartDelayMs)

void PlayerSlideAudioController::OnEnable() {
    Listen(EventBus::OnCharacterStatusChange, &PlayerSlideAudioController::OnStatusChange);
    Listen(EventBus::SlingshotReleased, &PlayerSlideAudioController::OnSlingshotReleased);
    Listen(EventBus::OnRaceStart, &PlayerSlideAudioController::OnRaceStart);
    Listen(EventBus::OnRevive, &PlayerSlideAudioController::OnRevive);
    Listen(EventBus::OnGameplayAudioStop, &PlayerSlideAudioController::OnGameplayAudioStop);
}

// Also clears _isRaceStarted, so after being enabled again status changes are ignored until a race
// start or a revival.
void PlayerSlideAudioController::OnDisable() { OnGameplayAudioStop(); }

void PlayerSlideAudioController::OnStatusChange(Ref<CharController> rider, CharacterStatus before,
                                                CharacterStatus now) {
    if (!_isRaceStarted || !rider || !rider->IsPlayer()) return;
    // Only crossing the tube's edge matters; a change between two other states touches no loop.
    const bool wasOnTube = before == CharacterStatus::OnTube, isOnTube = now == CharacterStatus::OnTube;
    if (isOnTube && !wasOnTube) {
        StopFlyingLoop();
        StartSlideLoops();
    } else if (wasOnTube && !isOnTube) {
        StopSlideLoops();
        // Entering the slingshot is no flight yet; OnSlingshotReleased starts the wind from there.
        if (now != CharacterStatus::InSlingshot) StartFlyingLoopAfterDelay();
    }
}

void PlayerSlideAudioController::OnSlingshotReleased() { StartFlyingLoopAfterDelay(); }

void PlayerSlideAudioController::OnRaceStart() {
    _isRaceStarted = true;
    // A rider off the tube gets no slide loops now; OnStatusChange starts them on landing. The
    // check also ensures that _player is there for ApplySpeedAtOnce.
    if (!IsOnTube()) return;
    StartSlideLoops();
    // Has to follow StartSlideLoops, which sets the smoothed speed to 0; this way a rider already
    // moving is heard at full speed without a ramp.
    ApplySpeedAtOnce();
}

void PlayerSlideAudioController::OnRevive() {
    _isRaceStarted = true;
    StartSlideLoopsNextFrame(CancelToken::LifeOf(*this));
}
Task<> PlayerSlideAudioController::StartSlideLoopsNextFrame(CancelToken) {
    co_await NextFrame();
    // The audio may have been stopped during the frame waited, so the flag is asked again.
    if (_isRaceStarted) OnRaceStart();
}

void PlayerSlideAudioController::OnGameplayAudioStop() {
    _isRaceStarted = false;
    StopAllLoops();
}
void PlayerSlideAudioController::StopAllLoops() {
    StopSlideLoops();
    StopFlyingLoop();
}

// Sliding.

bool PlayerSlideAudioController::IsOnTube() const {
    return _player && _player->GetCharacterStatus() == CharacterStatus::OnTube;
}

void PlayerSlideAudioController::StartSlideLoops() {
    if (!AudioLibrary::Registered()) return;
    if (_slideLoop)
        _slideLoop->Play(AudioLibrary::GetSFXAudioClip(SFXAudioType::slideLoop), _slideLoopMinVolume, _slideLoopPitch);
    if (_slideSpeedLoop)
        _slideSpeedLoop->Play(AudioLibrary::GetSFXAudioClip(SFXAudioType::slideSpeedEffect), _slideSpeedMinVolume,
                              _slideSpeedMinPitch);
    _smoothedSpeed = 0;
    _isSliding = true;
}

void PlayerSlideAudioController::StopSlideLoops() {
    _isSliding = false;
    _smoothedSpeed = 0;
    if (_slideLoop) _slideLoop->Stop();
    if (_slideSpeedLoop) _slideSpeedLoop->Stop();
}

void PlayerSlideAudioController::OnFrame() {
    constexpr float SPEED_RESET_THRESHOLD = 0.01f;
    if (!_isSliding || !_slideSpeedLoop || !_player) return;
    // At 0.02 seconds a frame and a smoothing of 8 the share is 0.16, so a jump from 0 to 20 gives
    // 3.2 in the first frame. The clamp keeps a long frame from overshooting: 0.2 seconds would
    // give 1.6.
    _smoothedSpeed += (_player->CurrentSpeed() - _smoothedSpeed) * Clamp01(Time::Delta() * _speedSmoothing);
    if (_smoothedSpeed < SPEED_RESET_THRESHOLD) _smoothedSpeed = 0;
    ApplySmoothedSpeed();
}

void PlayerSlideAudioController::ApplySpeedAtOnce() {
    _smoothedSpeed = _player->CurrentSpeed();
    if (_isSliding) ApplySmoothedSpeed();
}

void PlayerSlideAudioController::ApplySmoothedSpeed() {
    // With the default ramp of 5 to 30, a speed of 17.5 gives 0.5: both volumes become 0.3 and the
    // speed loop's pitch 1.05.
    const float share = InverseLerp(_minSpeedForRamp, _maxSpeedForRamp, _smoothedSpeed);
    if (_slideSpeedLoop) {
        _slideSpeedLoop->SetVolume(Lerp(_slideSpeedMinVolume, _slideSpeedMaxVolume, share));
        _slideSpeedLoop->SetPitch(Lerp(_slideSpeedMinPitch, _slideSpeedMaxPitch, share));
    }
    if (_slideLoop) _slideLoop->SetVolume(Lerp(_slideLoopMinVolume, _slideLoopMaxVolume, share));
}

// Flying.

void PlayerSlideAudioController::StartFlyingLoopAfterDelay() {
    // A start that still waits is cancelled before its source is replaced, so two requests do not
    // leave two waits running.
    if (pendingFlight) pendingFlight->Cancel();
    CancelSource& source = pendingFlight.emplace();
    // Ties the wait to this component too, as the coroutine uses its members after the delay.
    source.CancelWith(*this);
    StartFlyingLoop(source.Token());
}

Task<> PlayerSlideAudioController::StartFlyingLoop(CancelToken) {
    // Divided as a double: the default 600 becomes 0.6, where whole numbers would give 0.
    co_await Seconds(_flyingStartDelayMs / 1000.0);
    if (_flyingLoop)
        _flyingLoop->Play(AudioLibrary::GetSFXAudioClip(SFXAudioType::normalFlying), _flyingVolume, _flyingPitch);
}

void PlayerSlideAudioController::StopFlyingLoop() {
    // Cancels a wind that has not begun as well as stopping one that sounds, for a landing can
    // come before the delay is over.
    if (pendingFlight) pendingFlight->Cancel();
    pendingFlight.reset();
    if (_flyingLoop) _flyingLoop->Stop();
}

}  // namespace flumeway
