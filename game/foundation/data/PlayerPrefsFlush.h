// Bursts of writes become at most one save in five seconds; pausing and quitting always save.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

struct PlayerPrefsFlush {
    static constexpr int FLUSH_DEBOUNCE_SECONDS = 5;

    static void RequestFlush();  // now when the last save is old enough, else once it is
    static void FlushNow();
    static void FlushToDisk();  // and waits: the process may end right after
    static bool HasFlushedThisFrame();
    static int64_t GetNowTimestamp();  // whole seconds of the game's local clock
    // Whether a save may follow one at `last`. A clock that was set back counts as due: it must not stop the saving.
    static bool IsDue(int64_t last);
};

// In the first scene, then kept.
class PlayerPrefsFlushLifecycle : public engine::Component {
    COMPONENT_TYPE(PlayerPrefsFlushLifecycle, engine::Component)

protected:
    void OnCreate() override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;
};

}  // namespace flumeway
