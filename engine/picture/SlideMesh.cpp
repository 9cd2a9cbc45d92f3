#include "engine/picture/SlideMesh.h"

#include "engine/core/Static.h"

#include <algorithm>
#include <array>
#include <deque>

namespace engine {
namespace {

struct ProfilePoint {
    Vector2 at, normal;  // the normal points away from the wall
    float u = 0;
    float open = 1;
    bool isStart = false;  // no triangles lead here from the point before
};

Vector2 Left(Vector2 v) { return Vector2(-v.y, v.x).Normalized(); }

Vector2 NormalAt(std::span<const Vector2> section, size_t i) {  // inwards, as the section runs from left to right
    const Vector2 way = section[Min(i + 1, section.size() - 1)] - section[i > 0 ? i - 1 : 0];
    return Left(way);
}

std::vector<Vector2> NormalsOf(std::span<const Vector2> section) {
    std::vector<Vector2> normals(section.size());
    for (size_t i = 0; i < section.size(); ++i) normals[i] = NormalAt(section, i);
    return normals;
}

bool Crosses(Vector2 from, Vector2 way, Vector2 a, Vector2 b) {  // the stretch from `from` by `way`, and a to b
    const auto cross = [](Vector2 p, Vector2 q) { return p.x * q.y - p.y * q.x; };
    const Vector2 side = b - a;
    const float d = cross(way, side);
    if (Abs(d) < 1e-9f) return false;
    const float t = cross(a - from, side) / d, s = cross(a - from, way) / d;
    return t > 0 && t < 1 && s >= 0 && s <= 1;
}

// The share of light that reaches a point past the profile itself.
float OpenAt(const std::vector<ProfilePoint>& profile, size_t index, float reach) {
    constexpr int rays = 24;
    const Vector2 normal = profile[index].normal, side = -Left(normal);
    const Vector2 from = profile[index].at + normal * 0.02f;
    float free = 0, all = 0;
    for (int ray = 0; ray < rays; ++ray) {
        const float angle = ((float(ray) + 0.5f) / rays - 0.5f) * Pi, weight = Cos(angle);
        const Vector2 way = (normal * Cos(angle) + side * Sin(angle)) * reach;
        bool isFree = true;
        for (size_t i = 0; isFree && i + 1 < profile.size(); ++i)
            isFree = i == index || i + 1 == index || !Crosses(from, way, profile[i].at, profile[i + 1].at);
        free += isFree ? weight : 0;
        all += weight;
    }
    return Pow(free / all, 0.8f);
}

// Some of the points of each part, its ends among them. Walls stay whole as long as one could see through the joint
// with a finer one.
std::vector<ProfilePoint> Sparse(const std::vector<ProfilePoint>& profile, SlideDetail detail) {
    const bool isDistant = detail >= SlideDetail::Distant;
    std::vector<ProfilePoint> kept;
    size_t start = 0;
    for (size_t i = 0; i < profile.size(); ++i) {
        if (profile[i].isStart) start = i;
        const size_t step = start == 0 ? (isDistant ? 4 : 1) : isDistant ? 3 : 2;
        const bool isLast = i + 1 == profile.size() || profile[i + 1].isStart;
        if (isLast || (i - start) % step == 0) kept.push_back(profile[i]);
    }
    return kept;
}

std::vector<ProfilePoint> ShellProfile(std::span<const Vector2> section, const SlideLook& look) {
    std::vector<ProfilePoint> profile;
    const size_t count = section.size();
    std::vector<float> ways(count);  // along the wall
    for (size_t i = 1; i < count; ++i) ways[i] = ways[i - 1] + Distance(section[i], section[i - 1]);
    for (size_t i = 0; i < count; ++i)
        profile.push_back({section[i], NormalAt(section, i), ways[i] / ways.back() * 2 - 1});

    // Round the lip, from the inner wall over the top to the outside.
    const auto addLip = [&](bool right) {
        const size_t rim = right ? count - 1 : 0;
        const Vector2 normal = NormalAt(section, rim),
                      up = (section[rim] - section[right ? count - 2 : 1]).Normalized();
        const Vector2 middle = section[rim] - normal * (look.lip * 0.75f) + up * (look.lip * 0.2f);
        constexpr int steps = 6;
        for (int i = 0; i <= steps; ++i) {
            const float share = float(right ? i : steps - i) / steps, angle = Lerp(-40, 250, share) * DegreesToRadians;
            const Vector2 out = normal * Cos(angle) + up * Sin(angle);
            profile.push_back({middle + out * look.lip, out, (right ? 1 : -1) * Lerp(1.01f, 1.99f, share), 1, i == 0});
        }
    };
    addLip(true);
    const size_t outside = Max(count / 2, size_t(4));
    for (size_t i = 0; i <= outside; ++i) {
        const float place = float(outside - i) / float(outside) * float(count - 1);
        const size_t a = Min(size_t(place), count - 2);
        const float t = place - float(a);
        const Vector2 normal = Lerp(NormalAt(section, a), NormalAt(section, a + 1), t).Normalized();
        profile.push_back({Lerp(section[a], section[a + 1], t) - normal * look.thickness, -normal,
                           2.01f + float(i) / float(outside), 1, i == 0});
    }
    addLip(false);
    for (size_t i = 0; i < profile.size(); ++i) profile[i].open = OpenAt(profile, i, look.reach);
    // The walls' ends stand inside the lips, where no light comes; what is seen of them is next to that.
    const size_t outsideStart = count + 7;
    profile[0].open = profile[1].open;
    profile[count - 1].open = profile[count - 2].open;
    profile[outsideStart].open = profile[outsideStart + 1].open;
    profile[outsideStart + outside].open = profile[outsideStart + outside - 1].open;
    return look.detail == SlideDetail::Near ? profile : Sparse(profile, look.detail);
}

// Nearly all slides have the same cross-section, and the light in it takes longer to find than the rest of a mesh.
const std::vector<ProfilePoint>& KnownShellProfile(std::span<const Vector2> section, const SlideLook& look) {
    struct Known {
        std::vector<Vector2> section;
        SlideLook look;
        std::vector<ProfilePoint> profile;
    };
    constexpr size_t kept = 16;
    static Static<std::deque<Known>> known;
    for (const Known& one : *known)
        if (one.look == look && std::ranges::equal(one.section, section)) return one.profile;
    if (known->size() == kept) known->pop_back();
    known->push_front({{section.begin(), section.end()}, look, ShellProfile(section, look)});
    return known->front().profile;
}

struct ProfilePlace {
    Vector2 at, normal;
};

// Gives the first of so many new elements.
template <typename T>
T* Grow(std::vector<T>& array, size_t more) {
    array.resize(array.size() + more);
    return array.data() + (array.size() - more);
}

Vector3 PlaceOn(const SlideRing& ring, Vector2 at) {
    return ring.position + (ring.right * at.x + ring.up * (at.y * ring.height)) * ring.size;
}

void AddRings(std::span<const SlideRing> rings, const std::vector<ProfilePoint>& profile, Color32 tint, MeshData& into,
              auto placeOf) {
    const int first = int(into.vertices.size()), columns = int(profile.size());
    const size_t count = rings.size() * profile.size();
    Vector3 *vertex = Grow(into.vertices, count), *normal = Grow(into.normals, count);
    Vector2* uv = Grow(into.uvs, count);
    Color32* color = Grow(into.colors, count);
    for (const SlideRing ring : rings)
        for (const ProfilePoint& point : profile) {
            const ProfilePlace place = placeOf(ring, point);
            *vertex++ = PlaceOn(ring, place.at);
            *normal++ = ring.right * place.normal.x + ring.up * place.normal.y;
            *uv++ = {point.u, ring.distance};
            *color++ = {tint.r, tint.g, tint.b, int(point.open * 255)};
        }
    const auto quads = size_t(std::ranges::count(profile.begin() + 1, profile.end(), false, &ProfilePoint::isStart));
    int32_t* index = Grow(into.indices, (rings.size() - 1) * quads * 6);
    for (int ring = 0; ring + 1 < int(rings.size()); ++ring)
        for (int i = 0; i + 1 < columns; ++i) {
            if (profile[size_t(i) + 1].isStart) continue;
            const int a = first + ring * columns + i, b = a + 1, c = a + columns, d = c + 1;
            for (const int corner : {a, c, b, b, c, d}) *index++ = corner;
        }
}

bool IsLandedOn(const SlideRing& start) { return start.size > 1.1f; }  // such slides begin wider than others

// Cuts show the wall's inside in the colour of the lips: a strip along the inner wall, and the lips' ends. Between two
// slides its rim looks like the wall: they do not meet to the centimetre, and it peeps out. Slides that one lands on have
// nothing before them.
void CloseEnd(const SlideRing& ring, const std::vector<ProfilePoint>& profile, size_t inner, bool isStart,
              const SlideLook& look, MeshData& into) {
    const float rim = IsLandedOn(ring) ? 0 : 0.22f;
    const Vector3 forward = Cross(ring.right, ring.up) * (isStart ? -1.0f : 1.0f);
    const auto add = [&](Vector2 at, Vector3 normal, float u, float open) {
        into.vertices.push_back(PlaceOn(ring, at));
        into.normals.push_back(normal);
        into.uvs.push_back({u, ring.distance});
        into.colors.push_back({look.tint.r, look.tint.g, look.tint.b, int(open * 255)});
        return int(into.vertices.size()) - 1;
    };
    const auto addCut = [&](Vector2 at) { return add(at, forward, 1.5f, 1); };
    const auto triangle = [&](int a, int b, int c) {
        for (const int corner : {a, isStart ? c : b, isStart ? b : c}) into.indices.push_back(corner);
    };
    for (size_t i = 0; i < inner; ++i) {
        const ProfilePoint& wall = profile[i];
        const Vector3 normal = ring.right * wall.normal.x + ring.up * wall.normal.y;
        const float u = Clamp(wall.u, -0.99f, 0.99f);  // at 1 is the slide's own rim, where lamps stand
        const int corners = add(wall.at, normal, u, wall.open);
        add(wall.at - wall.normal * rim, normal, u, wall.open);
        addCut(wall.at - wall.normal * rim);
        addCut(wall.at - wall.normal * look.thickness);
        if (i == 0) continue;
        for (const int a : {corners, corners + 2}) {
            triangle(a - 4, a - 3, a);
            triangle(a, a - 3, a + 1);
        }
    }
    size_t first = inner, end = profile.size();  // of the outside, between the lips
    while (profile[first].u < 2) ++first;
    while (profile[end - 1].u < 2) --end;
    for (const auto& [from, to] : {std::pair(inner, first), std::pair(end, profile.size())}) {
        const int middle = addCut(profile[from].at);
        for (size_t i = from + 1; i < to; ++i) {
            const int point = addCut(profile[i].at);
            if (i > from + 1) triangle(middle, point, point - 1);
        }
    }
}

std::vector<Vector2> Every(size_t step, std::span<const Vector2> section) {  // and both rims
    std::vector<Vector2> points;
    points.reserve(section.size() / step + 2);
    for (size_t i = 0; i + 1 < section.size(); i += step) points.push_back(section[i]);
    points.push_back(section.back());
    return points;
}

// Leaves out points that lie near the line between those that stay.
std::vector<Vector2> Straightened(std::span<const Vector2> section, float slack) {
    std::vector<Vector2> points{section[0]};
    for (size_t last = 0, next = 1; next < section.size(); ++next) {
        const Vector2 side = next + 1 < section.size() ? Left(section[next + 1] - section[last]) : Vector2();
        const auto isNear = [&](Vector2 point) { return Abs(Dot(point - section[last], side)) < slack; };
        if (next + 1 < section.size() && std::all_of(&section[last + 1], &section[next] + 1, isNear)) continue;
        points.push_back(section[next]);
        last = next;
    }
    return points;
}

// With further points between them, on arcs.
std::vector<Vector2> Rounded(std::span<const Vector2> section, int steps) {
    const std::vector<Vector2> normals = NormalsOf(section);
    std::vector<Vector2> points{section[0]};
    for (size_t i = 1; i < section.size(); ++i) {
        const float rise = Distance(section[i - 1], section[i]) * Distance(normals[i - 1], normals[i]) / 2;
        for (int step = 1; step <= steps; ++step) {
            const float t = float(step) / float(steps);
            const Vector2 out = -Lerp(normals[i - 1], normals[i], t).Normalized();
            points.push_back(Lerp(section[i - 1], section[i], t) + out * (rise * t * (1 - t)));
        }
    }
    return points;
}

struct RingGaps {  // between two rings that stay
    float metres, degrees, bend, size = 0.01f;
    float aside = Infinity;  // metres from the straight stretch between them to the slide
};

// In the tightest bends rings so near to each other would cross at a rim or below the floor.
bool AreCrossed(const SlideRing& ring, const SlideRing& next) {
    constexpr float Aside = 5, Above = 1.7f, Below = 2.7f, LeastWay = 0.3f;  // metres
    const Vector3 onwards = Cross(ring.right, ring.up);
    const float way = Dot(next.position - ring.position, onwards), rise = Dot(next.up - ring.up, onwards);
    return way - Aside * Abs(Dot(next.right - ring.right, onwards)) + Min(Above * rise, -Below * rise) < LeastWay;
}

void ThinOut(std::vector<SlideRing>& rings, const RingGaps& most) {
    const float turn = Cos(most.degrees * DegreesToRadians);
    const auto turns = [&](const SlideRing& a, const SlideRing& b) {
        const float aside = Distance(Cross(a.right, a.up), Cross(b.right, b.up)) * (b.distance - a.distance) / 8;
        return Dot(a.right, b.right) < turn || Dot(a.up, b.up) < turn || Abs(a.bend - b.bend) > most.bend ||
               Abs(a.size - b.size) > most.size || aside > most.aside;
    };
    size_t kept = 0;
    for (size_t i = 1; i < rings.size(); ++i) {
        const bool isLast = i + 1 == rings.size();
        const SlideRing &last = rings[kept], &next = rings[isLast ? i : i + 1];
        if (!isLast && AreCrossed(last, rings[i])) continue;
        if (isLast || next.distance - last.distance > most.metres || turns(last, next))
            rings[++kept] = SlideRing(rings[i]);
    }
    for (; kept > 1 && AreCrossed(rings[kept - 1], rings[kept]); --kept) rings[kept - 1] = SlideRing(rings[kept]);
    rings.resize(Min(kept + 1, rings.size()));
}

}  // namespace

Bounds BoxAlong(std::span<const SlideRing> rings, std::span<const Vector2> section) {
    constexpr float Lips = 0.8f;      // and joints, beyond the section
    constexpr float Overlap = 0.05f;  // of water at both ends
    if (rings.empty() || section.empty()) return {};
    Vector2 low = section[0], high = low;
    for (const Vector2 point : section)
        low = {Min(low.x, point.x), Min(low.y, point.y)}, high = {Max(high.x, point.x), Max(high.y, point.y)};
    Bounds box{rings[0].position, {}};
    for (const SlideRing& ring : rings)
        for (const float x : {low.x - Lips, high.x + Lips})
            for (const float y : {low.y - Lips, high.y + Lips}) box.Encapsulate(PlaceOn(ring, {x, y}));
    box.extents += Vector3::One() * Overlap;
    return box;
}

void StretchTo(const Bounds& box, MeshData& data) {
    for (const Vector3 corner : {box.Min(), box.Max()}) {
        data.vertices.push_back(corner);
        data.normals.emplace_back();
        data.uvs.emplace_back();
        data.colors.emplace_back();
    }
}

void SetFarSlide(Mesh& mesh, Mesh& coarser, SlideDetail detail, const Bounds& box) {
    constexpr float starts[] = {0, 50, 175, 600};  // metres, where the picture is twice as high
    const float from = starts[int(detail)];
    const float half = box.extents.Length();
    mesh.SetFar(&coarser, half / (from + half * 0.7f));  // from the nearest end on, not from the middle
}

void ThinOut(std::vector<SlideRing>& rings, SlideDetail detail) {
    // Seen along a slide, even a slight turn looks like a sharp corner: how far it lies aside is what counts.
    constexpr RingGaps most[] = {
        {4, 3, 0.12f}, {12, 8, 0.3f, 0.15f, 0.07f}, {30, 20, 0.6f, 0.3f, 0.15f}, {30, 20, 0.6f, 0.3f, 1}};
    ThinOut(rings, most[int(detail)]);
}

void BuildSlideShell(std::span<const SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                     MeshData& into) {
    if (rings.size() < 2 || section.size() < 3) return;
    const std::vector<ProfilePoint>& profile = KnownShellProfile(section, look);
    AddRings(rings, profile, look.tint, into, [](const SlideRing&, const ProfilePoint& point) {
        return ProfilePlace{point.at, point.normal};
    });
    if (!look.closedEnds) return;
    const size_t wall = size_t(std::ranges::find_if(profile, &ProfilePoint::isStart) - profile.begin());
    CloseEnd(rings.front(), profile, wall, true, look, into);
    CloseEnd(rings.back(), profile, wall, false, look, into);
}

void BuildSlideWater(std::span<const SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                     MeshData& into) {
    if (rings.size() < 2 || section.size() < 3) return;
    const std::vector<Vector2> wall = Every(look.detail >= SlideDetail::Distant ? 4 : 1, section);  // that is drawn
    section = wall;
    std::vector<float> ways(section.size());
    for (size_t i = 1; i < section.size(); ++i) ways[i] = ways[i - 1] + Distance(section[i], section[i - 1]);
    const float lift = look.waterLift * (look.detail >= SlideDetail::Distant ? 4 : 1);
    const std::vector<Vector2> normals = NormalsOf(section);
    const auto at = [&](float share) {  // -1 to 1 from rim to rim
        const float way = (Clamp(share, -1.0f, 1.0f) * 0.5f + 0.5f) * ways.back();
        size_t i = 1;
        while (i + 1 < section.size() && ways[i] < way) ++i;
        const float t = (way - ways[i - 1]) / Max(ways[i] - ways[i - 1], 1e-6f);
        const Vector2 normal = Lerp(normals[i - 1], normals[i], t).Normalized();
        return ProfilePlace{Lerp(section[i - 1], section[i], t) + normal * lift, normal};
    };
    std::vector<ProfilePoint> profile;
    const bool isNear = look.detail == SlideDetail::Near;
    const float end = isNear ? 1.0f : 0.95f;  // of solid water: where its foam ends
    for (int i = 0; i <= look.waterColumns; i += look.detail >= SlideDetail::Distant ? 3 : 1)
        profile.push_back({{}, {}, Clamp(float(i) / float(look.waterColumns) * 2 - 1, -end, end), 0.5f});
    const size_t before = into.vertices.size();
    AddRings(rings, profile, look.tint, into,
             [&](const SlideRing& ring, const ProfilePoint& point) { return at(look.WaterAt(point.u, ring.bend)); });
    constexpr float Overlap = 0.04f;  // metres at each end, so that no wall shines through between two slides
    for (size_t i = 0; i < profile.size(); ++i) {
        into.vertices[before + i] -= Cross(rings.front().right, rings.front().up) * Overlap;
        into.vertices[into.vertices.size() - 1 - i] += Cross(rings.back().right, rings.back().up) * Overlap;
    }
    if (!isNear) return;

    // The triangles of the outermost columns go to the end.
    constexpr float solid = 0.835f;
    const auto isShore = [&](size_t i) {
        float furthest = 0;
        for (size_t k = 0; k < 3; ++k) furthest = Max(furthest, Abs(into.uvs[size_t(into.indices[i + k])].x));
        return furthest > solid;
    };
    std::vector<int32_t> shore;
    shore.reserve(into.indices.size());
    size_t middle = 0;
    for (size_t i = 0; i < into.indices.size(); i += 3) {
        const bool isOuter = isShore(i);
        for (size_t k = i; k < i + 3; ++k)
            if (isOuter) shore.push_back(into.indices[k]);
            else into.indices[middle++] = into.indices[k];
    }
    into.submeshes = {{0, int(middle)}, {int(middle), int(shore.size())}};
    std::ranges::copy(shore, into.indices.begin() + ptrdiff_t(middle));
}

void BuildSlideCover(std::vector<SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                     MeshData& into) {
    if (rings.size() < 2 || section.size() < 3) return;
    std::vector<Vector2> middle;
    for (size_t i = 0; i < section.size(); ++i)
        middle.push_back(section[i] - NormalAt(section, i) * (look.thickness / 2));
    middle = Straightened(middle, look.thickness / 8);
    ThinOut(rings, {8, 7, Infinity});
    std::vector<ProfilePoint> profile;
    for (const Vector2 point : middle) profile.push_back({.at = point});
    AddRings(rings, profile, look.tint, into, [](const SlideRing&, const ProfilePoint& point) {
        return ProfilePlace{point.at, point.normal};
    });
}

void BuildSlideCollar(std::span<const SlideRing> rings, std::span<const Vector2> section, const SlideLook& look,
                      MeshData& into) {
    if (rings.size() < 2 || section.size() < 3 || look.detail >= SlideDetail::Distant) return;
    const bool isNear = look.detail == SlideDetail::Near;
    const bool isHoop = section[section.size() / 2].y > section[0].y;  // riders pass right below those of glass tubes
    const int steps = isNear && IsLandedOn(rings.front()) ? 4 : 1;
    const std::vector<Vector2> points = steps > 1 ? Rounded(section, steps)
                                        : isNear  ? Straightened(section, isHoop ? 0.012f : 0.05f)
                                                  : Every(2, section);
    section = points;
    // Over the band's edge and back: sunk into the wall at both ends, with its own corners for hard edges.
    const float low = look.thickness - (steps > 1 ? 0.1f : 0.04f), high = look.thickness + 0.22f;
    const float inLip = look.lip * 1.6f;  // at the rims, where the band ends
    const std::vector<Vector2> normals = NormalsOf(section);
    const std::array edges{rings.front(), rings.front(), rings.front(), rings.back(), rings.back(), rings.back()};
    const float heights[6] = {low, high, high, high, high, low};
    for (size_t i = 0; i < edges.size(); ++i) {
        const SlideRing& ring = edges[i];
        const Vector3 forward = Cross(ring.right, ring.up);
        for (size_t k = section.size(); k-- > 0;) {
            const float fromRim = Min(float(Min(k, section.size() - 1 - k)) / float(steps), 1);
            const Vector2 normal = normals[k],
                          at = section[k] - normal * Min(heights[i], Lerp(inLip, high, fromRim * (2 - fromRim)));
            const Vector3 out = ring.right * -normal.x + ring.up * -normal.y;
            into.vertices.push_back(PlaceOn(ring, at));
            into.normals.push_back(i < 2 ? -forward : i > 3 ? forward : out);
            into.uvs.push_back({1.5f, ring.distance});
            into.colors.push_back(look.tint);
        }
    }
    const int columns = int(section.size()), first = int(into.vertices.size()) - columns * 6;
    for (const int row : {2, 0, 4}) {
        for (int i = 0; i + 1 < columns; ++i) {
            const int a = first + row * columns + i, b = a + 1, c = a + columns, d = c + 1;
            for (const int corner : {a, c, b, b, c, d}) into.indices.push_back(corner);
        }
        if (look.detail != SlideDetail::Near) break;  // no edges
    }
}

}  // namespace engine
