// On the gameplay camera: slides that it would fly through open before the lens, or they would fill the picture. Those
// are what the rider flies under, since the camera is higher, and what is close beside it.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Collider;
class Material;
class MeshRenderer;
}  // namespace engine

namespace flumeway {

class TubeSceneController;

class OpensSlides : public engine::Component {
    COMPONENT_TYPE(OpensSlides, engine::Component)

protected:
    void OnPhysicsStep() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    struct Part {
        engine::Ref<engine::MeshRenderer> renderer;
        std::vector<engine::Ref<engine::Material>> whole;
        bool isGround = false;
    };
    struct Slide {
        engine::Ref<TubeSceneController> tube;
        std::vector<Part> parts;
        float seconds = 0;  // since it was last in the way
    };
    bool SeesFromLens(engine::Vector3 body) const;
    void OpenSlideOf(const engine::Collider& part);
    static Slide Open(TubeSceneController& tube);
    static void Close(const Slide& slide);

    std::vector<Slide> opened;
    engine::Vector3 lens;                                // where it was drawn from last
    std::vector<engine::Ref<engine::Collider>> touched;  // keeps its memory
};

}  // namespace flumeway
