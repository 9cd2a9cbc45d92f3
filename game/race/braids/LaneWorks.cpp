#include "game/race/braids/LaneWorks.h"

#include "engine/core/Log.h"
#include "engine/picture/Material.h"
#include "engine/space/SlideGenerator.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/braids/geometry/LaneShape.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/mechanics/TubeMechanics.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/CustomLevelData.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr float BraidSlideScaleTolerance = 0.001f;
constexpr float DownhillKnotSpacing = 4;
constexpr int JoinedIndex = 1;  // for a tube, any place but the first says "after the one before"

// The plain strand is ridden backwards, so the last knot comes first.
std::vector<SplinePoint> StrandPoints(const LaneWorks::Stretch& stretch) {
    const LaneLine& lane = stretch.lane;
    std::vector<int> knots{stretch.first};
    float since = 0;
    for (int i = stretch.first + 1; i < stretch.last; ++i) {
        since += Distance(lane[i - 1], lane[i]);
        if (since < DownhillKnotSpacing) continue;
        knots.push_back(i);
        since = 0;
    }
    if (since < DownhillKnotSpacing / 2 && knots.size() > 1) knots.pop_back();
    knots.push_back(stretch.last);

    std::vector<SplinePoint> points;
    for (size_t k = knots.size(); k-- > 0;) {
        const size_t previous = k > 0 ? k - 1 : k + 1, next = k + 1 < knots.size() ? k + 1 : k - 1;
        const Vector3 at = lane[knots[k]], t = stretch.tangents[knots[k]];
        const Vector3 normal = t.LengthSquared() <= 1e-6f
                                   ? Vector3::Up()
                                   : Vector3(-t.x * t.y, t.x * t.x + t.z * t.z, -t.y * t.z).Normalized();
        points.push_back({at, at + t * (Distance(at, lane[knots[next]]) / 3),
                          at - t * (Distance(at, lane[knots[previous]]) / 3), normal});
    }
    return points;
}

// Builders refuse such a lane and take a plainer one. One that has none left must not go unnoticed.
void ReportCrooked(const LaneWorks::Stretch& stretch) {
    const auto& [lane, tangents, first, last, isTunnel] = stretch;
    const float radius = LaneShape::TightestRadius({lane.begin() + first, lane.begin() + last + 1},
                                                   {lane[first], tangents[first]}, {lane[last], tangents[last]});
    if (radius < 0.9f * LaneShape::LeastRadius)  // pieces of a lane measure a little differently than all of it
        Log::Error("[Lanes] Level seed {0}: a lane bends with a radius of {1:F1}, in which a slide crosses itself",
                   RaceManager::Instance()->CurrentLevelSeed, radius);
}

Ref<TubeGenerator> TunnelTemplate() {
    const Ref<LevelMechanicsManager> mechanics = LevelMechanicsManager::Registered();
    const Ref<ClosedTubeLevelMechanic> closed =
        mechanics ? mechanics->GetMechanic<ClosedTubeLevelMechanic>(LevelMechanicType::ClosedTube) : nullptr;
    return closed ? closed->ClosedTubePrefab : nullptr;
}

}  // namespace

void LaneWorks::Clear() {
    for (const Tube& tube : std::exchange(sideTubes, {})) track.RecycleTube(tube);
    sections.clear();
    waitingStrands.clear();
    colours.Clear();
    plannedType = rolledType = BraidRaceType::None;
    skipReason.clear();
}

// The catalog.

Ref<BraidCatalog> LaneWorks::Catalog() const { return track.braidCatalog; }

LaneWorks::Segment LaneWorks::Split(std::string_view id) const {
    return Catalog() ? BraidCatalog::Find(Catalog()->splits, id) : nullptr;
}

LaneWorks::Segment LaneWorks::Merge(std::string_view id) const {
    return Catalog() ? BraidCatalog::Find(Catalog()->merges, id) : nullptr;
}

bool LaneWorks::HasPlainStrand() const { return Catalog() && Catalog()->PlainStrand(); }

