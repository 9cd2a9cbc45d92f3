// Shows the particle system on its own object among the interface's graphics, in the order of the hierarchy.
// Lengths of the system are then units of the canvas; its `space` is best Local.
#pragma once

#include "engine/interface/Graphic.h"

namespace engine {

class ParticleSystem;

class ParticleGraphic final : public Graphic {
    COMPONENT_TYPE(ParticleGraphic, Graphic)

public:
    ParticleGraphic() { raycastTarget = false; }
    Ref<Sprite> sprite;  // of each particle; tiles of the system divide it
    Ref<Texture> MainTexture() const override { return sprite ? sprite->texture : nullptr; }

protected:
    void OnEnable() override;
    void BuildMesh(GraphicMesh& mesh) override;
    bool IsMeshStale() const override;

private:
    int shown = 0;
};

}  // namespace engine
