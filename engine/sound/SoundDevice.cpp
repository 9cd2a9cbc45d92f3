#include "engine/sound/SoundDevice.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <vorbis/vorbisfile.h>

#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <fstream>
#include <map>
#include <mutex>
#include <random>

namespace engine {
namespace {

// They belong to the process: a restart of the game keeps them, and clips may end after all else.
ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
ALuint sources[SoundDevice::VoiceCount];
bool isOpen = false;

// Mixed by hand, in the game's time: a recording of a run that is faster or slower than life sounds as it should.
class Recording {
public:
    static constexpr int Rate = 48000, Channels = 2;

    static ALCdevice* OpenDevice() {
        const auto open =
            reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        return open ? open(nullptr) : nullptr;
    }
    void Begin(const std::string& path) {
        out.open(path, std::ios::binary);
        WriteHead();
    }
    void Take(float seconds) {
        static const auto render =
            reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        if (!out.is_open()) return;
        due += double(seconds) * Rate;
        const int frames = int(due);
        due -= frames;
        samples.resize(size_t(frames) * Channels);
        render(device, samples.data(), frames);
        out.write(reinterpret_cast<const char*>(samples.data()), std::streamsize(samples.size() * sizeof(float)));
        bytes += uint32_t(samples.size() * sizeof(float));
    }
    void End() {
        if (!out.is_open()) return;
        out.seekp(0);
        WriteHead();
        out.close();
        if (!out) Log::Error("The recording of the sound could not be written");
        bytes = 0;
    }

private:
    void WriteHead() {  // of a WAV file of floats
        const auto text = [this](const char* four) { out.write(four, 4); };
        const auto number = [this](uint32_t value, int size) {
            out.write(reinterpret_cast<const char*>(&value), size);
        };
        text("RIFF"), number(36 + bytes, 4), text("WAVE");
        text("fmt "), number(16, 4), number(3, 2), number(Channels, 2), number(Rate, 4);
        number(Rate * Channels * 4, 4), number(Channels * 4, 2), number(32, 2);
        text("data"), number(bytes, 4);
    }
    std::ofstream out;
    std::vector<float> samples;
    double due = 0;
    uint32_t bytes = 0;
};
Recording recording;

// Sounds of which there is more than one take, by the buffer of the first.
class Takes {
public:
    void Add(std::vector<ALuint> buffers, bool isClimbing) {
        const std::lock_guard lock(access);
        const ALuint first = buffers.front();
        all[first] = {std::move(buffers), isClimbing};
    }
    std::vector<ALuint> Remove(ALuint first) {  // all buffers of the sound
        const std::lock_guard lock(access);
        const auto found = all.find(first);
        if (found == all.end()) return {first};
        std::vector<ALuint> buffers = std::move(found->second.buffers);
        all.erase(found);
        return buffers;
    }
    void Clear() {  // the buffers end with their device
        const std::lock_guard lock(access);
        all.clear();
    }
    ALuint Next(ALuint first) {
        const std::lock_guard lock(access);
        const auto found = all.find(first);
        if (found == all.end()) return first;
        Sound& sound = found->second;
        const size_t count = sound.buffers.size();
        const double now = Time::UnscaledNow();
        if (!sound.isClimbing) sound.last = (sound.last + 1 + chance() % (count - 1)) % count;  // never the same again
        else if (now - sound.lastStart > LongestGap) sound.last = 0;
        else if (++sound.last == count) sound.last = count / 2;  // a long row goes on in the upper half
        sound.lastStart = now;
        return sound.buffers[sound.last];
    }

private:
    static constexpr double LongestGap = 0.4;  // seconds within a row
    struct Sound {
        std::vector<ALuint> buffers;
        bool isClimbing = false;
        size_t last = 0;
        double lastStart = -1;
    };
    std::mutex access;
    std::map<ALuint, Sound> all;
    std::minstd_rand chance;  // its own: whether a game is heard changes nothing in it
};
Takes takes;

void Apply(ALuint source, const SoundDevice::State& state) {
    alSourcef(source, AL_GAIN, state.gain);
    alSourcef(source, AL_PITCH, Max(state.pitch, 0.01f));
    alSourcei(source, AL_SOURCE_RELATIVE, state.isPositional ? AL_FALSE : AL_TRUE);
    const Vector3 position = state.isPositional ? state.position : Vector3::Zero();
    alSource3f(source, AL_POSITION, position.x, position.y, -position.z);  // its z points backwards
    alSourcef(source, AL_ROLLOFF_FACTOR, state.isPositional ? 1.0f : 0.0f);
    alSourcef(source, AL_REFERENCE_DISTANCE, state.minDistance);
    alSourcef(source, AL_MAX_DISTANCE, Max(state.maxDistance, state.minDistance + 0.01f));
}

void IgnoreMessage(const char*, int, const char*, int, const char*, ...) {}

// Without a sound card the libraries below would print a dozen lines; ours says it in one.
void QuietenLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    void* const library = dlopen("libasound.so.2", RTLD_LAZY);
    void* const setHandler = library ? dlsym(library, "snd_lib_error_set_handler") : nullptr;
    if (setHandler) reinterpret_cast<int (*)(decltype(&IgnoreMessage))>(setHandler)(&IgnoreMessage);
}

bool OpenWith(ALCdevice* opened, std::vector<ALCint> attributes) {
    // Unasked, a device that takes floats gets no limiter, and loud sounds that meet would clip.
    attributes.insert(attributes.end(), {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0});
    device = opened;
    context = device ? alcCreateContext(device, attributes.data()) : nullptr;
    if (!context || !alcMakeContextCurrent(context)) {
        SoundDevice::Close();
        return false;
    }
    alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    alGenSources(SoundDevice::VoiceCount, sources);
    isOpen = alGetError() == AL_NO_ERROR;
    if (!isOpen) SoundDevice::Close();
    return isOpen;
}

// A buffer with the take that follows in the file, or 0.
ALuint DecodeNext(OggVorbis_File& file, int take) {
    const vorbis_info* const info = ov_info(&file, take);
    const int channels = info->channels;
    const int rate = int(info->rate);
    std::vector<int16_t> samples(size_t(std::max<int64_t>(0, ov_pcm_total(&file, take))) * size_t(channels));
    if (samples.empty() || channels > 2) return 0;
    const size_t wanted = samples.size() * 2;  // bytes
    for (size_t filled = 0; filled < wanted;) {
        int section = 0;
        char* const place = reinterpret_cast<char*>(samples.data()) + filled;
        const long read = ov_read(&file, place, int(std::min<size_t>(wanted - filled, 1 << 16)), 0, 2, 1, &section);
        if (read <= 0 || section != take) return 0;
        filled += size_t(read);
    }
    ALuint buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(), int(wanted), rate);
    return buffer;
}

}  // namespace

