/*
 * Checks how sources, voices, groups and mixers behave as the loop advances, at first without a
 * device, on clips that are only a name and a length. Sound and Loop are shared by the whole
 * process, so the fixture restarts the loop before and after each test, and tests that open a
 * device close it again. Later tests decode a real clip into a null device, or record the output
 * and measure its samples. The last one mutes the game's own groups through its mixer. Time passes
 * only through Loop's run calls, so a test's lengths decide what has ended.
 */
#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/scene/Loop.h"
#include "engine/sound/AudioSource.h"

#include <unistd.h>

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

class SoundTest : public testing::Test {
protected:
    // The clips are made with new and held by reference, so they are destroyed by hand, before the
    // loop restarts.
    ~SoundTest() override {
        for (Object* const made : std::initializer_list<Object*>{&second, &half}) Destroy(made);
        Loop::Restart();
    }

    // Members are initialized in the order of their declaration, so this restart comes before the
    // source and the clips are made.
    struct Clean {
        Clean() { Loop::Restart(); }
    } clean;  // before the others
    AudioSource& source = SceneObject::Create("source").AddComponent<AudioSource>();
    AudioClip& second = *new AudioClip("second", 1);
    AudioClip& half = *new AudioClip("half", 0.5f);
};

TEST_F(SoundTest, SourcesKeepTimeWithoutADevice) {
    source.SetClip(&second);
    source.Play();
    EXPECT_TRUE(source.IsPlaying()) << "within the call";
    Loop::RunFor(0.9f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.Time(), 0.9f, 0.02f);
    Loop::RunFor(0.2f);
    EXPECT_FALSE(source.IsPlaying());

    source.SetLooping(true);
    source.SetPitch(2);
    source.SetTime(0.5f);
    source.Play();
    // At pitch 2, half a second plays 1 s of the clip: from 0.5 to 1.5, which wraps to 0.5 in a
    // clip of 1 s.
    Loop::RunFor(0.5f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.Time(), 0.5f, 0.04f);
    source.SetLooping(false);
    // From 0.5 there is half a second of clip left, and pitch 2 plays that in 0.25 s.
    Loop::RunFor(0.3f);
    EXPECT_FALSE(source.IsPlaying());

    const TimeFactor pause(0);  // the game stands still, sounds don't
    // The pitch is still 2, so the clip of 1 s is over after at most 0.5 s of unscaled time.
    source.Play();
    Loop::RunFor(0.6f);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, OneShotsFollowTheirSource) {
    source.SetVolume(0.5f);
    source.PlayOneShot(&second, 0.5f);
    source.PlayOneShot(&half);
    Loop::RunFrames(1);
    // The ids are written out because the calls above hand none to the test. They hold only for
    // the first two sounds after a restart.
    const VoiceId first{1, 1}, other{2, 1};
    // IsPlaying speaks of the source's own clip, not of its one-shots.
    EXPECT_FALSE(source.IsPlaying());
    // The source's volume and the shot's own multiply: 0.5 * 0.5 is 0.25. Raising the source to 1
    // below changes shots already playing, here to 0.5.
    EXPECT_FLOAT_EQ(Sound::AudibleVolume(first), 0.25f);
    EXPECT_FLOAT_EQ(Sound::AudibleVolume(other), 0.5f);
    source.SetVolume(1);
    EXPECT_FLOAT_EQ(Sound::AudibleVolume(first), 0.5f);
    Loop::RunFor(0.6f);
    EXPECT_TRUE(Sound::IsPlaying(first));
    EXPECT_FALSE(Sound::IsPlaying(other));
    // Stop ends the source's one-shots too, though IsPlaying doesn't count them.
    source.Stop();
    EXPECT_FALSE(Sound::IsPlaying(first));
}

TEST_F(SoundTest, SwitchingOffOrDestroyingStops) {
    source.SetClip(&second);
    source.SetLooping(true);
    source.SetPlayOnEnable(true);
    source.Play();
    source.SetEnabled(false);
    EXPECT_FALSE(source.IsPlaying());
    // A source that is switched off ignores Play. Switching it on then starts it by the
    // play-on-enable setting.
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    source.SetEnabled(true);
    EXPECT_TRUE(source.IsPlaying());
    AudioClip& brief = *new AudioClip("brief", 1);
    source.SetClip(&brief);
    source.Play();
    // The source still refers to this clip while it plays. It must have stopped a frame later, and
    // neither Play nor an empty one-shot may start anything.
    Destroy(&brief);
    Loop::RunFrames(1);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    source.PlayOneShot(nullptr);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, GroupsMultiplyAndMuteSilently) {
    AudioGroup& master = *new AudioGroup();
    AudioGroup& music = *new AudioGroup();
    AudioMixer& mixer = *new AudioMixer();
    master.parameter = "MasterVolume";
    music.parameter = "MuteMusic";
    music.parent = &master;
    mixer.groups = {&master, &music};

    source.SetClip(&second);
    source.SetLooping(true);
    source.SetGroup(&music);
    source.Play();
    // Parameters are in decibels: -6.0206 gives 10^(-6.0206 / 20), which is 0.5. It reaches the
    // source through music's parent.
    EXPECT_TRUE(mixer.SetParameter("MasterVolume", -6.0206f));
    EXPECT_NEAR(source.AudibleVolume(), 0.5f, 1e-4f);
    Sound::SetListenerVolume(0.5f);
    EXPECT_NEAR(source.AudibleVolume(), 0.25f, 1e-4f);
    // By the formula -81 dB would leave about 0.00009, but the volume must be exactly 0.
    mixer.SetParameter("MuteMusic", -81);
    Loop::RunFor(2);
    EXPECT_EQ(source.AudibleVolume(), 0);
    EXPECT_TRUE(source.IsPlaying()) << "muted music runs on";
    EXPECT_EQ(mixer.Parameter("MuteMusic"), -81);
    EXPECT_FALSE(mixer.SetParameter("MuteSfx", 0));
    for (Object* const made : std::initializer_list<Object*>{&master, &music, &mixer}) Destroy(made);
}

