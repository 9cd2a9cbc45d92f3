/*
 * Pulls coins, gems and chest keys to the rider. On each race step the collider compares what
 * overlaps its trigger with the step before, and starts the PowerUpMagnetFollower of each matching
 * newcomer. The follower then moves its pickup in physics steps and hands it to the rider's method
 * for that kind.
 */
#include "game/features/powerups/effects/PowerUpMagnetCollider.h"

#include "engine/core/Time.h"
#include "engine/space/Collider.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CollectableTypes.h"
#include "game/race/track/PickupFeedback.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpMagnetCollider, CoinsOnly)
FIELDS(PowerUpMagnetFollower, trailPrefab, followingSpeed, followingMaxDuration, followingMinDistanceThreshold)

void PowerUpMagnetCollider::OnEnable() {
    Listen(RaceDeterminism::StepStarted(), &PowerUpMagnetCollider::CheckInRaceWorld);
}

// Forgotten here, pickups that are still inside at the next enabling count as entering again.
void PowerUpMagnetCollider::OnDisable() { _dotsInside.clear(); }

void PowerUpMagnetCollider::CheckInRaceWorld() {
    const Ref<Collider> trigger = GetComponent<Collider>();
    if (!trigger->IsEnabled()) return;
    Owner().SetRotation(PlayerController::Rider()->charRigidContainer->Rotation());  // the figure leans in frames
    RacePhysics::OverlapCollider(*trigger, RacePhysics::LayersCollidingWith(Owner().Layer()), TriggerRule::Collide,
                                 _dotsOverlaps);
    // If A and B were inside and B and C overlap now, only C enters. After the swap B and C are
    // the ones inside, and A would count as new if it came back.
    for (const Ref<Collider>& collider : _dotsOverlaps)
        if (collider && std::ranges::find(_dotsInside, collider) == _dotsInside.end()) PickupEntered(collider->Owner());
    std::swap(_dotsInside, _dotsOverlaps);
}

void PowerUpMagnetCollider::PickupEntered(SceneObject& pickup) {
    const bool isCoin = pickup.HasTag("coin");
    const bool isGem = pickup.HasTag("gem");
    // Coins always pass; gems and chest keys only without CoinsOnly.
    if (!isCoin && (CoinsOnly || (!isGem && !pickup.HasTag("chestKey")))) return;
    triggerEntered.Raise(&pickup);
    if (const Ref<PowerUpMagnetFollower> follower = pickup.GetComponent<PowerUpMagnetFollower>())
        follower->StartFollowing(PlayerController::Rider()->CharVisualContainer, isCoin ? MagneticPickupType::Coin
                                                                                 : isGem
                                                                                     ? MagneticPickupType::Gem
                                                                                     : MagneticPickupType::ChestKey);
}

void PowerUpMagnetFollower::StartFollowing(Ref<SceneObject> player, MagneticPickupType type) {
    playerTransform = player;
    pickUpType = type;
    followingTimer = 0;
    // The trail is copied on the first flight and kept for later ones, as the pickup is pooled.
    if (!trailObject && trailPrefab) trailObject = &Copy(*trailPrefab, &Owner());
    if (trailObject) trailObject->SetActive(true);
    PickupFeedback::SetFlying(Owner(), true);
    SetEnabled(true);
}

// Also when the pickup goes back to its pool.
void PowerUpMagnetFollower::OnDisable() {
    playerTransform = nullptr;
    if (trailObject) trailObject->SetActive(false);
    PickupFeedback::SetFlying(Owner(), false);
}

// A disabled collider is the sign that the pickup was taken.
bool PowerUpMagnetFollower::WasTaken() const { return !GetComponent<Collider>()->IsEnabled(); }

// What was taken leaps to the rider: its trail would be a beam across the picture.
void PowerUpMagnetFollower::OnLateFrame() {
    if (trailObject && WasTaken()) trailObject->SetActive(false);
}

void PowerUpMagnetFollower::OnPhysicsStep() {
    if (!playerTransform || WasTaken()) return StopFollowing();
    // Each step covers a share of the remaining gap: with a step of 0.02 and a speed of 10 that is
    // a fifth, so 5 becomes 4 and then 3.2. It never quite arrives, hence the threshold below.
    Owner().SetPosition(Lerp(Owner().Position(), playerTransform->Position(), Time::FixedStep() * followingSpeed));
    followingTimer += Time::FixedStep();
    // Coming close or running out of time both end in collection, so a rider who outruns the
    // pickup still gets it.
    if (Distance(Owner().Position(), playerTransform->Position()) >= followingMinDistanceThreshold &&
        followingTimer <= followingMaxDuration)
        return;
    StopFollowing();
    ForceCollect();
}

// The collectable is looked for above the follower first, then below it. If there is none, nothing
// is collected.
void PowerUpMagnetFollower::ForceCollect() {
    const Ref<ICollectable> pickup =
        FindAbove<ICollectable>() ? FindAbove<ICollectable>() : FindBelow<ICollectable>(true);
    auto& rider = dynamic_cast<PlayerCharController&>(*PlayerController::Rider());
    if (!pickup) return;
    if (pickUpType == MagneticPickupType::ChestKey) return rider.ChestKeyTrackTriggered(pickup);
    if (pickUpType == MagneticPickupType::Gem) return rider.GemTriggered(pickup);
    rider.CoinTriggered(pickup);
}

}  // namespace flumeway
