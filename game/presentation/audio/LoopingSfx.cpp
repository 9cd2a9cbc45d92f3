/*
 * Lets a component keep one looping sound without holding on to a slot it may lose. The wished
 * clip, volume and pitch live here, and calls reach the manager through ManagerOfSlot, which
 * answers null once the slot belongs to someone else. Play either starts at once, waits for the
 * manager's initialization, or leaves the start to OnEnable.
 */
#include "game/presentation/audio/LoopingSfx.h"

namespace flumeway {

using namespace engine;

FIELDS(LoopingSfx, _bus)

void LoopingSfx::Play(const Ref<AudioClip>& clip, float volume, float pitch) {
    if (!clip) return;
    // Stored even while the component is disabled, so that OnEnable can start the latest wish.
    _activeClip = clip;
    _shouldPlay = true;
    _targetVolume = Clamp01(volume);
    _activePitch = pitch;
    if (IsActiveAndEnabled()) RequestPlayback();
}

void LoopingSfx::Stop() {
    _shouldPlay = false;
    _activeClip = nullptr;
    StopWaiting();
    if (const Ref<AudioManager> manager = ManagerOfSlot()) manager->StopLoop(_slotId);
}

void LoopingSfx::SetVolume(float volume) {
    _targetVolume = Clamp01(volume);
    if (const Ref<AudioManager> manager = ManagerOfSlot()) manager->SetLoopVolume(_slotId, _targetVolume);
}

void LoopingSfx::SetPitch(float pitch) {
    _activePitch = pitch;
    if (const Ref<AudioManager> manager = ManagerOfSlot()) manager->SetLoopPitch(_slotId, pitch);
}

bool LoopingSfx::IsPlaying() const {
    const Ref<AudioManager> manager = ManagerOfSlot();
    return manager && manager->IsLoopPlaying(_slotId);
}

Ref<AudioManager> LoopingSfx::ManagerOfSlot() const {
    const Ref<AudioManager> manager = AudioManager::Registered();
    const bool isOurs =
        manager && manager->IsInitialized() && manager->IsLoopOwnedBy(_slotId, const_cast<LoopingSfx*>(this));
    return isOurs ? manager : nullptr;
}

void LoopingSfx::RequestPlayback() {
    const Ref<AudioManager> manager = AudioManager::Instance();
    if (manager->IsInitialized()) return PlayOn(*manager);
    // One subscription is enough: a later Play changes the stored values, and those are read when
    // the manager is ready.
    if (_subscribedManager) return;
    _subscribedManager = manager;
    manager->onInitialized.Add(this, &LoopingSfx::OnAudioInitialized);
}

void LoopingSfx::PlayOn(AudioManager& manager) {
    // A slot that was never lent or has been taken meanwhile is replaced here, before PlayLoop
    // could disturb another owner.
    if (!manager.IsLoopOwnedBy(_slotId, this)) _slotId = manager.AcquireLoop(this, _bus);
    manager.PlayLoop(_slotId, _activeClip, _targetVolume, _activePitch);
}

void LoopingSfx::OnAudioInitialized() {
    // Copied first, because StopWaiting clears the member and PlayOn still needs the manager.
    const Ref<AudioManager> manager = _subscribedManager;
    StopWaiting();
    if (IsActiveAndEnabled() && _shouldPlay) PlayOn(*manager);
}

void LoopingSfx::StopWaiting() {
    if (_subscribedManager) _subscribedManager->onInitialized.Remove(this, &LoopingSfx::OnAudioInitialized);
    _subscribedManager = nullptr;
}

void LoopingSfx::OnEnable() {
    if (_shouldPlay && _activeClip) RequestPlayback();
}
void LoopingSfx::OnDisable() { StopWaiting(); }
void LoopingSfx::OnDestroy() {
    StopWaiting();
    // Released through the ownership check, or a stale id would silence the slot's new owner.
    if (const Ref<AudioManager> manager = ManagerOfSlot()) manager->ReleaseLoop(_slotId);
}

}  // namespace flumeway
