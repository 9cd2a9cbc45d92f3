// The shock: while the player rides on the water, two sparks run out along the slide, and knock off every rival that
// is in the water between the player and a spark.
#pragma once

#include "game/features/powerups/effects/Powerup.h"

namespace engine {
class LineRenderer;
}  // namespace engine

namespace flumeway {

class ElectricPowerupController;
class PathFollower;
class RiderPowerUps;

class ElectricSpark : public engine::Component {
    COMPONENT_TYPE(ElectricSpark, engine::Component)

public:
    engine::Ref<PathFollower> pathFollower;          // on an object of its own
    engine::Ref<engine::LineRenderer> lineRenderer;  // shows its whole way

    void Set(bool isForward, CharController& rider, ElectricPowerupController& shock);
    void DisableSpark() { Destroy(&Owner()); }

protected:
    void OnDestroy() override;

private:
    void FollowerUpdate();

    engine::Ref<CharController> currentCharController;
    engine::Ref<ElectricPowerupController> source;
};

class ElectricPowerupController : public Powerup {
    COMPONENT_TYPE(ElectricPowerupController, Powerup)

public:
    struct SettingsClass {
        float affectArea = 10;              // along the track: a spark further from the rider strikes no more
        float electricSpeedMultiplier = 2;  // of the rider's own speed
        engine::Vector3 ElectrickLineOffset{0, -1.4f, 0};  // from the slide's axis
        engine::Ref<ElectricSpark> ElectricSparkPrefab;
        static const engine::FieldTable& Fields();
    };
    SettingsClass Settings;

    void Activate(CharController& owner) override;
    void DisablePowerUp() override;
    void Strike(CharController& bot);  // it crackles until the shock is over, whatever becomes of the spark

private:
    engine::Routine Run();

    engine::Ref<RiderPowerUps> rider;
    std::vector<engine::Ref<CharController>> shockedBots;
};

}  // namespace flumeway