bool LaneWorks::JunctionsFitSlides() const {
    const WideTubeRemoteConfig& wide = FeatureManager::Configuration().WideTube.Config();
    return Abs(wide.GetEffectiveSlideWidthMultiplier() - Catalog()->junctionWidthMultiplier) <=
               BraidSlideScaleTolerance &&
           Abs(wide.TubeHeightMultiplier - Catalog()->junctionHeightMultiplier) <= BraidSlideScaleTolerance;
}

std::string LaneWorks::Refusal(bool mayBeRecorded) const {
    if (!Catalog()) return BraidSkipNoCatalog;
    if (!LevelManager::IsNormalMode()) return BraidSkipMode;
    if (track.Content().UseCustomLevel()) return BraidSkipCustomLevel;
    if (!track.IsNewScene() && !mayBeRecorded) return BraidSkipAuthoredLevel;
    if (FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration)) return BraidSkipLevelGeneration;
    return JunctionsFitSlides() ? "" : BraidSkipSlideWidth;
}

int LaneWorks::BraidRaceNumber() {
    return *BraidDebug::ForcedRaceNumber > 0 ? *BraidDebug::ForcedRaceNumber : RaceInCups::RaceNumberOrLevel();
}

// New tubes.

LaneWorks::Tube LaneWorks::CreatePiece(Segment segment, int slot, Tube predecessor, Vector3 offset) {
    const Ref<SceneObject> prefab = segment->StrandTemplate(slot);
    if (!prefab)
        throw std::runtime_error(Format("The braid segment '{0}' has no strand in slot {1}", segment->id, slot));
    const Tube tube = track.PopPooledTube(prefab);
    tube->ObstaclesAvailable = false;
    tube->SetPosition(JoinedIndex, predecessor, offset);
    tube->SetBraidPiece(segment, slot);
    return tube;
}

LaneWorks::Tube LaneWorks::CreateStrand(const Stretch& stretch, Tube predecessor) {
    ReportCrooked(stretch);
    const Tube tube = Copy(*Catalog()->PlainStrand(), &track.Transform()).GetComponent<TubeSceneController>();
    tube->SetPositionOnly(JoinedIndex, predecessor);
    tube->splineComputer->SetWorldPoints(StrandPoints(stretch), SplineType::Bezier);
    tube->ObstaclesAvailable = false;
    if (const Ref<TubeGenerator> tunnel = stretch.isTunnel ? TunnelTemplate() : nullptr)
        tube->SetupClosedTube(CopyOf(*tunnel, &tube->Owner()));
    else tube->Initialize(TubeType::Normal, false);
    for (const Ref<SlideGenerator>& generator : tube->Owner().FindAllBelow<SlideGenerator>(true))
        generator->isUnique = true;
    tube->SetMaterial(ColorManager::TubeMaterial(), true);
    tube->SetDownhillLane(true);
    return waitingStrands.emplace_back(tube);
}

LaneWorks::Tube LaneWorks::CreateStrand(const LaneLine& lane, Vector3 endDirection, Tube predecessor) {
    const LaneLine tangents =
        DownhillShortcutGeometry::Tangents(lane, predecessor->GetLastPointDirection(), endDirection);
    return CreateStrand({lane, tangents, 0, int(lane.size()) - 1}, predecessor);
}

void LaneWorks::BuildWaitingMesh() {
    const Tube tube = waitingStrands.front();
    waitingStrands.pop_front();
    if (tube) tube->ResampleSplinesAndRebuildMesh();
}

// Junctions.

LaneChains LaneWorks::PlaceSplit(Segment split, TrackNode entry, int mainSlot, std::array<SidePiece, 2> sides) {
    LaneChains chains;
    std::array<Colour, 3> colourOfSlot;
    chains[0] = {*InsertAfter(entry, CreatePiece(split, mainSlot, *entry))};
    for (size_t i = 0; i < sides.size(); ++i) {
        if (sides[i].slot < 0) continue;
        chains[i + 1] = {CreatePiece(split, sides[i].slot, *entry)};
        AddSideTube(chains[i + 1][0], colourOfSlot[sides[i].slot] = sides[i].colour);
    }
    LaneColours::ColourJunction(chains[0][0], colourOfSlot);
    return chains;
}

