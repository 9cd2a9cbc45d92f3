// Queries of one physics step against a whole track: 100 slides of 2,000 triangles and 500 boxes.
// With libembree-dev installed, the same rays are also cast by that library.
#include "engine/space/CollisionWorld.h"
#include "engine/space/SlideSurface.h"

#include <benchmark/benchmark.h>

#ifdef HAVE_EMBREE
#include <embree3/rtcore.h>
#endif

namespace engine {
namespace {

// The ray, sphere and box queries share one constant Track, which TheTrack builds on the first
// call, ahead of the timed loop. They take their starting points from its riders in turn and
// report hits per query, which shows whether a faster run still finds as much. The Embree variant
// casts the same rays at the same triangles, copied from corners. UpdateWorld moves boxes and
// therefore builds a Track of its own, while the last slide and spline measurements need no world.
constexpr CollisionFilter Rider{1, 2 | 4 | 8};

// Forty units long, bent to the side, falling by a twentieth.
SplineCurve Bend(Vector3 start, float side) {
    std::vector<SplinePoint> points;
    for (int i = 0; i <= 4; i++) points.push_back({start + Vector3(side * i * i, -0.5f * i, 10.0f * i)});
    SplineCurve curve;
    curve.Build(points, SplineType::Hermite, 20, {});
    return curve;
}

void SweepTrough(const SplineCurve& curve, int points, SurfaceMesh& mesh) {
    // The keys lie on the parabola 4t * t - 4t: 0 at both ends, with slopes of -4 and 4, and -1 in
    // the middle.
    const Curve trough({{0, 0, -4, -4}, {0.5f, -1, 0, 0}, {1, 0, 4, 4}});
    // Path is given segments, one fewer than the points of a ring.
    Sweep(curve, SlideSection::Path(points - 1, 9.48f, 0, &trough, 1.69f), {}, {}, mesh);
}

struct Track {
    CollisionWorld world;
    std::vector<Vector3> riders;   // above the slides' floors
    std::vector<Vector3> corners;  // of all triangles, those of the boxes too
    size_t slideTriangles = 0;

