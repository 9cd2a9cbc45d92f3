#include "engine/space/SlideGenerator.h"

#include "engine/core/Static.h"
#include "engine/picture/Renderer.h"
#include "engine/space/Collider.h"
#include "engine/space/SharedSlideMesh.h"

#include <algorithm>

namespace engine {

FIELDS(SlideGenerator, spline, size, rotation, offset, usesSampleSize, clipFrom, clipTo, form, outward, ringSpacing,
       collarEvery)
FIELDS(PathGenerator, slices, usesShape, shape, shapeExposure)
FIELDS(TubeGenerator, sides, revolve, caps)

namespace {

Static<std::vector<SlideGenerator*>> active;

}  // namespace

const std::vector<SlideGenerator*>& SlideGenerator::Active() { return *active; }

void SlideGenerator::OnEnable() {
    active->push_back(this);
    Rebuild();
}

void SlideGenerator::OnDisable() { std::erase(*active, this); }

SlideSection SlideGenerator::Section() const {
    SlideSection section = CrossSection();
    section.offset = offset;
    section.usesSampleSize = usesSampleSize;
    return section;
}

SweepOptions SlideGenerator::Options() const {
    return {.clipFrom = clipFrom, .clipTo = clipTo, .outward = outward, .caps = HasCaps()};
}

SlideRecipe SlideGenerator::MakeRecipe(const Matrix4& placeOfSpline) const {
    const std::span<const SplinePoint> points = spline->Points();
    return {{points.begin(), points.end()},
            spline->GetSplineType(),
            spline->SampleRate(),
            placeOfSpline,
            Section(),
            Options()};
}

SlideRecipe SlideGenerator::MakeMeshRecipe() const {
    return MakeRecipe(Owner().World().AffineInverse() * spline->Owner().World());
}

void SlideGenerator::Rebuild() {
    const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>();
    if (!spline || !renderer || !IsActiveAndEnabled()) return;
    SlideRecipe recipe = MakeMeshRecipe();
    recipe.options.ringSpacing = ringSpacing;
    recipe.form = form;
    recipe.isDrawn = true;
    recipe.collarEvery = collarEvery;
    recipe.pitchOfEnds = pitchOfEnds;
    if (!drawn || !drawn->recipe.Gives(recipe))
        drawn = SharedSlideMesh::Of(std::move(recipe), Owner().Name(), isUnique);
    renderer->mesh = drawn->mesh;
    renderer->isGround = form == SlideForm::Water || form == SlideForm::Shell;
}

void SlideGenerator::RebuildCollider() {
    const Ref<MeshCollider> collider = GetComponent<MeshCollider>();
    if (!spline || !collider || !IsActiveAndEnabled()) return;
    SlideRecipe recipe = MakeMeshRecipe();
    recipe.options.caps = false;
    if (!ridden || !ridden->recipe.Gives(recipe))
        ridden = SharedSlideMesh::Of(std::move(recipe), Owner().Name() + " surface", isUnique);
    if (collider->GetMesh() != ridden->mesh) collider->SetMesh(ridden->mesh);
}

ShapeRef SlideGenerator::RideShapeWithin(const SceneObject& frame) const {
    if (!spline) return nullptr;
    Matrix4 place;
    for (const SceneObject* object = &spline->Owner(); object && object != &frame; object = object->Parent().Get())
        place = Matrix4::Transform(object->LocalPosition(), object->LocalRotation(), object->LocalScale()) * place;
    SlideRecipe recipe = MakeRecipe(place);
    if (!rideShape || rideShape->recipe != recipe) rideShape = SharedRideShape::Of(std::move(recipe), isUnique);
    return rideShape->shape;
}

void SlideGenerator::ReleaseMeshes() {
    const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>();
    if (drawn && renderer && renderer->mesh == drawn->mesh) renderer->mesh = nullptr;
    const Ref<MeshCollider> collider = GetComponent<MeshCollider>();
    if (ridden && collider && collider->GetMesh() == ridden->mesh) collider->SetMesh(nullptr);
    drawn.reset();
    ridden.reset();
    rideShape.reset();
}

SlideSection PathGenerator::CrossSection() const {
    return SlideSection::Path(slices, size, rotation, usesShape ? &shape : nullptr, shapeExposure);
}

SlideSection TubeGenerator::CrossSection() const { return SlideSection::Tube(sides, revolve, size, rotation); }

}  // namespace engine
