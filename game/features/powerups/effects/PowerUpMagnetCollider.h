// What a magnet is made of: a volume around the player, and a part of each pickup that flies it there.
#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace engine {
class Collider;
}  // namespace engine

namespace flumeway {

enum class MagneticPickupType { Coin = 0, Gem = 1, ChestKey = 2 };

// Beside a trigger. It asks once a race step what is inside, and pulls each pickup once as it enters.
class PowerUpMagnetCollider : public engine::Component {
    COMPONENT_TYPE(PowerUpMagnetCollider, engine::Component)

public:
    bool CoinsOnly = false;
    engine::Event<engine::Ref<engine::SceneObject>> triggerEntered;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void CheckInRaceWorld();
    void PickupEntered(engine::SceneObject& pickup);

    std::vector<engine::Ref<engine::Collider>> _dotsInside;    // at the last step
    std::vector<engine::Ref<engine::Collider>> _dotsOverlaps;  // keeps its memory
};

// Beside the trigger of a coin, gem or key. Disabled but while it flies: a track has hundreds. It flies in the race's
// steps, because what it brings may charge the shark.
class PowerUpMagnetFollower : public engine::Component {
    COMPONENT_TYPE(PowerUpMagnetFollower, engine::Component)

public:
    engine::Ref<engine::SceneObject> trailPrefab;
    float followingSpeed = 6;                 // share of the way per second
    float followingMaxDuration = 1;           // seconds; then it counts wherever it is
    float followingMinDistanceThreshold = 3;  // metres

    void StartFollowing(engine::Ref<engine::SceneObject> player, MagneticPickupType type);
    void StopFollowing() { SetEnabled(false); }

protected:
    void OnPhysicsStep() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    bool WasTaken() const;  // the rider touched it on the way
    void ForceCollect();

    engine::Ref<engine::SceneObject> playerTransform;
    engine::Ref<engine::SceneObject> trailObject;
    MagneticPickupType pickUpType{};
    float followingTimer = 0;
};

}  // namespace flumeway
