/*
 * Sorts the configured clips into lists by kind when the library is created, and looks them up for
 * static callers. The play calls pass the clip they find to AudioManager, which decides whether it
 * sounds. A missing library or kind gives an empty list, hence a null clip.
 */
#include "game/presentation/audio/AudioLibrary.h"

#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/audio/AudioPack.h"

namespace flumeway {

using namespace engine;

FIELDS(SFXAudioClip, FIELD_AS(audioClip, "AudioClip"), FIELD_AS(sfxAudioType, "SFXAudioType"))
FIELDS(AudioLibrary, sfxAudioClips)

namespace {

void Play(const Ref<AudioClip>& clip) {
    if (const Ref<AudioManager> manager = AudioManager::Registered())
        manager->PlayOneShot(clip, AudioManager::AudioType::SFX, false);
}

}  // namespace

void AudioLibrary::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    // Entries keep their order within a kind, so the first one listed is what GetSFXAudioClip()
    // returns.
    for (const SFXAudioClip& entry : sfxAudioClips)
        if (entry.audioClip) _clipsByType[entry.sfxAudioType].push_back(entry.audioClip);
}

const std::vector<AudioLibrary::Clip>& AudioLibrary::ClipsOf(SFXAudioType type) {
    // Static, because a reference to it is returned and must outlive the call.
    static const std::vector<Clip> none;
    const AudioLibrary* const library = Registered().Get();
    if (!library) return none;
    const auto found = library->_clipsByType.find(type);
    return found == library->_clipsByType.end() ? none : found->second;
}

AudioLibrary::Clip AudioLibrary::GetSFXAudioClip(SFXAudioType type) {
    const std::vector<Clip>& clips = ClipsOf(type);
    return clips.empty() ? nullptr : clips.front();
}
AudioLibrary::Clip AudioLibrary::GetRandomSFXAudioClip(SFXAudioType type) { return RandomClip(ClipsOf(type)); }

void AudioLibrary::PlaySFX(SFXAudioType type) { Play(GetSFXAudioClip(type)); }
void AudioLibrary::PlayFromPoolSFX(SFXAudioType type) { Play(GetRandomSFXAudioClip(type)); }
void AudioLibrary::PlaySFX(SFXAudioType type, float volumeScale) {
    if (const Ref<AudioManager> manager = AudioManager::Registered())
        manager->PlayOneShot(GetSFXAudioClip(type), AudioManager::AudioType::SFX, volumeScale, false);
}

void AudioLibrary::WarmSFX(SFXAudioType type) {
    // No null check is needed, as OnCreate() keeps empty entries out of the map.
    for (const Clip& clip : ClipsOf(type))
        if (clip->LoadState() == AudioLoadState::Unloaded) clip->LoadData();
}

}  // namespace flumeway
