// The one press that counts on a result. A press that went to a video holds the others back only until the video is up:
// should it be gone without ever answering, they lead on all the same.
#pragma once

#include <utility>

namespace flumeway {

class ResultPress {
public:
    void Reset() { state = State::Free; }
    bool Take() { return std::exchange(state, State::Taken) != State::Taken; }  // false: another one came first
    bool TakeForVideo() { return state == State::Free && Take(); }
    void StartVideo() { state = State::Video; }
    // False: the player has gone on meanwhile. A video that was not watched to its end gives the press back.
    bool EndVideo(bool isWatched) {
        if (state != State::Video) return false;
        state = isWatched ? State::Taken : State::Free;
        return true;
    }

private:
    enum class State { Free, Taken, Video } state = State::Free;
};

}  // namespace flumeway
