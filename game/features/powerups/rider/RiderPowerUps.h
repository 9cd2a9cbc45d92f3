// The rider's side of a power-up: it claims the one that was collected, counts it, waits for the right moment and has
// the manager start the effect. Death, the end of the race and the next power-up cancel what still waits.
#pragma once

#include "engine/async/Routine.h"
#include "engine/scene/Component.h"
#include "game/features/powerups/PowerUpType.h"

namespace flumeway {

class CharController;
class ElectricPowerupController;
class ElectricSpark;

// How often a rider used each type in this race, for the analytics.
class PowerupTracker {
public:
    void Reset() { _powerups = {}; }
    void AddCount(PowerUpType type, int count);
    int GetTotalCount() const;
    std::string ToString() const;  // "[0, 1, 0, 0, 0, 0, 0, 2]"

private:
    std::array<int, RealPowerUpTypes.size()> _powerups{};
};

class RiderPowerUps : public engine::Component {
    COMPONENT_TYPE(RiderPowerUps, engine::Component)

public:
    static constexpr float ROCKET_STAGGER_DELAY_SECONDS = 0.2f;

    engine::Ref<CharController> rider;
    PowerupTracker Tracker;

    void PowerUp(PowerUpType forcedType);  // nothing while another one runs
    void StartMagnetPowerUpAsync(bool immediate);
    void CancelPowerUpWork();

    // Sends sparks whenever the rider comes onto the water, until it is cancelled.
    void StartElectricPowerUp(ElectricPowerupController& shock);
    void CancelElectricPowerUpWork();

protected:
    void OnCreate() override;

private:
    engine::Routine RunPowerUpAsync(PowerUpType type);
    engine::Routine RunMagnetPowerUpAsync(bool immediate);
    engine::Routine PowerUpShieldAsync();
    engine::Routine PowerUpRocketAsync();
    engine::Routine RunElectricPowerUpAsync(engine::Ref<ElectricPowerupController> shock);
    void GiveUp();
    void DisableSparks();

    engine::RoutineHandle work;
    engine::RoutineHandle electricWork;
    PowerUpType unstarted = PowerUpType::None;  // claimed, while no effect has taken over
    std::array<engine::Ref<ElectricSpark>, 2> sparks;
};

}  // namespace flumeway