void LaneWorks::RemoveSplit(TrackNode entry, const LaneChains& chains) {
    Remove(std::next(entry));
    for (size_t chain = 1; chain < chains.size(); ++chain)
        if (!chains[chain].empty()) RemoveSideTube(chains[chain].front());
}

// Each piece has the heading of its own lane's end, which far from the origin is rounded enough to part them by a
// centimetre. The line through their entries is longer, and the same for all.
void LaneWorks::AlignMerge(const std::array<Tube, 3>& pieceOfSlot) {
    LaneChain pieces;
    std::ranges::copy_if(pieceOfSlot, std::back_inserter(pieces), [](const Tube& piece) { return bool(piece); });
    if (pieces.size() < 2) return;
    const Vector3 across = pieces.back()->GetFirstPointPosition() - pieces.front()->GetFirstPointPosition();
    const Quaternion heading = Quaternion::LookRotation(Cross(across, Vector3::Up()));
    for (const Tube& piece : pieces) piece->Owner().SetRotation(heading);
}

TrackNode LaneWorks::PlaceMerge(Segment merge, TrackNode lastMain, LaneChains& chains,
                                std::array<int, 3> endSlotOfChain, std::array<Colour, 3> colourOfChain) {
    std::array<Tube, 3> pieceOfSlot;
    std::array<Colour, 3> colourOfSlot;
    for (size_t chain = 0; chain < chains.size(); ++chain) {
        if (chains[chain].empty()) continue;
        const int slot = endSlotOfChain[chain];
        const Tube piece = pieceOfSlot[slot] = CreatePiece(merge, slot, chains[chain].back());
        colourOfSlot[slot] = colourOfChain[chain];
        chains[chain].push_back(piece);
        if (chain > 0) AddSideTube(piece, colourOfChain[chain]);
    }
    AlignMerge(pieceOfSlot);
    if (pieceOfSlot[1]) LaneColours::ColourJunction(pieceOfSlot[1], colourOfSlot);
    return InsertAfter(lastMain, chains[0].back());
}

// The lists.

TrackNode LaneWorks::LastNode() const { return std::prev(track.EditTubes().end()); }
TrackNode LaneWorks::InsertAfter(TrackNode node, Tube tube) { return track.EditTubes().insert(std::next(node), tube); }

void LaneWorks::Append(Tube tube) {
    track.EditTubes().push_back(tube);
    track.AddSceneLength(tube->Length());
}

void LaneWorks::Replace(TrackNode node, Tube tube) { track.RecycleTube(std::exchange(*node, tube)); }

void LaneWorks::Remove(TrackNode node) {
    track.RecycleTube(*node);
    track.EditTubes().erase(node);
}

void LaneWorks::ReplaceJunctionWithPlainStrand(std::optional<TrackNode> node) {
    if (!node || *node == track.Tubes().begin() || !HasPlainStrand()) return;
    const Tube junction = **node;
    const Tube plain =
        CreateStrand(LaneMeasures::SampleCentreLine(*junction), junction->GetLastPointDirection(), *std::prev(*node));
    Replace(*node, plain);
}

void LaneWorks::AddSideTube(Tube tube, Colour colour) {
    if (colour) tube->SetMaterial(colour, true);
    sideTubes.push_back(tube);
}

void LaneWorks::RemoveSideTube(Tube tube) {
    if (tube && std::erase(sideTubes, tube)) track.RecycleTube(tube);
}

BraidSection& LaneWorks::BeginSection(Tube entry) {
    return *sections.emplace_back(std::make_shared<BraidSection>(int(sections.size()), entry, track.Tubes()));
}

BraidSection& LaneWorks::RegisterSection(TrackNode entry, const LaneChains& chains, TrackNode lastMain) {
    BraidSection& section = BeginSection(*entry);
    for (size_t chain = 0; chain < chains.size(); ++chain)
        for (const Tube& tube : chains[chain]) section.AddPiece(int(chain), tube);
    section.MarkPlaced(lastMain);
    return section;
}

}  // namespace flumeway
