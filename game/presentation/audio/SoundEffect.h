// Single sounds with a name of their own: the count-down, the banners, what racers call out. They sound on two
// sources of their own, past the audio manager's limits on repetition. Nothing sounds where there is none, or where a
// clip is missing.
#pragma once

#include "engine/sound/AudioSource.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class SoundEffect : public SingletonMB<SoundEffect> {
    COMPONENT_TYPE(SoundEffect, SingletonMB<SoundEffect>)

public:
    // Only while a race runs.
    static void Play_Freeze();
    static void Play_RubberDuck();
    static void Play_Shield();
    static void Play_RouletteClick();

    static void Play_WorldsRouletteClick();
    static void Play_RarityClick();
    static void Play_ToasterShow(float pitch);
    static void Play_StarCollected();
    static void Play_CollectedRewards();
    static void Play_EnvironmentUnlock();
    static void Play_Lose();
    static void Play_Countdown();
    static void Play_CountdownGo();
    static void PlayMissionComplete();
    static void PlayPassiveClaim();
    static void PlayKeySpawn();
    static void PlayUpgrade();
    static void Play_VictoryScreenCoinAdd();
    static void Play_EnvironmentReach();
    static void Play_PlayerObstacleHitPain();
    static void Play_TouchPlayerFromBehind();
    static void Play_AIHitBehind();
    static void Play_OpponentScream();  // bursts free while all rivals are frozen
    static void Play_Win();             // with cheers after the jingle
    static void Play_Cheering();
    static void Play_WinJingle();
    static void Play_SpeedBoostPickup();
    static void Stop_SpeedBoost();           // and all else that sounds here
    static void Play_WinPosition(int pos);   // 0 is first
    static void PlayChestOpen(float ratio);  // 0 to 1: how loud
    static void PlayDuckHitSFX();
    static void OtherPlayerReachedFinishLine();
    static void PLayeElectrocutedEnemy();
    static void PlayElectricPowerupActivated();

    float MasterVolume() const { return masterVolume; }
    void SetMasterVolume(float value);

private:
    using Clip = engine::Ref<engine::AudioClip>;
    using Clips = std::vector<Clip>;
    static void Play(Clip SoundEffect::*clip, float volumeScale = 1);
    static void PlayInRace(Clip SoundEffect::*clip);
    static void PlayOneOf(Clips SoundEffect::*clips);
    static void StartCheers(float delay);
    engine::Routine Cheer(float delay);

    float masterVolume = 1;
    engine::Ref<engine::AudioSource> audioSource, pitchedAudioSource;
    Clip freeze, rubberDuck, shield, rouletteClick;
    Clips playerReactionsFromBehindTouch;
    Clip playerObstacleHitPain, environmentUnlock, cheers, claps, win, lose, countdown, countdownGo, toasterShow,
        starCollected, collectedRewards;
    Clips aiHitBehinds;
    Clip speedBoostPickup, speedBoostActive;
    Clips opponentScream, opponentIceBreak;
    Clip MissionComplete, ChestOpen, PassiveClaim, KeySpawn, Upgrade, DuckHitSFX;
    Clip victoryBannerFirst, victoryBannerSecond, victoryBannerThird, victoryBannerLose, victoryScreenCoinAdd;
    Clip environmentReach, otherPlayersReachedFinishline, ElectricPowerupActivated, ElectrocutedEnemy;

    float crowd = 0;  // voices of racers that are heard at once
    double lastCall = 0;
};

}  // namespace flumeway
