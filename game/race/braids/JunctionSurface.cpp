#include "game/race/braids/JunctionSurface.h"

#include "engine/picture/Renderer.h"
#include "engine/picture/SlideMesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Collider.h"
#include "game/race/braids/RailMesh.h"
#include "game/race/braids/geometry/LaneLine.h"

#include <algorithm>
#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(JunctionShape::Lane, fromX, toX, submesh)
FIELDS(JunctionShape, length, lanes, section, dividerFrom, dividerFull)
FIELDS(JunctionSurface, shape, surface, water)

namespace {

constexpr std::array JunctionRingSpacing{2.0f, 4.0f, 8.0f};  // by detail
constexpr float JunctionTuck = 0.3f;   // under the slides before and after, which may meet it at another slope
constexpr float LaneOverlap = 0.015f;  // so that neither a ray nor a glance slips between two lanes
constexpr float DividerTop = 0.16f, DividerFoot = 0.55f;  // half its thickness
constexpr float DividerRim = 0.99f;                       // its `uv.x` at the top
constexpr float NoseRadius = 0.38f, NoseLength = 1.05f;   // of the egg that the wall begins with
constexpr int NoseSteps = 6;
constexpr float BandHalf = 0.4f, BandLift = 0.04f;  // where colours change

float HeightOn(const std::vector<Vector2>& points, float x) {
    size_t i = 1;
    while (i + 1 < points.size() && points[i].x < x) ++i;
    return Lerp(points[i - 1].y, points[i].y, InverseLerp(points[i - 1].x, points[i].x, x));
}

// While it is made, a corner's `uv.y` is its z; in the mesh it is the way along the lane that carries the floor.
class JunctionMesher {
public:
    JunctionMesher(const JunctionShape& shape, SlideDetail detail)
        : shape(shape), look{.detail = detail}, stretch(LengthOfOwnLane() / shape.length) {}

    MeshData Shell() const {
        MeshData data;
        for (int submesh = 0; submesh < 3; ++submesh) {
            const int first = int(data.indices.size());
            for (size_t lane = 0; lane < shape.lanes.size(); ++lane) {
                if (shape.lanes[lane].submesh != submesh) continue;
                MeshData whole;
                BuildSlideShell(Rings(lane), shape.section, look, whole);
                KeepOutermostRims(lane, whole);
                AppendOwnPart(lane, whole, {0, int(whole.indices.size())}, data);
                AppendDividerSides(lane, data);
                if (submesh != 0 && look.detail != SlideDetail::Distant) AppendBand(lane, data);
            }
            for (size_t lane = 1; submesh == 0 && lane < shape.lanes.size(); ++lane) AppendCrest(lane, data);
            data.submeshes.push_back({first, int(data.indices.size()) - first});
        }
        return data;
    }

    MeshData Water() const {
        std::vector<MeshData> wholes(shape.lanes.size());
        for (size_t lane = 0; lane < wholes.size(); ++lane) {
            BuildSlideWater(Rings(lane, false), shape.section, look, wholes[lane]);
            for (size_t i = 0; i < wholes[lane].colors.size(); ++i)
                wholes[lane].colors[i].a = AlphaOfWeb(WebAside(lane, wholes[lane].uvs[i].y));
            if (wholes[lane].submeshes.empty()) wholes[lane].submeshes = {{0, int(wholes[lane].indices.size())}};
        }
        MeshData data;
        for (size_t submesh = 0; submesh < wholes[0].submeshes.size(); ++submesh) {
            const int first = int(data.indices.size());
            for (size_t lane = 0; lane < wholes.size(); ++lane)
                AppendOwnPart(lane, wholes[lane], wholes[lane].submeshes[submesh], data);
            data.submeshes.push_back({first, int(data.indices.size()) - first});
        }
        return data;
    }

    // With a white edge along the walls between lanes, too.
    MeshData FoamingWater() const {
        MeshData data = Water();
        std::vector<int32_t> foam;
        for (size_t lane = 1; lane < shape.lanes.size() && look.detail != SlideDetail::Distant; ++lane)
            for (const int side : {-1, 1}) AppendDividerFoam(lane, side, data, foam);
        Submesh& solid = data.submeshes[0];
        data.indices.insert(data.indices.begin() + solid.indexCount, foam.begin(), foam.end());
        solid.indexCount += int(foam.size());
        for (size_t i = 1; i < data.submeshes.size(); ++i) data.submeshes[i].firstIndex += int(foam.size());
        return data;
    }

