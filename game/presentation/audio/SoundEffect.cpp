/*
 * Plays the game's one-shot sounds through static calls that look up the registered instance and
 * do nothing without it. The named methods mostly pass a clip to Play, which also tells
 * MusicDucking about it, or to PlayInRace, which first asks whether the game has started. Voices
 * with several variants go through PlayOneOf, which picks a random clip and lowers it when calls
 * crowd together. Cheers run as a routine on the component because they are spread over time.
 */
#include "game/presentation/audio/SoundEffect.h"

#include "engine/core/Time.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/presentation/audio/AudioPack.h"
#include "game/presentation/audio/MusicDucking.h"
#include "game/race/flow/phases/GameManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SoundEffect, masterVolume, audioSource, pitchedAudioSource, freeze, rubberDuck, shield, rouletteClick,
       playerReactionsFromBehindTouch, playerObstacleHitPain, environmentUnlock, cheers, claps, win, lose, countdown,
       countdownGo, toasterShow, starCollected, collectedRewards, aiHitBehinds, speedBoostPickup, speedBoostActive,
       opponentScream, opponentIceBreak, MissionComplete, ChestOpen, PassiveClaim, KeySpawn, Upgrade, DuckHitSFX,
       victoryBannerFirst, victoryBannerSecond, victoryBannerThird, victoryBannerLose, victoryScreenCoinAdd,
       environmentReach, otherPlayersReachedFinishline, ElectricPowerupActivated, ElectrocutedEnemy)

void SoundEffect::SetMasterVolume(float value) {
    masterVolume = value;
    if (audioSource) audioSource->SetVolume(value);
}

// The clip is named by a pointer to member, so static callers can choose it before it is known
// whether an instance exists.
void SoundEffect::Play(Clip SoundEffect::*clip, float volumeScale) {
    SoundEffect* const self = Registered().Get();
    if (!self || !self->audioSource) return;
    self->audioSource->PlayOneShot(self->*clip, volumeScale);
    // Told about every clip played here; MusicDucking itself sorts out those that should lower the
    // music.
    MusicDucking::NoteEffect(self->*clip);
}
void SoundEffect::PlayInRace(Clip SoundEffect::*clip) {
    if (GameManager::GameStarted()) Play(clip);
}
// A dozen rivals whom the shark meets at once are a crowd, not twelve times as loud.
void SoundEffect::PlayOneOf(Clips SoundEffect::*clips) {
    constexpr double Breath = 0.3;  // seconds
    SoundEffect* const self = Registered().Get();
    if (!self || !self->audioSource) return;
    // Unscaled, so slow motion or a pause of the game's time does not stretch the crowd's window.
    const double now = Time::UnscaledNow();
    // The earlier crowd fades linearly over the 0.3 seconds and this call adds one. Three calls at
    // one instant after a silence give 1, 2 and 3, so volumes of 1, 0.71 and 0.58; a call 0.15
    // seconds after a crowd of 2 gives 1 + 2 * 0.5 = 2.
    self->crowd = 1 + self->crowd * Clamp01(1 - float((now - self->lastCall) / Breath));
    self->lastCall = now;
    self->audioSource->PlayOneShot(RandomClip(self->*clips), 1 / Sqrt(self->crowd));
}

void SoundEffect::Play_Freeze() { PlayInRace(&SoundEffect::freeze); }
void SoundEffect::Play_RubberDuck() { PlayInRace(&SoundEffect::rubberDuck); }
void SoundEffect::Play_Shield() { PlayInRace(&SoundEffect::shield); }
void SoundEffect::Play_RouletteClick() { PlayInRace(&SoundEffect::rouletteClick); }

