// Good news needs room: while a reveal, a new rank or a fanfare is heard, the music steps back.
#pragma once

#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioGroup.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class MusicDucking : public SingletonMB<MusicDucking> {
    COMPONENT_TYPE(MusicDucking, SingletonMB<MusicDucking>)

public:
    static void NoteEffect(const engine::Ref<engine::AudioClip>& clip);  // it begins to play

protected:
    void OnFrame() override;
    void OnDisable() override;

private:
    std::vector<engine::Ref<engine::AudioClip>> news;
    engine::Ref<engine::AudioGroup> group;  // above the music's own, which the player's switch turns off
    float decibels = -6;
    float secondsDown = 0.1f, secondsUp = 0.6f;

    double newsEnd = 0;  // in unscaled time
    float depth = 0;     // 1: fully down
};

}  // namespace flumeway
