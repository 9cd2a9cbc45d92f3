/*
 * Fills in the tablet scale and offset and collects the marked rectangles one frame after the
 * start, so until then the fields hold their earlier values.
 */
#include "game/foundation/interface/IpadScaler.h"

#include "engine/scene/Scene.h"

namespace flumeway {

using namespace engine;

FIELDS(RectToScale)
FIELDS(IpadScaler, m_RectsToScale, scaleForIpad, transformForIpad)

Routine IpadScaler::Gather() {
    co_await NextFrame();
    scaleForIpad = Vector3::One() * 0.74173f;
    transformForIpad = {-138.7f, -185.05f};
    m_RectsToScale = Scenes::FindComponents<RectToScale>();
}

}  // namespace flumeway
