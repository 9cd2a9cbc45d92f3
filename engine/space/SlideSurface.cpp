/*
 * Sweeps a cross-section along a spline into a triangle mesh, for drawing in Sweep() and for
 * collision in RideShape(). Both let PickRings() choose the samples that get a ring, then run a
 * Sweeper over them. FindNormals() has to come first, since shading and winding rest on what it
 * decides. Positions lie ring after ring, Count() to a ring; the quads and the seam shift count on
 * that layout, and caps append behind it.
 */
#include "engine/space/SlideSurface.h"

#include "engine/core/Static.h"

namespace engine {

SlideSection SlideSection::Path(int slices, float size, float rotation, const Curve* shape, float exposure) {
    SlideSection section;
    slices = Max(1, slices);
    section.scaled.reserve(size_t(slices) + 1);
    section.fixed.reserve(size_t(slices) + 1);
    const float c = Cos(rotation * DegreesToRadians), s = Sin(rotation * DegreesToRadians);
    for (int i = 0; i <= slices; i++) {
        const float t = static_cast<float>(i) / static_cast<float>(slices), across = (0.5f - t) * size;
        const float lift = (shape ? shape->Evaluate(t) : 0) * exposure;
        // The width goes into `scaled` and the lift into `fixed`, so a larger sample size widens
        // the path without lifting it further. With size 4 and 2 slices, across is 2, 0, -2. The
        // lift runs at right angles to the rotated line.
        section.scaled.push_back({across * c, across * s});
        section.fixed.push_back({-lift * s, lift * c});
    }
    return section;
}

SlideSection SlideSection::Tube(int sides, float revolve, float size, float rotation) {
    SlideSection section;
    sides = Max(1, sides);
    for (int i = 0; i <= sides; i++) {
        const float part = static_cast<float>(i) / static_cast<float>(sides);
        // The 180 puts the start on the left: with revolve 180 and no rotation the angles run 180,
        // 270, 360, so left, bottom, right. A full 360 ends on its first point again, which
        // FindNormals() takes as closed.
        const float angle = (part * revolve + rotation + 180) * DegreesToRadians;
        section.scaled.push_back(Vector2{Cos(angle), Sin(angle)} * (0.5f * size));
    }
    section.fixed.resize(section.scaled.size());
    return section;
}

Vector3 SlideSection::Center(const SplineSample& sample) const {
    const float scale = usesSampleSize ? sample.size : 1;
    return sample.position + (sample.Right() * offset.x + sample.up * offset.y + sample.forward * offset.z) * scale;
}

Vector3 SlideSection::Point(const SplineSample& sample, int index) const {
    const Vector2 p = scaled[index] * (usesSampleSize ? sample.size : 1) + fixed[index];
    return Center(sample) + sample.Right() * p.x + sample.up * p.y;
}

void PickRings(const SplineCurve& spline, const SweepOptions& options, std::vector<SplineSample>& rings) {
    rings.clear();
    // The negated test also turns away NaN. An empty result tells callers that there is no
    // surface; otherwise there are at least two rings.
    if (spline.Samples().size() < 2 || !(options.clipFrom < options.clipTo)) return;
    const SplineSample first = spline.Evaluate(options.clipFrom), last = spline.Evaluate(options.clipTo);
    rings.reserve(spline.Samples().size());
    rings.push_back(first);
    for (const SplineSample& sample : spline.Samples()) {
        if (sample.percent <= first.percent || sample.percent >= last.percent) continue;
        // The gap is measured from the last ring kept, not from the sample before: with samples
        // 0.4 apart and a spacing of 1, rings follow at 1.2, 2.4 and so on.
        if (sample.distance - rings.back().distance >= options.ringSpacing) rings.push_back(sample);
    }
    rings.push_back(last);
}

namespace {

struct Sweeper {
    const SlideSection& section;
    const Matrix4& toLocal;
    SurfaceMesh& mesh;
    std::vector<Vector2> normals;  // of the section's points, on the side that is the front
    bool frontIsRight = false;     // the front lies to the right of the way from point to point
    bool isLeftwards = false;      // the section's points run from right to left

