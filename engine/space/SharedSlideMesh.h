// Inside this room: slides of the same shape share one mesh and one shape for the collision world, wherever they stand.
// What nobody uses any more is kept for a while, since tracks are laid again and again from the same pieces.
// Unique slides are not kept, and each takes the room of one that nobody uses.
#pragma once

#include "engine/space/SlideGenerator.h"

#include <memory>

namespace engine {

class Mesh;

struct SlideRecipe {
    std::vector<SplinePoint> points;
    SplineType type = SplineType::Bezier;
    int sampleRate = 1;
    Matrix4 place;  // of the spline, seen from the mesh or the shape
    SlideSection section;
    SweepOptions options;
    SlideForm form = SlideForm::Surface;
    float collarEvery = 0;
    Vector2 pitchOfEnds;
    bool isDrawn = false;  // then it has coarser meshes for afar

    bool Gives(const SlideRecipe& other) const;  // the same mesh, as far as anybody sees
    bool operator==(const SlideRecipe&) const = default;
};

struct SharedSlideMesh {
    SlideRecipe recipe;
    Ref<Mesh> mesh;
    std::vector<Ref<Mesh>> farMeshes;  // for afar; none of surfaces
    Ref<Mesh> cover;                   // what it surely hides; only of shells and water

    ~SharedSlideMesh();
    static std::shared_ptr<const SharedSlideMesh> Of(SlideRecipe recipe, const std::string& name, bool isUnique);
};

struct SharedRideShape {
    SlideRecipe recipe;
    ShapeRef shape;

    static std::shared_ptr<const SharedRideShape> Of(SlideRecipe recipe, bool isUnique);
};

}  // namespace engine
