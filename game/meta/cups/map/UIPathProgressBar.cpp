/*
 * Turns a row of stations into the mesh of a ribbon. BuildMesh samples a Catmull-Rom curve through
 * the stations into one cache, cuts it by length into a second one, and lays a vertex on either
 * side of each point that is left. The setters store values and mark the mesh dirty, and the work
 * waits for the next build. GetProgressAtPointIndex refills the same sample cache, so its answer
 * fits the present places of the stations.
 */
#include "game/meta/cups/map/UIPathProgressBar.h"

#include "game/foundation/motion/Motions.h"

#include <span>

namespace flumeway {

using namespace engine;

FIELDS(UIPathProgressBar, _pathPoints, _samplesPerSegment, _progress, _width, _sprite, _roundedCaps)

namespace {

float PolylineLength(std::span<const Vector2> points) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += (points[i] - points[i - 1]).Length();
    return length;
}

}  // namespace

void UIPathProgressBar::SetProgress(float value) {
    // Compared after clamping, so 1.3 on a full bar does not cause a rebuild.
    if (Approximately(Clamp01(value), _progress)) return;
    _progress = Clamp01(value);
    MarkMeshDirty();
}

void UIPathProgressBar::SetProgress(float currentValue, float maximumValue) {
    // A maximum of zero or less gives an empty bar instead of a division by zero.
    SetProgress(maximumValue > 0 ? currentValue / maximumValue : 0);
}

void UIPathProgressBar::SetPathPoints(Stations points) {
    _pathPoints = std::move(points);
    MarkMeshDirty();
}

float UIPathProgressBar::GetProgressAtPointIndex(float pointIndex) {
    SamplePath();
    const std::span<const Vector2> path = _sampledPathCache;
    const float length = PolylineLength(path);
    // Also catches an empty path, for which size() - 1 below would wrap around.
    if (length <= 0) return 0;
    // Station n lies at sample n * Samples(): with 10 samples a segment, index 2.5 is sample 25.
    // At the very end both neighbours are the same point and the rest is 0.
    const float sample = Clamp(pointIndex * float(Samples()), 0.0f, float(path.size() - 1));
    const auto before = size_t(sample), after = Min(before + 1, path.size() - 1);
    const float rest = (sample - float(before)) * (path[after] - path[before]).Length();
    return Clamp01((PolylineLength(path.first(before + 1)) + rest) / length);
}

bool UIPathProgressBar::TryGetWorldPositionAtPointIndex(float pointIndex, Vector3& worldPosition) const {
    worldPosition = {};
    if (_pathPoints.empty()) return false;
    const float index = Clamp(pointIndex, 0.0f, float(_pathPoints.size() - 1));
    const auto before = size_t(index);
    const Ref<RectTransform> from = _pathPoints[before], to = _pathPoints[Min(before + 1, _pathPoints.size() - 1)];
    if (!from) return false;
    // If the next station is missing, the position stays at the one before.
    worldPosition = Lerp(from->Owner().Position(), (to ? to : from)->Owner().Position(), index - float(before));
    return true;
}

void UIPathProgressBar::SamplePath() {
    _sampledPathCache.clear();
    const int last = int(_pathPoints.size()) - 1;
    const Matrix4 toLocal = Owner().World().AffineInverse();
    // Indices beyond either end repeat the end station, which gives the first and last segments
    // the outer control points that the spline needs. A missing station counts as the local
    // origin.
    const auto station = [&](int index) {
        const Ref<RectTransform>& point = _pathPoints[size_t(Clamp(index, 0, last))];
        return point ? toLocal.Point(point->Owner().Position()) : Vector3();
    };
    for (int segment = 0; segment < last; ++segment) {
        const Vector3 p0 = station(segment - 1), p1 = station(segment), p2 = station(segment + 1),
                      p3 = station(segment + 2);
        // A segment starts where the one before ended, so only segment 0 adds its first point. A
        // double would shift the samples against the station indices.
        for (int i = segment == 0 ? 0 : 1; i <= Samples(); ++i) {
            const Vector3 point = PathMotion::CatmullRom(p0, p1, p2, p3, float(i) / float(Samples()));
            _sampledPathCache.push_back({point.x, point.y});
        }
    }
}

