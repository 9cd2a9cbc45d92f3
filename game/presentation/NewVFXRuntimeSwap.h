// A rider's trails and splashes.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class NewVFXRuntimeSwap : public engine::Component {
    COMPONENT_TYPE(NewVFXRuntimeSwap, engine::Component)

public:
    void EnsureSpawned();
    void SetPoolWaterEntered(bool entered);
    // Reads like a question but returns nothing: the caller passes the wanted visibility in show.
    // The same goes for the ride splash call below.
    void IsWaterBoostVisibilityHandled(bool show, bool perfectLanding);
    void IsWaterRideSplashVisibilityHandled(bool show);
    void SetCharacterTrailSuppressed(bool suppressed);
    void RefreshCharacterTrailVisibility();
    void RefreshCharacterTrailEmitPositionsAfterLean();
};

}  // namespace flumeway
