// The main thread's door for callbacks that come from elsewhere.
#pragma once

#include <functional>

namespace flumeway {

struct UnityThreadExecutor {
    static void Initialize();  // on the main thread, once
    // At once on the main thread; from any other in its next frame, in the order of asking. One that throws is logged.
    static void Execute(std::function<void()> action);
};

}  // namespace flumeway
