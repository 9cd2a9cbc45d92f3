#include "game/race/braids/LaneDressing.h"

#include "engine/picture/Renderer.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Spline.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/RailMesh.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/braids/intertwined/IntertwinedBraids.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(LaneDressing, arch, archBeforeSplitEnd, boostSign, hazardSign, shortcutSign, shortcutShare, arrow, arrowsEvery)

namespace {

constexpr float RimHeight = 1.4f, ArrowDepth = 1.88f;  // from the spline
constexpr float ArchRadius = 5.4f, ArchThickness = 0.68f;

// A swim ring round the slide: broad stripes in its colour, narrow ones in that of its lips.
MeshData ArchMesh(int steps, int sides) {
    constexpr int Stripes = 9;
    constexpr float BelowRim = 0.3f, Narrow = 0.45f;  // radians; of a broad stripe
    const auto pointAt = [](float angle, float radius) {
        return RailMesh::Point{{ArchRadius * Cos(angle), RimHeight + ArchRadius * Sin(angle), 0}, radius};
    };
    const float broad = (Pi + 2 * BelowRim) / (Stripes / 2 * (1 + Narrow) + 1);
    MeshData data;
    float angle = -BelowRim;
    for (int stripe = 0; stripe < Stripes; ++stripe) {
        const bool isBroad = stripe % 2 == 0;
        const float width = isBroad ? broad : broad * Narrow, thickness = ArchThickness * (isBroad ? 1 : 1.12f);
        std::vector<RailMesh::Point> points{pointAt(angle - 0.08f, 0), pointAt(angle - 0.05f, thickness * 0.75f)};
        for (int i = 0; i <= steps; ++i) points.push_back(pointAt(angle + width * float(i) / float(steps), thickness));
        angle += width;
        points.insert(points.end(), {pointAt(angle + 0.05f, thickness * 0.75f), pointAt(angle + 0.08f, 0)});
        RailMesh::Append(points, Vector3::Forward(), isBroad ? RailMesh::Paint::Wall : RailMesh::Paint::Lip, data,
                         sides);
    }
    return data;
}

Pose PoseAtWay(const TubeSceneController& tube, float way) {
    const SplineCurve& curve = tube.splineComputer->Curve();
    const bool isBackward = tube.IsBackward();
    return PoseOn(curve, curve.PercentAt(isBackward ? curve.Length() - way : way), tube.followDirection);
}

}  // namespace

void LaneDressing::OnDestroy() { Destroy(archMesh); }

void LaneDressing::Dress(const TrackBraids& braids) {
    for (const std::shared_ptr<BraidSection>& section : braids.BraidSections())
        for (int chain = 0; chain < BraidRouter::ChainCount; ++chain)
            if (!section->PiecesOf(chain).empty()) {
                DressLane(braids, *section, chain);
                JoinWater(*section, chain);
            }
}

// A side lane is longer or shorter than the main one, whose floors it leaves and joins.
void LaneDressing::JoinWater(const BraidSection& section, int chain) {
    const LaneChain& pieces = section.PiecesOf(chain);
    if (chain == BraidRouter::MainChain || pieces.size() < 3) return;
    const TubeSceneController &split = *section.PiecesOf(BraidRouter::MainChain).front(),
                              &merge = *section.TrackTubeAfter(chain, 0);
    float length = 0, at = split.DistanceFromStart() + split.Length();
    pieces.front()->RunAlong(split.DistanceFromStart(), at);
    pieces.back()->RunAlong(merge.DistanceFromStart(), merge.DistanceFromStart() + merge.Length());
    const std::span between(pieces.begin() + 1, pieces.end() - 1);
    for (const Ref<TubeSceneController>& tube : between) length += tube->Length();
    const float stretch = (merge.DistanceFromStart() - at) / length;
    for (const Ref<TubeSceneController>& tube : between) {
        const float from = std::exchange(at, at + tube->Length() * stretch);
        tube->RunAlong(from, at);
    }
}