    void FindNormals(bool outward) {
        const int count = section.Count();
        const auto point = [&](int i) { return section.scaled[i] + section.fixed[i]; };
        // A closed section repeats its first point at the end, so the neighbours there skip the
        // copy and both ends of the seam get the same normal.
        const bool closed = NearlyEqual(point(0), point(count - 1));
        normals.reserve(size_t(count));
        float facing = 0;  // above 0 when the normals to the right face the middle
        for (int i = 0; i < count; i++) {
            const Vector2 before = i > 0 ? point(i - 1) : closed ? point(count - 2) : point(0);
            const Vector2 after = i < count - 1 ? point(i + 1) : closed ? point(1) : point(count - 1);
            const Vector2 way = (after - before).Normalized();
            normals.push_back({way.y, -way.x});
            // A floor 1 below the middle, run from right to left, has normals (0, 1) and adds 1
            // per point. An unrotated one straight through the middle sums to 0, which still has
            // to count as leftwards.
            facing -= Dot(normals.back(), point(i));
        }
        isLeftwards = facing >= 0;
        // The normals were built to the right. They are the front if they face the middle and
        // fronts shall too, or if neither holds; otherwise they are turned.
        frontIsRight = isLeftwards != outward;
        if (frontIsRight) return;
        for (Vector2& normal : normals) normal = -normal;
    }

    // The three parts of the surface itself, each into an empty array.
    void AddPositions(std::span<const SplineSample> rings) {
        const size_t count = section.scaled.size();
        const Matrix4 place = toLocal;
        mesh.positions.resize(rings.size() * count);
        Vector3* position = mesh.positions.data();
        for (const SplineSample& ring : rings) {
            const Vector3 center = section.Center(ring), right = ring.Right(), up = ring.up;
            const float scale = section.usesSampleSize ? ring.size : 1;
            for (size_t i = 0; i < count; i++) {
                const Vector2 p = section.scaled[i] * scale + section.fixed[i];
                *position++ = place.Point(center + right * p.x + up * p.y);
            }
        }
    }

    void AddShading(std::span<const SplineSample> rings) {
        const int count = section.Count();
        mesh.normals.reserve(mesh.positions.size());
        mesh.uvs.reserve(mesh.positions.size());
        for (const SplineSample& ring : rings) {
            const Vector3 right = ring.Right();
            for (int i = 0; i < count; i++) {
                // From 0 to 2 by point index: 5 points give 0, 0.5, 1, 1.5, 2. The flip for
                // leftwards sections keeps -1 on the left.
                const float across = static_cast<float>(i * 2) / static_cast<float>(count - 1);
                mesh.normals.push_back(toLocal.Direction(right * normals[i].x + ring.up * normals[i].y).Normalized());
                mesh.uvs.push_back({isLeftwards ? 1 - across : across - 1, ring.distance});
            }
        }
    }

    void AddQuads(int rings) {
        const int count = section.Count();
        // Corners are relative to the quad's first point, and `count` is the step to the next
        // ring. With 3 points the first quad is 0,1,3 and 1,4,3 when the front is right, else
        // 0,3,1 and 1,3,4: the same triangles wound the other way.
        const int second = frontIsRight ? 1 : count, third = frontIsRight ? count : 1;
        const int fifth = frontIsRight ? count + 1 : count, sixth = frontIsRight ? count : count + 1;
        mesh.indices.resize(size_t((rings - 1) * (count - 1) * 6));
        int32_t* index = mesh.indices.data();
        for (int ring = 0; ring + 1 < rings; ring++)
            for (int i = 0; i + 1 < count; i++)
                for (const int corner : {0, second, third, 1, fifth, sixth}) *index++ = ring * count + i + corner;
    }

    void AddVertex(Vector3 position, Vector3 normal, Vector2 uv) {
        mesh.positions.push_back(toLocal.Point(position));
        mesh.normals.push_back(toLocal.Direction(normal).Normalized());
        mesh.uvs.push_back(uv);
    }

