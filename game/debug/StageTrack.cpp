#include "game/debug/StageTrack.h"

#include "engine/data/Assets.h"
#include "engine/picture/Model.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Ownership.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float HalfWidth = 4.74f, Depth = 2.7f, FloorBelow = 1.3f;  // the last: the spline

Vector2 Wall(float angle, float lift, Vector2& normal) {
    const float a = angle * DegreesToRadians;
    normal = Vector2(-Sin(a) * Depth, Cos(a) * HalfWidth).Normalized();
    return Vector2(HalfWidth * Sin(a), -FloorBelow + Depth * (1 - Cos(a))) + normal * lift;
}

Material& ShellMaterial(const SceneObject& owner) {
    Material& shell = OwnedBy(owner, Material::Create("slide", "StageSlide"));
    shell.SetMainColor(Color::Hex(0xFF5147));
    for (const auto& [name, hex] : {std::pair("_BandColor", 0xFF7A5C),
                                    {"_LipColor", 0xFFF3DC},
                                    {"_StripeColor", 0xFFC91F},
                                    {"_OutsideColor", 0xE23A4A}})
        shell.SetColor(name, Color::Hex(uint32_t(hex)));
    return shell;
}

}  // namespace

StageTrack::StageTrack(const std::vector<Vector3>& points) {
    std::vector<Vector3> p{points[0] * 2 - points[1]};
    p.insert(p.end(), points.begin(), points.end());
    p.push_back(points.back() * 2 - points[points.size() - 2]);
    for (size_t i = 1; i + 2 < p.size(); ++i) {
        const Vector3 a = p[i - 1], b = p[i], c = p[i + 1], d = p[i + 2];
        const int steps = Max(8, int(Distance(b, c) / 0.8f));
        for (int k = 0; k < steps; ++k) {
            const float t = float(k) / float(steps);
            places.push_back(
                (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
                0.5f);
        }
    }
    places.push_back(points.back());
    ways.push_back(0);
    for (size_t i = 1; i < places.size(); ++i) ways.push_back(ways.back() + Distance(places[i], places[i - 1]));
}

Vector3 StageTrack::At(float way) const {
    way = Clamp(way, 0.0f, Length());
    const size_t next =
        Clamp(size_t(std::upper_bound(ways.begin(), ways.end(), way) - ways.begin()), size_t(1), ways.size() - 1);
    return Lerp(places[next - 1], places[next], (way - ways[next - 1]) / Max(ways[next] - ways[next - 1], 1e-6f));
}

float StageTrack::TurnAt(float way) const {
    const Vector2 a = (At(way - 4) - At(way - 8)).XZ(), b = (At(way + 8) - At(way + 4)).XZ();
    if (a.Length() < 0.1f || b.Length() < 0.1f) return 0;
    return -Atan2(a.x * b.y - a.y * b.x, Dot(a, b)) / 12;
}

SlideRing StageTrack::RingAt(float way) const {
    const Vector3 forward = (At(way + 1.2f) - At(way - 1.2f)).Normalized();
    const Vector3 right = Cross(Vector3::Up(), forward).Normalized(), up = Cross(forward, right);
    const float turn = TurnAt(way), bank = Clamp(turn * 9, -0.5f, 0.5f);
    return {At(way), right * Cos(bank) - up * Sin(bank),  up * Cos(bank) + right * Sin(bank), way,
            1,       Clamp(-turn * 700 / 22, -1.0f, 1.0f)};
}

Matrix4 StageTrack::FrameAt(float way) const {
    const SlideRing ring = RingAt(way);
    return Matrix4::Transform(ring.position, Quaternion::LookRotation(Cross(ring.right, ring.up), ring.up),
                              Vector3::One());
}

Matrix4 StageTrack::PlaceAt(float way, float angle, float lift) const {
    Vector2 normal;
    const Vector2 at = Wall(angle, lift, normal);
    return FrameAt(way) * Matrix4::Transform(Vector3(at), Quaternion::LookRotation(Vector3::Forward(), Vector3(normal)),
                                             Vector3::One());
}

std::vector<SlideRing> StageTrack::Rings(float from, float to, int steps) const {
    std::vector<SlideRing> rings;
    for (int i = 0; i <= steps; ++i) rings.push_back(RingAt(Lerp(from, to, float(i) / float(steps))));
    return rings;
}

void StageTrack::Build(SceneObject& root) const {
    constexpr int Sides = 14;
    constexpr float PieceLength = 48;  // each is seen or left out, fine when near and coarse when far
    std::vector<Vector2> section;
    Vector2 normal;
    for (int i = 0; i <= Sides; ++i) section.push_back(Wall(-90 + 180 * float(i) / Sides, 0, normal));
    Material& shell = ShellMaterial(root);
    for (float start = 0; start < Length() - 1; start += PieceLength)
        BuildPiece(root, section, start, Min(start + PieceLength, Length()), shell);
    BuildCollars(root, section, shell);
    AddPillars(root);
}

void StageTrack::BuildPiece(SceneObject& root, std::span<const Vector2> section, float from, float to,
                            Material& shell) const {
    const std::vector<SlideRing> rings = Rings(from, to, Max(int((to - from) / 1.5f), 1));
    const Bounds box = BoxAlong(rings, section);
    Mesh *finerShell = nullptr, *finerWater = nullptr;
    for (const SlideDetail detail : {SlideDetail::Near, SlideDetail::Far, SlideDetail::Distant}) {
        std::vector<SlideRing> kept = rings;
        ThinOut(kept, detail);
        const SlideLook look{.closedEnds = false, .detail = detail};
        MeshData shellData, waterData;
        BuildSlideShell(kept, section, look, shellData);
        BuildSlideWater(kept, section, look, waterData);
        StretchTo(box, shellData);
        StretchTo(box, waterData);
        Mesh& shellMesh = OwnedBy(root, Mesh::Create("shell", std::move(shellData)));
        Mesh& waterMesh = OwnedBy(root, Mesh::Create("water", std::move(waterData)));
        if (finerShell) {
            SetFarSlide(*finerShell, shellMesh, detail, box);
            SetFarSlide(*finerWater, waterMesh, detail, box);
        } else {
            MeshRenderer::Add(SceneObject::Create("Shell", &root), shellMesh, shell).isGround = true;
            MeshRenderer::Add(SceneObject::Create("Water", &root), waterMesh, SharedMaterial("water")).isGround = true;
        }
        finerShell = &shellMesh;
        finerWater = &waterMesh;
    }
}

void StageTrack::BuildCollars(SceneObject& root, std::span<const Vector2> section, Material& shell) const {
    constexpr float Every = 18, Width = 1;
    MeshData collars;
    for (float way = Every / 2; way < Length(); way += Every)
        BuildSlideCollar(Rings(way - Width / 2, way + Width / 2, 1), section, {}, collars);
    MeshRenderer::Add(SceneObject::Create("Collars", &root), OwnedBy(root, Mesh::Create("collars", std::move(collars))),
                      shell);
}

void StageTrack::AddPillars(SceneObject& root) const {
    constexpr float First = 84, FromEnd = 20, Every = 46;
    for (float way = First; way < Length() - FromEnd; way += Every) {
        const Vector3 top = FrameAt(way).Point({0, -FloorBelow - 0.4f, 0});
        SceneObject& pillar = Copy(*Assets::Template("models/pillar"), Vector3(top.x, 0, top.z), {}, &root);
        pillar.Find("Shaft")->SetLocalScale({1, top.y - 4.4f, 1});
        pillar.Find("Head")->SetLocalPosition({0, top.y, 0});
    }
}

}  // namespace flumeway
