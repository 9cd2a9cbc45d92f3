// What air items do to the racer that flies through them.
#pragma once

#include <memory>
#include <vector>

namespace flumeway {

class CharController;
class CharRigidController;
struct SkyAirEffectPlan;

class ISkyAirEffect {
public:
    virtual ~ISkyAirEffect() = default;
    virtual void Apply(CharRigidController& body, CharController& racer) = 0;
};

class FlightSpeedAirEffect final : public ISkyAirEffect {
public:
    FlightSpeedAirEffect(float multiplier, float seconds) : multiplier(multiplier), seconds(seconds) {}
    void Apply(CharRigidController& body,
               CharController& racer) override;  // a shield keeps the player from being slowed

private:
    float multiplier, seconds;
};

class SpinAirEffect final : public ISkyAirEffect {
public:
    void Apply(CharRigidController& body, CharController& racer) override;
};

struct SkyAirEffects {
    static std::vector<std::unique_ptr<ISkyAirEffect>> Create(const std::vector<SkyAirEffectPlan>& plans);
};

}  // namespace flumeway
