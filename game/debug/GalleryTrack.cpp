/*
 * Samples a curve through control points and answers questions about any distance along it:
 * position, banked cross-section, frame, point on the wall. The constructor fills places and ways,
 * which match index for index, and the const methods just read them. At interpolates in those
 * tables, TurnAt and RingAt derive bend and bank from it, and FrameAt and PlaceAt make matrices of
 * the result. Build and PlaceAt share the elliptical profile of Wall, so the mesh and whatever is
 * placed on it agree.
 */
#include "game/debug/GalleryTrack.h"

#include "engine/data/Assets.h"
#include "engine/picture/Model.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Ownership.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float floorBelow = 1.3f;
}

// Needs at least two points, as both ends are extended from their neighbours.
GalleryTrack::GalleryTrack(const std::vector<Vector3>& points, float halfWidth, float depth)
    : halfWidth(halfWidth), depth(depth) {
    // The spline needs a neighbour on both sides of a span, so each end gets a mirrored extra
    // point: 0 and 10 at the start give -10.
    std::vector<Vector3> p{points[0] * 2 - points[1]};
    p.insert(p.end(), points.begin(), points.end());
    p.push_back(points.back() * 2 - points[points.size() - 2]);
    for (size_t i = 1; i + 2 < p.size(); ++i) {
        const Vector3 a = p[i - 1], b = p[i], c = p[i + 1], d = p[i + 2];
        // Spans 10 apart get 12 steps, spans 4 apart the minimum of 8.
        const int steps = Max(8, int(Distance(b, c) / 0.8f));
        for (int k = 0; k < steps; ++k) {
            const float t = float(k) / float(steps);
            places.push_back(
                (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
                0.5f);
        }
    }
    // t stays below 1 in each span, so the last control point has to be added by itself.
    places.push_back(points.back());
    ways.push_back(0);
    for (size_t i = 1; i < places.size(); ++i) ways.push_back(ways.back() + Distance(places[i], places[i - 1]));
}

Vector3 GalleryTrack::At(float way) const {
    way = Clamp(way, 0.0f, Length());
    // The first sample beyond way ends the segment. At the full length there is none, and the
    // clamp picks the last segment; the lower bound keeps next - 1 valid.
    const size_t next =
        Clamp(size_t(std::upper_bound(ways.begin(), ways.end(), way) - ways.begin()), size_t(1), ways.size() - 1);
    return Lerp(places[next - 1], places[next], (way - ways[next - 1]) / Max(ways[next] - ways[next - 1], 1e-6f));
}

// Compares the headings of two 4 m chords centred 6 m behind and 6 m ahead, hence the division by
// 12.
float GalleryTrack::TurnAt(float way) const {
    const Vector2 a = (At(way - 4) - At(way - 8)).XZ(), b = (At(way + 8) - At(way + 4)).XZ();
    // At clamps to the ends, so a chord that falls outside the track shrinks to nothing; the first
    // and last 4 m therefore count as straight.
    if (a.Length() < 0.1f || b.Length() < 0.1f) return 0;
    return -Atan2(a.x * b.y - a.y * b.x, Dot(a, b)) / 12;
}

// The right vector starts out horizontal, so slopes add no roll; this needs a track that is never
// vertical.
SlideRing GalleryTrack::RingAt(float way) const {
    const Vector3 forward = (At(way + 1.2f) - At(way - 1.2f)).Normalized();
    const Vector3 right = Cross(Vector3::Up(), forward).Normalized(), up = Cross(forward, right);
    // A right-hand bend lowers the right side. A radius of 20 m is a turn of 0.05 and banks 0.45
    // radians; below 18 m the limit of 0.5 holds.
    const float turn = TurnAt(way), bank = Clamp(turn * 9, -0.5f, 0.5f);
    return {At(way), right * Cos(bank) - up * Sin(bank),  up * Cos(bank) + right * Sin(bank), way,
            1,       Clamp(-turn * 700 / 22, -1.0f, 1.0f)};
}

Matrix4 GalleryTrack::FrameAt(float way) const {
    const SlideRing ring = RingAt(way);
    return Matrix4::Transform(ring.position, Quaternion::LookRotation(Cross(ring.right, ring.up), ring.up),
                              Vector3::One());
}

// The angle is the ellipse's parameter, not the slope of the wall. With the default sizes 0 gives
// (0, -1.3) and 90 gives (4.74, 1.4); the normal points inwards, up at the floor and sideways at
// the rims.
Vector2 GalleryTrack::Wall(float angle, float lift, Vector2& normal) const {
    const float a = angle * DegreesToRadians;
    normal = Vector2(-Sin(a) * depth, Cos(a) * halfWidth).Normalized();
    return Vector2(halfWidth * Sin(a), -floorBelow + depth * (1 - Cos(a))) + normal * lift;
}

Matrix4 GalleryTrack::PlaceAt(float way, float angle, float lift) const {
    Vector2 normal;
    const Vector2 at = Wall(angle, lift, normal);
    return FrameAt(way) * Matrix4::Transform(Vector3(at), Quaternion::LookRotation(Vector3::Forward(), Vector3(normal)),
                                             Vector3::One());
}

// With the default sizes about 8.3 at the floor and 1.5 at the rims.
float GalleryTrack::RadiusAt(float angle) const {  // of the ellipse's curvature
    const float a = angle * DegreesToRadians, s = Sin(a) * depth, c = Cos(a) * halfWidth;
    return Pow(s * s + c * c, 1.5f) / (halfWidth * depth);
}

void GalleryTrack::Build(SceneObject& root, const Colors& colors, float collarEvery, float collarWidth) const {
    std::vector<Vector2> section;
    Vector2 normal;
    for (int i = 0; i <= 14; ++i) section.push_back(Wall(-90 + 180.0f * float(i) / 14, 0, normal));
    // Pieces are separate renderers, so that each is seen or left out, fine when near and coarse when far.
    constexpr float piece = 48;
    // The colours differ from slide to slide, so each root has its own shell material, while the
    // water material is shared.
    Material& shell = OwnedBy(root, Material::Create("slide", "GallerySlide"));
    shell.SetMainColor(Color::Hex(colors.main));
    shell.SetColor("_BandColor", Color::Hex(colors.band));
    shell.SetColor("_LipColor", Color::Hex(colors.lip));
    shell.SetColor("_StripeColor", Color::Hex(colors.stripe));
    shell.SetColor("_OutsideColor", Color::Hex(colors.outside));
    Material& water = SharedMaterial("water");
    // A remainder of 1 m or less gets no piece: 100 m make pieces of 48, 48 and 4, but 96.5 m just
    // two. Neighbours compute their common ring at the same distance, so they meet without a gap.
    for (float start = 0; start < Length() - 1; start += piece) {
        const float end = Min(start + piece, Length());
        const int count = Max(int((end - start) / 1.5f), 1);
        std::vector<SlideRing> rings;
        for (int i = 0; i <= count; ++i) rings.push_back(RingAt(Lerp(start, end, float(i) / float(count))));
        Mesh *finerShell = nullptr, *finerWater = nullptr;
        // Must run from fine to coarse: the first pass creates the renderers, and each later one
        // hangs its meshes on those of the pass before. Thinning starts from the full rings each
        // time.
        for (const SlideDetail detail : {SlideDetail::Near, SlideDetail::Far, SlideDetail::Distant}) {
            std::vector<SlideRing> kept = rings;
            ThinOut(kept, detail);
            const SlideLook look{.closedEnds = false, .detail = detail};
            MeshData shellData, waterData;
            BuildSlideShell(kept, section, look, shellData);
            BuildSlideWater(kept, section, look, waterData);
            Mesh& shellMesh = OwnedBy(root, Mesh::Create("shell", std::move(shellData)));
            Mesh& waterMesh = OwnedBy(root, Mesh::Create("water", std::move(waterData)));
            if (finerShell) {
                SetFarSlide(*finerShell, shellMesh, detail);
                SetFarSlide(*finerWater, waterMesh, detail);
            } else {
                MeshRenderer::Add(SceneObject::Create("Shell", &root), shellMesh, shell).isGround = true;
                MeshRenderer::Add(SceneObject::Create("Water", &root), waterMesh, water).isGround = true;
            }
            finerShell = &shellMesh, finerWater = &waterMesh;
        }
    }
    MeshData collars;
    // The first collar stands half an interval in, so 18 gives 9, 27, 45. The test for collarEvery
    // > 0 lets 0 mean no collars; without it the loop would not advance.
    for (float way = collarEvery / 2; collarEvery > 0 && way < Length(); way += collarEvery) {
        std::vector<SlideRing> rings;
        for (int i = 0; i < 2; ++i) rings.push_back(RingAt(way + (float(i) - 0.5f) * collarWidth));
        BuildSlideCollar(rings, section, {}, collars);
    }
    MeshRenderer::Add(SceneObject::Create("Collars", &root), OwnedBy(root, Mesh::Create("collars", std::move(collars))),
                      shell);
}

void GalleryTrack::AddPillars(SceneObject& root, float from, float to, float every, float foot, float thickness) const {
    for (float way = from; way < to; way += every) {
        // Taken in the banked frame, so the top follows the underside of the floor, 0.4 below it.
        const Vector3 top = FrameAt(way).Point({0, -floorBelow - 0.4f, 0});
        SceneObject& pillar = Copy(*Assets::Template("models/pillar"), Vector3(top.x, foot, top.z), {}, &root);
        pillar.SetLocalScale({thickness, thickness, thickness});
        // The whole pillar is scaled by thickness, so heights inside it are divided by it: 20 m at
        // thickness 2 is 10, with the shaft scaled to 5.6.
        const float height = (top.y - foot) / thickness;
        pillar.Find("Shaft")->SetLocalScale({1, height - 4.4f, 1});
        pillar.Find("Head")->SetLocalPosition({0, height, 0});
    }
}

}  // namespace flumeway
