#include "engine/space/SharedSlideMesh.h"

#include "engine/core/Static.h"
#include "engine/picture/Cover.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/SlideMesh.h"

#include <algorithm>
#include <deque>

namespace engine {

// Fully in a bend with a radius of 30.
float WaterBendAt(const SplineCurve& curve, const SplineSample& sample) {
    constexpr float reach = 6;
    const SplineSample before = curve.Evaluate(curve.PercentAt(sample.distance - reach)),
                       after = curve.Evaluate(curve.PercentAt(sample.distance + reach));
    const float length = after.distance - before.distance;
    if (!(length > 0)) return 0;
    const Vector3 way = ProjectOnPlane(before.forward, sample.up),
                  next = ProjectOnPlane(after.forward, sample.up);               // no drops
    const float toEnd = Min(sample.distance, curve.Length() - sample.distance);  // neighbours meet with level water
    return Clamp(-SignedAngle(way, next, sample.up) * DegreesToRadians / length * 30, -1, 1) *
           SmoothStep(0, 1, toEnd / 6);
}

namespace {

constexpr size_t Kept = 96;
constexpr float CollarWidth = 1;

struct Shared {
    std::vector<std::weak_ptr<const SharedSlideMesh>> all;
    std::deque<std::shared_ptr<const SharedSlideMesh>> recent;  // the one asked for last stands first
    std::deque<std::shared_ptr<const SharedRideShape>> shapes;  // likewise
    SlideRecipe ofCurve;
    SplineCurve curve;
    MeshData growing;
};
Static<Shared> shared;

// A track of unique slides would otherwise need its memory on top of all that is kept of earlier tracks.
template <class T>
void ForgetOldestUnused(std::deque<std::shared_ptr<const T>>& kept) {
    const auto unused = std::find_if(kept.rbegin(), kept.rend(), [](const auto& one) { return one.use_count() == 1; });
    if (unused != kept.rend()) kept.erase(std::prev(unused.base()));
}

// The surfaces of a slide are made one after the other, along the same curve.
const SplineCurve& CurveOf(const SlideRecipe& recipe) {
    SlideRecipe& last = shared->ofCurve;
    if (recipe.points != last.points || recipe.type != last.type || recipe.sampleRate != last.sampleRate ||
        !std::ranges::equal(recipe.place.m, last.place.m)) {
        shared->curve.Build(recipe.points, recipe.type, recipe.sampleRate, recipe.place);
        last = recipe;
    }
    return shared->curve;
}

void FillSurface(const SplineCurve& curve, const SlideSection& section, const SweepOptions& options, MeshData& data) {
    SurfaceMesh surface;
    Sweep(curve, section, options, {}, surface);
    data.vertices = std::move(surface.positions);
    data.normals = std::move(surface.normals);
    data.uvs = std::move(surface.uvs);
    data.indices = std::move(surface.indices);
}

// Every few rings and points of a surface without caps, and its edges.
void FillSparseSurface(const MeshData& whole, int points, SlideDetail detail, MeshData& data) {
    const int step = detail == SlideDetail::Far ? 2 : 4, rings = int(whole.vertices.size()) / points;
    const auto kept = [&](int count) { return (count + step - 2) / step + 1; };
    const int columns = kept(points);
    const auto vertices = size_t(kept(rings) * columns);
    data.vertices.reserve(vertices);
    data.normals.reserve(vertices);
    data.uvs.reserve(vertices);
    data.indices.reserve(vertices * 6);
    for (int row = 0; row < kept(rings); ++row)
        for (int column = 0; column < columns; ++column) {
            const auto from = size_t(Min(row * step, rings - 1) * points + Min(column * step, points - 1));
            data.vertices.push_back(whole.vertices[from]);
            data.normals.push_back(whole.normals[from]);
            data.uvs.push_back(whole.uvs[from]);
            if (row == 0 || column == 0) continue;
            const int corner = (row - 1) * columns + column - 1;
            for (const int32_t first : std::span(whole.indices).first(6))  // wound like its first quad
                data.indices.push_back(corner + first / points * columns + first % points);
        }
}

// Where an open slide widens, its walls stay as high.
SlideRing RingAt(const SlideRecipe& recipe, const SplineSample& sample, float bend) {
    const SlideSection& section = recipe.section;
    const float scale = section.usesSampleSize ? sample.size : 1;
    const bool isOpen = std::ranges::any_of(section.fixed, [](Vector2 lift) { return lift != Vector2(); });
    const float pitch = sample.percent <= 0 ? recipe.pitchOfEnds.x : sample.percent >= 1 ? recipe.pitchOfEnds.y : 0;
    const Vector3 right = sample.Right(), up = pitch == 0 ? sample.up : Quaternion::AngleAxis(pitch, right) * sample.up;
    return {section.Center(sample), right, up, sample.distance, scale, bend, isOpen ? 1 / scale : 1};
}

// The cross-section in the order that has the spline on its left: from left to right for what lies below it.
std::vector<Vector2> PointsFromLeft(const SlideSection& section) {
    std::vector<Vector2> points(section.scaled.size());
    for (size_t i = 0; i < points.size(); i++) points[i] = section.scaled[i] + section.fixed[i];
    float facing = 0;
    for (size_t i = 1; i < points.size(); i++) {
        const Vector2 way = points[i] - points[i - 1], toSpline = -section.offset.XY() - points[i];
        facing += way.x * toSpline.y - way.y * toSpline.x;
    }
    if (facing < 0) std::reverse(points.begin(), points.end());
    return points;
}

// Bands round the joints with the neighbours, half of each, and between them.
void AddCollars(const SplineCurve& curve, const SlideRecipe& recipe, std::span<const Vector2> points,
                const SlideLook& look, MeshData& data) {
    const float length = curve.Length();
    const int count = Max(1, RoundToInt(length / recipe.collarEvery));
    for (int i = 0; i <= count; i++) {
        const float middle = length * static_cast<float>(i) / static_cast<float>(count);
        const float from = Max(0, middle - CollarWidth / 2), to = Min(length, middle + CollarWidth / 2);
        const std::array rings{RingAt(recipe, curve.Evaluate(curve.PercentAt(from)), 0),
                               RingAt(recipe, curve.Evaluate(curve.PercentAt(to)), 0)};
        BuildSlideCollar(rings, points, look, data);
    }
}

// Arrays grow in memory that is kept, and the mesh gets a copy of just their size.
void FillForm(const SlideRecipe& recipe, const SplineCurve& curve, std::vector<SlideRing> rings, SlideDetail detail,
              MeshData& filled) {
    MeshData& data = shared->growing;
    data.Clear();
    const SlideSection& section = recipe.section;
    if (rings.empty() || section.Count() < 3) return;
    ThinOut(rings, detail);
    const std::vector<Vector2> points = PointsFromLeft(section);
    const SlideLook look{.detail = detail};
    if (recipe.form == SlideForm::Shell) BuildSlideShell(rings, points, look, data);
    if (recipe.form == SlideForm::Water) BuildSlideWater(rings, points, look, data);
    if (recipe.form == SlideForm::Collar && recipe.collarEvery <= 0)
        BuildSlideCollar(std::array{rings.front(), rings.back()}, points, look, data);
    if (recipe.collarEvery > 0) AddCollars(curve, recipe, points, look, data);
    filled = data;
}

void MakeMeshes(const SlideRecipe& recipe, const std::string& name, SharedSlideMesh& made) {
    const SplineCurve& curve = CurveOf(recipe);
    MeshData data;
    std::vector<SlideRing> rings;
    const bool isSurface = recipe.form == SlideForm::Surface;
    if (isSurface) {
        FillSurface(curve, recipe.section, recipe.options, data);
    } else {
        std::vector<SplineSample> samples;
        PickRings(curve, recipe.options, samples);
        rings.reserve(samples.size());
        for (const SplineSample& sample : samples) rings.push_back(RingAt(recipe, sample, WaterBendAt(curve, sample)));
        FillForm(recipe, curve, rings, SlideDetail::Near, data);
        if (recipe.form != SlideForm::Collar && !data.vertices.empty())
            StretchTo(BoxAlong(rings, PointsFromLeft(recipe.section)), data);
    }
    if (recipe.form == SlideForm::Shell || recipe.form == SlideForm::Water) {
        MeshData cover;  // none for water: the shell below it hides as much
        if (recipe.form == SlideForm::Shell && rings.size() > 1 && recipe.section.Count() > 2)
            BuildSlideCover(rings, PointsFromLeft(recipe.section), {}, cover);
        made.cover = &Mesh::Create(name, std::move(cover));
    }
    made.mesh = &Mesh::Create(name, std::move(data));
    if (made.cover) Cover::SetSheet(*made.mesh, made.cover);
    const MeshData& whole = made.mesh->Data();
    if (isSurface && (!recipe.isDrawn || recipe.options.caps || whole.indices.size() < 6)) return;
    Mesh* finer = made.mesh.Get();
    for (const SlideDetail detail : {SlideDetail::Far, SlideDetail::Distant, SlideDetail::Remote}) {
        if (isSurface && detail == SlideDetail::Remote) break;  // it would be no coarser
        MeshData coarse;
        if (isSurface) FillSparseSurface(whole, recipe.section.Count(), detail, coarse);
        else FillForm(recipe, curve, rings, detail, coarse);
        Mesh& mesh = Mesh::Create(name, std::move(coarse));
        SetFarSlide(*finer, mesh, detail, made.mesh->LocalBounds());
        made.farMeshes.push_back(finer = &mesh);
    }
}

}  // namespace

bool SlideRecipe::Gives(const SlideRecipe& b) const {
    for (int i = 0; i < 16; i++) {
        // Where they stand is rounded anew with each move; less than a millimetre is none.
        if (Abs(place.m[i] - b.place.m[i]) > (i < 12 ? 1e-5f : 1e-3f)) return false;
    }
    return form == b.form && sampleRate == b.sampleRate && type == b.type && collarEvery == b.collarEvery &&
           pitchOfEnds == b.pitchOfEnds && isDrawn == b.isDrawn && options == b.options && points == b.points &&
           section == b.section;
}

SharedSlideMesh::~SharedSlideMesh() {
    Destroy(mesh);
    Destroy(cover);
    for (const Ref<Mesh>& far : farMeshes) Destroy(far);
}

std::shared_ptr<const SharedSlideMesh> SharedSlideMesh::Of(SlideRecipe recipe, const std::string& name, bool isUnique) {
    const auto make = [&] {
        const auto made = std::make_shared<SharedSlideMesh>(std::move(recipe));
        MakeMeshes(made->recipe, name, *made);
        return made;
    };
    if (isUnique) return ForgetOldestUnused(shared->recent), make();
    std::shared_ptr<const SharedSlideMesh> found;
    std::erase_if(shared->all, [&](const std::weak_ptr<const SharedSlideMesh>& one) {
        const std::shared_ptr<const SharedSlideMesh> alive = one.lock();
        if (alive && !found && alive->mesh && alive->recipe.Gives(recipe)) found = alive;
        return !alive;
    });
    if (!found) shared->all.push_back(found = make());
    std::erase(shared->recent, found);
    shared->recent.push_front(found);
    if (shared->recent.size() > Kept) shared->recent.pop_back();
    return found;
}

std::shared_ptr<const SharedRideShape> SharedRideShape::Of(SlideRecipe recipe, bool isUnique) {
    const auto make = [&] {
        ShapeRef shape = RideShape(CurveOf(recipe), recipe.section, recipe.options.clipFrom, recipe.options.clipTo);
        return std::make_shared<const SharedRideShape>(std::move(recipe), std::move(shape));
    };
    if (isUnique) return ForgetOldestUnused(shared->shapes), make();
    auto& shapes = shared->shapes;
    const auto known = std::ranges::find_if(shapes, [&](const auto& one) { return one->recipe == recipe; });
    if (known == shapes.end()) {
        shapes.push_front(make());
        if (shapes.size() > Kept) shapes.pop_back();
    } else {
        std::rotate(shapes.begin(), known, known + 1);
    }
    return shapes.front();
}

}  // namespace engine
