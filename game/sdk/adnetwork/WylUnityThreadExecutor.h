// Brings the ad network's work onto the main thread, once a frame. While there is no executor, the work waits.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class WylUnityThreadExecutor : public engine::Component {
    COMPONENT_TYPE(WylUnityThreadExecutor, engine::Component)

public:
    using Action = std::function<void()>;
    static constexpr const char* ExecutorName = "WylUnityThreadExecutor";

    static void InitializeIfNeeded();
    static bool IsMainThread();                  // false before the first executor
    static void Execute(Action action);          // at once on the main thread
    static void ExecuteOnUpdate(Action action);  // always in a later pass

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    static void SafeInvoke(const Action& action);
};

}  // namespace flumeway
