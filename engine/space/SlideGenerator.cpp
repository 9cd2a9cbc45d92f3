#include "engine/space/SlideGenerator.h"

#include "engine/core/Static.h"
#include "engine/picture/Renderer.h"
#include "engine/space/Collider.h"
#include "engine/space/SharedSlideMesh.h"

#include <algorithm>

namespace engine {

FIELDS(SlideGenerator, spline, size, rotation, offset, usesSampleSize, clipFrom, clipTo, form, outward, ringSpacing, collarEvery)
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

SlideRecipe SlideGenerator::MakeRecipe() const {
    const Matrix4 place = Owner().World().AffineInverse() * spline->Owner().World();
    const std::span<const SplinePoint> points = spline->Points();
    return {{points.begin(), points.end()}, spline->GetSplineType(), spline->SampleRate(), place, Section(), Options(), form, collarEvery};
}

void SlideGenerator::Rebuild() {
    if (!spline || !IsActiveAndEnabled()) return;
    SlideRecipe recipe = MakeRecipe();
    recipe.options.ringSpacing = ringSpacing;
    if (!drawn || !drawn->recipe.Gives(recipe)) drawn = SharedSlideMesh::Of(std::move(recipe), Owner().Name());
    if (const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>()) renderer->mesh = drawn->mesh;
}

void SlideGenerator::RebuildCollider() {
    const Ref<MeshCollider> collider = GetComponent<MeshCollider>();
    if (!spline || !collider || !IsActiveAndEnabled()) return;
    SlideRecipe recipe = MakeRecipe();
    recipe.options.caps = false;
    recipe.form = SlideForm::Surface;
    recipe.collarEvery = 0;
    if (!ridden || !ridden->recipe.Gives(recipe)) ridden = SharedSlideMesh::Of(std::move(recipe), Owner().Name() + " surface");
    if (collider->GetMesh() != ridden->mesh) collider->SetMesh(ridden->mesh);
}

void SlideGenerator::ReleaseMeshes() {
    const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>();
    if (drawn && renderer && renderer->mesh == drawn->mesh) renderer->mesh = nullptr;
    const Ref<MeshCollider> collider = GetComponent<MeshCollider>();
    if (ridden && collider && collider->GetMesh() == ridden->mesh) collider->SetMesh(nullptr);
    drawn.reset();
    ridden.reset();
}

SlideSection PathGenerator::CrossSection() const {
    return SlideSection::Path(slices, size, rotation, usesShape ? &shape : nullptr, shapeExposure);
}

SlideSection TubeGenerator::CrossSection() const { return SlideSection::Tube(sides, revolve, size, rotation); }

}  // namespace engine
