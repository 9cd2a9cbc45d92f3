// Draws coins to the player in the air.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class FlyingRouteRules;

class SkyAirMagnet : public engine::Component {
    COMPONENT_TYPE(SkyAirMagnet, engine::Component)

public:
    static engine::Ref<SkyAirMagnet> TryCreate(const FlyingRouteRules& rules);  // none unless the rules want one
    void Remove();
};

}  // namespace flumeway
