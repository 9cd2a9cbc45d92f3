/*
 * Keeps one loading priority for the whole program and turns it into a time budget: 4 ms a frame
 * at High, 3 ms otherwise.
 */
#include "engine/data/BackgroundLoading.h"

#include "engine/core/Static.h"

namespace engine {

static Static<LoadingPriority> loadingPriority{LoadingPriority::Normal};

LoadingPriority BackgroundLoading::Priority() { return *loadingPriority; }
void BackgroundLoading::SetPriority(LoadingPriority priority) { loadingPriority = priority; }
double BackgroundLoading::SecondsPerFrame() { return Priority() == LoadingPriority::High ? 0.004 : 0.003; }

}  // namespace engine
