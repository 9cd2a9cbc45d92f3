#include "game/sdk/TolvexAds.h"

#include "engine/core/Static.h"

namespace flumeway {

namespace {

engine::Static<HandledAction<bool>> rewardedVideoLoaded(HandledAction<bool>("TolvexAds"));

}  // namespace

HandledAction<bool>& TolvexAds::RewardedVideoLoaded() { return *rewardedVideoLoaded; }

void TolvexAds::SetManager(std::unique_ptr<IAdsManager> next) {
    manager = std::move(next);
    if (!manager) return;
    for (const auto& call : std::exchange(earlyCalls, {})) call(*manager);
}

void TolvexAds::WithManager(std::function<void(IAdsManager&)> call) {
    if (manager) call(*manager);
    else earlyCalls.push_back(std::move(call));
}

}  // namespace flumeway