    // The inner walls alone.
    MeshData Ridden() const {
        SlideLook walls = look;
        walls.closedEnds = false;
        MeshData data;
        for (size_t lane = 0; lane < shape.lanes.size(); ++lane) {
            MeshData whole;
            BuildSlideShell(Rings(lane), shape.section, walls, whole);
            std::vector<int32_t> inner;
            for (size_t i = 0; i < whole.indices.size(); i += 3)
                if (Abs(whole.uvs[whole.indices[i]].x) <= 1.001f)
                    inner.insert(inner.end(), &whole.indices[i], &whole.indices[i] + 3);
            whole.indices = std::move(inner);
            AppendOwnPart(lane, whole, {0, int(whole.indices.size())}, data);
            AppendDividerSides(lane, data, false);
        }
        return data;
    }

private:
    float Middle(size_t lane, float z) const { return shape.MiddleOf(shape.lanes[lane], z); }
    float Border(size_t lane, float z) const { return (Middle(lane - 1, z) + Middle(lane, z)) / 2; }  // on its left

    // The web runs through under neighbours until a wall parts them, and then drifts to where it lies in a slide. In half
    // widths of the water.
    float WebAside(size_t lane, float z) const {
        const float aside = Middle(lane, z), furthest = Max(Abs(shape.lanes[lane].fromX), Abs(shape.lanes[lane].toX));
        const float shared = SmoothStep(1, 0, InverseLerp(2 * shape.dividerFrom, furthest, Abs(aside)));
        return 2 * Sign(aside) * WayAcross(Abs(aside) / 2) / (WayAcross(shape.section.back().x) * look.waterFrom) *
               shared;
    }
    float WayAcross(float x) const {  // along the section, from its middle
        float way = 0;
        for (size_t i = 1; i < shape.section.size(); ++i) {
            const Vector2 from = shape.section[i - 1], to = shape.section[i];
            way += Distance(from, to) * (InverseLerp(from.x, to.x, x) - InverseLerp(from.x, to.x, 0));
        }
        return way;
    }

    SlideRing RingAt(size_t lane, float z, float size = 1) const {
        const Vector3 up = Vector3(0, 1, LaneLines::JunctionGrade).Normalized();
        return {{Middle(lane, z), -z * LaneLines::JunctionGrade, z}, Vector3::Right(), up, z, size};
    }

    // All lie across z, so that two lanes are each other's mirror images and their walls meet exactly.
    std::vector<SlideRing> Rings(size_t lane, bool isTucked = true) const {
        const auto ringAt = [&](float z, float size) { return RingAt(lane, z, size); };
        const int steps = CeilToInt(shape.length / JunctionRingSpacing[size_t(look.detail)]);
        std::vector<SlideRing> rings;
        if (isTucked) rings.push_back(ringAt(-JunctionTuck, 1.01f));
        for (int i = 0; i <= steps; ++i) rings.push_back(ringAt(shape.length * float(i) / float(steps), 1));
        if (isTucked) rings.push_back(ringAt(shape.length + JunctionTuck, 1.01f));
        return rings;
    }

    // Walls between lanes end just short of 1: lamps stand where the mesh says that the slide has its rim.
    void KeepOutermostRims(size_t lane, MeshData& whole) const {
        for (Vector2& uv : whole.uvs) {
            const bool hasNeighbour = uv.x < 0 ? lane > 0 : lane + 1 < shape.lanes.size();
            if (hasNeighbour && Abs(uv.x) <= 1) uv.x = Clamp(uv.x, -DividerRim, DividerRim);
        }
    }