    void AddTriangle(int a, int b, int c, bool turned) {
        mesh.indices.push_back(a);
        mesh.indices.push_back(turned ? c : b);
        mesh.indices.push_back(turned ? b : c);
    }

    // A disc between the points of the section; `forward` tells which way its front looks.
    void AddCap(const SplineSample& ring, bool forward) {
        const int count = section.Count(), first = static_cast<int>(mesh.positions.size());
        const Vector3 normal = forward ? ring.forward : -ring.forward;
        Vector3 middle;
        for (int i = 0; i < count; i++) {
            const Vector3 position = section.Point(ring, i);
            AddVertex(position, normal, section.scaled[i] + section.fixed[i]);
            middle += position / static_cast<float>(count);
        }
        AddVertex(middle, normal, {});
        for (int i = 0; i + 1 < count; i++) {
            const Vector3 corner = section.Point(ring, i), next = section.Point(ring, i + 1);
            // The winding is tested against the normal, so it comes out right whichever way round
            // the section runs.
            AddTriangle(first + i, first + i + 1, first + count,
                        Dot(Cross(next - corner, middle - corner), normal) < 0);
        }
    }
};

}  // namespace

void Sweep(const SplineCurve& spline, const SlideSection& section, const SweepOptions& options, const Matrix4& toLocal,
           SurfaceMesh& mesh) {
    mesh.Clear();
    std::vector<SplineSample> rings;
    PickRings(spline, options, rings);
    const int count = section.Count();
    if (rings.empty() || count < 2) return;

    Sweeper sweeper{section, toLocal, mesh};
    sweeper.FindNormals(options.outward);
    sweeper.AddPositions(rings);
    sweeper.AddShading(rings);
    sweeper.AddQuads(int(rings.size()));
    if (options.caps) {
        // With inward fronts both caps look into the tube, the first forward and the last back;
        // outward turns both.
        sweeper.AddCap(rings.front(), !options.outward);
        sweeper.AddCap(rings.back(), options.outward);
    }
}

ShapeRef RideShape(const SplineCurve& spline, const SlideSection& section, double clipFrom, double clipTo) {
    constexpr float RingSpacing = 1, SeamOverlap = 0.02f;
    // A clipped surface reaches one ring further than it is drawn: riders then find no gap at the seam.
    SweepOptions options{.ringSpacing = RingSpacing};
    if (clipFrom > 0) options.clipFrom = spline.Travel(clipFrom, -RingSpacing);
    if (clipTo < 1) options.clipTo = spline.Travel(clipTo, RingSpacing);
    static Static<SurfaceMesh> mesh;  // keeps its memory
    // Needed even though AddPositions() resizes: without rings nothing below writes, and the last
    // call's surface would go into the shape.
    mesh->Clear();
    std::vector<SplineSample> rings;
    PickRings(spline, options, rings);
    if (!rings.empty() && section.Count() >= 2) {
        const Matrix4 unmoved;
        Sweeper sweeper{section, unmoved, *mesh};
        sweeper.FindNormals(options.outward);
        sweeper.AddPositions(rings);
        sweeper.AddQuads(int(rings.size()));
    }

    const size_t ring = size_t(section.Count()), vertices = mesh->positions.size();
    const Vector3 start = spline.Evaluate(options.clipFrom).forward, end = spline.Evaluate(options.clipTo).forward;
    // The first ring moves back and the last one forward: with 3 points and 12 vertices, 0 to 2
    // and 11 down to 9. Requiring two full rings keeps a vertex from moving twice and leaves an
    // empty mesh alone.
    for (size_t i = 0; i < ring && ring * 2 <= vertices; ++i) {
        mesh->positions[i] -= start * SeamOverlap;
        mesh->positions[vertices - 1 - i] += end * SeamOverlap;
    }
    return Shape::Mesh(mesh->positions, mesh->indices);
}

}  // namespace engine