    Track() {
        uint32_t state = 1;
        const auto chance = [&](float size) {
            // Unsigned overflow wraps and is part of the generator. The upper 24 bits divided by
            // 2^24 give a value from 0 to just below 1, so chance(-40) lies between -40 and 0. The
            // fixed first state repeats the sequence in every run.
            state = state * 1664525 + 1013904223;
            return static_cast<float>(state >> 8) / 16777216.0f * size;
        };
        SurfaceMesh mesh;
        // Reads whatever mesh holds at the time, so it must follow the Sweep of the shape it
        // records. Three corners in world space are stored for each triangle, without sharing.
        const auto keep = [&](const Pose& pose) {
            for (int32_t index : mesh.indices) corners.push_back(pose.Point(mesh.positions[index]));
        };
        for (int i = 0; i < 100; i++) {
            // Five columns 14 units apart in 20 rows. The integer division i / 5 comes first:
            // slide 7 starts at x = 28, y = -2, z = 40. A bend falls 2 units over its 40, so each
            // row starts at the height and distance where the one before it ends.
            const SplineCurve curve = Bend({i % 5 * 14.0f, i / 5 * -2.0f, i / 5 * 40.0f}, 0.3f);
            SweepTrough(curve, 26, mesh);
            // The 2 here and the 8 of the boxes are both in Rider's mask, so its queries can meet
            // either.
            world.Add({Shape::Mesh(mesh.positions, mesh.indices), {}, {2, 1}, static_cast<uint64_t>(i)});
            keep({});
            for (int k = 0; k < 10; k++) {
                const SplineSample sample = curve.Evaluate(chance(1));
                riders.push_back(sample.position + sample.Right() * (chance(4) - 2) - sample.up * 0.5f);
            }
        }
        // Must be counted before the boxes add their corners.
        slideTriangles = corners.size() / 3;
        const SplineCurve edge = [] {
            SplineCurve curve;
            curve.Build(std::array{SplinePoint{{0, 0, -0.5f}}, SplinePoint{{0, 0, 0.5f}}}, SplineType::Hermite, 1, {});
            return curve;
        }();
        // A square with a diagonal of root two has sides of 1, and the edge is 1 long: the
        // triangles match the unit boxes added below.
        Sweep(edge, SlideSection::Tube(4, 360, Sqrt(2), 45), {0, 1, 1, true, true}, {}, mesh);
        for (int i = 0; i < 500; i++) {
            const Pose pose{{chance(60), chance(-40), chance(800)}, Quaternion::Euler(chance(360), chance(360), 0)};
            world.Add({Shape::Box({}, {1, 1, 1}), pose, {8, 1}, static_cast<uint64_t>(1000 + i), true});
            keep(pose);
        }
        world.Update();
    }
};

const Track& TheTrack() {
    static const Track track;
    return track;
}

// Down to the slide and a little askew, ten units long.
const Vector3& RayWay(size_t i) {
    // Made once, so that no sine or normalizing is timed. With 1,000 starting points and 64 ways,
    // the pairs repeat after 8,000 rays.
    static const std::vector<Vector3> ways = [] {
        std::vector<Vector3> made;
        for (float k = 0; k < 64; k++) made.push_back(Vector3(Sin(k) * 0.3f, -1, Cos(k) * 0.3f).Normalized() * 10);
        return made;
    }();
    return ways[i % 64];
}

void Ray(benchmark::State& state) {
    const Track& track = TheTrack();
    size_t i = 0, hits = 0;
    for (auto _ : state) {
        const Vector3 from = track.riders[i % track.riders.size()];
        ClosestHit hit(from);
        track.world.Ray(from, RayWay(i), Rider, hit);
        hits += bool(hit);
        i++;
    }
    state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(i);
    state.counters["triangles"] = static_cast<double>(track.slideTriangles);
}
BENCHMARK(Ray);

#ifdef HAVE_EMBREE
void RayByEmbree(benchmark::State& state) {
    const Track& track = TheTrack();
    const RTCDevice device = rtcNewDevice("threads=1");
    const RTCScene scene = rtcNewScene(device);
    const RTCGeometry geometry = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
    const size_t count = track.corners.size();
    auto* vertices = static_cast<Vector3*>(
        rtcSetNewGeometryBuffer(geometry, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, sizeof(Vector3), count));
    auto* indices = static_cast<unsigned*>(
        rtcSetNewGeometryBuffer(geometry, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3, 3 * sizeof(unsigned), count / 3));
    std::copy(track.corners.begin(), track.corners.end(), vertices);
    // No corner is shared, so triangle n is simply 3n, 3n + 1, 3n + 2.
    for (size_t i = 0; i < count; i++) indices[i] = static_cast<unsigned>(i);
    rtcCommitGeometry(geometry);
    rtcAttachGeometry(scene, geometry);
    // The scene keeps its own reference to the attached geometry.
    rtcReleaseGeometry(geometry);
    rtcCommitScene(scene);

    size_t i = 0, hits = 0;
    for (auto _ : state) {
        const Vector3 from = track.riders[i % track.riders.size()], way = RayWay(i);
        RTCIntersectContext context;
        rtcInitIntersectContext(&context);
        RTCRayHit ray{};
        ray.ray.org_x = from.x, ray.ray.org_y = from.y, ray.ray.org_z = from.z;
        ray.ray.dir_x = way.x, ray.ray.dir_y = way.y, ray.ray.dir_z = way.z;
        // In lengths of the direction, which is 10 units long: the ray ends where the one in Ray
        // does.
        ray.ray.tfar = 1;
        ray.ray.mask = ~0u;
        // Embree writes this only on a hit. Left at zero, a miss would count as a hit on geometry
        // 0.
        ray.hit.geomID = RTC_INVALID_GEOMETRY_ID;
        rtcIntersect1(scene, &context, &ray);
        hits += ray.hit.geomID != RTC_INVALID_GEOMETRY_ID;
        i++;
    }
    state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(i);
    rtcReleaseScene(scene);
    rtcReleaseDevice(device);
}
BENCHMARK(RayByEmbree);
#endif

// One step of 0.02 s at 60 units per second, low above the slide: every second one meets it.
void SphereSweep(benchmark::State& state) {
    const Track& track = TheTrack();
    size_t i = 0, hits = 0;
    for (auto _ : state) {
        const Vector3 from = track.riders[i % track.riders.size()];
        ClosestHit hit(from);
        track.world.SphereCast(from, 0.5f, Vector3(0.1f, -0.5f, 1).Normalized() * 1.2f, Rider, hit);
        hits += bool(hit);
        i++;
    }
    state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(i);
}
BENCHMARK(SphereSweep);

void BoxOverlap(benchmark::State& state) {
    const Track& track = TheTrack();
    const ShapeRef box = Shape::Box({0, -0.5f, 0}, {1, 2, 3});
    std::vector<Touch> touches;
    size_t i = 0, hits = 0;
    for (auto _ : state) {
        TouchList list(touches);
        const Quaternion turn = Quaternion::Euler(3, static_cast<float>(i % 40), 0);
        track.world.Overlap(*box, {track.riders[i % track.riders.size()], turn}, Rider, list);
        // Adds every touch, so this counter can exceed 1, unlike those of the casts.
        hits += touches.size();
        i++;
    }
    state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(i);
}
BENCHMARK(BoxOverlap);

// From the control points to a slide that can be drawn and ridden on: 40 rings of 24 points.
void RebuildSlide(benchmark::State& state) {
    SurfaceMesh mesh;
    for (auto _ : state) {
        SweepTrough(Bend({}, 0.3f), 24, mesh);
        benchmark::DoNotOptimize(Shape::Mesh(mesh.positions, mesh.indices));
    }
    // The 24 has to match the points passed to SweepTrough above.
    state.counters["rings"] = static_cast<double>(mesh.positions.size()) / 24;
}
BENCHMARK(RebuildSlide);

// What a race does between two steps: ten riders' boxes have moved.
void UpdateWorld(benchmark::State& state) {
    Track track;
    float way = 0.4f;
    for (auto _ : state) {
        // From 100 to 460 in steps of 40: past the 100 slides, which Track adds first, and among
        // its 500 boxes.
        for (int i = 0; i < 10; i++) track.world.Change(100 + i * 40).pose.position.z += way;
        track.world.Update();
        // Back and forth, so the boxes do not drift away however many iterations run.
        way = -way;
    }
}
BENCHMARK(UpdateWorld);

void ProjectOnSpline(benchmark::State& state) {
    const SplineCurve curve = Bend({}, 0.3f);
    double sum = 0, i = 0;
    for (auto _ : state) sum += curve.Project({5, 3, Abs(float(i += 1)) * 0.01f});
    // Uses the sum, so that the projections cannot be optimized away.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(ProjectOnSpline);

}  // namespace
}  // namespace engine
