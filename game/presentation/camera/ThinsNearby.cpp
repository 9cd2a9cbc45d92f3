#include "game/presentation/camera/ThinsNearby.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Model.h"
#include "engine/picture/Renderer.h"

namespace flumeway {

using namespace engine;

FIELDS(ThinsNearby, nearby, withoutFoam, shader)

void ThinsNearby::OnLateFrame() {
    const Ref<Camera> camera = Camera::Main();
    const float away = camera ? Distance(camera->Owner().Position(), Place()) : Infinity;
    const bool thin = away < nearby;
    Show(thin, away > withoutFoam);
}

void ThinsNearby::Show(bool thin, bool foam) {
    if (thin == isThin && foam == hasFoam) return;
    isThin = thin;
    hasFoam = foam;
    for (const Ref<Renderer>& renderer : Owner().FindAllBelow<Renderer>(true))
        if (!Thin(*renderer, shader, thin)) renderer->forceOff = !foam;
}

bool ThinsNearby::Thin(Renderer& renderer, std::string_view shader, bool thin) {
    const Ref<Material> solid = &SharedMaterial("toy"), thinned = &SharedMaterial(shader);
    const Ref<Material> material = renderer.GetMaterial();
    if (material && material->Shader().starts_with("slide")) {  // in the colours that the slide has by now
        Material& own = renderer.OwnMaterial();
        own.SetShader(thin ? "slide_nearby" : "slide");
        own.SetVector("_Thinned", {8, 12, 0, 0});  // earlier than slides: a flight leads through it, not along it
        return true;
    }
    if (material != solid && material != thinned) return false;
    renderer.SetMaterial(thin ? thinned : solid);
    return true;
}

}  // namespace flumeway