    void AppendOwnPart(size_t lane, const MeshData& whole, Submesh part, MeshData& into) const {
        struct Corner {
            int index = 0;
            std::array<float, 2> inside;  // how far from the borders on its left and its right
        };
        std::vector<Corner> corners(whole.vertices.size(), {-1});
        const auto cornerOf = [&](int i) {
            if (corners[i].index >= 0) return corners[i];
            const float x = whole.vertices[i].x, z = whole.uvs[i].y;
            into.vertices.push_back(whole.vertices[i]);
            into.normals.push_back(whole.normals[i]);
            into.uvs.push_back({whole.uvs[i].x, z * stretch});
            into.colors.push_back(whole.colors[i]);
            return corners[i] = {int(into.vertices.size()) - 1,
                                 {lane > 0 ? x - Border(lane, z) + LaneOverlap : 1,
                                  lane + 1 < shape.lanes.size() ? Border(lane + 1, z) - x + LaneOverlap : 1}};
        };
        const auto between = [&](const Corner& a, const Corner& b, float t) {
            into.vertices.push_back(Lerp(into.vertices[a.index], into.vertices[b.index], t));
            into.normals.push_back(Lerp(into.normals[a.index], into.normals[b.index], t));
            into.uvs.push_back(Lerp(into.uvs[a.index], into.uvs[b.index], t));
            into.colors.push_back(Lerp(Color(into.colors[a.index]), Color(into.colors[b.index]), t));
            return Corner{int(into.vertices.size()) - 1,
                          {Lerp(a.inside[0], b.inside[0], t), Lerp(a.inside[1], b.inside[1], t)}};
        };
        std::vector<Corner> polygon, kept;
        for (int i = part.firstIndex; i < part.firstIndex + part.indexCount; i += 3) {
            polygon = {cornerOf(whole.indices[i]), cornerOf(whole.indices[i + 1]), cornerOf(whole.indices[i + 2])};
            for (const size_t side : {0, 1}) {
                kept.clear();
                for (size_t k = 0; k < polygon.size(); ++k) {
                    const Corner &a = polygon[k], &b = polygon[(k + 1) % polygon.size()];
                    if (a.inside[side] >= 0) kept.push_back(a);
                    if ((a.inside[side] >= 0) != (b.inside[side] >= 0))
                        kept.push_back(between(a, b, a.inside[side] / (a.inside[side] - b.inside[side])));
                }
                polygon.swap(kept);
            }
            for (size_t k = 2; k < polygon.size(); ++k)
                into.indices.insert(into.indices.end(), {polygon[0].index, polygon[k - 1].index, polygon[k].index});
        }
    }

    // In the colour of the lips, down to below the water: here the wall of the one slide goes on in this lane's colours.
    void AppendBand(size_t lane, MeshData& into) const {
        constexpr float Foot = 0.5f;
        const float joint = IsSplit(Max(lane, size_t(1))) ? 0 : shape.length;
        SlideLook walls = look;
        walls.closedEnds = false;
        MeshData band;
        BuildSlideShell(std::array{RingAt(lane, joint - BandHalf), RingAt(lane, joint + BandHalf)}, shape.section,
                        walls, band);
        std::vector<int32_t> inner;
        for (size_t i = 0; i < band.indices.size(); i += 3) {
            const std::span corners(&band.indices[i], 3);
            if (std::ranges::all_of(corners, [&](int corner) {
                    const float u = Abs(band.uvs[size_t(corner)].x);
                    return u > Foot && u <= 1.001f;
                }))
                inner.insert(inner.end(), corners.begin(), corners.end());
        }
        band.indices = std::move(inner);
        for (size_t i = 0; i < band.vertices.size(); ++i) {
            band.vertices[i] += band.normals[i] * BandLift;
            band.uvs[i].x = 1.5f;
        }
        AppendOwnPart(lane, band, {0, int(band.indices.size())}, into);
    }

    float WallHeight(float x) const { return HeightOn(shape.section, x); }

    // The `uv.x` that a lane's own wall has at this height, so that its stripe runs on.
    float WallShare(float height) const {
        const std::vector<Vector2>& points = shape.section;
        float above = 0, whole = 0;
        for (size_t i = 1; i < points.size(); ++i) {
            const float way = Distance(points[i - 1], points[i]);
            whole += way;
            if (points[i].x > 0 && points[i].y > height)
                above += way * Min((points[i].y - height) / (points[i].y - points[i - 1].y), 1.0f);
        }
        return Min(1 - 2 * above / whole, DividerRim);
    }

