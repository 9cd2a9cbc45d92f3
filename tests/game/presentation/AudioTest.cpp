#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/input/Haptics.h"
#include "engine/scene/Loop.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/audio/AudioPack.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/LoopingSfx.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

using namespace engine;
using namespace flumeway;

namespace {

// The game's own sounds, without a device.
struct AudioTest : testing::Test {
    AudioTest() { Begin(); }
    ~AudioTest() override { Loop::Restart(); }

    static void Begin() {
        Loop::Restart();
        Time::UseManualClock(0);
        Assets::Mount("content");
        Assets::Mount("build/content");
    }
    static AudioManager& Start() {
        Copy(*Assets::Template("sounds/Sounds"));
        Loop::RunFrame(0.1f);
        return *AudioManager::Instance();
    }
    static LoopingSfx& Singer(const char* name) { return SceneObject::Create(name).AddComponent<LoopingSfx>(); }
    static Ref<AudioClip> Water() { return AudioLibrary::GetSFXAudioClip(SFXAudioType::slideLoop); }

    // How many sounds begin while `play` runs.
    template <class Play>
    static int Heard(Play play) {
        const LogCapture log;
        Log::SetLevel(LogLevel::Debug);
        play();
        Log::SetLevel(LogLevel::Info);
        return log.Count(": sound ");
    }
};

TEST_F(AudioTest, WhatIsMutedStaysMutedAfterARestart) {
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("flumeway-audio-" + std::to_string(getpid()));
    std::filesystem::remove_all(folder);
    const auto launch = [&]() -> AudioManager& {
        Begin();
        Preferences::Open(folder.string());
        AudioManager::ApplyNewUserAudioDefaults(true, true);
        return Start();
    };
    AudioManager* audio = &launch();
    EXPECT_TRUE(audio->IsMusicEnabled() && audio->IsSfxEnabled());
    audio->SetMusicEnabled(false);
    audio->SetBusMuted(EAudioBus::Ambient, true);
    EXPECT_EQ(audio->mixer->Parameter("MuteMusic"), -81);
    EXPECT_EQ(audio->mixer->Parameter("MuteAmb"), -81);
    EXPECT_EQ(audio->mixer->Parameter("MuteSfx"), -81) << "effects and ambience are one switch";
    Loop::RunFrame(0.1f);
    audio = &launch();
    EXPECT_TRUE(audio->IsMusicMuted() && audio->IsSfxMuted()) << "also before the first race";
    EXPECT_EQ(audio->mixer->Parameter("MuteMusic"), -81);
    Loop::Restart();
    std::filesystem::remove_all(folder);
}

TEST_F(AudioTest, TakesOverTheSwitchesOfOlderVersions) {
    struct Case {
        int effects, music;  // as they were stored; -1: not at all
        bool areEffectsMuted, isMusicMuted;
    };
    for (const Case& old :
         {Case{0, 1, true, true}, Case{1, 0, false, true}, Case{1, 1, false, false}, Case{-1, -1, false, false}}) {
        Begin();
        if (old.effects >= 0) Preferences::SetInt("SFXActive", old.effects);
        if (old.music >= 0) Preferences::SetInt("MusicActive", old.music);
        const AudioManager& audio = Start();
        EXPECT_EQ(audio.IsSfxMuted(), old.areEffectsMuted) << old.effects << old.music;
        EXPECT_EQ(audio.IsMusicMuted(), old.isMusicMuted) << old.effects << old.music;
        EXPECT_EQ(Preferences::GetInt("SFXMuted", -1), old.areEffectsMuted);
        EXPECT_EQ(Preferences::GetInt("MusicMuted", -1), old.isMusicMuted);
        EXPECT_EQ(Preferences::GetInt("AudioPrefsMigratedV1"), 1);
        EXPECT_FALSE(Preferences::Has("SFXActive") || Preferences::Has("MusicActive"));
    }
}

TEST_F(AudioTest, EachClickSoundsOnce) {
    AudioManager& audio = Start();
    const auto click = [] { AudioLibrary::PlaySFX(SFXAudioType::buttonClick); };
    EXPECT_EQ(Heard([&] { click(), click(); }), 1) << "the same clip at once would only be louder";
    Loop::RunFor(0.2f);
    EXPECT_EQ(Heard(click), 1);
    EXPECT_EQ(Heard([] { AudioLibrary::PlaySFX(SFXAudioType::pop, 0.5f); }), 1);
    EXPECT_EQ(audio.SFXAudioSource->Volume(), 0.5f);
    Loop::RunFor(0.2f);
    audio.SetMasterVolume(0.5f);
    for (int i = 0; i < 3; ++i) {
        click();
        Loop::RunFor(0.2f);
    }
    EXPECT_EQ(audio.SFXAudioSource->Volume(), 0.25f) << "the last scale holds, and does not shrink by itself";
    audio.allAudioMinTimeBetweenPlayback = 0.1f;
    EXPECT_EQ(Heard([&] { click(), AudioLibrary::PlaySFX(SFXAudioType::pop); }), 1);
}

TEST_F(AudioTest, MissingSoundsCostNothingElse) {
    AudioLibrary::PlaySFX(SFXAudioType::pop);
    SoundEffect::Play_Countdown();  // before there is anything
    EXPECT_EQ(AudioLibrary::GetSFXAudioClip(SFXAudioType::pop), nullptr);
    AudioManager& audio = Start();
    for (const EnumTable::Entry& kind : EnumTableOf(SFXAudioType{}).Entries())
        EXPECT_TRUE(AudioLibrary::GetSFXAudioClip(SFXAudioType(kind.value))) << kind.name;
    audio.PlayOneShot(nullptr, AudioManager::AudioType::SFX, 1, false);
    audio.PlayMusicLoop(nullptr, 1, false);
    EXPECT_EQ(Heard([] { SoundEffect::Play_RouletteClick(); }), 0) << "only in races";
    EXPECT_EQ(Heard([] { SoundEffect::Play_WorldsRouletteClick(); }), 1);
    EXPECT_EQ(Heard([] {
                  SoundEffect::Play_Win();
                  Loop::RunFor(2);
              }),
              3)
        << "the jingle, claps and cheers";
}

TEST_F(AudioTest, LoopsNeverLoseAChannel) {
    Start();
    const LogCapture log;
    std::vector<LoopingSfx*> singers;
    for (int i = 0; i < 9; ++i) {
        singers.push_back(&Singer("singer"));
        singers.back()->Play(Water(), 0.5f, 1);
    }
    EXPECT_FALSE(singers[0]->IsPlaying()) << "the ninth took the oldest one's place";
    EXPECT_EQ(log.Count("Pool full"), 1);
    singers[0]->SetVolume(0);
    singers[0]->Stop();
    Destroy(&singers[0]->Owner());
    for (int i = 1; i < 9; ++i)
        EXPECT_TRUE(singers[size_t(i)]->IsPlaying()) << i << ": the one before must not touch it";

    for (int round = 0; round < 20; ++round) {  // all kinds of ends
        Destroy(&singers[size_t(1 + round % 8)]->Owner());
        Loop::RunFrame(0.1f);
        LoopingSfx*& next = singers[size_t(1 + round % 8)] = &Singer("next");
        next->Play(Water(), 1, 1);
        EventBus::OnGameplayAudioStop.Raise();
    }
    for (int i = 1; i < 9; ++i) EXPECT_TRUE(singers[size_t(i)]->IsPlaying()) << i;
    AudioManager::Instance()->StopGameplayAudio();
    for (int i = 1; i < 9; ++i) EXPECT_FALSE(singers[size_t(i)]->IsPlaying());
}

TEST_F(AudioTest, LoopsWaitForTheAudioManager) {
    SceneObject& place = SceneObject::Create("place");
    place.SetActive(false);
    LoopingSfx& singer = SceneObject::Create("singer", &place).AddComponent<LoopingSfx>();
    singer.Play(Assets::Get<AudioClip>("sounds/ride/slideLoop"), 1, 1);
    SceneObject& sounds = Copy(*Assets::Template("sounds/Sounds"), &place);
    EXPECT_FALSE(singer.IsPlaying());
    place.SetActive(true);  // wakes the singer first
    Loop::RunFrames(1);
    ASSERT_TRUE(sounds.GetComponent<AudioManager>()->IsInitialized());
    EXPECT_TRUE(singer.IsPlaying());
}

TEST_F(AudioTest, MusicMakesRoomForGoodNews) {
    AudioManager& audio = Start();
    audio.PlayMusicLoop(audio.musicLoops.hubMusicClip, 1, false);
    const float full = audio.MusicAudioSource->AudibleVolume();
    ASSERT_GT(full, 0);
    AudioLibrary::PlaySFX(SFXAudioType::pop);
    Loop::RunFor(0.2f);
    EXPECT_EQ(audio.MusicAudioSource->AudibleVolume(), full);
    AudioLibrary::PlaySFX(SFXAudioType::leagueRankUp);
    Loop::RunFor(0.2f);
    EXPECT_NEAR(audio.MusicAudioSource->AudibleVolume(), full / 2, 0.01f);
    Loop::RunFor(AudioLibrary::GetSFXAudioClip(SFXAudioType::leagueRankUp)->Length() + 0.6f);
    EXPECT_EQ(audio.MusicAudioSource->AudibleVolume(), full);
    SoundEffect::Play_WinJingle();
    Loop::RunFor(0.2f);
    EXPECT_NEAR(audio.MusicAudioSource->AudibleVolume(), full / 2, 0.01f) << "whoever plays it";
}

TEST_F(AudioTest, MusicFollowsTheGame) {
    AudioManager& audio = Start();
    SceneObject::Create("level").AddComponent<LevelManager>();
    const Ref<AudioClip> hub = audio.musicLoops.hubMusicClip, race = audio.musicLoops.raceMusicClip;
    GameManager::BeginMainMenu();
    const int session = GameManager::MainMenuSessionId();
    GameManager::NotifyHubEnvironmentReady();
    Loop::RunFrames(3);
    EXPECT_TRUE(audio.IsLoopingMusic(hub));
    const float before = audio.MusicAudioSource->Time();
    GameManager::NotifyMainMenuScreenOpened();
    Loop::RunFrames(2);
    EXPECT_GT(audio.MusicAudioSource->Time(), before) << "it goes on";

    GameManager::ExitMainMenu();
    Loop::RunFrames(5);
    EXPECT_TRUE(audio.IsMusicLoopFading());
    GameManager::SetGameStarted(true);
    GameManager::NotifyPlayModeMusicReady();
    Loop::RunFrames(3);
    EXPECT_TRUE(audio.IsLoopingMusic(race));
    EXPECT_FLOAT_EQ(audio.MusicLoopVolumeScale(), audio.musicLoops.raceMusicVolume) << "the fade is over";
    GameManager::onMainMenuReady.Raise(session);  // a late word of the former menu
    Loop::RunFrames(3);
    EXPECT_TRUE(audio.IsLoopingMusic(race));

    audio.SetMusicEnabled(false);
    EXPECT_TRUE(audio.IsLoopingMusic(race)) << "runs on silently";
    audio.StopMusicLoop();
    audio.SetMusicEnabled(true);
    Loop::RunFrames(3);
    EXPECT_TRUE(audio.IsLoopingMusic(race)) << "comes back";
    GameManager::NotifyPlayModeMusicStop();
    Loop::RunFor(audio.musicLoops.raceMusicStopFadeSeconds - 0.2f);
    EXPECT_TRUE(audio.IsMusicLoopFading());
    Loop::RunFor(0.4f);
    EXPECT_FALSE(audio.MusicAudioSource->IsPlaying());

    GameManager::SetGameStarted(false);
    GameManager::BeginMainMenu();
    GameManager::NotifyHubEnvironmentReady();
    GameManager::ExitMainMenu();
    Loop::RunFor(1);
    EXPECT_FALSE(audio.MusicAudioSource->IsPlaying()) << "left before it began";
}

TEST(RideSoundTest, WaterFollowsTheSpeedAndWindALongFlight) {
    const Ride ride(7);
    ride.Start();
    CharController& rider = Ride::Player();
    const auto loop = [&](std::string_view name) {
        return Ref(rider.Owner().Find("Sounds")->Find(name)->GetComponent<LoopingSfx>());
    };
    const Ref<LoopingSfx> water = loop("Water"), rush = loop("Rush"), wind = loop("Wind");
    const auto volume = [](const Ref<LoopingSfx>& sound) {
        const AudioManager& audio = *AudioManager::Instance();
        for (int i = 0; i < LoopChannelPool::LOOP_SLOT_COUNT; ++i)
            if (audio.IsLoopOwnedBy(i, sound)) return audio.loopSources[size_t(i)]->Volume();
        return -1.0f;
    };
    Loop::RunFor(2);
    EXPECT_TRUE(water->IsPlaying() && rush->IsPlaying());
    // A bump may just have changed the speed; the sound follows it.
    ride.Until([&] { return Abs(volume(water) - Lerp(0.4f, 0.8f, InverseLerp(26, 44, rider.CurrentSpeed()))) < 0.03f; },
               2);
    EXPECT_GT(volume(water), 0.4f);

    rider.ForceControlJump();
    EXPECT_FALSE(water->IsPlaying() || rush->IsPlaying());
    Loop::RunFor(0.5f);
    EXPECT_FALSE(wind->IsPlaying()) << "short jumps have none";
    Loop::RunFor(0.2f);
    EXPECT_TRUE(wind->IsPlaying());
    GameManager::StopGameplayAudio();
    Loop::RunFor(0.1f);
    EXPECT_FALSE(water->IsPlaying() || rush->IsPlaying() || wind->IsPlaying());
}

TEST(RideSoundTest, WhoIsPutAtTheStartIsNeitherHeardNorFelt) {
    const Ride ride(7);
    ride.Start();
    Ride::Player().ForceControlJump();
    bool isReady = false;
    GameManager::onMainMenuReady.Add([&](int) { isReady = true; });
    const LogCapture log;
    Log::SetLevel(LogLevel::Debug);
    GameManager::Instance()->OpenMenu();
    ride.Until([&] { return isReady; });
    Log::SetLevel(LogLevel::Info);
    EXPECT_EQ(log.Count("floatieLand") + log.Count("Vibration"), 0);
}

TEST_F(AudioTest, PacksStepThroughTheirClips) {
    AudioPack& pack = *new AudioPack();
    const std::vector<AudioPack::Clip>& clips = pack.Clips();
    EXPECT_EQ(pack.Next(true), nullptr);
    for (const char* const name : {"sounds/menu/pop", "sounds/menu/coin", "sounds/menu/pouf"})
        static_cast<std::vector<AudioPack::Clip>*>(AudioPack::Fields().Find("audioClips")->address(&pack))
            ->push_back(Assets::Get<AudioClip>(name));
    EXPECT_EQ(pack.Previous(true), clips[2]);
    EXPECT_EQ(pack.Next(false), clips[2]);
    EXPECT_EQ(pack.Next(true), clips[0]);
    Destroy(&pack);
}

TEST_F(AudioTest, VibratesOnceAndInTime) {
    Start();
    HapticManager& haptics = *Scenes::FindComponent<HapticManager>();
    auto felt = [before = Haptics::PlayedCount()]() mutable {
        return Haptics::PlayedCount() - std::exchange(before, Haptics::PlayedCount());
    };
    haptics.ApplyHaptic(HapticEvent::ButtonUI);
    haptics.ApplyHaptic(HapticEvent::ButtonUI);
    EXPECT_EQ(felt(), 1);
    EXPECT_THAT(Haptics::LastPlayed(), testing::ElementsAre(VibrationStep{20, 40}));
    Loop::RunFor(0.06f);
    haptics.ApplyHaptic(HapticEvent::ButtonUI);
    EXPECT_EQ(felt(), 0) << "a motor needs a tenth of a second";
    {
        const TimeFactor pause(0);
        Loop::RunFor(1);
        haptics.ApplyHaptic(HapticEvent::ButtonUI);
        EXPECT_EQ(felt(), 0);
    }
    Loop::RunFor(0.1f);
    haptics.ApplyHaptic(HapticEvent::ButtonUI);
    EXPECT_EQ(felt(), 1);

    haptics.ApplyHaptic(HapticEvent::CardPackSuspense);
    Loop::RunFor(1);
    EXPECT_THAT(felt(), testing::AllOf(testing::Gt(7), testing::Lt(12)));
    haptics.StopContinuousHaptic();
    Loop::RunFor(1);
    EXPECT_EQ(felt(), 0);

    DataManager::SetHaptic(false);
    haptics.ApplyHaptic(HapticEvent::GameOver);
    DataManager::SetHaptic(true);
    haptics.ApplyHaptic(HapticEvent::GameOver);
    EXPECT_EQ(felt(), 1) << "what was not felt needs no pause";
}

}  // namespace
