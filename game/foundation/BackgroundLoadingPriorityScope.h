// Hurries the loads in the background while it lives. Scopes do not nest: the first to end brings the normal pace back.
#pragma once

#include "engine/data/BackgroundLoading.h"

namespace flumeway {

class BackgroundLoadingPriorityScope {
public:
    explicit BackgroundLoadingPriorityScope(engine::LoadingPriority priority) {
        engine::BackgroundLoading::SetPriority(priority);
    }
    ~BackgroundLoadingPriorityScope() { engine::BackgroundLoading::SetPriority(_defaultPriority); }
    BackgroundLoadingPriorityScope(const BackgroundLoadingPriorityScope&) = delete;
    BackgroundLoadingPriorityScope& operator=(const BackgroundLoadingPriorityScope&) = delete;

private:
    static constexpr engine::LoadingPriority _defaultPriority = engine::LoadingPriority::Normal;
};

}  // namespace flumeway
