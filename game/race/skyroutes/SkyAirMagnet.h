// Draws coins to the player in the air, unless another magnet is at work. It stands on the rider's visual container.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class CharController;
class FlyingRouteRules;
class PowerUpMagnetCollider;

class SkyAirMagnet : public engine::Component {
    COMPONENT_TYPE(SkyAirMagnet, engine::Component)

public:
    static engine::Ref<SkyAirMagnet> TryCreate(const FlyingRouteRules& rules);  // none unless the rules want one
    void Remove();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Build(CharController& character, float boxEdge);
    void OnStepStarted();
    void SetMagnetOn(bool isOn);
    bool IsAirborne() const;
    bool HasOtherMagnet();

    engine::Ref<CharController> _character;
    engine::Ref<PowerUpMagnetCollider> _magnet;
    std::vector<engine::Ref<PowerUpMagnetCollider>> _magnetsOnPlayer;  // keeps its memory
};

}  // namespace flumeway
