// The identity package's log, and its test for the main thread.
#pragma once

#include "game/sdk/core/LogContext.h"

namespace flumeway {

struct IdentityLogger {
    static LogCategory& Auth();
    static LogCategory& StickyId();
};

struct UnityMainThread {
    static void Capture();
    static bool IsCurrent();  // true everywhere before Capture
};

}  // namespace flumeway
