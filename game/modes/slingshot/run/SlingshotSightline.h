// A shot flies through scenery, and may come down in it. On both islands, too, it opens before the camera. What
// stands between the camera and a rider who has come down, or around them, vanishes until the next shot. Only the look:
// none of it is solid.
#pragma once

#include "engine/picture/Renderer.h"
#include "engine/scene/Component.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class ThinsNearby;
enum class SlingshotPhase;

// Beside the finish island's land.
class SlingshotSightline : public engine::Component {
    COMPONENT_TYPE(SlingshotSightline, engine::Component)

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Vanished {
        engine::Ref<engine::Renderer> renderer;
        std::vector<engine::Ref<engine::Material>> materials;  // before
    };

    void OnPhaseChanged(SlingshotPhase phase);
    std::vector<engine::SceneObject*> Scenery() const;
    void Restore();

    std::vector<engine::Ref<ThinsNearby>> openings;
    std::vector<Vanished> vanished;
    MotionGroup motions;
};

}  // namespace flumeway