TEST_F(SoundTest, EqualSoundsThatBeginTogetherAreAsLoudAsOne) {
    // Three voices share a clip and a moment, so only the one at 0.8 is heard. The fourth has
    // another clip and keeps its 0.4.
    const VoiceId voices[] = {Sound::Play(&half, {.volume = 0.3f}), Sound::Play(&half, {.volume = 0.8f}),
                              Sound::Play(&half, {.volume = 0.5f}), Sound::Play(&second, {.volume = 0.4f})};
    const auto volumes = [&] {
        std::vector<float> all;
        for (const VoiceId voice : voices) all.push_back(Sound::AudibleVolume(voice));
        return all;
    };
    EXPECT_EQ(volumes(), (std::vector<float>{0, 0.8f, 0, 0.4f})) << "the loudest, and whatever sounds different";
    for (const VoiceId voice : voices) EXPECT_TRUE(Sound::IsPlaying(voice)) << "for the game they all play";
    // The earlier voices of this clip last 0.5 s and still run, but 0.06 s is enough for a new one
    // not to count as begun together with them.
    Loop::RunFor(0.06f);
    EXPECT_EQ(Sound::AudibleVolume(Sound::Play(&half, {})), 1) << "a row of sounds is heard whole";
    // One that starts over: the old voice fades out, so the new one must sound.
    source.SetClip(&second);
    source.Play();
    source.Play();
    EXPECT_EQ(source.AudibleVolume(), 1);
}

TEST_F(SoundTest, VoicesRunOutWithoutHarmAndComeBack) {
    source.SetClip(&second);
    // More shots than there are voices, of one clip at one moment, so at most one is audible and
    // the silent ones can be given up for the source.
    for (int i = 0; i < Sound::VoiceCount + 10; ++i) source.PlayOneShot(&half);
    source.Play();
    EXPECT_TRUE(source.IsPlaying()) << "equal ones that nobody hears give way";

    // Voices started with true as the last argument don't give way, so the source gets none until
    // StopAllOf frees them.
    for (int i = 0; i < Sound::VoiceCount; ++i) Sound::Play(&half, {}, true);
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    Sound::StopAllOf(half);
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
}

// A device that plays into nothing, so that decoding and mixing run for real.
TEST_F(SoundTest, ClipsPlayOnADevice) {
    // OpenAL Soft reads this variable when it sets itself up, so it has to be set before the
    // device is opened.
    setenv("ALSOFT_DRIVERS", "null", 1);
    Sound::OpenDevice();
    ASSERT_TRUE(Sound::HasDevice());
    SetWorkersInline(true);
    Assets::Mount("build/content");
    const Ref<AudioClip> coin = Assets::Get<AudioClip>("sounds/menu/coin");
    ASSERT_TRUE(coin);
    EXPECT_NEAR(coin->Length(), 0.35f, 0.1f);
    // Even with inline workers the clip counts as loading until frames have run. Until then the
    // source is silent.
    EXPECT_EQ(coin->LoadState(), AudioLoadState::Loading) << "short ones are decoded at once";
    source.SetClip(coin);
    source.Play();
    EXPECT_EQ(source.AudibleVolume(), 0);
    Loop::RunFrames(2);
    EXPECT_EQ(coin->LoadState(), AudioLoadState::Loaded);
    EXPECT_EQ(source.AudibleVolume(), 1);
    coin->UnloadData();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(coin->LoadState(), AudioLoadState::Unloaded);

    // A text file can't be decoded as sound. The failure ends the playing and is logged once,
    // however often Play is called.
    AudioClip& broken = *new AudioClip("broken", 1, "art/sounds/README.md");
    LogCapture log;
    source.SetClip(&broken);
    source.Play();
    Loop::RunFrames(2);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_EQ(log.Count("broken"), 1);
    Destroy(&broken);
    Loop::RunFrames(1);
    Sound::CloseDevice();
}

