#include "engine/space/SplineCurve.h"

#include "engine/space/CollisionWorld.h"
#include "engine/space/SlideSurface.h"

#include <random>

namespace engine {
namespace {

// A bent slide of some sixty units: the handles lie a third of the way to the neighbour.
std::vector<SplinePoint> Bend() {
    const Vector3 places[] = {{0, 0, 0}, {2, -1, 18}, {12, -2, 32}, {28, -4, 38}, {44, -5, 34}};
    const Vector3 ways[] = {{0, 0, 1}, {0.3f, -0.05f, 1}, {1, -0.05f, 0.8f}, {1, -0.05f, 0}, {1, 0, -0.5f}};
    std::vector<SplinePoint> points;
    for (int i = 0; i < 5; i++) {
        points.push_back({places[i], places[i] - ways[i].Normalized() * 6, places[i] + ways[i].Normalized() * 6});
    }
    return points;
}

SplineCurve Build(const std::vector<SplinePoint>& points, SplineType type = SplineType::Bezier, int rate = 20,
                  const Matrix4& toWorld = {}) {
    SplineCurve curve;
    curve.Build(points, type, rate, toWorld);
    return curve;
}

TEST(Spline, RunsThroughItsPointsWithSteadyFrames) {
    const Matrix4 place = Matrix4::Transform({100, 20, -30}, Quaternion::Euler(0, 70, 0), {1, 1, 1});
    for (const SplineType type : {SplineType::Bezier, SplineType::Hermite}) {
        const std::vector<SplinePoint> points = Bend();
        const SplineCurve curve = Build(points, type, 20, place);
        ASSERT_EQ(curve.Samples().size(), 81u);
        for (int i = 0; i < 5; i++) {
            EXPECT_LT(Distance(curve.EvaluatePoint(i).position, place.Point(points[i].position)), 1e-4f);
            EXPECT_EQ(curve.EvaluatePoint(i).percent, i * 0.25);
        }
        for (const SplineSample& sample : curve.Samples()) {
            EXPECT_NEAR(sample.forward.Length(), 1, 1e-5f);
            EXPECT_NEAR(Dot(sample.up, sample.forward), 0, 1e-5f);
            EXPECT_GT(sample.up.y, 0.9f);
        }
        // Directions follow the positions.
        for (size_t i = 1; i + 1 < curve.Samples().size(); i++) {
            const Vector3 way = curve.Samples()[i + 1].position - curve.Samples()[i - 1].position;
            EXPECT_LT(Angle(way, curve.Samples()[i].forward), 1.5f) << i;
        }
    }
    EXPECT_EQ(SplineCurve().Evaluate(0.5).position, Vector3());
    EXPECT_EQ(Build({{{1, 2, 3}}}).Evaluate(0.5).position, Vector3(1, 2, 3));
}

TEST(Spline, BanksWithoutACrease) {
    std::vector<SplinePoint> points;
    for (const float bank : {0.0f, 20.0f, 30.0f, 20.0f, 0.0f}) {
        const Vector3 place(0, 0, 10 * float(points.size())), third(0, 0, 10 / 3.0f);
        points.push_back({place, place - third, place + third, Quaternion::Euler(0, 0, bank) * Vector3::Up()});
    }
    const SplineCurve curve = Build(points);
    const std::span<const SplineSample> samples = curve.Samples();
    EXPECT_LT(Angle(samples[0].up, samples[1].up), 0.2f) << "level curves go before and after";
    for (size_t i = 2; i < samples.size(); ++i)
        EXPECT_NEAR(Angle(samples[i - 2].up, samples[i - 1].up), Angle(samples[i - 1].up, samples[i].up), 0.35f) << i;
    EXPECT_LT(Angle(curve.EvaluatePoint(2).up, points[2].normal), 0.01f);
}

TEST(Spline, KeepsAFrameWhereItPointsStraightUp) {
    // A bend that ends in a straight climb, where the normals say nothing.
    const SplineCurve curve = Build({{{0, 0, 0}, {0, 0, -3}, {0, 0, 3}},
                                     {{0, 5, 5}, {0, 2, 5}, {0, 8, 5}},
                                     {{0, 15, 5}, {0, 12, 5}, {0, 18, 5}, {}}});
    for (const SplineSample& sample : curve.Samples()) {
        ASSERT_NEAR(sample.up.Length(), 1, 1e-5f);
        ASSERT_LE(sample.up.z, 0);  // leaning back all the way
        ASSERT_NEAR(sample.Right().x, 1, 1e-5f);
    }
    // Handles on their points leave no direction there; the neighbours tell it.
    const SplineCurve straight = Build({{{0, 0, 0}, {0, 0, 0}, {0, 0, 0}}, {{0, 0, 9}, {0, 0, 9}, {0, 0, 9}}});
    EXPECT_EQ(straight.Evaluate(0).forward, Vector3::Forward());
    EXPECT_EQ(straight.Evaluate(1).forward, Vector3::Forward());
}

TEST(Spline, ProjectsToTheNearestPointInARange) {
    const SplineCurve curve = Build(Bend(), SplineType::Bezier, 31);
    std::mt19937 random(3);
    const auto chance = [&](float low, float high) { return low + (high - low) * float(random() / 4294967296.0); };
    for (int round = 0; round < 2000; round++) {
        const float size = round % 2 ? 8 : 200;
        const Vector3 point = curve.Evaluate(chance(0, 1)).position +
                              Vector3(chance(-size, size), chance(-size, size), chance(-size, size));
        const double from = round % 3 ? 0 : chance(0, 0.9f), to = round % 3 ? 1 : from + chance(0, 0.5f);
        const double found = curve.Project(point, from, to);
        ASSERT_GE(found, from);
        ASSERT_LE(found, std::min(to, 1.0));
        float nearest = Infinity;
        for (int i = 0; i <= 3000; i++) {
            nearest =
                Min(nearest, Distance(curve.Evaluate(from + (std::min(to, 1.0) - from) * i / 3000).position, point));
        }
        ASSERT_LT(Distance(curve.Evaluate(found).position, point), nearest + 1e-4f);
    }
}

TEST(Spline, TravelsThereAndBack) {
    const SplineCurve curve = Build(Bend());
    EXPECT_NEAR(curve.Length(), 70, 1);
    for (double start = 0.05; start < 0.6; start += 0.037) {
        for (const float distance : {0.01f, 3.3f, 20.0f}) {
            const double there = curve.Travel(start, distance);
            EXPECT_NEAR(curve.DistanceAt(there) - curve.DistanceAt(start), distance, 1e-4);
            EXPECT_NEAR(curve.Travel(there, -distance), start, 1e-6);
        }
    }
    EXPECT_EQ(curve.Travel(0.5, 1000), 1);
    EXPECT_EQ(curve.Travel(0.5, -1000), 0);
    EXPECT_EQ(curve.Evaluate(std::numeric_limits<double>::quiet_NaN()).percent, 1);
}

TEST(Slide, HasTheCrossSectionsThatRidersExpect) {
    const SlideSection tube = SlideSection::Tube(8, 360, 4, 0);
    ASSERT_EQ(tube.Count(), 9);
    EXPECT_TRUE(NearlyEqual(tube.scaled[0], {-2, 0}));
    EXPECT_TRUE(NearlyEqual(tube.scaled[2], {0, -2}));
    EXPECT_TRUE(NearlyEqual(tube.scaled[8], tube.scaled[0]));

    const Curve trough({{0, 0, -4, -4}, {0.5f, -1, 0, 0}, {1, 0, 4, 4}});
    const SlideSection path = SlideSection::Path(2, 6, 0, &trough, 1.5f);
    EXPECT_EQ(path.scaled, (std::vector<Vector2>{{3, 0}, {0, 0}, {-3, 0}}));
    EXPECT_EQ(path.fixed[1], Vector2(0, -1.5f));
    const SlideSection turned = SlideSection::Path(2, 6, 90, &trough, 1.5f);
    EXPECT_TRUE(NearlyEqual(turned.scaled[0], {0, 3}));
    EXPECT_TRUE(NearlyEqual(turned.fixed[1], {1.5f, 0}));

    SlideSection moved = path;
    moved.offset = {1, 2, 3};
    const SplineSample sample{0, {10, 0, 0}, Vector3::Right(), Vector3::Up(), 2, 0};  // runs along x: its right is -z
    EXPECT_LT(Distance(moved.Point(sample, 0), {16, 4, -8}), 1e-5f);
    moved.usesSampleSize = false;
    EXPECT_LT(Distance(moved.Point(sample, 1), {13, 0.5f, -1}), 1e-5f);
}

TEST(Slide, IsDrawnAndRiddenOnTheSamePoints) {
    const SplineCurve curve = Build(Bend(), SplineType::Bezier, 40);
    const Curve trough({{0, 0, -4, -4}, {0.5f, -1, 0, 0}, {1, 0, 4, 4}});
    for (const bool tube : {false, true}) {
        for (const bool outward : {false, true}) {
            const SlideSection section =
                tube ? SlideSection::Tube(16, 360, 6, 0) : SlideSection::Path(16, 8, 0, &trough, 1.3f);
            SweepOptions options;
            options.outward = outward;
            SurfaceMesh mesh;
            std::vector<SplineSample> rings;
            const Matrix4 place = Matrix4::Transform({5, -3, 2}, Quaternion::Euler(0, 30, 0), {1, 1, 1});
            Sweep(curve, section, options, place.AffineInverse(), mesh);
            PickRings(curve, options, rings);
            ASSERT_EQ(mesh.positions.size(), rings.size() * 17);
            for (size_t i = 1; i + 1 < rings.size(); i++) EXPECT_GE(rings[i].distance - rings[i - 1].distance, 1);
            EXPECT_EQ(rings.back().percent, 1);
            EXPECT_EQ(mesh.uvs.back(), Vector2(tube ? 1 : -1, curve.Length()));

            // Fronts and normals agree, and face the spline unless turned outward.
            for (size_t i = 0; i < mesh.indices.size(); i += 3) {
                const Vector3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                              c = mesh.positions[mesh.indices[i + 2]];
                ASSERT_GT(Dot(Cross(b - a, c - a).Normalized(), mesh.normals[mesh.indices[i]]), 0.8f);
            }
            // A rider's ray from the spline meets the surface where the drawing has it.
            CollisionWorld world;
            world.Add({Shape::Mesh(mesh.positions, mesh.indices), {{5, -3, 2}, Quaternion::Euler(0, 30, 0)}});
            world.Update();
            for (size_t i = 0; i < rings.size(); i++) {
                const Vector3 floor = section.Point(rings[i], tube ? 4 : 8), from = rings[i].position;
                const Vector3 inwards = rings[i].forward * (i == 0 ? 0.01f : i + 1 == rings.size() ? -0.01f : 0);
                ClosestHit hit(from + inwards);
                world.Ray(from + inwards, (floor - from) * 2, {}, hit);
                ASSERT_TRUE(hit) << i;
                EXPECT_LT(Distance(hit.hit.point, floor), 0.02f);
                EXPECT_GT(Dot(hit.hit.normal, rings[i].up) * (outward ? -1 : 1), 0.95f);
            }
        }
    }
}

TEST(Slide, HasNoGapWhereTheNextOneBegins) {
    // Far out, both sides of a joint are rounded apart; a rider's ray runs exactly in the plane between them. The
    // first slide's start has nothing beyond.
    const Curve trough({{0, 0, -4, -4}, {0.5f, -1, 0, 0}, {1, 0, 4, 4}});
    const SlideSection section = SlideSection::Path(16, 9.48f, 0, &trough, 1.69f);
    for (int i = 0; i < 200; i++) {
        Pose place{{i * 17.3f, i * -1.9f, i * 13.1f}, Quaternion::Euler(0, i % 2 ? 0 : i * 31.0f, 0)};
        CollisionWorld world;
        SurfaceMesh mesh;
        SplineSample ends[2];
        for (SplineSample& end : ends) {
            const Matrix4 toWorld = Matrix4::Transform(place.position, place.rotation, {1, 1, 1});
            const SplineCurve curve = Build(Bend(), SplineType::Bezier, 20, toWorld);
            Sweep(curve, section, {}, {}, mesh);
            world.Add({Shape::Mesh(mesh.positions, mesh.indices)});
            end = curve.Evaluate(0);
            place = {curve.Evaluate(1).position, YawOnly(curve.Evaluate(1).Rotation())};
        }
        world.Update();
        for (const SplineSample& end : ends) {
            for (int roll = -40; roll <= 40; roll += 8) {
                const Vector3 down = Quaternion::AngleAxis(static_cast<float>(roll), end.forward) * -end.up;
                ClosestHit hit(end.position);
                world.Ray(end.position, down * 10, {}, hit);
                ASSERT_TRUE(hit) << i << ", " << roll;
            }
        }
    }
}

TEST(Slide, CanBeClippedAndClosed) {
    const SplineCurve curve = Build({{{0, 0, 0}, {}, {}}, {{0, 0, 30}, {}, {}}}, SplineType::Hermite);
    SweepOptions options{0.25, 0.5, 1, true, true};
    SurfaceMesh mesh;
    Sweep(curve, SlideSection::Tube(12, 360, 2, 0), options, {}, mesh);
    Bounds box = Bounds::FromMinMax(mesh.positions[0], mesh.positions[0]);
    for (Vector3 p : mesh.positions) box.Encapsulate(p);
    EXPECT_LT(Distance(box.Min(), {-1, -1, 7.5f}), 1e-4f);
    EXPECT_LT(Distance(box.Max(), {1, 1, 15}), 1e-4f);

    // Closed: its volume by the fronts is that of the bar.
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        const Vector3 a = mesh.positions[mesh.indices[i]], b = mesh.positions[mesh.indices[i + 1]],
                      c = mesh.positions[mesh.indices[i + 2]];
        volume += Dot(a, Cross(b, c)) / 6;
    }
    EXPECT_NEAR(volume, 12 * 0.5f * Sin(Pi / 6) * 7.5f, 0.01f);
    options.clipTo = 0.1;
    Sweep(curve, SlideSection::Tube(12, 360, 2, 0), options, {}, mesh);
    EXPECT_TRUE(mesh.indices.empty());
}

}  // namespace
}  // namespace engine