void UIPathProgressBar::TrimPath(float length) {
    _visiblePathCache.assign(1, _sampledPathCache.front());
    for (size_t i = 1; i < _sampledPathCache.size() && length > 0; ++i) {
        const Vector2 from = _sampledPathCache[i - 1], step = _sampledPathCache[i] - from;
        // The last step is cut short: with 4 left of a step of 10, the point lies at 0.4 of it.
        _visiblePathCache.push_back(length < step.Length() ? from + step * (length / step.Length()) : from + step);
        length -= step.Length();
    }
}

void UIPathProgressBar::BuildMesh(GraphicMesh& mesh) {
    SamplePath();
    const float fullLength = PolylineLength(_sampledPathCache);
    // Past this line the path has at least two samples, which TrimPath and the division by
    // fullLength rely on.
    if (_progress <= 0 || fullLength <= 0) return;
    TrimPath(Clamp01(_progress) * fullLength);
    const std::vector<Vector2>& points = _visiblePathCache;
    const size_t last = points.size() - 1;
    float distance = 0;
    for (size_t i = 0; i <= last; ++i) {
        // Taken from the neighbour before to the one after, so the edge turns evenly at a bend.
        // The end points have a neighbour on one side only.
        const Vector2 before = points[i == 0 ? 0 : i - 1], along = points[Min(i + 1, last)] - before;
        const Vector2 direction = along.LengthSquared() > 0 ? along.Normalized() : Vector2(1, 0);
        const Vector2 left = Vector2(-direction.y, direction.x) * (_width / 2);
        distance += (points[i] - before).Length();
        const float v = SlicedCoordinate(distance, fullLength);
        AddVertex(mesh, points[i] + left, {1, v});
        AddVertex(mesh, points[i] - left, {0, v});
        if (i == last) break;
        // Each point owns two vertices counted from 0, so the mesh has to arrive empty.
        const int first = 2 * int(i);
        mesh.AddTriangle(first, first + 2, first + 1);
        mesh.AddTriangle(first + 1, first + 2, first + 3);
    }
    if (!_roundedCaps) return;
    // A length above zero made TrimPath add a second point, so points[1] exists.
    AddRoundCap(mesh, points[0], points[0] - points[1]);
    AddRoundCap(mesh, points[last], points[last] - points[last - 1]);
}

float UIPathProgressBar::SlicedCoordinate(float distance, float fullLength) const {
    const float height = _sprite ? _sprite->PixelRect().height : 0;
    const float bottom = height > 0 ? _sprite->border.y : 0, top = height > 0 ? _sprite->border.w : 0;
    // Both ends share one length, at most half the path. A sprite 100 high with borders of 20, on
    // a path of 200: v runs to 0.2 over the first 20, to 0.8 over the next 160, and to 1 over the
    // last 20.
    const float capLength = Min((bottom + top) / 2, fullLength / 2);
    if (capLength <= 0) return Clamp01(distance / fullLength);
    const float capStart = bottom / height, capEnd = 1 - top / height;
    if (distance <= capLength) return distance / capLength * capStart;
    if (distance >= fullLength - capLength) return 1 - (fullLength - distance) / capLength * (1 - capEnd);
    return Lerp(capStart, capEnd, InverseLerp(capLength, fullLength - capLength, distance));
}

// The sprite may be a piece of a sheet.
void UIPathProgressBar::AddVertex(GraphicMesh& mesh, Vector2 place, Vector2 onSprite) const {
    const Rect piece = _sprite ? _sprite->UvRect() : Rect{0, 0, 1, 1};
    mesh.Add({place.x, place.y, 0}, {piece.x + onSprite.x * piece.width, piece.y + onSprite.y * piece.height}, color);
}

void UIPathProgressBar::AddRoundCap(GraphicMesh& mesh, Vector2 centre, Vector2 outward) const {
    constexpr int Slices = 8;
    constexpr Vector2 Middle{0.5f, 0.5f};
    if (outward.LengthSquared() <= 0) return;
    const int first = int(mesh.vertices.size());
    AddVertex(mesh, centre, Middle);
    for (int i = 0; i <= Slices; ++i) {
        // Half a turn centred on outward: 9 rim points and 8 triangles around one centre. All of
        // them take the middle of the sprite, so the cap has a single colour of the picture.
        const float angle = Atan2(outward.y, outward.x) - Pi / 2 + float(i) * Pi / Slices;
        AddVertex(mesh, centre + Vector2(Cos(angle), Sin(angle)) * (_width / 2), Middle);
        if (i < Slices) mesh.AddTriangle(first, first + 1 + i, first + 2 + i);
    }
}

}  // namespace flumeway
