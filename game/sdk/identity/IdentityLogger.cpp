#include "game/sdk/identity/IdentityLogger.h"

#include <thread>

namespace flumeway {

namespace {

std::atomic<std::thread::id> _mainThreadId;  // outlives restarts

LogContext& IdentityContext() {
    static LogContext context("IdentityLogger");  // outlives restarts
    return context;
}

}  // namespace

LogCategory& IdentityLogger::Auth() { return IdentityContext().GetOrCreateCategory("Auth"); }
LogCategory& IdentityLogger::StickyId() { return IdentityContext().GetOrCreateCategory("StickyId"); }

void UnityMainThread::Capture() { _mainThreadId = std::this_thread::get_id(); }
bool UnityMainThread::IsCurrent() {
    const std::thread::id main = _mainThreadId;
    return main == std::thread::id() || main == std::this_thread::get_id();
}

}  // namespace flumeway
