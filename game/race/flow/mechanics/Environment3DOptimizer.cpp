/*
 * Combines the objects of slides, water and islands through the batcher once they are in place.
 * The start of the countdown triggers the slides and their water, and each added environment
 * triggers its own island. Both handlers first ask whether batching is enabled, then pass their
 * groups through Batch, which drops those that can't be combined.
 */
#include "game/race/flow/mechanics/Environment3DOptimizer.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

FIELDS(Environment3DOptimizer, _batcher)

void Environment3DOptimizer::OnCreate() {
    SingletonMB::OnCreate();
    // A duplicate must leave before it subscribes, or each event would be handled twice.
    if (IsDuplicateInstance()) return;
    EventBus::OnCountDownStart.Add(this, &Environment3DOptimizer::CountDownStarted);
    EventBus::EnvironmentAdded.Add(this, &Environment3DOptimizer::EnvironmentAdded);
}

bool Environment3DOptimizer::IsRemoteConfigEnabled() {
    const auto& performance = FeatureManager::Configuration().PerformanceConfig;
    // A missing performance record counts as switched off.
    return performance && performance.Config().IsRuntimeBatchingEnabled;
}

void Environment3DOptimizer::CountDownStarted() {
    if (IsEnabled()) BatchSlides();
}
void Environment3DOptimizer::EnvironmentAdded(bool isStart) {
    if (IsEnabled()) BatchEnv(isStart);
}

// Groups that are missing, empty or without a parent are skipped, as the parent is dereferenced
// for the batcher.
void Environment3DOptimizer::Batch(const Ref<BatchingParent>& group) const {
    if (group && group->Parent() && !group->Objects().empty())
        _batcher->CombineObjects(&group->Objects(), *group->Parent());
}

void Environment3DOptimizer::BatchSlides() const {
    const Ref<LevelManager> levels = LevelManager::Registered();
    const Ref<SceneManager> track = levels ? levels->DefaultLevelGenerator : nullptr;
    // Slides are left alone while the LevelGeneration feature is on, and also when no track or no
    // slide batch exists yet.
    if (FeatureManager::Configuration().LevelGeneration || !track || !track->SlideBatch) return;
    Batch(track->SlideBatch->SlidesBatch);
    Batch(track->SlideBatch->WaterBatch);
}

void Environment3DOptimizer::BatchEnv(bool isStart) const {
    const Ref<WorldManager> worlds = WorldManager::Registered();
    if (!worlds || !worlds->environment) return;
    // Only the island that the event speaks of is batched; the other one waits for its own event.
    const Ref<EnvironmentController> island =
        isStart ? worlds->environment->StartEnvironment : worlds->environment->FinishEnvironment;
    if (!island) return;
    for (const Ref<BatchingParent>& group : island->Batches()) Batch(group);
}

// Unlike the event handlers, this doesn't ask IsEnabled, so that decision rests with the caller.
void Environment3DOptimizer::BatchAll() const {
    BatchSlides();
    BatchEnv(true);
    BatchEnv(false);
}

}  // namespace flumeway
