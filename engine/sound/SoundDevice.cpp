#include "engine/sound/SoundDevice.h"

#include "engine/data/Assets.h"
#include "engine/sound/SoundTakes.h"
#include "engine/sound/WavFile.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <vorbis/vorbisfile.h>

#include <dlfcn.h>
#include <cstdlib>

namespace engine {
namespace {

// They belong to the process: a restart of the game keeps them, and clips may end after all else.
ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
ALuint sources[SoundDevice::VoiceCount];
bool isOpen = false;

SoundTakes takes;

// Mixed by hand, in the game's time: a recording of a run that is faster or slower than life sounds as it should.
class Recording {
public:
    static constexpr int Rate = 48000, Channels = 2;

    static ALCdevice* OpenDevice() {
        const auto open =
            reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        return open ? open(nullptr) : nullptr;
    }
    void Begin(const std::string& path) { file.Open(path); }
    void End() { file.Close(); }
    void Take(float seconds) {
        static const auto render =
            reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        if (!file.IsOpen()) return;
        due += double(seconds) * Rate;
        const int frames = int(due);
        due -= frames;
        samples.assign(size_t(frames) * Channels, 0);
        if (!isSuspended) render(device, samples.data(), frames);
        file.Write(samples);
    }

    bool isSuspended = false;  // silence passes, and the sounds stay where they are

private:
    WavFile file{Rate, Channels};
    std::vector<float> samples;
    double due = 0;  // samples of each channel that the last stretch left over
};
Recording recording;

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
    setenv("ALSOFT_CONF", Assets::PathOf("settings/OpenAL.conf").c_str(), 0);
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
    recording.isSuspended = value;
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
