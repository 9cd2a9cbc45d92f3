#include "engine/sound/SoundTakes.h"

#include "engine/core/Time.h"

namespace engine {

void SoundTakes::Add(std::vector<Buffer> buffers, bool isClimbing) {
    const std::lock_guard lock(access);
    const Buffer first = buffers.front();
    all[first] = {std::move(buffers), isClimbing};
}

std::vector<SoundTakes::Buffer> SoundTakes::Remove(Buffer first) {
    const std::lock_guard lock(access);
    const auto found = all.find(first);
    if (found == all.end()) return {first};
    std::vector<Buffer> buffers = std::move(found->second.buffers);
    all.erase(found);
    return buffers;
}

void SoundTakes::Clear() {
    const std::lock_guard lock(access);
    all.clear();
}

SoundTakes::Buffer SoundTakes::Next(Buffer first) {
    constexpr double LongestGap = 0.4;  // seconds within a row
    const std::lock_guard lock(access);
    const auto found = all.find(first);
    if (found == all.end()) return first;
    Sound& sound = found->second;
    const size_t count = sound.buffers.size();
    const double now = Time::UnscaledNow();
    if (!sound.isClimbing) sound.last = (sound.last + 1 + chance() % (count - 1)) % count;
    else if (now - sound.lastStart > LongestGap) sound.last = 0;
    else if (++sound.last == count) sound.last = count / 2;  // a long row goes on in the upper half
    sound.lastStart = now;
    return sound.buffers[sound.last];
}

}  // namespace engine