// The same click as in the race, but through Play, so it is heard when no game has started.
void SoundEffect::Play_WorldsRouletteClick() { Play(&SoundEffect::rouletteClick); }
void SoundEffect::Play_RarityClick() { Play(&SoundEffect::rouletteClick); }
void SoundEffect::Play_StarCollected() { Play(&SoundEffect::starCollected); }
void SoundEffect::Play_CollectedRewards() { Play(&SoundEffect::collectedRewards); }
void SoundEffect::Play_EnvironmentUnlock() { Play(&SoundEffect::environmentUnlock); }
void SoundEffect::Play_Lose() { Play(&SoundEffect::lose); }
void SoundEffect::Play_Countdown() { Play(&SoundEffect::countdown); }
void SoundEffect::Play_CountdownGo() { Play(&SoundEffect::countdownGo); }
void SoundEffect::PlayMissionComplete() { Play(&SoundEffect::MissionComplete); }
void SoundEffect::PlayPassiveClaim() { Play(&SoundEffect::PassiveClaim); }
void SoundEffect::PlayKeySpawn() { Play(&SoundEffect::KeySpawn); }
void SoundEffect::PlayUpgrade() { Play(&SoundEffect::Upgrade); }
void SoundEffect::Play_VictoryScreenCoinAdd() { Play(&SoundEffect::victoryScreenCoinAdd); }
void SoundEffect::Play_EnvironmentReach() { Play(&SoundEffect::environmentReach); }
void SoundEffect::Play_PlayerObstacleHitPain() { Play(&SoundEffect::playerObstacleHitPain); }
void SoundEffect::Play_WinJingle() { Play(&SoundEffect::win); }
// The ratio is handed on as the volume scale, not as a pitch.
void SoundEffect::PlayChestOpen(float ratio) { Play(&SoundEffect::ChestOpen, ratio); }
void SoundEffect::OtherPlayerReachedFinishLine() { Play(&SoundEffect::otherPlayersReachedFinishline); }
void SoundEffect::PLayeElectrocutedEnemy() { Play(&SoundEffect::ElectrocutedEnemy); }
void SoundEffect::PlayElectricPowerupActivated() { Play(&SoundEffect::ElectricPowerupActivated); }

void SoundEffect::Play_TouchPlayerFromBehind() { PlayOneOf(&SoundEffect::playerReactionsFromBehindTouch); }
void SoundEffect::Play_AIHitBehind() { PlayOneOf(&SoundEffect::aiHitBehinds); }
void SoundEffect::Play_OpponentScream() {
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    // While isFreezed is set, a rival that is hit breaks like ice instead of screaming; without a
    // PowerUpsManager it screams.
    PlayOneOf(powers && powers->isFreezed ? &SoundEffect::opponentIceBreak : &SoundEffect::opponentScream);
}

void SoundEffect::Play_ToasterShow(float pitch) {
    SoundEffect* const self = Registered().Get();
    if (!self || !self->pitchedAudioSource) return;
    // The pitch belongs to the source, not to the one shot, so this sound has a source of its own
    // and the others keep their pitch.
    self->pitchedAudioSource->SetPitch(pitch);
    self->pitchedAudioSource->PlayOneShot(self->toasterShow);
}

void SoundEffect::Play_SpeedBoostPickup() {
    // Two clips are started together on the shared source, and both are offered to MusicDucking.
    Play(&SoundEffect::speedBoostPickup);
    Play(&SoundEffect::speedBoostActive);
}
void SoundEffect::Stop_SpeedBoost() {
    // Stops the shared audioSource as a whole; there is no handle to a single clip.
    if (const Ref<SoundEffect> self = Registered(); self && self->audioSource) self->audioSource->Stop();
}

void SoundEffect::Play_WinPosition(int pos) {
    constexpr Clip SoundEffect::*banners[] = {&SoundEffect::victoryBannerFirst, &SoundEffect::victoryBannerSecond,
                                              &SoundEffect::victoryBannerThird};
    // Positions count from zero: 0 is first and 2 is third, while 3, or anything negative, gets
    // the losing banner.
    Play(pos >= 0 && pos < 3 ? banners[pos] : &SoundEffect::victoryBannerLose);
}

void SoundEffect::PlayDuckHitSFX() {
    const Ref<SoundEffect> self = Registered();
    if (!self || !self->audioSource) return;
    // Set as the source's own clip instead of a one shot, so it goes past Play and MusicDucking
    // hears nothing of it.
    self->audioSource->SetClip(self->DuckHitSFX);
    self->audioSource->Play();
}

void SoundEffect::Play_Win() {
    Play(&SoundEffect::win);
    StartCheers(1.5f);
}
void SoundEffect::Play_Cheering() { StartCheers(0); }
void SoundEffect::StartCheers(float delay) {
    // The routine is started on the instance, so without one there are no cheers.
    if (const Ref<SoundEffect> self = Registered()) self->StartRoutine(self->Cheer(delay));
}
Routine SoundEffect::Cheer(float delay) {
    // After a win the claps come at 1.5 seconds and the cheers at 1.7. Play_Cheering passes 0,
    // which skips this wait, so the claps start at once.
    if (delay > 0) co_await Seconds(delay);
    Play(&SoundEffect::claps);
    co_await Seconds(0.2);
    Play(&SoundEffect::cheers);
}

}  // namespace flumeway
