// Inside this room: slides of the same shape share one mesh, wherever they stand. Meshes that nobody shows any more are
// kept for a while, since tracks are laid again and again from the same pieces.
#pragma once

#include "engine/space/SlideGenerator.h"

#include <memory>

namespace engine {

class Mesh;

struct SlideRecipe {
    std::vector<SplinePoint> points;
    SplineType type = SplineType::Bezier;
    int sampleRate = 1;
    Matrix4 place;  // of the spline, seen from the mesh
    SlideSection section;
    SweepOptions options;
    SlideForm form = SlideForm::Surface;
    float collarEvery = 0;

    bool Gives(const SlideRecipe& other) const;  // the same mesh
};

struct SharedSlideMesh {
    SlideRecipe recipe;
    Ref<Mesh> mesh;

    ~SharedSlideMesh();
    static std::shared_ptr<const SharedSlideMesh> Of(SlideRecipe recipe, const std::string& name);
};

}  // namespace engine