bool SoundDevice::Open() {
    if (isOpen) return true;
    QuietenLibraries();
    return OpenWith(alcOpenDevice(nullptr), {});
}

bool SoundDevice::OpenRecording(const std::string& path) {
    const std::vector<ALCint> attributes = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                            ALC_FLOAT_SOFT,           ALC_FREQUENCY,   Recording::Rate};
    if (isOpen || !OpenWith(Recording::OpenDevice(), attributes)) return false;
    recording.Begin(path);
    return true;
}

void SoundDevice::Record(float seconds) { recording.Take(seconds); }

void SoundDevice::Close() {
    recording.End();
    takes.Clear();
    if (isOpen) alDeleteSources(VoiceCount, sources);
    isOpen = false;
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
}

bool SoundDevice::IsOpen() { return isOpen; }

void SoundDevice::Suspend(bool value) {
    if (!isOpen || !alcIsExtensionPresent(device, "ALC_SOFT_pause_device")) return;
    using Function = void (*)(ALCdevice*);
    const char* name = value ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    if (const auto function = reinterpret_cast<Function>(alcGetProcAddress(device, name))) function(device);
}

unsigned SoundDevice::Decode(const std::string& path) {
    OggVorbis_File file;
    if (!isOpen || ov_fopen(path.c_str(), &file) != 0) return 0;
    ov_pcm_seek(&file, 0);  // opening a file of several takes ends behind the first
    std::vector<ALuint> buffers;
    for (int take = 0; take < ov_streams(&file); ++take) {
        const ALuint buffer = DecodeNext(file, take);
        if (!buffer) break;
        buffers.push_back(buffer);
    }
    const bool isWhole = int(buffers.size()) == ov_streams(&file);
    const vorbis_comment& comment = *ov_comment(&file, 0);
    const bool isClimbing = std::any_of(comment.user_comments, comment.user_comments + comment.comments,
                                        [](std::string_view text) { return text == "TAKES=climb"; });
    ov_clear(&file);
    if (!isWhole) alDeleteBuffers(ALsizei(buffers.size()), buffers.data());
    if (!isWhole || buffers.empty()) return 0;
    const ALuint first = buffers.front();
    if (buffers.size() > 1) takes.Add(std::move(buffers), isClimbing);
    return first;
}

void SoundDevice::Delete(unsigned first) {
    if (!isOpen || !first) return;
    const std::vector<ALuint> buffers = takes.Remove(first);
    for (const ALuint source : sources) {
        ALint used = 0;
        alGetSourcei(source, AL_BUFFER, &used);
        if (std::ranges::find(buffers, ALuint(used)) == buffers.end()) continue;
        alSourceStop(source);
        alSourcei(source, AL_BUFFER, 0);
    }
    alDeleteBuffers(ALsizei(buffers.size()), buffers.data());
}

void SoundDevice::Start(int voice, unsigned buffer, bool isLooping, float seconds, const State& state) {
    if (!isOpen) return;
    const ALuint source = sources[voice];
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, ALint(state.gain > 0 ? takes.Next(buffer) : buffer));
    alSourcei(source, AL_LOOPING, isLooping ? AL_TRUE : AL_FALSE);
    alSourcef(source, AL_SEC_OFFSET, seconds);
    Apply(source, state);
    alSourcePlay(source);
}

void SoundDevice::Change(int voice, const State& state) {
    if (isOpen) Apply(sources[voice], state);
}
void SoundDevice::SetLooping(int voice, bool value) {
    if (isOpen) alSourcei(sources[voice], AL_LOOPING, value ? AL_TRUE : AL_FALSE);
}
void SoundDevice::SetTime(int voice, float seconds) {
    if (isOpen) alSourcef(sources[voice], AL_SEC_OFFSET, seconds);
}
void SoundDevice::Stop(int voice) {
    if (isOpen) alSourceStop(sources[voice]);
}

void SoundDevice::SetListener(Vector3 position, Quaternion rotation, float volume) {
    if (!isOpen) return;
    const Vector3 forward = rotation * Vector3::Forward(), up = rotation * Vector3::Up();
    const ALfloat orientation[6] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListener3f(AL_POSITION, position.x, position.y, -position.z);
    alListenerfv(AL_ORIENTATION, orientation);
    alListenerf(AL_GAIN, volume);
}

}  // namespace engine
