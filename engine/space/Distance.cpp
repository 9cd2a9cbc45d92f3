// The search looks at the differences of all pairs of points. Their hull has its nearest point to the
// origin where the two bodies are nearest to each other, and a simplex of at most four differences
// walks there. In double precision: in single, flat and far bodies make it wander.
#include "engine/space/Distance.h"

#include <cmath>

namespace engine {

namespace {

struct Double3 {
    double x = 0, y = 0, z = 0;

    Double3() = default;
    Double3(double x, double y, double z) : x(x), y(y), z(z) {}
    explicit Double3(Vector3 v) : x(v.x), y(v.y), z(v.z) {}
    Double3 operator+(Double3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    Double3 operator-(Double3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    Double3 operator*(double s) const { return {x * s, y * s, z * s}; }
    explicit operator Vector3() const { return {float(x), float(y), float(z)}; }
};
double Dot(Double3 a, Double3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Double3 Cross(Double3 a, Double3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

struct Corner {
    Double3 difference, second;  // first body's point less the second's, and the second's
    double weight = 0;           // share of this corner in the nearest point
};

struct Simplex {
    Corner corners[4];
    int count = 0;

    Double3 Nearest() const {
        Double3 sum;
        for (int i = 0; i < count; i++) sum = sum + corners[i].difference * corners[i].weight;
        return sum;
    }
};

Simplex Point(Corner a) {
    a.weight = 1;
    return {{a}, 1};
}

Simplex Segment(Corner a, Corner b) {
    const Double3 way = b.difference - a.difference;
    const double square = Dot(way, way), t = square > 0 ? -Dot(a.difference, way) / square : 0;
    if (t <= 0) return Point(a);
    if (t >= 1) return Point(b);
    a.weight = 1 - t, b.weight = t;
    return {{a, b}, 2};
}

Simplex Nearer(const Simplex& a, const Simplex& b) {
    const Double3 p = a.Nearest(), q = b.Nearest();
    return Dot(q, q) < Dot(p, p) ? b : a;
}

Simplex Triangle(Corner a, Corner b, Corner c) {
    const Double3 ab = b.difference - a.difference, ac = c.difference - a.difference, normal = Cross(ab, ac);
    const double square = Dot(normal, normal);
    if (square > 0) {
        // Shares of the foot point: areas of the triangles that it makes with each edge.
        const Double3 out = a.difference * -1;
        const double v = Dot(Cross(out, ac), normal) / square, w = Dot(Cross(ab, out), normal) / square;
        if (v > 0 && w > 0 && v + w < 1) {
            a.weight = 1 - v - w, b.weight = v, c.weight = w;
            return {{a, b, c}, 3};
        }
    }
    return Nearer(Nearer(Segment(a, b), Segment(b, c)), Segment(c, a));
}

// Four corners, all with weight, when the origin lies inside.
Simplex Tetrahedron(const Simplex& whole) {
    const Corner* c = whole.corners;
    constexpr int faces[4][4] = {{0, 1, 2, 3}, {0, 1, 3, 2}, {0, 2, 3, 1}, {1, 2, 3, 0}};  // the last is opposite
    Simplex best;
    for (const auto& face : faces) {
        const Double3 a = c[face[0]].difference;
        const Double3 normal = Cross(c[face[1]].difference - a, c[face[2]].difference - a);
        const double opposite = Dot(normal, c[face[3]].difference - a), origin = -Dot(normal, a);
        if (opposite * origin > 0) continue;  // on the inner side
        const Simplex candidate = Triangle(c[face[0]], c[face[1]], c[face[2]]);
        best = best.count == 0 ? candidate : Nearer(best, candidate);
    }
    return best.count == 0 ? whole : best;
}

Vector3 Furthest(std::span<const Vector3> points, Double3 direction) {
    const Vector3* best = &points[0];
    double reach = Dot(Double3(points[0]), direction);
    for (const Vector3& point : points.subspan(1)) {
        const double own = Dot(Double3(point), direction);
        if (own > reach) reach = own, best = &point;
    }
    return *best;
}

}  // namespace

Gap Between(std::span<const Vector3> first, std::span<const Vector3> second) {
    Simplex simplex = Point({Double3(first[0]) - Double3(second[0]), Double3(second[0])});
    Double3 nearest = simplex.Nearest();
    for (int i = 0; i < 64; i++) {
        const double square = Dot(nearest, nearest);
        if (square < 1e-18) return {};
        const Double3 q(Furthest(second, nearest)), difference = Double3(Furthest(first, nearest * -1)) - q;
        if (square - Dot(nearest, difference) <= square * 1e-12) break;  // nothing lies nearer that way
        simplex.corners[simplex.count++] = {difference, q};
        const Corner* c = simplex.corners;
        simplex = simplex.count == 2   ? Segment(c[0], c[1])
                  : simplex.count == 3 ? Triangle(c[0], c[1], c[2])
                                       : Tetrahedron(simplex);
        if (simplex.count == 4) return {};
        const Double3 next = simplex.Nearest();
        if (Dot(next, next) >= square) break;  // no more progress than rounding allows
        nearest = next;
    }
    const double distance = std::sqrt(Dot(nearest, nearest));
    Double3 point;
    for (int i = 0; i < simplex.count; i++) point = point + simplex.corners[i].second * simplex.corners[i].weight;
    return {float(distance), Vector3(nearest * (1 / distance)), Vector3(point)};
}

}  // namespace engine
