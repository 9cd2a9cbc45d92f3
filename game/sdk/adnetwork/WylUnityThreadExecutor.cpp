#include "game/sdk/adnetwork/WylUnityThreadExecutor.h"

#include "engine/core/Exceptions.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/scene/Scene.h"

#include <atomic>
#include <thread>

namespace flumeway {

using namespace engine;

FIELDS(WylUnityThreadExecutor)

namespace {

struct Executing {
    Ref<WylUnityThreadExecutor> _instance;
    std::mutex lock;
    std::vector<WylUnityThreadExecutor::Action> _eventQueue;
    std::atomic<bool> _isQueueEmpty = true;
    std::atomic<std::thread::id> _mainThreadID;
};
Static<Executing> executing;

}  // namespace

void WylUnityThreadExecutor::InitializeIfNeeded() {
    if (!executing->_instance)
        executing->_instance = &SceneObject::Create(ExecutorName).AddComponent<WylUnityThreadExecutor>();
}

void WylUnityThreadExecutor::OnCreate() {
    executing->_mainThreadID = std::this_thread::get_id();
    Scenes::KeepAcrossLoads(Owner());
}
void WylUnityThreadExecutor::OnDisable() { executing->_instance = nullptr; }

bool WylUnityThreadExecutor::IsMainThread() { return executing->_mainThreadID == std::this_thread::get_id(); }

void WylUnityThreadExecutor::Execute(Action action) {
    if (IsMainThread()) SafeInvoke(action);
    else ExecuteOnUpdate(std::move(action));
}

void WylUnityThreadExecutor::ExecuteOnUpdate(Action action) {
    if (!action) return;
    const std::lock_guard guard(executing->lock);
    executing->_eventQueue.push_back(std::move(action));
    executing->_isQueueEmpty = false;
}

void WylUnityThreadExecutor::OnFrame() {
    if (executing->_isQueueEmpty) return;
    std::vector<Action> actions;
    {
        const std::lock_guard guard(executing->lock);
        actions.swap(executing->_eventQueue);
        executing->_isQueueEmpty = true;
    }
    for (const Action& action : actions) SafeInvoke(action);
}

void WylUnityThreadExecutor::SafeInvoke(const Action& action) {
    try {
        if (action) action();
    } catch (...) {
        Log::Error("[{0}] Exception during event execution: {1}", ExecutorName, TextOf(std::current_exception()));
    }
}

}  // namespace flumeway
