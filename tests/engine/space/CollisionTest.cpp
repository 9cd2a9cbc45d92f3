// Every query is checked against slow and plain geometry in double precision, on seeded random scenes.
#include "engine/space/CollisionWorld.h"

#include "engine/space/Distance.h"
#include "engine/space/Triangles.h"

#include <random>

namespace engine {
namespace {

// Random numbers that repeat: the C++ standard fixes what mt19937 yields for a seed, so a failure
// reported with its seed and round can be run again.
class Chance {
public:
    explicit Chance(uint32_t seed) : engine(seed) {}
    // Dividing by 2^32 gives a double below 1, but the cast to float can round the largest ones up
    // to 1, so high itself can come out.
    float Between(float low, float high) { return low + (high - low) * static_cast<float>(engine() / 4294967296.0); }
    int Below(int count) { return static_cast<int>(engine() % count); }
    Vector3 Point(float size) { return {Between(-size, size), Between(-size, size), Between(-size, size)}; }
    // The small step in z gives a draw of exactly zero a length, so that it can be normalized.
    Vector3 Direction() { return (Point(1) + Vector3(0, 0, 1e-3f)).Normalized(); }
    Quaternion Turn() { return Quaternion::Euler(Between(0, 360), Between(0, 360), Between(0, 360)); }

private:
    std::mt19937 engine;
};

// A vector in doubles, against which the float results are measured. It converts from Vector3
// implicitly, so both kinds mix in one expression.
struct Exact {
    double x, y, z;
    Exact(Vector3 v) : x(v.x), y(v.y), z(v.z) {}
    Exact(double x, double y, double z) : x(x), y(y), z(z) {}
    Exact operator+(Exact b) const { return {x + b.x, y + b.y, z + b.z}; }
    Exact operator-(Exact b) const { return {x - b.x, y - b.y, z - b.z}; }
    Exact operator*(double s) const { return {x * s, y * s, z * s}; }
};
double Dot(Exact a, Exact b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Exact Cross(Exact a, Exact b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
double Length(Exact a) { return std::sqrt(Dot(a, a)); }

double ToSegment(Exact p, Exact a, Exact b) {
    const Exact way = b - a;
    // The share of the way nearest to p, kept on the segment. From (0, 0, 0) to (2, 0, 0), the
    // point (3, 1, 0) gives 6 / 4 = 1.5, cut to 1, and a distance of about 1.414. Equal ends give
    // 0 and the distance to a.
    const double square = Dot(way, way), t = square > 0 ? std::clamp(Dot(p - a, way) / square, 0.0, 1.0) : 0;
    return Length(p - (a + way * t));
}

// If p projects into the triangle, its height over the plane is the distance, otherwise the
// nearest edge decides. A triangle shrunk to a line or point has no area and falls through to its
// edges.
double ToTriangle(Exact p, Exact a, Exact b, Exact c) {
    const Exact normal = Cross(b - a, c - a);
    // This is twice the triangle's area, and the length of normal, which is why the height below
    // is divided by it.
    const double area = Length(normal);
    const bool above = area > 0 && Dot(Cross(b - a, p - a), normal) >= 0 && Dot(Cross(c - b, p - b), normal) >= 0 &&
                       Dot(Cross(a - c, p - c), normal) >= 0;
    if (above) return std::abs(Dot(p - a, normal)) / area;
    return std::min({ToSegment(p, a, b), ToSegment(p, b, c), ToSegment(p, c, a)});
}

// A body as the test knows it: corners of triangles in the world, or a solid.
struct Model {
    // Only meshes fill corners, three for each triangle and already placed in the world.
    // DistanceTo tells meshes from solids by whether it is empty, and moving the body afterwards
    // doesn't move the corners.
    Body body;
    std::vector<Vector3> corners;

    double DistanceTo(Exact p) const {  // 0 inside solids
        double nearest = 1e9;
        for (size_t i = 0; i < corners.size(); i += 3) {
            nearest = std::min(nearest, ToTriangle(p, corners[i], corners[i + 1], corners[i + 2]));
        }
        if (!corners.empty()) return nearest;
        const Shape& shape = *body.shape;
        const auto place = [&](Vector3 local) { return Exact(body.pose.Point(local)); };
        switch (shape.GetKind()) {
            case Shape::Kind::Sphere: nearest = Length(p - place(shape.Points()[0])); break;
            case Shape::Kind::Capsule:
                nearest = ToSegment(p, place(shape.Points()[0]), place(shape.Points()[1]));
                break;
            case Shape::Kind::Box: {
                const Pose frame = body.pose * shape.Frame();
                const Exact d = p - frame.position, half = shape.HalfSize();
                // How far p lies beyond the box along one axis, 0 if within. With half sizes of 1
                // and p at (3, 2, 0) in the box's frame, the parts are 2, 1 and 0, and the
                // distance is about 2.236.
                const auto out = [&](Vector3 axis, double reach) {
                    return std::max(0.0, std::abs(Dot(d, Exact(frame.rotation * axis))) - reach);
                };
                nearest = Length({out({1, 0, 0}, half.x), out({0, 1, 0}, half.y), out({0, 0, 1}, half.z)});
                break;
            }
            default: {  // a tetrahedron: inside when on the inner side of all faces, else nearest to one of them
                const Exact c[] = {place(shape.Points()[0]), place(shape.Points()[1]), place(shape.Points()[2]),
                                   place(shape.Points()[3])};
                bool inside = true;
                for (int i = 0; i < 4; i++) {
                    const Exact a = c[i], b = c[(i + 1) % 4], e = c[(i + 2) % 4], opposite = c[(i + 3) % 4];
                    const Exact normal = Cross(b - a, e - a);
                    // The product isn't negative when p and the fourth corner lie on the same side
                    // of this face. Comparing with that corner makes the winding of the face
                    // irrelevant.
                    inside &= Dot(normal, p - a) * Dot(normal, opposite - a) >= 0;
                    nearest = std::min(nearest, ToTriangle(p, a, b, e));
                }
                if (inside) nearest = 0;
            }
        }
        // Spheres and capsules were measured as a point and a segment until here. Taking off the
        // radius makes them round, and the lower bound turns depth inside into 0.
        return std::max(0.0, nearest - shape.Radius());
    }
};

// Yields one of the solids or a mesh. The tests use user as an index into their list of models, so
// it has to match the model's place there.
Model RandomModel(Chance& chance, uint64_t user, float size = 10) {
    Model model;
    model.body = {nullptr, {chance.Point(size), chance.Turn()}, {}, user, chance.Below(2) == 0, {}};
    const Vector3 center = chance.Point(1);
    // Numbers 4 and 5 both go to default, so about a third of the models are meshes.
    switch (chance.Below(6)) {
        case 0: model.body.shape = Shape::Sphere(center, chance.Between(0.1f, 2)); break;
        case 1: model.body.shape = Shape::Capsule(center, chance.Point(2), chance.Between(0.1f, 1)); break;
        case 2:
            model.body.shape = Shape::Hull(std::array{center, chance.Point(2), chance.Point(2), chance.Point(2)});
            break;
        case 3: {
            const Vector3 extent{chance.Between(0.1f, 4), chance.Between(0.1f, 4), chance.Between(0, 4)};
            model.body.shape = Shape::Box(center, extent, chance.Turn());
            break;
        }
        default: {  // a crumpled sheet, with some triangles that have shrunk to a line or a point
            std::vector<Vector3> vertices;
            std::vector<int32_t> indices;
            const int side = 2 + chance.Below(6);
            for (int i = 0; i <= side; i++) {
                for (int k = 0; k <= side; k++)
                    vertices.push_back({i - side * 0.5f, chance.Between(-0.3f, 0.3f), k - side * 0.5f});
            }
            // Moving a vertex onto the first one is what makes triangles shrink. If the first
            // itself is drawn, nothing changes.
            if (chance.Below(3) == 0) vertices[chance.Below(int(vertices.size()))] = vertices[0];
            for (int i = 0; i < side; i++) {
                for (int k = 0; k < side; k++) {
                    // The corners of one square of the grid, whose rows hold side + 1 vertices.
                    // With side 2, i 1 and k 0 they are 3, 4, 6 and 7, giving the triangles 3, 6,
                    // 4 and 4, 6, 7.
                    const int a = i * (side + 1) + k, b = a + 1, c = a + side + 1, d = c + 1;
                    indices.insert(indices.end(), {a, c, b, b, c, d});
                }
            }
            model.body.shape = Shape::Mesh(vertices, indices);
            // The corners follow the indices, so every three in a row are one triangle, as
            // DistanceTo and the ray test read them.
            for (int index : indices) model.corners.push_back(model.body.pose.Point(vertices[index]));
        }
    }
    return model;
}

// A random scene, held both as plain models and as a world. Each body's user is its index in
// models, which leads from a hit back to its model.
struct Playground {
    std::vector<Model> models;
    CollisionWorld world;

    explicit Playground(uint32_t seed, int count = 40) {
        Chance chance(seed);
        for (int i = 0; i < count; i++) models.push_back(RandomModel(chance, i));
        for (const Model& model : models) world.Add(model.body);
        // Bodies can't be found by queries until the world is updated.
        world.Update();
    }
};

TEST(Distance, ComesWithItsProof) {
    Chance chance(1);
    for (int round = 0; round < 20000; round++) {
        std::vector<Vector3> a(1 + chance.Below(8)), b(1 + chance.Below(8));
        const Vector3 offset = chance.Direction() * chance.Between(0, 5);
        for (Vector3& p : a) p = chance.Point(1);
        for (Vector3& p : b) p = chance.Point(1) + offset;
        // A shared point in every fifth round makes certain that touching sets occur, and there
        // the distance must be exactly 0.
        if (round % 5 == 0) b[0] = a[0];
        const Gap gap = Between(a, b);
        if (round % 5 == 0) { EXPECT_EQ(gap.distance, 0); }
        if (gap.distance == 0) {  // then no direction parts them
            for (int i = 0; i < 50; i++) {
                // The shift between the two sets is tried first, being the direction most likely
                // to part them.
                const Vector3 way = i == 0 ? offset : chance.Direction();
                float highest = -1e9f, lowest = 1e9f;
                for (Vector3 p : a) highest = Max(highest, engine::Dot(p, way));
                for (Vector3 p : b) lowest = Min(lowest, engine::Dot(p, way));
                ASSERT_LE(lowest, highest + 1e-5f) << round;
            }
            continue;
        }
        // They are as far apart along `away` as the nearest point says, so nothing can be nearer.
        double first = 1e9, second = -1e9;
        // `away` points from b to a. The lowest of a less the highest of b along it is the width
        // of an empty slab between them, so no two points can be closer than that.
        for (Vector3 p : a) first = std::min(first, Dot(Exact(p), gap.away));
        for (Vector3 p : b) second = std::max(second, Dot(Exact(p), gap.away));
        ASSERT_NEAR(first - second, gap.distance, 1e-5) << round;
        // The reported point has to lie on b's side of that slab, as far along `away` as b
        // reaches.
        ASSERT_NEAR(Dot(Exact(gap.point), gap.away), second, 1e-5) << round;
    }
}

TEST(Casts, RaysMeetTheFirstSurface) {
    int hits = 0;
    for (uint32_t seed = 0; seed < 40; seed++) {
        Playground scene(seed);
        Chance chance(seed + 1000);
        for (int round = 0; round < 150; round++) {
            // The ray ends between a fifth of the way to a random point and twice as far, so some
            // stop short of what lies ahead.
            const Vector3 from = chance.Point(12), way = (chance.Point(12) - from) * chance.Between(0.2f, 2);
            ClosestHit closest(from);
            scene.world.Ray(from, way, {}, closest);

            // Triangles exactly; what lies within a hair of an edge may count or not.
            double sure = 2, possible = 2;
            // Both limits start at 2, beyond any share of the way, which stands for no triangle
            // met.
            for (const Model& model : scene.models) {
                for (size_t i = 0; i < model.corners.size(); i += 3) {
                    const Exact a = model.corners[i], ab = Exact(model.corners[i + 1]) - a,
                                ac = Exact(model.corners[i + 2]) - a;
                    // Solves from + way * share = a + ab * v + ac * w with cross products. The ray
                    // meets the triangle where v and w aren't negative and add up to 1 at most.
                    const Exact across = Cross(Exact(way), ac), out = Exact(from) - a, turned = Cross(out, ab);
                    const double area = Dot(ab, across), v = Dot(out, across) / area,
                                 w = Dot(Exact(way), turned) / area;
                    const double share = Dot(ac, turned) / area;
                    // Written as a negation so that NaN is skipped too, which a shrunk triangle
                    // gives when its zero area divides zero.
                    if (!(share >= 0 && share <= 1)) continue;
                    // `sure` takes only hits clearly inside, `possible` also those slightly
                    // outside. The world's answer may come no later than the first and, on a mesh,
                    // no earlier than the second.
                    if (v >= 1e-4 && w >= 1e-4 && v + w <= 1 - 1e-4) sure = std::min(sure, share);
                    if (v >= -2e-3 && w >= -2e-3 && v + w <= 1 + 2e-3) possible = std::min(possible, share);
                }
            }
            // Solids by their distance: none is entered before the hit.
            const double reached = closest ? closest.hit.fraction : 1;
            for (const Model& model : scene.models) {
                if (!model.corners.empty()) continue;
                for (int i = 0; i < 60; i++) {
                    const Exact p = Exact(from) + Exact(way) * (reached * i / 60);
                    // Samples in the last 1e-4 before the hit are let off, as rounding may put
                    // them inside. With a start inside a solid, reached is 0 and that covers every
                    // sample.
                    ASSERT_TRUE(model.DistanceTo(p) > 0 || reached - reached * i / 60 < 1e-4) << seed << ", " << round;
                }
            }
            ASSERT_LE(reached, sure + 1e-4) << seed << ", " << round;
            if (!closest) continue;
            hits++;
            const Model& model = scene.models[closest.hit.body->user];
            ASSERT_LT(model.DistanceTo(closest.hit.point), 5e-3);
            if (!model.corners.empty()) { ASSERT_GE(reached, possible - 1e-4); }
            ASSERT_NEAR(closest.hit.normal.Length(), 1, 1e-4);
            // Only solids turn their normal against the ray. A mesh keeps its front, whichever
            // side the ray comes from.
            if (model.corners.empty()) { ASSERT_LE(engine::Dot(closest.hit.normal, way), 1e-4f); }
        }
    }
    // Guards against checks that pass because nothing was met: at least a quarter of the 6000 rays
    // must hit.
    EXPECT_GT(hits, 1500);
}

// Checks a cast of something whose distance to a model is `distance(model, share of the way)`.
template <typename Distance>
void ExpectFirstContact(const Playground& scene, const ClosestHit& closest, Distance distance,
                        const std::string& where) {
    // A miss counts as the full way, so the samples below then search all of it for something
    // overlooked.
    const double reached = closest ? closest.hit.fraction : 1;
    for (const Model& model : scene.models) {
        for (int i = 0; i < 40; i++) {
            const double share = reached * i / 40;
            // The contact itself is left out here and checked below. If the cast starts in
            // contact, reached is 0 and no sample is tested.
            if (share < reached) { ASSERT_GT(distance(model, share), -1e-4) << where << " passes " << model.body.user; }
        }
    }
    if (closest) {
        // The distance is negative when the start overlaps the model, which counts as contact just
        // like 0.
        ASSERT_NEAR(std::max(0.0, distance(scene.models[closest.hit.body->user], reached)), 0, 1e-4) << where;
    }
}

TEST(Casts, SpheresStopAtTheFirstContact) {
    int hits = 0, started = 0;
    for (uint32_t seed = 0; seed < 20; seed++) {
        Playground scene(seed);
        Chance chance(seed + 2000);
        for (int round = 0; round < 100; round++) {
            const float radius = chance.Between(0.02f, 1.5f);
            const Vector3 from = chance.Point(12), way = chance.Point(8);
            ClosestHit closest(from);
            scene.world.SphereCast(from, radius, way, {}, closest);
            const auto distance = [&](const Model& model, double share) {
                // A sphere touches a model when its center is one radius away, so the sweep
                // reduces to the distance of a moving point.
                return model.DistanceTo(Exact(from) + Exact(way) * share) - radius;
            };
            const std::string where = "seed " + std::to_string(seed) + ", round " + std::to_string(round);
            // A failed ASSERT in a helper only leaves the helper. The wrapper makes it end the
            // test as well.
            ASSERT_NO_FATAL_FAILURE(ExpectFirstContact(scene, closest, distance, where));
            if (!closest) continue;
            hits++;
            const CastHit& hit = closest.hit;
            ASSERT_NEAR(hit.normal.Length(), 1, 1e-4) << where;
            // With a start in contact there is no moment of touching to check: the center may be
            // nearer than the radius, and the way may lead out.
            if (hit.fraction == 0) {
                started++;
                continue;
            }
            const Vector3 center = from + way * hit.fraction;
            // At the moment of contact the center lies exactly one radius from the point, along
            // the normal.
            ASSERT_LT(Distance(hit.point + hit.normal * radius, center), 2e-4f) << where;
            ASSERT_LT(engine::Dot(hit.normal, way), 1e-4f) << where;
        }
    }
    EXPECT_GT(hits, 500);
    EXPECT_GT(started, 100);
}

TEST(Casts, MeetEdgesAndCornersThatTrianglesShare) {
    // A fan of narrow triangles around a corner, far from the origin: rays at its corners and edges never slip through.
    const Vector3 middle{2000.3f, -70.1f, 911.7f};
    std::vector<Vector3> vertices{middle};
    std::vector<int32_t> indices;
    for (int i = 0; i < 32; i++) {
        vertices.push_back(middle + Vector3(Cos(i * Pi / 16) * 3, Sin(i * 0.7f) * 0.2f, Sin(i * Pi / 16) * 3));
        // The remainder closes the fan: the last triangle is 0, 32, 1.
        indices.insert(indices.end(), {0, 1 + i, 1 + (i + 1) % 32});
    }
    CollisionWorld world;
    world.Add({Shape::Mesh(vertices, indices)});
    world.Update();
    Chance chance(5);
    for (int i = 0; i < 20000; i++) {
        // Every third ray aims at the common corner, the others at a place on an edge that two
        // triangles share.
        const Vector3 target = LerpUnclamped(middle, vertices[1 + i % 32], i % 3 == 0 ? 0 : chance.Between(0, 0.9f));
        // The height is between 3 and 9 above or below the target, and the ray runs twice that way
        // back, so it meets the fan at half of its length.
        const Vector3 out = (Vector3(0, i % 2 ? 2.0f : -2.0f, 0) + chance.Point(1)) * 3.0f;
        ClosestHit closest(target + out);
        world.Ray(target + out, out * -2, {}, closest);
        ASSERT_TRUE(closest) << i;
        ASSERT_NEAR(closest.hit.fraction, 0.5f, 1e-3f);
        // With this winding the front faces down, so the normal must do so even for rays from
        // above.
        ASSERT_GT(closest.hit.normal.y * -1, 0.5f);  // the front, from either side
    }
}

TEST(Casts, StartInsideOrBehind) {
    CollisionWorld world;
    world.Add({Shape::Box({}, {2, 2, 2}), {{0, 0, 0}, {}}, {}, 1});
    world.Add({Shape::Sphere({}, 1), {{5, 0, 0}, {}}, {}, 2});
    const std::array sheet{Vector3(9, -2, -2), Vector3(9, 2, -2), Vector3(9, 0, 3)};
    world.Add({Shape::Mesh(sheet, std::array{0, 1, 2}), {}, {}, 3});
    world.Update();
    for (const float x : {0.2f, 5.3f}) {
        ClosestHit inside({x, 0, 0});
        world.Ray({x, 0, 0}, {3, 0, 0}, {}, inside);
        ASSERT_TRUE(inside);
        // Inside a solid there is no surface to take a normal from, so it is the reverse of the
        // ray's direction.
        EXPECT_EQ(inside.hit.fraction, 0);
        EXPECT_EQ(inside.hit.normal, Vector3(-1, 0, 0));
    }
    // A collector that refuses what it starts in sees what lies behind, and fronts stay fronts from behind.
    struct Outside : ClosestHit {
        using ClosestHit::ClosestHit;
        bool Accepts(const CastHit& hit) const override { return hit.fraction > 0; }
    };
    // The ray starts inside the box, which is refused, so the sphere at 5 is the next one.
    Outside next({0.2f, 0, 0});
    world.Ray({0.2f, 0, 0}, {20, 0, 0}, {}, next);
    EXPECT_EQ(next.hit.body->user, 2u);
    // One ray starts in the sphere and meets the sheet at 9 from the near side, the other comes
    // from 12 on the far side. Both must report the same normal.
    Outside there({5, 0, 0}), back({12, 0, 0});
    world.Ray({5, 0, 0}, {20, 0, 0}, {}, there);
    world.Ray({12, 0, 0}, {-5, 0, 0}, {}, back);
    EXPECT_EQ(there.hit.body->user, 3u);
    EXPECT_EQ(there.hit.normal, back.hit.normal);

    // A sphere that rests against the sheet is told so, with the way out, on both sides.
    for (const float side : {-1.0f, 1.0f}) {
        // The center is 0.4 from the sheet with a radius of 0.5, so the sphere overlaps it by 0.1
        // while moving along it. The normal points to the center's side, not to the sheet's front.
        ClosestHit resting({9 + side * 0.4f, 0, 0});
        world.SphereCast({9 + side * 0.4f, 0, 0}, 0.5f, {0, 0.1f, 0}, {}, resting);
        EXPECT_EQ(resting.hit.fraction, 0);
        EXPECT_LT(Distance(resting.hit.normal, {side, 0, 0}), 1e-5f);
    }
    ClosestHit still({0, 0, 0});
    // A ray without length, from a point outside all three bodies, meets nothing.
    world.Ray({3, 0, 0}, {0, 0, 0}, {}, still);
    EXPECT_FALSE(still);
}

TEST(Casts, NothingFastPassesAWall) {
    std::vector<Vector3> vertices;
    std::vector<int32_t> indices;
    for (int i = 0; i <= 20; i++) {
        for (int k = 0; k <= 20; k++) vertices.push_back({i * 0.7f - 7, k * 0.7f - 7, 1500.25f});
    }
    for (int i = 0; i < 20; i++) {
        for (int k = 0; k < 20; k++) {
            // Rows hold 21 vertices, so a + 21 is the neighbour in the next row.
            const int a = i * 21 + k;
            indices.insert(indices.end(), {a, a + 21, a + 1, a + 1, a + 21, a + 22});
        }
    }
    CollisionWorld world;
    world.Add({Shape::Mesh(vertices, indices)});
    world.Update();
    Chance chance(7);
    for (int i = 0; i < 10000; i++) {
        // The remainders by 2 and 4 pair both radii with both sides of the wall.
        const float radius = i % 2 ? 0.5f : 0.05f, side = i % 4 < 2 ? 1 : -1;
        Vector3 direction = chance.Direction();
        // Turns the direction towards the wall from whichever side the sphere starts on.
        direction.z = -side * Abs(direction.z);
        // The start is at most 1 from the middle and three steps of 2 follow, so the sphere stays
        // about within the 7 that the wall reaches and can't just go round it.
        Vector3 place{chance.Between(-1, 1), chance.Between(-1, 1), 1500.25f + side * chance.Between(radius, 3)};
        Vector3 way = direction * 2;            // 100 units per second
        for (int step = 0; step < 3; step++) {  // three steps, each sliding along what it meets
            Vector3 rest = way;
            for (int slide = 0; slide < 3 && rest != Vector3{}; slide++) {
                ClosestHit hit(place);
                world.SphereCast(place, radius, rest, {}, hit);
                if (!hit) {
                    place += rest;
                    break;
                }
                place += rest * hit.hit.fraction;
                rest = rest * (1 - hit.hit.fraction);
                // Takes away the part of the rest that points into the surface and adds a slight
                // push off it. A rest of (1, 0, -1) on a normal of (0, 0, 1) becomes (1, 0,
                // 0.001). Min leaves a rest that already points away as it is.
                rest = rest - hit.hit.normal * Min(0, engine::Dot(rest, hit.hit.normal)) + hit.hit.normal * 0.001f;
            }
            // The center must still be on its own side, by at least nine tenths of the radius.
            ASSERT_GT((place.z - 1500.25f) * side, radius * 0.9f) << i;
        }
    }
}

TEST(Overlaps, FindExactlyWhatTouches) {
    int found = 0;
    for (uint32_t seed = 0; seed < 40; seed++) {
        Playground scene(seed);
        Chance chance(seed + 4000);
        std::vector<Touch> touches;
        for (int round = 0; round < 60; round++) {
            const Pose pose{chance.Point(10), chance.Turn()};
            const ShapeRef shape = round % 3 == 0   ? Shape::Box({0, -0.5f, 0}, {1, 2, 3})
                                   : round % 3 == 1 ? Shape::Capsule({0, 0, 0}, {1, 1, 0}, 0.7f)
                                                    : Shape::Sphere({0.3f, 0, 0}, 1.5f);
            // The rounds share one vector and count only their own touches, so a new TouchList has
            // to start it afresh.
            TouchList list(touches);
            scene.world.Overlap(*shape, pose, {}, list);
            std::vector<Vector3> points;
            for (Vector3 p : shape->Points()) points.push_back(pose.Point(p));
            for (const Model& model : scene.models) {
                double gap = 1e9;
                if (model.corners.empty()) {
                    std::vector<Vector3> others;
                    for (Vector3 p : model.body.shape->Points()) others.push_back(model.body.pose.Point(p));
                    // Here the gap is taken between the corner points and then reduced by both
                    // radii. It leans on Between, which the Distance test checks by itself.
                    gap = Between(points, others).distance - model.body.shape->Radius();
                }
                for (size_t i = 0; i < model.corners.size(); i += 3) {
                    // A mesh isn't convex, so its triangles are measured one at a time and the
                    // nearest counts.
                    gap = std::min<double>(gap, Between(points, std::span(model.corners).subspan(i, 3)).distance);
                }
                gap -= shape->Radius();
                const auto is = [&](const Touch& touch) { return touch.body->user == model.body.user; };
                const int times = int(std::count_if(touches.begin(), touches.end(), is));
                found += times;
                // Within 1e-5 of touching either answer is accepted. Exactly 0 is no such close
                // call, since Between returns it for any overlap, as with a box in a box. The
                // count must be 1, even if many triangles of a mesh touch.
                if (std::abs(gap) > 1e-5 || gap == 0) { ASSERT_EQ(times, gap <= 0) << seed << ", " << round; }
            }
        }
    }
    EXPECT_GT(found, 500);
}

TEST(Overlaps, GiveTheNearestPointOfEachBody) {
    for (uint32_t seed = 0; seed < 20; seed++) {
        Playground scene(seed);
        Chance chance(seed + 5000);
        std::vector<Touch> touches;
        for (int round = 0; round < 100; round++) {
            const Vector3 point = chance.Point(10);
            TouchList list(touches);
            scene.world.Near(point, 3, {}, list);
            list.Sort(point);
            size_t expected = 0;
            for (const Model& model : scene.models) expected += model.DistanceTo(point) <= 3;
            ASSERT_EQ(touches.size(), expected);
            for (size_t i = 0; i < touches.size(); i++) {
                const Touch& touch = touches[i];
                const Model& model = scene.models[touch.body->user];
                ASSERT_NEAR(touch.distance, model.DistanceTo(point), 1e-4);
                ASSERT_LT(model.DistanceTo(touch.point), 1e-4);
                // For a point inside a solid the distance is 0 and the normal isn't checked.
                // Otherwise the normal leads from the touched point back to the asked one.
                if (touch.distance > 0) {
                    ASSERT_LT(Distance(touch.point + touch.normal * touch.distance, point), 1e-4f);
                }
                if (i > 0) { ASSERT_LE(touches[i - 1].distance, touch.distance); }
            }
        }
    }
}

TEST(World, AnswersDoNotDependOnItsHistory) {
    for (uint32_t seed = 0; seed < 10; seed++) {
        Playground plain(seed);
        Chance chance(seed + 6000);
        // Twins in the same place: only the last rule tells them apart.
        for (int i = 0; i < 10; i++) {
            Model twin = plain.models[i];
            // The scene's own users run from 0 to 39, so 100 and up can't clash with them.
            twin.body.user = 100 + i;
            plain.world.Add(twin.body);
            plain.models.push_back(twin);
        }
        plain.world.Update();

        // The same bodies, added in another order, some moved into place and some after others have gone.
        CollisionWorld world;
        std::vector<Model> shuffled = plain.models;
        std::shuffle(shuffled.begin(), shuffled.end(), std::mt19937(seed));
        std::vector<int> numbers;
        for (const Model& model : shuffled) {
            // A stranger goes in before each body and out after it, at times with an update
            // between, so the numbers and the inner order differ from those of the plain world.
            const int gone = world.Add(RandomModel(chance, 1).body);
            Body body = model.body;
            body.pose.position += {3, 0, 0};
            numbers.push_back(world.Add(body));
            if (chance.Below(2)) world.Update();
            world.Remove(gone);
        }
        world.Update();
        // The pose is copied from the model instead of moved back by 3, since the rounding of such
        // a sum could spoil the exact comparisons below.
        for (size_t i = 0; i < numbers.size(); i++) world.Change(numbers[i]).pose = shuffled[i].body.pose;
        world.Update();
        ASSERT_EQ(world.Count(), plain.world.Count());

        std::vector<Touch> first, second;
        for (int round = 0; round < 300; round++) {
            const Vector3 from = chance.Point(12), way = chance.Point(12);
            ClosestHit a(from), b(from), c(from), d(from);
            plain.world.Ray(from, way, {}, a);
            world.Ray(from, way, {}, b);
            plain.world.SphereCast(from, 0.7f, way, {}, c);
            world.SphereCast(from, 0.7f, way, {}, d);
            for (const auto& [p, q] : {std::pair{a.hit, b.hit}, std::pair{c.hit, d.hit}}) {
                ASSERT_EQ(!p.body, !q.body);
                if (!p.body) continue;
                ASSERT_EQ(p.body->user, q.body->user);
                // Compared without tolerance: the same bodies must give the same bits, whatever
                // order they came in.
                ASSERT_EQ(p.fraction, q.fraction);
                ASSERT_EQ(p.point, q.point);
                ASSERT_EQ(p.normal, q.normal);
            }
            TouchList near(first), far(second);
            plain.world.Near(from, 2, {}, near);
            world.Near(from, 2, {}, far);
            near.Sort(from), far.Sort(from);
            ASSERT_EQ(first.size(), second.size());
            for (size_t i = 0; i < first.size(); i++) ASSERT_EQ(first[i].body->user, second[i].body->user);
        }
    }
}

TEST(World, ShowsChangesAtTheNextUpdateAndKeepsCategoriesApart) {
    CollisionWorld world;
    const auto hits = [&](CollisionFilter filter) {
        ClosestHit hit({0, 5, 0});
        world.Ray({0, 5, 0}, {0, -10, 0}, filter, hit);
        // 0 stands for no hit, which is why the body's user is 7.
        return hit ? int(hit.hit.body->user) : 0;
    };
    const int floor = world.Add({Shape::Box({}, {1, 1, 1}), {}, {2, 1}, 7});
    EXPECT_EQ(hits({}), 0);
    world.Update();
    // The filter's first number says what one is, the second what one meets, and both sides must
    // agree. The body is 2 and meets 1. {1, 2} fits both ways, 4 doesn't contain 2, and 8 isn't
    // met by the body.
    EXPECT_EQ(hits({1, 2}), 7);
    EXPECT_EQ(hits({1, 4}), 0);  // the query does not look for it
    EXPECT_EQ(hits({8, 2}), 0);  // it does not let the query touch it
    world.Change(floor).pose.position = {3, 0, 0};
    // The ray still finds the body in its old place, because the change only counts from the next
    // update.
    EXPECT_EQ(hits({1, 2}), 7);
    world.Update();
    EXPECT_EQ(hits({1, 2}), 0);
    world.Clear();
    EXPECT_EQ(world.Count(), 0);
    EXPECT_EQ(hits({}), 0);
}

}  // namespace
}  // namespace engine
