/*
 * Follows the pickups of the planned routes. Register ties each one to its route and place, and
 * its collection comes back through a callback that drops the entry, informs the analytics and, at
 * the centre of a shape, draws in what is left of that route. Tick ends open routes as the rider
 * lands or flies past their landing, and EndOpenRoutes ends the remaining ones regardless of
 * position.
 */
#include "game/race/skyroutes/SkyRouteProgressTracker.h"

#include "game/presentation/audio/AudioManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SkyItemHoming.h"
#include "game/race/track/CollectableController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

using Collectable = Ref<CollectableController>;

Task<> Attract(Collectable collectable, float homeSpeed, CancelToken token) {
    if (!collectable) co_return;
    const Task<bool> chase = SkyItemHoming::ChaseAsync(&collectable->Owner(), homeSpeed, token);
    // The collectable is tested again after this wait, as it may have been destroyed or collected
    // in the meantime.
    const bool hasArrived = co_await chase;
    // On its way it may have met the rider, who then took it as any other coin.
    if (!hasArrived || !collectable || collectable->IsCollected()) co_return;
    // Has to be read before Collect, after which the collectable must not be touched.
    const bool isSkyRouteItem = collectable->isSkyRouteItem;
    collectable->Collect();  // it has arrived, and may be gone now
    PlayerController::Instance()->CoinCollect(1, isSkyRouteItem);
}

// Takes the list by value, so that the coroutine still owns it after each wait.
Task<> RunChain(std::vector<Collectable> collectables, float homeSpeed, CancelToken token) {
    constexpr float PER_ITEM_DELAY_SECONDS = 0.08f;
    for (const Collectable& collectable : collectables) {
        // Not awaited, so the chases overlap and only their starts are spaced: the fifth item sets
        // off 0.32 seconds after the first.
        Attract(collectable, homeSpeed, token);
        co_await RaceDeterminism::WaitSeconds(PER_ITEM_DELAY_SECONDS);
    }
}

}  // namespace

void SkyShapeChainCollect::Run(std::vector<Collectable> collectables, float homeSpeed, CancelToken token) {
    RunChain(std::move(collectables), homeSpeed, std::move(token));
}

void SkyRouteProgressTracker::Register(Collectable collectable, int routeIndex, int itemIndex) {
    // Registering a collectable again replaces its entry, so it has one route and place at a time.
    std::erase_if(_items, [&](const SkyItemRef& item) { return item.collectable == collectable; });
    _items.push_back({collectable, routeIndex, itemIndex});
    // The weak pointer keeps the callback from prolonging the tracker's life; once the tracker is
    // gone, the callback does nothing. This needs a tracker that is held by a shared pointer.
    collectable->onCollected = [self = weak_from_this()](Collectable collected) {
        if (const auto tracker = self.lock()) tracker->OnCollected(collected);
    };
}

void SkyRouteProgressTracker::OnCollected(Collectable collectable) {
    const auto found = std::ranges::find(_items, collectable, &SkyItemRef::collectable);
    // A collectable that is not listed, or no longer, is ignored, so one registration is counted
    // at most once.
    if (found == _items.end()) return;
    // Copied, because erasing the entry ends the iterator's validity and both calls below still
    // need the values. With the entry gone, the centre is also not among the items to draw in.
    const SkyItemRef item = *found;
    _items.erase(found);
    _analytics->OnItemCollected(item.routeIndex, item.itemIndex);
    TryChainCollectShape(item);
}

// The last item of a shape is its centre.
void SkyRouteProgressTracker::TryChainCollectShape(const SkyItemRef& centre) {
    const Ref<FlyingRouteRules> rules = FlyingRouteRules::Current();
    if (!rules || !rules->chainCollectOnCentre || centre.routeIndex >= _analytics->GetRouteCount()) return;
    const SkyRoute& route = _analytics->GetRoute(centre.routeIndex);
    // In a shape of 9 items only index 8 sets off the chain.
    if (!route.isShapeRoute || centre.itemIndex != int(route.items.size()) - 1) return;
    if (rules->GetChainCollectSuccessSfx())
        AudioManager::Instance()->PlayOneShotSFX(rules->GetChainCollectSuccessSfx());
    std::vector<Collectable> others;
    // Entries leave the list on collection, so only pickups not yet reported as collected are
    // drawn in.
    for (const SkyItemRef& item : _items)
        if (item.routeIndex == centre.routeIndex) others.push_back(item.collectable);
    if (!others.empty()) SkyShapeChainCollect::Run(std::move(others), rules->chainCollectHomeSpeed, _cancellationToken);
}

void SkyRouteProgressTracker::Tick(bool isAirborne, Vector3 playerPosition) {
    for (int i = 0; i < _analytics->GetRouteCount(); ++i) {
        if (!IsOpen(i)) continue;
        const SkyRoute& route = _analytics->GetRoute(i);
        // Positive once the rider is beyond the landing in the exit's direction: with a landing at
        // 100 along it, 101 has passed and 100 has not.
        const bool hasPassedLanding = Dot(playerPosition - route.landingPosition, route.exitForward) > 0;
        if (!isAirborne || hasPassedLanding) _analytics->OnRouteEnded(i);
    }
}

void SkyRouteProgressTracker::EndOpenRoutes() {
    for (int i = 0; i < _analytics->GetRouteCount(); ++i)
        if (IsOpen(i)) _analytics->OnRouteEnded(i);
}

bool SkyRouteProgressTracker::HasOpenRoutes() const {
    // Asks only whether a route has ended, not IsOpen as the loops above do. With no routes the
    // answer is false.
    for (int i = 0; i < _analytics->GetRouteCount(); ++i)
        if (!_analytics->IsRouteEnded(i)) return true;
    return false;
}

}  // namespace flumeway
