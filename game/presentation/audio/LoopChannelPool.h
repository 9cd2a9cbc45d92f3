// Eight looping sources, lent to whatever needs a sound that goes on. A slot belongs to its owner until that releases
// it or is destroyed; when all are taken the one lent longest ago changes hands, and its former owner is not told: ask
// IsOwnedBy before touching a slot. Game objects use LoopingSfx, which does.
#pragma once

#include "engine/sound/AudioSource.h"

#include <array>

namespace flumeway {

// Which of the mixer's groups a sound belongs to. To mute the ambience is to mute the effects.
enum class EAudioBus { Music = 0, Sfx = 1, Ambient = 2 };
ENUM_NAMES(EAudioBus, Music, Sfx, Ambient)

class LoopChannelPool {
public:
    static constexpr int LOOP_SLOT_COUNT = 8, INVALID_SLOT = -1;
    using Sources = std::vector<engine::Ref<engine::AudioSource>>;
    using Owner = engine::Ref<engine::Component>;

    // Throws std::invalid_argument for anything but eight sources.
    LoopChannelPool(const Sources& sources, engine::Ref<engine::AudioGroup> effects,
                    engine::Ref<engine::AudioGroup> ambience);

    int Capacity() const { return int(slots.size()); }
    int Acquire(const Owner& owner, EAudioBus bus);  // the same one again for the same owner
    void Release(int slotId);

    // All of them do nothing, and say no, for an invalid slot.
    void Play(int slotId, const engine::Ref<engine::AudioClip>& clip, float volume, float pitch);
    void SetVolume(int slotId, float volume);  // 0 to 1
    void SetPitch(int slotId, float pitch);
    void Stop(int slotId);
    bool IsPlaying(int slotId) const;
    bool IsOwnedBy(int slotId, const Owner& owner) const;
    void ResumeIfNeeded(int slotId);  // what should sound and does not

    void StopAll();    // owners keep their slots
    void ResumeAll();  // for owners that are active

private:
    struct Slot {
        engine::Ref<engine::AudioSource> source;
        Owner owner;
        EAudioBus bus = EAudioBus::Sfx;
        float targetVolume = 0;
        engine::Ref<engine::AudioClip> activeClip;
        float activePitch = 0;
        bool shouldPlay = false;
        int64_t acquireTick = 0;  // rises with each lending; 0: released
    };
    Slot* Find(int slotId);
    const Slot* Find(int slotId) const { return const_cast<LoopChannelPool*>(this)->Find(slotId); }
    void Route(Slot& slot, EAudioBus bus) const;
    void Start(Slot& slot) const;
    void ReportSteal(int stolen, const Owner& requestor, EAudioBus bus) const;

    std::array<Slot, LOOP_SLOT_COUNT> slots;
    engine::Ref<engine::AudioGroup> effects, ambience;
    int64_t acquireCounter = 0;
};

}  // namespace flumeway
