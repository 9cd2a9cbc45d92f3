#include "engine/space/SlideGenerator.h"

#include "engine/core/Static.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/SlideMesh.h"
#include "engine/space/Collider.h"

#include <algorithm>

namespace engine {

FIELDS(SlideGenerator, spline, size, rotation, offset, usesSampleSize, clipFrom, clipTo, form, outward)
FIELDS(PathGenerator, slices, usesShape, shape, shapeExposure)
FIELDS(TubeGenerator, sides, revolve, caps)

namespace {

Static<std::vector<SlideGenerator*>> active;

void FillSurface(const SplineCurve& curve, const SlideSection& section, const SweepOptions& options, MeshData& data) {
    SurfaceMesh surface;
    Sweep(curve, section, options, {}, surface);
    data.vertices = std::move(surface.positions);
    data.normals = std::move(surface.normals);
    data.uvs = std::move(surface.uvs);
    data.indices = std::move(surface.indices);
}

// How far the water climbs the outer wall: fully in a bend with a radius of 30.
float BendAt(const std::vector<SplineSample>& rings, size_t i) {
    const SplineSample &before = rings[i > 0 ? i - 1 : 0], &after = rings[std::min(i + 1, rings.size() - 1)];
    const float length = after.distance - before.distance;
    if (!(length > 0)) return 0;
    const float turn = SignedAngle(before.forward, after.forward, rings[i].up) * DegreesToRadians;
    return Clamp(-turn / length * 30, -1, 1);
}

void FillForm(SlideForm form, const SplineCurve& curve, const SlideSection& section, const SweepOptions& options,
              MeshData& data) {
    std::vector<SplineSample> samples;
    PickRings(curve, options, samples);
    if (samples.empty() || section.Count() < 3) return;
    std::vector<SlideRing> rings;
    for (size_t i = 0; i < samples.size(); i++) {
        const SplineSample& sample = samples[i];
        const float scale = section.usesSampleSize ? sample.size : 1;
        rings.push_back(
            {section.Center(sample), sample.Right(), sample.up, sample.distance, scale, BendAt(samples, i)});
    }
    std::vector<Vector2> points;  // from left to right
    for (int i = 0; i < section.Count(); i++) points.push_back(section.scaled[i] + section.fixed[i] / rings[0].size);
    if (points.front().x > points.back().x) std::reverse(points.begin(), points.end());
    const SlideLook look;
    if (form == SlideForm::Shell) BuildSlideShell(rings, points, look, data);
    if (form == SlideForm::Water) BuildSlideWater(rings, points, look, data);
    if (form == SlideForm::Collar) BuildSlideCollar(std::array{rings.front(), rings.back()}, points, look, data);
}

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

SlideGenerator::Recipe SlideGenerator::MakeRecipe() const {
    const Matrix4 place = Owner().World().AffineInverse() * spline->Owner().World();
    return {spline.GetKey(), spline->Version(), place, Section(), Options(), form};
}

bool SlideGenerator::Recipe::Gives(const Recipe& b) const {
    for (int i = 0; i < 16; i++) {
        // Where they stand is rounded anew with each move; less than a millimetre is none.
        if (Abs(place.m[i] - b.place.m[i]) > (i < 12 ? 1e-5f : 1e-3f)) return false;
    }
    return spline == b.spline && version == b.version && section == b.section && options == b.options && form == b.form;
}

void SlideGenerator::Rebuild() {
    if (!spline || !IsActiveAndEnabled()) return;
    Recipe recipe = MakeRecipe();
    const bool isThere = bool(drawnMesh);
    if (!isThere) drawnMesh = &Mesh::Create(Owner().Name());
    if (const Ref<MeshRenderer> renderer = GetComponent<MeshRenderer>()) renderer->mesh = drawnMesh;
    if (isThere && recipe.Gives(drawn)) return;

    SplineCurve curve;
    curve.Build(spline->Points(), spline->GetSplineType(), spline->SampleRate(), recipe.place);
    MeshData& data = drawnMesh->Edit();
    data.Clear();
    if (form == SlideForm::Surface) FillSurface(curve, recipe.section, recipe.options, data);
    else FillForm(form, curve, recipe.section, recipe.options, data);
    drawn = std::move(recipe);
}

void SlideGenerator::RebuildCollider() {
    const Ref<MeshCollider> collider = GetComponent<MeshCollider>();
    if (!spline || !collider || !IsActiveAndEnabled()) return;
    Recipe recipe = MakeRecipe();
    recipe.options.caps = false;
    recipe.form = SlideForm::Surface;
    if (!riddenMesh || !recipe.Gives(ridden)) {
        if (!riddenMesh) riddenMesh = &Mesh::Create(Owner().Name() + " surface");
        SplineCurve curve;
        curve.Build(spline->Points(), spline->GetSplineType(), spline->SampleRate(), recipe.place);
        MeshData& data = riddenMesh->Edit();
        data.Clear();
        FillSurface(curve, recipe.section, recipe.options, data);
        ridden = std::move(recipe);
    }
    collider->SetMesh(riddenMesh);
}

void SlideGenerator::ReleaseMeshes() {
    const Ref<MeshCollider> collider = GetComponent<MeshCollider>();
    if (riddenMesh && collider && collider->GetMesh() == riddenMesh) collider->SetMesh(nullptr);
    Destroy(drawnMesh);
    Destroy(riddenMesh);
}

SlideSection PathGenerator::CrossSection() const {
    return SlideSection::Path(slices, size, rotation, usesShape ? &shape : nullptr, shapeExposure);
}

SlideSection TubeGenerator::CrossSection() const { return SlideSection::Tube(sides, revolve, size, rotation); }

}  // namespace engine
