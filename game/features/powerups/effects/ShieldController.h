// The giant: the player's body grows, and shrinks again when the time is up. What a giant does to others is decided by
// the manager's isShieldOn.
#pragma once

#include "game/features/powerups/effects/Powerup.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class FxObject;

class ShieldController : public Powerup {
    COMPONENT_TYPE(ShieldController, Powerup)

public:
    engine::Ref<FxObject> growEffect;

    void SetTarget(CharController& rider);  // a giant that still runs begins its time anew
    void DisablePowerUp() override;

private:
    engine::Tween ScaleTo(engine::Vector3 scale);

    engine::Ref<engine::SceneObject> targetTransfom;  // known for as long as it is not at rest
    engine::Vector3 localScaleCache;                  // at rest
    float scaleSeconds = 0;
    MotionGroup _scaleMotions;
    engine::TweenHandle _expiryHandle;
};

}  // namespace flumeway
