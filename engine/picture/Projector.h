// Pictures on surfaces. A Projector throws its material's "_ShadowTex" along its z axis onto whatever stands
// in its box, like a slide projector without perspective. A SurfaceDecal is cheaper and for the many: a patch
// that lies on a slide or on calm water and bends with it.
#pragma once

#include "engine/picture/Renderer.h"

namespace engine {

class Projector : public Component {
    COMPONENT_TYPE(Projector, Component)

public:
    Ref<Material> material;  // "_ShadowTex", "_FalloffTex", "_Color"; see content/shaders/projector
    LayerMask ignoreLayers;
    float nearPlane = 0.1f, farPlane = 100;
    float orthographicSize = 10;  // half the height of its box
    float aspectRatio = 1;

    Bounds WorldBounds() const;
    static void DrawAll(Camera& camera);  // in Graphics::BeforeBlended

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Material& Drawn();
    std::unique_ptr<Material> drawn;  // a copy with this projector's place
    Ref<Material> drawnFrom;
};

// Centre at the object, z along the slide, y away from the surface. Its material says what is seen.
class SurfaceDecal : public Renderer {
    COMPONENT_TYPE(SurfaceDecal, Renderer)

public:
    Vector2 size{1, 1};  // across and along, metres
    Vector2 radius;      // of the surface, across and along; 0: flat, below 0: it falls away
    float lift = 0.04f;  // above the surface; decals that overlap need different ones
    Color color = Color::White();

    // For a surface of another shape: how far it lies above the decal's plane at each corner of so many steps across and
    // along, row by row from the back left one. Without them the decal bends by its radius.
    static constexpr int MostSteps = 8;
    std::vector<float> rises;
    Vector2 CornerAt(int column, int row) const {
        return size * (Vector2(float(column), float(row)) / MostSteps - Vector2(0.5f, 0.5f));
    }

    Bounds WorldBounds() const override;

protected:
    void Draw(DrawList& list, const Camera& camera) override;
};

}  // namespace engine
