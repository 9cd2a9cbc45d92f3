/*
 * Lends a fixed set of looping audio sources to components and keeps for each slot what it should
 * sound like. Acquire picks the slot and routes it to a mixer group; Play, SetVolume and SetPitch
 * then write to the slot's record as well as to the source, so that Start can rebuild the sound
 * from the record alone. An owner has to acquire before it plays, and has to check its ownership
 * later, because a full pool takes a slot away from the holder with the lowest tick.
 */
#include "game/presentation/audio/LoopChannelPool.h"

#include "game/sdk/TolvexBrume.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

LoopChannelPool::LoopChannelPool(const Sources& sources, Ref<AudioGroup> effects, Ref<AudioGroup> ambience)
    : effects(effects), ambience(ambience) {
    // The slots are a fixed array but the sources come in a vector, so a wrong count is refused
    // before the loop below indexes both with the same i.
    if (sources.size() != slots.size())
        throw std::invalid_argument(
            Format("LoopChannelPool requires exactly {0} AudioSources; got {1}", slots.size(), sources.size()));
    for (size_t i = 0; i < slots.size(); ++i) {
        if (!sources[i]) throw std::invalid_argument(Format("LoopChannelPool sources[{0}] is null", i));
        AudioSource& source = *sources[i];
        source.SetLooping(true);
        source.SetPlayOnEnable(false);
        source.SetMuted(false);
        if (effects) source.SetGroup(effects);
        slots[i].source = &source;
    }
}

// The one bounds check for slot ids: callers get null for INVALID_SLOT, for an id past the end and
// for a slot without a source, and can use the source unchecked otherwise.
LoopChannelPool::Slot* LoopChannelPool::Find(int slotId) {
    const bool isValid = slotId >= 0 && slotId < Capacity() && slots[size_t(slotId)].source;
    return isValid ? &slots[size_t(slotId)] : nullptr;
}

int LoopChannelPool::Acquire(const Owner& owner, EAudioBus bus) {
    if (!owner) return INVALID_SLOT;
    const auto heldBy = [&](const Owner& wanted) {
        return std::find_if(slots.begin(), slots.end(), [&](const Slot& slot) { return slot.owner == wanted; });
    };
    // An owner that already holds a slot gets it back with its tick unchanged, so acquiring again
    // does not protect it from being taken.
    auto slot = heldBy(owner);
    if (slot == slots.end()) {
        slot = heldBy(nullptr);  // released, or its owner is gone
        if (slot == slots.end()) {
            // With ticks 4 to 11 in the eight slots, the one with 4 is taken and its new holder
            // gets 12.
            slot = std::min_element(slots.begin(), slots.end(),
                                    [](const Slot& a, const Slot& b) { return a.acquireTick < b.acquireTick; });
            // Reported before Release, while the slot still names the owner that loses it.
            ReportSteal(int(slot - slots.begin()), owner, bus);
        }
        // Silences what the former owner left and clears shouldPlay, so its clip cannot be resumed
        // under the new owner. Release also sets the tick to 0, so the new tick has to be written
        // afterwards.
        Release(int(slot - slots.begin()));
        slot->acquireTick = ++acquireCounter;
        slot->owner = owner;
    }
    // Done for a slot already held too, since the owner may now ask for another bus.
    Route(*slot, bus);
    return int(slot - slots.begin());
}

void LoopChannelPool::Release(int slotId) {
    Slot* const slot = Find(slotId);
    if (!slot) return;
    Stop(slotId);
    slot->owner = nullptr;
    slot->acquireTick = 0;
}

void LoopChannelPool::Route(Slot& slot, EAudioBus bus) const {
    slot.bus = bus;
    if (slot.source) slot.source->SetGroup(bus == EAudioBus::Ambient ? ambience : effects);
}

void LoopChannelPool::Start(Slot& slot) const {
    if (!slot.activeClip) return;
    AudioSource& source = *slot.source;
    source.Stop();
    source.SetClip(slot.activeClip);
    source.SetLooping(true);
    source.SetPitch(slot.activePitch);
    source.SetVolume(slot.targetVolume);
    source.Play();
}

void LoopChannelPool::Play(int slotId, const Ref<AudioClip>& clip, float volume, float pitch) {
    Slot* const slot = Find(slotId);
    if (!slot || !clip) return;
    // The record is filled before Start, which reads nothing else. A null clip has returned by now
    // and leaves the current sound as it was.
    slot->targetVolume = Clamp01(volume);
    slot->activeClip = clip;
    slot->activePitch = pitch;
    slot->shouldPlay = true;
    Start(*slot);
}

void LoopChannelPool::SetVolume(int slotId, float volume) {
    Slot* const slot = Find(slotId);
    if (!slot) return;
    slot->targetVolume = Clamp01(volume);
    slot->source->SetVolume(slot->targetVolume);
}

void LoopChannelPool::SetPitch(int slotId, float pitch) {
    Slot* const slot = Find(slotId);
    if (!slot) return;
    slot->activePitch = pitch;
    slot->source->SetPitch(pitch);
}

void LoopChannelPool::Stop(int slotId) {
    Slot* const slot = Find(slotId);
    if (!slot) return;
    slot->source->Stop();
    slot->source->SetClip(nullptr);
    // Without clip and shouldPlay, ResumeIfNeeded leaves the slot silent until the next Play. The
    // owner stays, which is what sets this apart from Release.
    slot->activeClip = nullptr;
    slot->shouldPlay = false;
}

bool LoopChannelPool::IsPlaying(int slotId) const {
    const Slot* const slot = Find(slotId);
    return slot && slot->source->IsPlaying();
}

bool LoopChannelPool::IsOwnedBy(int slotId, const Owner& owner) const {
    const Slot* const slot = Find(slotId);
    return slot && owner && slot->owner == owner;
}

void LoopChannelPool::ResumeIfNeeded(int slotId) {
    Slot* const slot = Find(slotId);
    // shouldPlay is what was asked for, IsPlaying what the source does; a restart happens where
    // the two disagree.
    if (slot && slot->shouldPlay && !slot->source->IsPlaying()) Start(*slot);
}

void LoopChannelPool::StopAll() {
    for (int i = 0; i < Capacity(); ++i) Stop(i);
}

void LoopChannelPool::ResumeAll() {
    for (int i = 0; i < Capacity(); ++i) {
        const Owner& owner = slots[size_t(i)].owner;
        if (owner && owner->IsActiveAndEnabled()) ResumeIfNeeded(i);
    }
}

void LoopChannelPool::ReportSteal(int stolen, const Owner& requestor, EAudioBus bus) const {
    const auto nameOf = [](const Owner& owner, std::string_view otherwise) {
        return owner ? owner->GetType().name : otherwise;
    };
    std::string text =
        Format("[LoopChannelPool] Pool full ({0} slots), stealing slot {1}. Requestor={2} bus={3} | Slots:", Capacity(),
               stolen, nameOf(requestor, "null"), EnumName(bus));
    for (int i = 0; i < Capacity(); ++i) {
        const Slot& slot = slots[size_t(i)];
        text += Format(" [{0}={1},bus={2},playing={3},tick={4}]", i, nameOf(slot.owner, "free"), EnumName(slot.bus),
                       IsPlaying(i) ? "True" : "False", slot.acquireTick);
    }
    // The error is built to be logged and is not thrown, so Acquire goes on and hands over the
    // slot.
    TolvexBrume::LogException(std::logic_error(text));
}

}  // namespace flumeway