// What is heard on the left side, 48,000 times a second.
std::vector<float> Recorded(const std::function<void(Ref<AudioClip> coin)>& play) {
    // The process id keeps test processes that run at the same time from writing to the same file.
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("flumeway-sound-" + std::to_string(getpid()) + ".wav");
    SetWorkersInline(true);
    Assets::Mount("build/content");
    Sound::OpenRecording(path.string());
    EXPECT_TRUE(Sound::HasDevice());
    const Ref<AudioClip> coin = Assets::Get<AudioClip>("sounds/menu/coin");
    // Lets the clip finish loading and puts 0.1 s of silence first, so play begins at 0.1 s in the
    // samples.
    Loop::RunFrame(0.1f);
    play(coin);
    // The recording has to be closed before it is read back, or its end might be missing.
    Sound::CloseDevice();
    std::ifstream file(path, std::ios::binary);
    // The samples start after a header of 44 bytes and come as pairs of floats, left before right.
    file.seekg(44);
    std::vector<float> left;
    for (float both[2]; file.read(reinterpret_cast<char*>(both), sizeof both);) left.push_back(both[0]);
    std::filesystem::remove(path);
    return left;
}

TEST_F(SoundTest, CoinsInARowClimb) {
    const std::vector<float> samples = Recorded([](Ref<AudioClip> coin) {
        // With the silence at the start, the coins begin at 0.1, 0.4 and 1.3 s, the times that
        // crossings is asked about below.
        for (const float secondsToNext : {0.3f, 0.9f, 0.3f}) {
            Sound::Play(coin, {});
            Loop::RunFrame(secondsToNext);
        }
    });
    ASSERT_GE(samples.size(), size_t(1.5f * 48000));
    const auto crossings = [&](float from) {  // of zero: more of them are a higher sound
        int count = 0;
        const size_t first = size_t(from * 48000 + 4800);  // without the click at the start
        // Neighbours of opposite sign have a negative product, so each change of sign within 0.15
        // s counts once.
        for (size_t i = first; i < first + size_t(0.15f * 48000); ++i) count += samples[i] * samples[i + 1] < 0;
        return count;
    };
    EXPECT_GT(crossings(0.1f), 50);
    // The second coin follows after 0.3 s and must be at least 5% higher. The third comes 0.9 s
    // after the second and is back at the first pitch.
    EXPECT_GT(crossings(0.4f), crossings(0.1f) * 1.05f);
    EXPECT_NEAR(crossings(1.3f), crossings(0.1f), 3) << "from below again after a pause";
}

TEST_F(SoundTest, WhatLiesOverTheGameIsHeardAlone) {
    // In the samples the coin starts at 0.1 s, the cover comes at 0.2, the pause and return at
    // 0.3, and the cover goes at 0.4. The windows below lie between these times.
    const std::vector<float> samples = Recorded([](Ref<AudioClip> coin) {
        Sound::Play(coin, {});
        Loop::RunFrame(0.1f);
        Loop::NotifyCover(true);
        Loop::RunFrame(0.1f);
        Loop::NotifyPause(true);  // put away and called back meanwhile
        // Coming back from a pause must not bring the sound back while the cover is still there.
        Loop::NotifyPause(false);
        Loop::RunFrame(0.1f);
        Loop::NotifyCover(false);
        Loop::RunFrame(0.1f);
    });
    const auto loudest = [&](float from) {
        const auto start = samples.begin() + int(from * 48000);
        return *std::max_element(start, start + int(0.08f * 48000));
    };
    EXPECT_GT(loudest(0.11f), 0.01f);
    EXPECT_EQ(loudest(0.22f), 0);
    EXPECT_EQ(loudest(0.31f), 0);
    EXPECT_GT(loudest(0.41f), 0.001f) << "it goes on where it was";
}

TEST_F(SoundTest, TheGamesMixerMutesByName) {
    Assets::Mount("content");
    const Ref<AudioMixer> mixer = Assets::Get<AudioMixer>("sounds/mixer");
    ASSERT_TRUE(mixer);
    source.SetClip(&second);
    const std::pair<const char*, const char*> cases[] = {
        {"music", "MuteMusic"}, {"effects", "MuteSfx"}, {"ambience", "MuteAmb"}};
    for (const auto& [group, parameter] : cases) {
        source.SetGroup(Assets::Get<AudioGroup>(std::string("sounds/groups/") + group));
        ASSERT_TRUE(source.Group()) << group;
        source.Play();
        EXPECT_EQ(source.AudibleVolume(), 1);
        mixer->SetParameter(parameter, -81);
        EXPECT_EQ(source.AudibleVolume(), 0) << parameter;
        // 0 dB is full volume. Setting both parameters back lets the next group start from 1.
        mixer->SetParameter(parameter, 0);
        mixer->SetParameter("MasterVolume", -81);
        EXPECT_EQ(source.AudibleVolume(), 0) << group;
        mixer->SetParameter("MasterVolume", 0);
    }
}

}  // namespace
