/*
 * Swaps the shared material "toy" for "nearby" on the owner's renderers while the main camera is
 * closer than the limit, and back afterwards; other materials are left alone.
 */
#include "game/presentation/ThinsNearby.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Model.h"
#include "engine/picture/Renderer.h"

namespace flumeway {

using namespace engine;

FIELDS(ThinsNearby, nearby)

void ThinsNearby::OnLateFrame() {
    const Ref<Camera> camera = Camera::Main();
    Show(camera && Distance(camera->Owner().Position(), Owner().Position()) < nearby);
}

void ThinsNearby::Show(bool thin) {
    // Called each late frame, so the materials are searched only when the state changes.
    if (std::exchange(isThin, thin) == thin) return;
    const Ref<Material> solid = &SharedMaterial("toy"), thinned = &SharedMaterial("nearby");
    for (const Ref<Renderer>& renderer : Owner().GetComponentsInChildren<Renderer>(true))
        for (Ref<Material>& material : renderer->materials)
            if (material == (thin ? solid : thinned)) material = thin ? thinned : solid;
}

}  // namespace flumeway
