#include "engine/picture/Cover.h"

#include "engine/picture/Camera.h"

namespace engine {

static constexpr float Nearest = 0.3f;  // metres before the camera

void Cover::Begin(const Camera& camera) {
    toClip = camera.ToClip();
    eye = camera.Owner().Position();
    isEmpty = true;
    near.fill(0);
}

Cover::Point Cover::Seen(Vector3 p) const {
    const auto row = [&](int i) {
        return toClip.m[i] * p.x + toClip.m[4 + i] * p.y + toClip.m[8 + i] * p.z + toClip.m[12 + i];
    };
    const float w = row(3), safe = Max(w, Nearest);
    return {(row(0) / safe * 0.5f + 0.5f) * Width, (row(1) / safe * 0.5f + 0.5f) * Height, w};
}

void Cover::Add(const Mesh& mesh, const Matrix4& place) {
    const MeshData& data = mesh.Data();
    places.clear();
    points.clear();
    for (const Vector3& vertex : data.vertices) {
        places.push_back(place.Point(vertex));
        points.push_back(Seen(places.back()));
    }
    const Submesh part = mesh.GetSubmesh(0);
    for (int i = part.firstIndex; i + 2 < part.firstIndex + part.indexCount; i += 3) {
        const size_t a = size_t(data.indices[size_t(i)]), b = size_t(data.indices[size_t(i) + 1]),
                     c = size_t(data.indices[size_t(i) + 2]);
        if (points[a].w < Nearest || points[b].w < Nearest || points[c].w < Nearest) continue;
        if (Dot(Cross(places[b] - places[a], places[c] - places[a]), eye - places[a]) > 0)
            Fill(points[a], points[b], points[c]);
    }
}

void Cover::Fill(Point a, Point b, Point c) {
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    if (Abs(area) < 1e-6f) return;
    const int left = Max(FloorToInt(Min(a.x, Min(b.x, c.x))), 0),
              right = Min(CeilToInt(Max(a.x, Max(b.x, c.x))), Width);
    const int low = Max(FloorToInt(Min(a.y, Min(b.y, c.y))), 0), high = Min(CeilToInt(Max(a.y, Max(b.y, c.y))), Height);
    for (int y = low; y < high; ++y)
        for (int x = left; x < right; ++x) {
            const float px = float(x) + 0.5f, py = float(y) + 0.5f;
            const float ofA = ((b.x - px) * (c.y - py) - (b.y - py) * (c.x - px)) / area;
            const float ofB = ((c.x - px) * (a.y - py) - (c.y - py) * (a.x - px)) / area, ofC = 1 - ofA - ofB;
            if (ofA < 0 || ofB < 0 || ofC < 0) continue;
            float& cell = near[size_t(y * Width + x)];
            cell = Max(cell, ofA / a.w + ofB / b.w + ofC / c.w);
            isEmpty = false;
        }
}

// A cell whose neighbours are covered too is covered wholly.
void Cover::Finish() {
    if (isEmpty) return;
    for (int y = 0; y < Height; ++y)
        for (int x = 0; x < Width; ++x) {
            float furthest = near[size_t(y * Width + x)];
            for (int down = Max(y - 1, 0); down <= Min(y + 1, Height - 1); ++down)
                for (int side = Max(x - 1, 0); side <= Min(x + 1, Width - 1); ++side)
                    furthest = Min(furthest, near[size_t(down * Width + side)]);
            cover[size_t(y * Width + x)] = furthest;
        }
}

bool Cover::Hides(const Bounds& bounds) const {
    if (isEmpty) return false;
    Vector2 low(1e9f, 1e9f), high(-1e9f, -1e9f);
    float nearest = 1e9f;
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 side(corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f);
        const Point point = Seen(bounds.center + bounds.extents * side);
        if (point.w < Nearest) return false;
        low = {Min(low.x, point.x), Min(low.y, point.y)};
        high = {Max(high.x, point.x), Max(high.y, point.y)};
        nearest = Min(nearest, point.w);
    }
    const float limit = 1 / nearest;
    for (int y = Max(FloorToInt(low.y), 0); y <= Min(FloorToInt(high.y), Height - 1); ++y)
        for (int x = Max(FloorToInt(low.x), 0); x <= Min(FloorToInt(high.x), Width - 1); ++x)
            if (cover[size_t(y * Width + x)] <= limit) return false;
    return true;
}

}  // namespace engine
