// The floor of a split or a merge. Each lane is an ordinary slide that is cut off halfway to its neighbours, so they
// share their water until they are far enough apart for a wall to rise between them.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;
class MeshRenderer;
}  // namespace engine

namespace flumeway {

// It runs along z from the origin, and sinks as all junctions do.
// Its meshes are made once, when they are first asked for.
class JunctionShape : public engine::DataAsset {
    OBJECT_TYPE(JunctionShape, engine::DataAsset)

public:
    struct Lane {
        float fromX = 0;  // it eases from here ...
        float toX = 0;    // ... to here, as its strand does
        int submesh = 0;  // 0 for the lane of the piece that carries the floor, then 1 and 2 from the left
        static const engine::FieldTable& Fields();
    };
    float length = 0;
    std::vector<Lane> lanes;               // from the left
    std::vector<engine::Vector2> section;  // of a lane, from its left rim to its right one
    // Half the distance between two lanes where a wall begins to
    // rise between them, and where it is as high as the rims.
    float dividerFrom = 0;
    float dividerFull = 0;

    struct Meshes {
        engine::Ref<engine::Mesh> shell;
        engine::Ref<engine::Mesh> water;
        engine::Ref<engine::Mesh> ridden;
    };
    const Meshes& GetMeshes();
    float MiddleOf(const Lane& lane, float z) const;
    float FloorAt(float x, float z) const;  // its height; walls between lanes do not count
    ~JunctionShape() override;

private:
    Meshes meshes;
    std::vector<engine::Ref<engine::Mesh>> made;  // with the coarser ones
};

// Gives the meshes of a shape to two renderers, and to the collider beside it.
class JunctionSurface : public engine::Component {
    COMPONENT_TYPE(JunctionSurface, engine::Component)

public:
    engine::Ref<JunctionShape> shape;
    engine::Ref<engine::MeshRenderer> surface;
    engine::Ref<engine::MeshRenderer> water;

protected:
    void OnEnable() override;
};

}  // namespace flumeway
