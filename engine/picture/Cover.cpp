/*
 * Rasterises meshes into a small grid of nearness, one divided by the distance, and tests bounding
 * boxes against it. The calls go in the order Begin, Add for each mesh, Finish, then Hides as
 * often as wanted. Begin prepares the matrix that Add and Hides share, Add and Fill keep the
 * nearest surface of each cell in `near`, and Finish turns that into the cautious `cover`, which
 * Hides reads. While `isEmpty` is set, nothing is hidden.
 */
#include "engine/picture/Cover.h"

#include "engine/core/Static.h"
#include "engine/picture/Camera.h"

#include <cmath>
#include <cstring>
#include <unordered_map>
#include <utility>

namespace engine {

static constexpr float Nearest = 0.3f;  // metres before the camera

static auto& Sheets() {
    static Static<std::unordered_map<const Mesh*, Ref<Mesh>>> sheets;
    return *sheets;
}

void Cover::SetSheet(const Mesh& mesh, Ref<Mesh> sheet) {
    std::erase_if(Sheets(), [](const auto& one) { return !one.second; });  // gone with their slides
    Sheets()[&mesh] = sheet;
}

static Float4 FourAt(const float* first) {
    Float4 four;
    std::memcpy(&four, first, sizeof four);
    return four;
}

void Cover::Begin(const Camera& camera) {
    toCells = camera.ToClip();
    // Puts the step from clip space to cells into the matrix: after the division x becomes (x * 56
    // + 55) / 2, so the left edge -1 lands on -0.5 and the right edge 1 on 55.5.
    for (float* column = &toCells.m[0]; column != &toCells.m[0] + 16; column += 4) {
        const float distance = column[3];
        column[0] = (column[0] * Width + distance * (Width - 1)) / 2;
        column[1] = (column[1] * Height + distance * (Height - 1)) / 2;
    }
    isEmpty = true;
}

void Cover::Add(const Mesh& mesh, const Matrix4& place) {
    const auto known = Sheets().find(&mesh);
    const Mesh* const sheet = known != Sheets().end() ? known->second.Get() : nullptr;
    const MeshData& data = (sheet ? sheet : &mesh)->Data();
    if (data.indices.empty()) return;
    // Old cells are cleared only by the first mesh with indices, so a camera without any does not
    // pay for it.
    if (std::exchange(isEmpty, false)) near.fill(0);
    const Matrix4 whole = toCells * place;
    const Float4 x = FourAt(&whole.m[0]), y = FourAt(&whole.m[4]), z = FourAt(&whole.m[8]), at = FourAt(&whole.m[12]);
    points.resize(Max(points.size(), data.vertices.size()));
    Point* point = points.data();
    for (const Vector3& vertex : data.vertices) {
        Float4 seen = x * vertex.x + y * vertex.y + z * vertex.z + at;
        // The last lane holds the distance, so with 1 in the third lane the division leaves one by
        // the distance there. Vertices too near become all zero, and the test of low[2] below
        // drops each triangle that has one.
        seen[2] = 1;
        *point++ = seen[3] < Nearest ? Point{} : seen / seen[3];
    }
    const Submesh part = (sheet ? sheet : &mesh)->GetSubmesh(0);
    constexpr Float4 LastCell{Width - 1, Height - 1};
    for (size_t i = size_t(part.firstIndex); i + 2 < size_t(part.firstIndex + part.indexCount); i += 3) {
        const Point a = points[size_t(data.indices[i])], b = points[size_t(data.indices[i + 1])],
                    c = points[size_t(data.indices[i + 2])];
        const Float4 low = Min(a, Min(b, c)), high = Max(a, Max(b, c));
        // Most are too small to meet the middle of any cell.
        const Int4 last = __builtin_convertvector(Min(Max(high + 1, Float4{}), LastCell + 1), Int4) - 1;
        // `last` is the last whole cell at or before `high`. For a triangle from 3.2 to 3.8 it is
        // 3, which is less than 3.2, so no middle lies between and the triangle is skipped.
        const Int4 meets = __builtin_convertvector(last, Float4) >= Max(low, Float4{});
        if ((Bits(meets) & 3) != 3 || low[2] <= 0) continue;
        Fill(a, b, c);
        // A sheet counts from both sides; whichever winding shows its back returns early in Fill.
        if (sheet) Fill(a, c, b);
    }
}

void Cover::Fill(Point a, Point b, Point c) {
    const float area = (b[1] - a[1]) * (c[0] - a[0]) - (b[0] - a[0]) * (c[1] - a[1]);
    // Triangles seen edge-on go too, which keeps the division by `area` away from zero.
    if (area < 1e-6f) return;  // its back
    // The weights of the three corners, and the nearness that follows from them, change evenly from cell to cell.
    const Float4 fromX{b[0], c[0], a[0]}, fromY{b[1], c[1], a[1]}, toX{c[0], a[0], b[0]}, toY{c[1], a[1], b[1]};
    const auto withNearness = [&](Float4 weights) {
        weights[3] = (weights[0] * a[2] + weights[1] * b[2] + weights[2] * c[2]) / area;
        return weights;
    };
    const Float4 right = withNearness(toY - fromY), up = withNearness(fromX - toX);
    const Float4 origin = withNearness(fromY * toX - fromX * toY);
    const Float4 low = Max(Min(a, Min(b, c)), Float4{}), high = Min(Max(a, Max(b, c)), Float4{Width - 1, Height - 1});
    // Starts at a multiple of four; as Width is one too, a block of four cells stays within its
    // row.
    const int left = int(std::ceil(low[0])) & ~3, last = int(high[0]), top = int(high[1]);
    for (int y = int(std::ceil(low[1])); y <= top; ++y) {
        const Float4 row = origin + up * float(y);
        for (int x = left; x <= last; x += 4) {
            const Float4 xs = Float4{0, 1, 2, 3} + float(x);
            const auto of = [&](int lane) { return xs * right[lane] + row[lane]; };
            float* const cells = &near[size_t(y * Width + x)];
            // Lanes outside an edge give 0, so taking the larger value leaves their cells as they
            // were.
            const Float4 filled = Max(FourAt(cells), Min(of(0), Min(of(1), of(2))) >= 0 ? of(3) : Float4{});
            std::memcpy(cells, &filled, sizeof filled);
        }
    }
}

// A cell whose neighbours are covered too is covered wholly.
void Cover::Finish() {
    if (isEmpty) return;
    std::array<float, Width + 2> column;  // the furthest of three above each other; the outer ones twice
    for (size_t y = 0; y < Height; ++y) {
        const size_t row = y * Width, below = y > 0 ? row - Width : row, above = y + 1 < Height ? row + Width : row;
        for (size_t x = 0; x < Width; ++x) column[x + 1] = Min(near[row + x], Min(near[below + x], near[above + x]));
        column.front() = column[1];
        column.back() = column[Width];
        for (size_t x = 0; x < Width; ++x) cover[row + x] = Min(column[x], Min(column[x + 1], column[x + 2]));
    }
}

bool Cover::Hides(const Bounds& bounds) const {
    if (isEmpty) return false;
    const Float4 x = FourAt(&toCells.m[0]), y = FourAt(&toCells.m[4]), z = FourAt(&toCells.m[8]);
    const Float4 middle = x * bounds.center.x + y * bounds.center.y + z * bounds.center.z + FourAt(&toCells.m[12]);
    const auto cellOf = [](Float4 point) {
        return __builtin_convertvector(Min(Max(point + 0.5f, Float4{}), Float4{Width - 1, Height - 1}), Int4);
    };
    if (middle[3] < Nearest) return false;
    const Int4 inside = cellOf(middle / middle[3]);  // most things are in view, and free there already
    // Cover at 10 metres holds 0.1: a middle 8 metres away gives 0.8 and is free, one 20 metres
    // away gives 2 and needs the full test.
    if (cover[size_t(inside[1] * Width + inside[0])] * middle[3] <= 1) return false;
    Float4 low = Splat(Infinity), high = -low;
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 side = bounds.extents * Vector3(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
        Float4 seen = middle + x * side.x + y * side.y + z * side.z;
        if (seen[3] < Nearest) return false;
        seen[2] = 1;
        const Point point = seen / seen[3];
        low = Min(low, point);
        high = Max(high, point);
    }
    // What reaches outside the picture is clamped to its border cells. Each cell must be nearer
    // than the nearest corner, high[2].
    const Int4 first = cellOf(low), last = cellOf(high);
    for (int row = last[1]; row >= first[1]; --row)  // the top is free more often
        for (int cell = first[0]; cell <= last[0]; ++cell)
            if (cover[size_t(row * Width + cell)] <= high[2]) return false;
    return true;
}

}  // namespace engine
