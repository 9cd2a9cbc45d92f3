/*
 * Runs callbacks on the main thread by comparing the caller's thread with the stored one and
 * posting the action where they differ.
 */
#include "game/sdk/core/UnityThreadExecutor.h"

#include "engine/async/Task.h"
#include "engine/core/Exceptions.h"
#include "engine/core/Log.h"

#include <atomic>
#include <thread>

namespace flumeway {

namespace {

std::atomic<std::thread::id> mainThread;  // outlives restarts

}  // namespace

void UnityThreadExecutor::Initialize() { mainThread = std::this_thread::get_id(); }

void UnityThreadExecutor::Execute(std::function<void()> action) {
    if (!action) return;
    // Run directly, an action throws to its caller; only queued ones are caught below. Before
    // Initialize the stored id matches no running thread, so everything is queued.
    if (std::this_thread::get_id() == mainThread) return action();
    engine::PostToMainThread([action = std::move(action)] {
        try {
            action();
        } catch (...) {
            engine::Log::Error("[UnityThreadExecutor] Exception during queued event execution: {0}",
                               engine::TextOf(std::current_exception()));
        }
    });
}

}  // namespace flumeway
