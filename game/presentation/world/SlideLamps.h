// Warm lamps along both rims of a track's open slides and round its pool, as far as one sees them, where the
// environment has its lamps lit. A hidden slide has none.
#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace flumeway {

class TubeSceneController;

class SlideLamps : public engine::Component {
    COMPONENT_TYPE(SlideLamps, engine::Component)

public:
    float spacing = 9;  // metres
    float size = 0.2f, haloSize = 1.7f;
    float sight = 260;
    engine::Ref<engine::Mesh> lamp, farLamp;
    engine::Ref<engine::Material> lampMaterial, haloMaterial;

    void Line(const std::vector<engine::Ref<TubeSceneController>>& tubes);

protected:
    void OnLateFrame() override;
    void OnDestroy() override { engine::Destroy(halo); }

private:
    struct Place {
        engine::Vector3 at, up;
    };
    struct Row {
        engine::Ref<engine::Renderer> slide;  // none for the pool's
        std::vector<Place> places;
    };
    void LineTube(const TubeSceneController& tube);
    void LinePool();

    engine::Ref<engine::Mesh> halo;
    std::vector<Row> rows;
    std::vector<engine::Matrix4> lamps, farLamps, halos;  // of this frame
};

}  // namespace flumeway
