#include "game/race/rivals/SimpleBehaviourTreeAIController.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/race/flow/EventBus.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/SmartBotController.h"

namespace flumeway {

FIELDS(BotAIController)
FIELDS(SimpleBehaviourTreeAIController, _fallbackLowDetailWaitTime)

namespace {

// Seconds; 0 where every bot decides in every step.
float LowDetailInterval() {
    if (!FeatureManager::HasConfiguration()) return 0;
    const PerformanceRemoteConfig& config = FeatureManager::Configuration().PerformanceConfig.Config();
    return config.IsOptimizedAIEnabled ? config.OptimizedAIUpdateIntervalInSeconds : 0;
}

}  // namespace

void SimpleBehaviourTreeAIController::OnCreate() {
    const float interval = LowDetailInterval();
    DotsLowDetailWaitTime = interval > 0 ? interval : _fallbackLowDetailWaitTime;
    EventBus::OnCountDownFinish.Add(this, &SimpleBehaviourTreeAIController::OnCountDownStart);
}

void SimpleBehaviourTreeAIController::Init(SmartBotController& controller) {
    _botController = &controller;
    DisableBehavior();
}

bool SimpleBehaviourTreeAIController::DotsUseHighDetail() const {
    if (!(LowDetailInterval() > 0) || !_botController) return true;
    const BotCharController& rider = *_botController->characterController;
    return rider.IsVisibleByGameCamera() || rider.IsNearPlayer();
}

}  // namespace flumeway
