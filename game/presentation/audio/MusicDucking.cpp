/*
 * Lowers a mixer group while listed clips are heard: NoteEffect extends an end time, and OnFrame
 * moves the depth towards it or back.
 */
#include "game/presentation/audio/MusicDucking.h"

#include "engine/core/Time.h"
#include "game/presentation/audio/AudioManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(MusicDucking, news, group, decibels, secondsDown, secondsUp)

void MusicDucking::NoteEffect(const Ref<AudioClip>& clip) {
    const Ref<MusicDucking> self = Registered();
    const Ref<AudioManager> audio = AudioManager::Registered();
    if (!self || !clip || !audio || audio->IsSfxMuted() || std::ranges::find(self->news, clip) == self->news.end())
        return;
    // A 3 second clip at 10 ends at 13; a 1 second clip at 11 would end at 12, so 13 stays.
    self->newsEnd = Max(self->newsEnd, Time::UnscaledNow() + clip->Length());
}

void MusicDucking::OnFrame() {
    const bool isNews = Time::UnscaledNow() < newsEnd;
    const float step = Time::UnscaledDelta() / (isNews ? secondsDown : secondsUp);
    // Depth moves by a share of the full way, so a change of direction midway continues without a
    // jump.
    depth = Clamp01(depth + (isNews ? step : -step));
    if (group) group->decibels = decibels * depth;
}

void MusicDucking::OnDisable() {
    if (group) group->decibels = 0;
}

}  // namespace flumeway
