/*
 * Turns rows of points into ribbons of triangles that are built anew for each camera, because
 * their sides depend on where the eye is. Lines take their points as given; trails gather them in
 * Advance, which the animation step calls for each enabled trail. Both renderers then go through
 * DrawRibbon, which asks for places and shares by number and so needs no common point type. A
 * trail's points must be moved on before drawing, as Draw just reads them.
 */
#include "engine/picture/Lines.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/Animation.h"
#include "engine/picture/Camera.h"
#include "engine/picture/DrawList.h"

#include <algorithm>

namespace engine {

FIELDS(LineRenderer, points, inWorld, loop, widthMultiplier, width, color, uvLength)
FIELDS(TrailRenderer, time, minimumDistance, widthMultiplier, width, color, emitting, unscaledTime)

namespace {

// Enabled trails, entered in OnEnable and taken out in OnDisable, so that MoveTrails meets no
// disabled one.
Static<std::vector<TrailRenderer*>> trails;

// A ribbon of `count` points that faces the eye. `at(i)` gives a place in the world,
// `share(i)` 0 to 1 along it. Shaders read half of the width's share in the extra
// colour: what they paint lengthwise is else bent where the width changes.
template <class At, class Share>
void DrawRibbon(DrawList& list, const DrawList::Flat& flat, int count, At at, Share share, float width,
                const Curve& widthCurve, const Gradient& color, float uvLength, Vector3 eye) {
    // A single point has no direction to build a side from.
    if (count < 2) return;
    // Two corners for each point and two triangles between neighbours: 4 points take 8 vertices
    // and 18 indices.
    const DrawList::Room room = list.AddFlat(flat, count * 2, (count - 1) * 6);
    float length = 0;
    for (int i = 0; i < count; ++i) {
        // The direction runs from the point before to the one after, which makes neighbouring
        // pieces share a slanted edge at a bend. At the ends the point itself stands in for the
        // missing neighbour.
        const Vector3 here = at(i), way = at(Min(i + 1, count - 1)) - at(Max(i - 1, 0));
        if (i > 0) length += Distance(here, at(i - 1));
        const float t = share(i), part = widthCurve.Keys().empty() ? 1 : widthCurve.Evaluate(t),
                    half = width * part / 2;
        // Half of the share leaves room for widths up to twice the multiplier: 1 is told as 128, 2
        // and above as 255.
        const Color32 told(uint8_t(Clamp01(part / 2) * 255 + 0.5f), 0, 0, 0);
        // At right angles both to the ribbon's way and to the line of sight, so its flat side
        // turns to the eye.
        const Vector3 side = Cross(way, eye - here).Normalized() * half;
        // With uvLength 0.5, a point 2 metres along gets u = 4; with 0, u is the share itself.
        const float u = uvLength > 0 ? length / uvLength : t;
        const Color32 shade = color.Evaluate(t);
        room.vertices[size_t(i) * 2] = {here - side, {u, 0}, shade, told};
        room.vertices[size_t(i) * 2 + 1] = {here + side, {u, 1}, shade, told};
        if (i == 0) continue;
        const uint32_t corner = room.first + uint32_t(i) * 2;
        // With room.first 0 and i = 1, corner is 2 and the triangles are 0, 1, 2 and 1, 3, 2.
        const uint32_t two[6] = {corner - 2, corner - 1, corner, corner - 1, corner + 1, corner};
        std::copy_n(two, 6, room.indices.begin() + ptrdiff_t(i - 1) * 6);
    }
}

template <class Points, class At>
Bounds Around(const Points& points, float width, At at) {
    // Reads the first point unasked, so callers deal with an empty list before.
    Vector3 low = at(points[0]), high = low;
    for (const auto& point : points) low = Min(low, at(point)), high = Max(high, at(point));
    Bounds bounds = Bounds::FromMinMax(low, high);
    // Which way the ribbon is turned depends on the camera, so half the width is added on each
    // axis.
    bounds.extents += Vector3::One() * (width * 0.5f);
    return bounds;
}

DrawList::Flat Described(const Renderer& renderer, Vector3 center) {
    static const NameId particleShader("particle");
    DrawList::Flat flat;
    flat.shader = particleShader;
    flat.material = renderer.GetMaterial().Get();
    flat.renderer = &renderer.Properties();
    flat.order = renderer.sortingOrder;
    flat.center = center;
    return flat;
}

}  // namespace

Bounds LineRenderer::WorldBounds() const {
    if (points.empty()) return {Owner().Position(), {}};
    const Bounds bounds = Around(points, widthMultiplier, [](Vector3 p) { return p; });
    return inWorld ? bounds : bounds.Transformed(Owner().World());
}

void LineRenderer::Draw(DrawList& list, const Camera& camera) {
    // A loop is closed by drawing the first point again: 4 points give a count of 5, and at(4)
    // wraps to points[0] with share 1. Without points the count is 0, and DrawRibbon returns
    // before the modulo could divide by zero.
    const int own = int(points.size()), count = loop && own > 2 ? own + 1 : own;
    const Matrix4& place = Owner().World();
    const auto at = [&](int i) { return inWorld ? points[size_t(i % own)] : place.Point(points[size_t(i % own)]); };
    DrawRibbon(
        list, Described(*this, WorldBounds().center), count, at,
        [&](int i) { return float(i) / float(Max(count - 1, 1)); }, widthMultiplier, width, color, uvLength,
        camera.Owner().Position());
}

void TrailRenderer::OnEnable() {
    Renderer::OnEnable();
    trails->push_back(this);
}
void TrailRenderer::OnDisable() {
    Renderer::OnDisable();
    std::erase(*trails, this);
    // Otherwise a trail enabled again elsewhere would still hold points from the old place.
    Clear();
}
void TrailRenderer::Clear() { trail.clear(); }

void TrailRenderer::Advance(float seconds) {
    // Ageing comes before the check for emitting, so a trail that has stopped still runs out.
    for (Point& point : trail) point.age += seconds;
    std::erase_if(trail, [&](const Point& point) { return point.age > time; });
    if (!emitting) return;
    if (trail.empty()) trail.reserve(size_t(Clamp(time, 0, 2) * 60) + 2);  // a point a frame
    // With a minimumDistance of 0.1, an object going 0, 0.03, 0.06, 0.12 leaves 0, 0.06, 0.12: the
    // second point slides along until the object is 0.1 away from the first.
    const Vector3 here = Owner().Position();
    // The newest point stays on the object until it is far enough from the one before.
    if (trail.size() >= 2 && Distance(trail[trail.size() - 2].position, here) < minimumDistance)
        trail.back() = {here, 0};
    else if (!trail.empty() && trail.back().position == here) trail.back().age = 0;
    else {
        // After a jump just the newest old point stays. With the one pushed next that makes two,
        // too few for Draw, so the jump itself isn't shown.
        if (IsCorner(here)) trail.erase(trail.begin(), trail.end() - 1);
        trail.push_back({here, 0});
    }
}

// What flies bends; only what was put elsewhere turns on the spot, and its way there is no part of the trail.
bool TrailRenderer::IsCorner(Vector3 next) const {
    constexpr float Sharpest = 0.5f;  // the cosine of 60 degrees
    if (trail.size() < 2) return false;
    const Vector3 last = trail.back().position, before = trail[trail.size() - 2].position;
    // A bend of 45 degrees gives 0.71 and passes; a right angle gives 0 and counts as a corner.
    return Dot((last - before).Normalized(), (next - last).Normalized()) < Sharpest;
}

void Animation::MoveTrails() {
    for (TrailRenderer* const one : *trails) one->Advance(one->unscaledTime ? Time::UnscaledDelta() : Time::Delta());
}

Bounds TrailRenderer::WorldBounds() const {
    if (trail.empty()) return {Owner().Position(), {}};
    return Around(trail, widthMultiplier, [](const Point& point) { return point.position; });
}

void TrailRenderer::Draw(DrawList& list, const Camera& camera) {
    const int count = int(trail.size());
    if (count < 3) return;  // it may turn out to have been put there
    // Points are stored oldest first, but the width and colour curves start at the newest end.
    const auto newestFirst = [&](int i) -> const Point& { return trail[size_t(count - 1 - i)]; };
    // The share goes by age, not by length: with a time of 2, a point 0.5 seconds old lies at
    // 0.25. The lower limit keeps a time of 0 from dividing by zero.
    DrawRibbon(
        list, Described(*this, WorldBounds().center), count, [&](int i) { return newestFirst(i).position; },
        [&](int i) { return Clamp01(newestFirst(i).age / Max(time, 1e-3f)); }, widthMultiplier, width, color, 0,
        camera.Owner().Position());
}

void Animation::Run() {
    MoveAnimators();
    MoveParticles();
    // Last, so that a trail records where its object stands after the other two steps.
    MoveTrails();
}

}  // namespace engine