    bool IsSplit(size_t lane) const { return Abs(shape.lanes[lane].toX - shape.lanes[lane - 1].toX) > 1; }

    // The wall on the left of a lane, from its nose to where the lanes' own walls take over. It is drawn with a lower nose
    // than one bumps into: else it would come up through a ring that still rides over it.
    struct DividerPoint {
        Vector3 top;
        float foot = 0;  // its height
    };
    std::vector<DividerPoint> Divider(size_t lane, bool isDrawn = true) const {
        constexpr int LevelSteps = 4;
        const int risingSteps = isDrawn ? 9 : 6;
        const float from = shape.dividerFrom + (isDrawn ? 0.18f : 0), full = shape.dividerFull + (isDrawn ? 0.5f : 0);
        const Vector2 rim = shape.section.back();
        std::vector<DividerPoint> points;
        for (int i = 0; i <= risingSteps + LevelSteps; ++i) {
            const float risen = Min(float(i) / float(risingSteps), 1.0f);
            const float half = i <= risingSteps ? Lerp(from, full, risen)
                                                : Lerp(full, rim.x + look.lip, float(i - risingSteps) / LevelSteps);
            float joined = IsSplit(lane) ? 0 : shape.length, z = shape.length - joined;
            for (int round = 0; round < 16; ++round) {
                const float middle = (joined + z) / 2;
                (Middle(lane, middle) - Border(lane, middle) < half ? joined : z) = middle;
            }
            const float sunk = z * LaneLines::JunctionGrade, top = Lerp(WallHeight(half), rim.y, Sin(risen * Pi / 2));
            points.push_back({{Border(lane, z), top - sunk, z}, WallHeight(half - DividerFoot) - 0.05f - sunk});
        }
        if (!IsSplit(lane)) std::reverse(points.begin(), points.end());
        return points;
    }

    // Slender near its nose, where rings lean over it.
    float DrawnFoot(size_t lane, float z) const {
        const float half = Middle(lane, z) - Border(lane, z);
        return Lerp(NoseRadius, DividerFoot, InverseLerp(shape.dividerFrom, shape.section.back().x, half));
    }

    void AppendDividerSides(size_t lane, MeshData& into, bool isDrawn = true) const {
        for (const int side : {-1, 1}) {
            const size_t right = side < 0 ? lane : lane + 1;
            if (right == 0 || right == shape.lanes.size()) continue;
            const int first = int(into.vertices.size());
            // Drawn, its stripe keeps to the curve of the lanes' own walls, and its top is where their rims come to lie.
            const int rows = isDrawn && look.detail != SlideDetail::Distant ? 6 : 2;
            for (const DividerPoint& point : Divider(right, isDrawn)) {
                const float inwards = -float(side), sunk = point.top.z * LaneLines::JunctionGrade,
                            top = isDrawn ? look.lip : DividerTop,
                            foot = isDrawn ? DrawnFoot(right, point.top.z) : DividerFoot;
                for (int row = 0; row < rows; ++row) {
                    const float down = float(row) / float(rows - 1), height = std::lerp(point.top.y, point.foot, down);
                    into.vertices.push_back({point.top.x + inwards * std::lerp(top, foot, down), height, point.top.z});
                    into.normals.push_back(Vector3(inwards, std::lerp(0.1f, 0.7f, down), 0).Normalized());
                    into.uvs.push_back({float(side) * WallShare(height + sunk), point.top.z * stretch});
                    into.colors.emplace_back();
                }
                for (int row = 1; row < rows; ++row) {
                    const int d = int(into.vertices.size()) - row, c = d - 1, b = d - rows, a = b - 1;
                    if (a < first) break;
                    if (side < 0) into.indices.insert(into.indices.end(), {a, c, b, b, c, d});
                    else into.indices.insert(into.indices.end(), {a, b, c, b, d, c});
                }
            }
        }
    }

    // From the wall's nose on; the points lie along both walls.
    std::vector<DividerPoint> DividerFromNose(size_t lane) const {
        std::vector<DividerPoint> wall = Divider(lane);
        if (!IsSplit(lane)) std::reverse(wall.begin(), wall.end());
        return wall;
    }

