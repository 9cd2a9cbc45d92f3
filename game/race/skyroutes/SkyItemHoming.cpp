/*
 * Flies a pickup to the rider in race steps, moving it by speed times step time towards the
 * rider's current place. The chase ends on arrival, on cancellation, when the item or the rider is
 * gone, or at the time limit. ChaseAndDestroy starts it without waiting and removes the item
 * however it ended.
 */
#include "game/race/skyroutes/SkyItemHoming.h"

#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/track/PickupFeedback.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> ChaseThenDestroy(Ref<SceneObject> item, float homeSpeed, CancelToken token) {
    const Task<bool> chase = SkyItemHoming::ChaseAsync(item, homeSpeed, token);
    co_await chase;
    if (item) Destroy(item);
}

}  // namespace

bool SkyItemHoming::IsReady() { return bool(FlyingRouteRules::Current()); }

void SkyItemHoming::ChaseAndDestroy(SceneObject& item) {
    // Uses the current rules unchecked, so IsReady must hold before the call.
    ChaseThenDestroy(&item, FlyingRouteRules::Current()->chainCollectHomeSpeed, CancelToken::LifeOf(item));
}

Task<bool> SkyItemHoming::ChaseAsync(Ref<SceneObject> item, float homeSpeed, CancelToken token) {
    constexpr float ARRIVE_DISTANCE_METERS = 0.5f, MAX_CHASE_SECONDS = 1.5f;
    if (item) PickupFeedback::SetFlying(*item, true);
    for (float elapsed = 0; item && elapsed < MAX_CHASE_SECONDS; elapsed += RaceDeterminism::DeltaTime()) {
        const Ref<CharController> rider = PlayerController::Rider();
        // Without a rider there is nobody left to reach, and the chase counts as finished, not as
        // failed.
        if (!rider) co_return true;
        if (token.IsCancelled()) co_return false;
        const Vector3 place = rider->GetCurrentPosition();
        item->SetPosition(MoveTowards(item->Position(), place, homeSpeed * RaceDeterminism::DeltaTime()));
        if (Distance(item->Position(), place) <= ARRIVE_DISTANCE_METERS) co_return true;
        co_await RaceDeterminism::NextStep();
        // Checked right after the wait, so a cancelled chase cannot pass for a finished one when
        // the time runs out in the same step.
        if (token.IsCancelled()) co_return false;
    }
    // An item that still exists at the time limit counts as arrived, however far away it is.
    co_return bool(item);
}

}  // namespace flumeway
