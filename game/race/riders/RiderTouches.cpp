#include "game/race/riders/RiderTouches.h"

#include "engine/space/Collider.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/AirRingController.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/CollectableTypes.h"
#include "game/race/track/DecoElementComponent.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

using Touch = RiderTouches::Touch;

enum class Kind { Thing, Pickup, InTheWay, Rider };

struct Row {
    std::string_view tag;
    Kind kind;
    void (*feel)(const Touch&);
};

void TakePowerUp(const Touch& touch) {
    const Ref<ICollectable> pickup =
        touch.playerRider && !touch.isGhostOrWave ? touch.thing.FindAbove<ICollectable>() : nullptr;
    if (!pickup) return;
    pickup->Collect();
    touch.rider.PowerUpTriggered({});
}

void TakeChestKey(const Touch& touch) {
    const Ref<ICollectable> key = touch.thing.FindBelow<ICollectable>(true);
    if (touch.playerRider && key) touch.playerRider->ChestKeyTrackTriggered(key);
}

void HitObstacle(const Touch& touch) {
    if (touch.playerRider) EventBus::OnWallHit.Raise();
    if (!touch.playerRider || !touch.isGhostOrWave) touch.rider.ObstacleTriggered(&touch.object);
}

void HitJetStream(const Touch& touch) {
    if (touch.isGhostOrWave || (touch.playerRider && touch.player.IsJustRevived())) return;
    EventBus::OnHitSprinkler.Raise();
    if (touch.playerRider) EventBus::OnPlayerHitSprinkler.Raise();
    touch.rider.JetStreamTriggered();
}

void SetOffDecoration(const Touch& touch) {
    Ref<DecoElementComponent> decoration = touch.thing.FindAbove<DecoElementComponent>();
    if (!decoration) decoration = touch.thing.FindBelow<DecoElementComponent>(true);
    if (decoration) decoration->NotifyCharacterCollision(&touch.body);
}

constexpr Row Rows[] = {
    {"powerup", Kind::Pickup, TakePowerUp},
    {"gem", Kind::Pickup,
     [](const Touch& touch) {
         if (touch.playerRider) touch.playerRider->GemTriggered(touch.thing.FindAbove<ICollectable>());
     }},
    {"chestKey", Kind::Pickup, TakeChestKey},
    {"coin", Kind::Pickup,
     [](const Touch& touch) { touch.rider.CoinTriggered(touch.thing.GetComponent<ICollectable>()); }},
    {"character", Kind::Rider,
     [](const Touch& touch) {
         if (!touch.isGhostOrWave) touch.body.MeetRacer(touch.object);
     }},
    {"booster", Kind::Thing,
     [](const Touch& touch) {
         if (!touch.player.isOnWave) touch.rider.BoosterTriggered(touch.thing.FindAbove<BoosterController>());
     }},
    {"obstacle", Kind::InTheWay, HitObstacle},
    {"pendulum", Kind::InTheWay, [](const Touch& touch) { touch.rider.PendulumTriggered(touch.object); }},
    {"jetstream", Kind::InTheWay, HitJetStream},
    {"roof", Kind::Thing, [](const Touch& touch) { touch.rider.RoofTriggered(); }},
    {"gameOver", Kind::Thing, [](const Touch& touch) { touch.body.GameOver(true); }},
    {"gameOverObject", Kind::Thing, [](const Touch& touch) { touch.body.GameOver(false); }},
    {"poolWater", Kind::Thing, [](const Touch& touch) { touch.rider.PoolWaterEntered(); }},
    {"poolCollectable", Kind::Thing,
     [](const Touch& touch) {
         if (touch.playerRider) touch.player.PoolCollectableHit();
     }},
    {"airRing", Kind::Thing,
     [](const Touch& touch) {
         if (const Ref<AirRingController> ring = touch.thing.GetComponent<AirRingController>())
             touch.body.StartAirBoost(touch.object.Forward() + Vector3{0, ring->boostAmount, 0});
     }},
    {"keyCollectable", Kind::Thing,
     [](const Touch& touch) {
         if (touch.playerRider) touch.player.KeyCollectableTriggered(touch.object);
     }},
    {"WallAvoid", Kind::Thing,
     [](const Touch& touch) {
         if (touch.playerRider) EventBus::OnWallAvoid.Raise();
     }},
    {"poolFireworks", Kind::Thing, SetOffDecoration},
    {"waterSplash", Kind::Thing, SetOffDecoration},
    {"poolConfetti", Kind::Thing, SetOffDecoration},
};

const Row* RowOf(std::string_view tag) {
    const auto row = std::ranges::find(Rows, tag, &Row::tag);
    return row != std::end(Rows) ? row : nullptr;
}

}  // namespace

bool RiderTouches::IsFelt(std::string_view tag) {
    const Row* const row = RowOf(tag);
    return row && row->kind != Kind::Rider;
}

bool RiderTouches::IsInTheWay(std::string_view tag) {
    const Row* const row = RowOf(tag);
    return row && row->kind == Kind::InTheWay;
}

void RiderTouches::Feel(const Touch& touch) {
    const Row* const row = RowOf(touch.object.Tag());
    if (!row) return;
    // In the air a racer's box and its sphere may meet a pickup in the same step; the first has taken it.
    if (row->kind == Kind::Pickup && !touch.thing.IsEnabled()) return;
    row->feel(touch);
}

}  // namespace flumeway