    // The lip on the wall's top. It rises out of the crest where the lanes' waters meet, with a round end.
    void AppendCrest(size_t lane, MeshData& into) const {
        const std::vector<DividerPoint> wall = DividerFromNose(lane);
        const Vector3 nose = wall[0].top, tip(0, 0, IsSplit(lane) ? -1 : 1);
        std::vector<RailMesh::Point> rail;
        for (int i = 0; i < NoseSteps; ++i) {
            const float angle = Pi / 2 * float(i) / NoseSteps;
            const float z = nose.z + tip.z * NoseLength * Cos(angle), half = Middle(lane, z) - Border(lane, z);
            const float crest = WallHeight(half) - z * LaneLines::JunctionGrade;
            rail.push_back({{Border(lane, z), crest, z}, NoseRadius * Sin(angle)});
        }
        for (size_t i = 0; i < wall.size(); ++i)
            rail.push_back({wall[i].top, Lerp(NoseRadius, look.lip * 1.25f, Min(float(i) / 6, 1.0f))});
        rail.push_back({rail.back().position + tip * -0.5f, 0});
        const int sides = look.detail == SlideDetail::Near ? 12 : look.detail == SlideDetail::Far ? 8 : 4;
        const size_t first = into.vertices.size();
        RailMesh::Append(rail, Vector3::Right(), RailMesh::Paint::Lip, into, sides);
        constexpr float Squeezed = NoseRadius / NoseLength;
        for (size_t i = first; i < first + size_t(NoseSteps * sides); ++i) {
            const Vector3 out = into.vertices[i] - Vector3(Border(lane, into.vertices[i].z), nose.y, nose.z);
            into.normals[i] = Vector3(out.x, out.y, out.z * Squeezed * Squeezed).Normalized();
        }
    }

    // Of the lane that carries the floor: what follows on it goes on from there.
    float LengthOfOwnLane() const {
        constexpr int Steps = 64;
        const auto own = size_t(std::ranges::find(shape.lanes, 0, &JunctionShape::Lane::submesh) - shape.lanes.begin());
        const auto at = [&](int i) {
            const float z = shape.length * float(i) / Steps;
            return Vector3(Middle(own, z), -z * LaneLines::JunctionGrade, z);
        };
        float length = 0;
        for (int i = 0; i < Steps; ++i) length += Distance(at(i), at(i + 1));
        return length;
    }

    // Foam on the water, round the nose and along the wall's foot up to where slides have their own. It is a shore, and
    // its outer edge just the water below it.
    void AppendDividerFoam(size_t lane, int side, MeshData& water, std::vector<int32_t>& indices) const {
        struct Row {
            float out, shore;
        };
        constexpr std::array Rows{Row{-0.25f, 1}, Row{0.13f, 0.975f}, Row{0.3f, 0}};
        constexpr float Lift = 0.03f, OwnShore = 0.92f, Fade = 2;
        constexpr int Turn = 8, Columns = int(Rows.size());
        const std::vector<DividerPoint> wall = DividerFromNose(lane);
        const auto [heights, shares] = WaterAcross();
        const size_t own = side > 0 ? lane : lane - 1;
        const float onwards = IsSplit(lane) ? 1.0f : -1.0f, nose = wall[0].top.z,
                    length = Abs(wall[wall.size() - 3].top.z - nose);
        const int steps = CeilToInt(length / (look.detail == SlideDetail::Near ? 0.4f : 1.2f));
        for (int i = 0; i <= Turn + steps; ++i) {
            const float angle = Pi / 2 * Min(float(i) / Turn, 1.0f),
                        way = length * float(Max(i - Turn, 0)) / float(steps),
                        foot = DrawnFoot(lane, nose + onwards * way);
            for (const Row& row : Rows) {
                const float z = nose + onwards * (way - (NoseLength + row.out) * Cos(angle)),
                            half = Middle(lane, z) - Border(lane, z);
                const float fromMiddle = Min(half + LaneOverlap - (foot + row.out) * Sin(angle),
                                             heights.back().x * OwnShore);  // of the lane it lies in
                // Rings of the water lean back: the one that passes here stands further on.
                const float ring = z - HeightOn(heights, fromMiddle) * LaneLines::JunctionGrade,
                            x = fromMiddle + float(side) * (Middle(own, ring) - Middle(own, z));
                const float across = HeightOn(shares, x),
                            shore = Lerp(across, Max(across, row.shore), Min((length - way) / Fade, 1.0f));
                water.vertices.push_back({Border(lane, z) + float(side) * (half - fromMiddle),
                                          HeightOn(heights, x) - z * LaneLines::JunctionGrade + Lift, z});
                water.normals.push_back(Vector3::Up());
                water.uvs.push_back({-float(side) * shore, ring * stretch});
                water.colors.push_back(
                    {255, 255, 255, AlphaOfWeb(WebAside(own, ring) + float(side) * (shore - across))});
            }
            if (i == 0) continue;
            for (int k = 1; k < Columns; ++k) {
                const int d = int(water.vertices.size()) - k, c = d - 1, b = d - Columns, a = b - 1;
                if (float(side) * onwards > 0) indices.insert(indices.end(), {a, c, b, b, c, d});
                else indices.insert(indices.end(), {a, b, c, b, d, c});
            }
        }
    }

