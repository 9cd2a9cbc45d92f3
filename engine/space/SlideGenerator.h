// Makes the meshes of slides: sweeps a cross-section along a spline and gives the result to the mesh renderer on the
// same object, and, when asked, to the mesh collider there. Both have the same points. Equal slides share their meshes:
// nobody changes them.
#pragma once

#include "engine/space/SlideSurface.h"
#include "engine/space/Spline.h"

#include <memory>

namespace engine {

struct SharedRideShape;
struct SharedSlideMesh;
struct SlideRecipe;

// What is drawn. What is ridden on is the surface in any case.
enum class SlideForm {
    Surface,
    Shell,   // with lips and an outside
    Water,   // that runs on it
    Collar,  // a band round the outside from end to end, or narrow ones
};
ENUM_NAMES(SlideForm, Surface, Shell, Water, Collar)

// How far the water climbs the outer wall of a bend: the right one (1) or the left one (-1).
float WaterBendAt(const SplineCurve& curve, const SplineSample& sample);

class SlideGenerator : public Component {
    COMPONENT_TYPE(SlideGenerator, Component)

public:
    Ref<Spline> spline;
    float size = 1;
    float rotation = 0;  // degrees, of the cross-section
    Vector3 offset;      // right, up, forward
    bool usesSampleSize = true;
    double clipFrom = 0, clipTo = 1;  // percents of the spline
    SlideForm form = SlideForm::Surface;
    bool outward = false;   // surfaces alone: their fronts look away from the spline
    float ringSpacing = 1;  // of what is drawn, at least
    float collarEvery = 0;  // narrow bands round the outside of shells and collars, from end to end; 0: none
    Vector2 pitchOfEnds;    // degrees by which the first and the last ring that is drawn lean back or forward
    bool isUnique = false;  // its shape will not come again, so nothing of it is kept for other slides

    SlideSection Section() const;
    SweepOptions Options() const;

    // Both do nothing while this is switched off; it is built when it is switched on. They cost nothing while neither
    // the shape nor the spline has changed, wherever they went.
    void Rebuild();
    void RebuildCollider();  // for the mesh collider beside it
    void ReleaseMeshes();
    // The same surface for the collision world, seen from an object above the spline: only places below that count, so
    // the shape has the same bits wherever the slide stands. Equal slides share it.
    ShapeRef RideShapeWithin(const SceneObject& frame) const;

    static const std::vector<SlideGenerator*>& Active();  // enabled, on active objects; for use within one call

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { ReleaseMeshes(); }
    virtual SlideSection CrossSection() const = 0;
    virtual bool HasCaps() const { return false; }

private:
    SlideRecipe MakeRecipe(const Matrix4& placeOfSpline) const;
    SlideRecipe MakeMeshRecipe() const;
    std::shared_ptr<const SharedSlideMesh> drawn, ridden;
    mutable std::shared_ptr<const SharedRideShape> rideShape;
};

// An open slide, see SlideSection::Path.
class PathGenerator final : public SlideGenerator {
    COMPONENT_TYPE(PathGenerator, SlideGenerator)

public:
    int slices = 16;
    bool usesShape = false;
    Curve shape;
    float shapeExposure = 1;

protected:
    SlideSection CrossSection() const override;
};

// A closed one, see SlideSection::Tube.
class TubeGenerator final : public SlideGenerator {
    COMPONENT_TYPE(TubeGenerator, SlideGenerator)

public:
    int sides = 16;
    float revolve = 360;  // degrees
    bool caps = false;

protected:
    SlideSection CrossSection() const override;
    bool HasCaps() const override { return caps; }
};

}  // namespace engine
