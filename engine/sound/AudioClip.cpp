#include "engine/sound/AudioClip.h"

#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundDevice.h"

#include <vorbis/vorbisfile.h>

namespace engine {

FIELDS(AudioClip)

namespace {

float ReadLength(const std::string& path) {
    OggVorbis_File file;
    if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error("is missing or no Ogg Vorbis file");
    const double seconds = ov_time_total(&file, -1);
    ov_clear(&file);
    return Max(0.0f, float(seconds));
}

}  // namespace

AudioClip& AudioClip::Open(const std::string& path, std::string_view name) {
    const float length = ReadLength(path);
    AudioClip* clip = new AudioClip();
    clip->SetName(std::string(name));
    clip->path = path;
    clip->length = length;
    return *clip;
}

AudioClip& AudioClip::CreateSilent(std::string name, float seconds) {
    AudioClip* clip = new AudioClip();
    clip->SetName(std::move(name));
    clip->length = seconds;
    clip->loadState = AudioLoadState::Loaded;
    return *clip;
}

AudioClip::~AudioClip() { SoundDevice::Delete(buffer); }

bool AudioClip::LoadData() {
    if (loadState != AudioLoadState::Unloaded) return loadState != AudioLoadState::Failed;
    if (!SoundDevice::IsOpen()) {
        loadState = AudioLoadState::Loaded;
        return true;
    }
    loadState = AudioLoadState::Loading;
    auto decoded = std::make_shared<unsigned>(0);
    RunOnWorker([decoded, path = path] { *decoded = SoundDevice::Decode(path); },
                [decoded, self = Ref<AudioClip>(this)] {
                    if (!self || self->loadState != AudioLoadState::Loading) return SoundDevice::Delete(*decoded);
                    self->buffer = *decoded;
                    self->loadState = *decoded ? AudioLoadState::Loaded : AudioLoadState::Failed;
                    if (!*decoded) Log::Error("Sound {0} cannot be decoded; it stays silent", self->Name());
                });
    return true;
}

void AudioClip::UnloadData() {
    Sound::StopAllOf(*this);
    SoundDevice::Delete(buffer);
    buffer = 0;
    if (!path.empty()) loadState = AudioLoadState::Unloaded;
}

}  // namespace engine
