// What one load of a world waits for, and what may come later.
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct WorldLoadTasks {
    engine::Task<> requiredTask, skyboxTask;
    engine::Task<> WaitForRequiredAsync() const { return requiredTask; }
};

}  // namespace flumeway
