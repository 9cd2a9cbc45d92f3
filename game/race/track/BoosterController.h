// A booster that rides down the slide ahead of the player, a little slower, so that the player catches up.
#pragma once

#include "game/race/track/RidingPickup.h"

namespace engine {
class Renderer;
}

namespace flumeway {

class BoosterController : public RidingPickup {
    COMPONENT_TYPE(BoosterController, RidingPickup)

public:
    void Init();              // once it came from its pool
    void Collect() override;  // it rides on
    void ReturnToPool();

protected:
    void RideEnded() override { ReturnToPool(); }
    void OnCreate() override;
    void OnFrame() override;

private:
    void BendWithSlide();

    engine::Ref<engine::Renderer> renderer;  // of the arrows
};

}  // namespace flumeway