void LaneDressing::DressLane(const TrackBraids& braids, const BraidSection& section, int chain) {
    const LaneChain& pieces = section.PiecesOf(chain);
    const Ref<Material> colour = pieces[0]->GetMeshRenderer()->GetMaterial();
    if (!colour) return;
    SceneObject& gate = RaiseArch(*pieces[0], pieces[0]->Length() - archBeforeSplitEnd, *colour);
    if (const Template sign = SignOf(braids, section, chain))
        Copy(*sign, &gate).SetLocalPosition({0, RimHeight + ArchRadius, 0});

    for (size_t i = 1; i < pieces.size(); ++i) {
        TubeSceneController &tube = *pieces[i], &before = *pieces[i - 1];
        if (!tube.IsDownhillLane()) continue;  // ready-made tubes bring their own
        // All lanes of a steep stretch boost: it is enough to say so where it begins.
        if (tube.isBooster && !(tube.isDownwardTubeType && before.isBooster)) LayArrows(tube);
        const bool opensTube = tube.ShouldUseClosedTubeMesh() && !before.ShouldUseClosedTubeMesh();
        if (opensTube && i > 1) RaiseArch(tube, 0, *colour);  // the first stands right behind the gate
    }
}

LaneDressing::Template LaneDressing::SignOf(const TrackBraids& braids, const BraidSection& section, int chain) const {
    if (const IntertwinedSection* const woven = braids.Intertwined().TryGetIntertwinedSection(section)) {
        const int slot = BraidRouter::SlotOfChain(chain);
        return slot == woven->BoostSlot ? boostSign : slot == woven->HazardSlot ? hazardSign : nullptr;
    }
    float length = 0;
    for (const Ref<TubeSceneController>& tube : section.PiecesOf(chain)) length += tube->Length();
    return length <= shortcutShare * (section.EndDistanceOf(chain) - section.StartDistance()) ? shortcutSign : nullptr;
}

SceneObject& LaneDressing::RaiseArch(TubeSceneController& tube, float way, Material& colour) {
    if (!archMesh) {
        constexpr float Nearby = 0.6f, Tiny = 0.1f;  // of the picture's height
        archMesh = &Mesh::Create("lane arch", ArchMesh(5, 20));
        Mesh& far = OwnedBy(*archMesh, Mesh::Create("far lane arch", ArchMesh(3, 8)));
        far.SetFar(&OwnedBy(far, Mesh::Create("distant lane arch", ArchMesh(2, 4))), Tiny);
        archMesh->SetFar(&far, Nearby);
    }
    SceneObject& object = Copy(*arch, &tube.Owner());
    const Pose place = PoseAtWay(tube, way);
    object.SetPlace(place.position, place.rotation);
    MeshRenderer& renderer = *object.GetComponent<MeshRenderer>();
    renderer.mesh = archMesh;
    renderer.materials = {&colour};
    return object;
}

// Like paint on the water: they bend with the slide.
void LaneDressing::LayArrows(TubeSceneController& tube) const {
    const Ref<MeshRenderer> model = arrow ? arrow->FindBelow<MeshRenderer>(true) : nullptr;
    if (!model) return;
    const Vector3 origin = tube.Owner().Position();
    MeshData data;
    for (float way = arrowsEvery / 2; way < tube.Length(); way += Max(arrowsEvery, 1.0f)) {
        size_t i = data.vertices.size();
        data.Append(model->mesh->Data(), Matrix4());
        for (; i < data.vertices.size(); ++i) {
            Vector3& corner = data.vertices[i];
            const float along = way + corner.z, inside = Clamp(along, 0.0f, tube.Length());
            const Pose place = PoseAtWay(tube, inside);
            corner = place.Point({corner.x, corner.y - ArrowDepth, along - inside}) - origin;
            data.normals[i] = place.rotation * data.normals[i];
        }
    }
    if (data.vertices.empty()) return;
    SceneObject& object = SceneObject::Create("Arrows", &tube.Owner());
    object.SetPlace(origin, {});
    MeshRenderer::Add(object, OwnedBy(object, Mesh::Create("lane arrows", std::move(data))), *model->GetMaterial());
}

}  // namespace flumeway
