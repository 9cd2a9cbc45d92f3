#include "engine/sound/AudioClip.h"

#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundDevice.h"

#include <vorbis/vorbisfile.h>

namespace engine {

FIELDS(AudioClip)

namespace {

struct SoundFile {
    std::string path;
    float length;
};

[[maybe_unused]] const bool isRegistered = [] {
    Assets::Loader loader;
    loader.endings = {".ogg"};
    loader.read = [](const std::string& path) -> std::shared_ptr<void> {
        OggVorbis_File file;
        if (ov_fopen(path.c_str(), &file) != 0) throw std::runtime_error("no Ogg Vorbis sound");
        double seconds = 0;  // of the longest take
        for (int take = 0; take < ov_streams(&file); ++take) seconds = Max(seconds, ov_time_total(&file, take));
        ov_clear(&file);
        return std::make_shared<SoundFile>(path, Max(0.0f, float(seconds)));
    };
    loader.finish = [](std::shared_ptr<void> data, std::string_view address) -> Object* {
        constexpr float Long = 15;  // seconds
        const SoundFile& file = *static_cast<const SoundFile*>(data.get());
        AudioClip* const clip = new AudioClip(address, file.length, file.path);
        if (file.length < Long) clip->LoadData();
        return clip;
    };
    Assets::Register(TypeOf<AudioClip>(), std::move(loader));
    return true;
}();

}  // namespace

AudioClip::AudioClip(std::string_view clipName, float seconds, std::string path)
    : path(std::move(path)), length(seconds) {
    if (this->path.empty()) loadState = AudioLoadState::Loaded;
    SetName(std::string(clipName));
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