    // The water as it is drawn: over each x its height, and its `uv.x`.
    struct WaterSection {
        std::vector<Vector2> heights, shares;
    };
    WaterSection WaterAcross() const {
        MeshData water;
        const std::array rings{SlideRing{{}, Vector3::Right(), Vector3::Up()},
                               SlideRing{Vector3::Forward(), Vector3::Right(), Vector3::Up()}};
        BuildSlideWater(rings, shape.section, look, water);
        WaterSection section;
        for (size_t i = 0; i < water.vertices.size() / 2; ++i) {
            section.heights.push_back(water.vertices[i].XY());
            section.shares.push_back({water.vertices[i].x, water.uvs[i].x});
        }
        return section;
    }

    const JunctionShape& shape;
    SlideLook look;
    float stretch;  // of what lies along z
};

}  // namespace

const JunctionShape::Meshes& JunctionShape::GetMeshes() {
    if (meshes.shell || lanes.empty() || section.size() < 3) return meshes;
    const auto make = [&](MeshData data) { return made.emplace_back(&Mesh::Create(Name(), std::move(data))); };
    const JunctionMesher near(*this, SlideDetail::Near);
    Meshes finer = meshes = {make(near.Shell()), make(near.FoamingWater()), make(near.Ridden())};
    Bounds box = meshes.shell->LocalBounds();
    box.Encapsulate(meshes.water->LocalBounds());
    for (const Ref<Mesh>& mesh : {meshes.shell, meshes.water}) StretchTo(box, mesh->Edit());
    for (const SlideDetail detail : {SlideDetail::Far, SlideDetail::Distant}) {
        const JunctionMesher far(*this, detail);
        const Meshes coarser{make(far.Shell()), make(far.FoamingWater())};
        SetFarSlide(*finer.shell, *coarser.shell, detail, box);
        SetFarSlide(*finer.water, *coarser.water, detail, box);
        finer = coarser;
    }
    return meshes;
}

float JunctionShape::MiddleOf(const Lane& lane, float z) const {
    return Lerp(lane.fromX, lane.toX, LaneLines::Smoothstep(z / length));
}

float JunctionShape::FloorAt(float x, float z) const {
    float lowest = Infinity;
    for (const Lane& lane : lanes) lowest = Min(lowest, HeightOn(section, x - MiddleOf(lane, z)));
    return lowest - z * LaneLines::JunctionGrade;
}

JunctionShape::~JunctionShape() {
    for (const Ref<Mesh>& mesh : made) Destroy(mesh);
}

void JunctionSurface::OnEnable() {
    const JunctionShape::Meshes& meshes = shape->GetMeshes();
    surface->mesh = meshes.shell;
    water->mesh = meshes.water;
    surface->isGround = water->isGround = true;
    if (MeshCollider& collider = *GetComponent<MeshCollider>(); collider.GetMesh() != meshes.ridden)
        collider.SetMesh(meshes.ridden);
}

}  // namespace flumeway
