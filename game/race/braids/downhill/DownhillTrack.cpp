/*
 * Turns numbered tubes of a downhill track into braids of three lanes, and runs shortcut lanes
 * from a fork to a rejoin beside it. RecordDownhillSeedNode puts laid tubes into `pieces`, and a
 * braid later swaps a section of those nodes for its main lane, while the other two lanes are
 * added as side tubes. Slots count across the track from the left and chains count from the main
 * lane, so chain 0 starts in slot 1, chain 1 in slot 0 and chain 2 in slot 2. The constructor pins
 * colours from the palette, and the first request for a lane colour settles the rest.
 */
#include "game/race/braids/downhill/DownhillTrack.h"

#include "engine/core/Log.h"
#include "engine/picture/Material.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr uint32_t DownhillRedMaterialSalt = 0x52454431;
// Grades are the drop for each unit of plan: 0.15 falls 1.5 over 10 units.
constexpr float RunInEndGrade = 0.15f, RunInMaxGrade = 0.6f;
constexpr int RunInMinSteps = 8;
constexpr int RunInFootSteps = 6;  // of a unit each, in which it levels out for the split

// Gathers each palette colour once, leaves out those that look like a pinned one, and picks by an
// index derived from the curated seed salt. Gives null where nothing is left, and ShortcutMaterial
// then falls back to the colour of the side lane.
LaneWorks::Colour PickDownhillRedMaterial(std::span<const LaneWorks::Colour> pinned) {
    ColorManager::Palette candidates;
    for (const LaneWorks::Colour& colour : ColorManager::Instance()->ActiveTubeMaterials)
        if (colour && !LaneColours::LooksLikeAny(colour, pinned) && std::ranges::count(candidates, colour) == 0)
            candidates.push_back(colour);
    if (candidates.empty()) return nullptr;
    return candidates[LevelRandom::Derive(uint32_t(RaceManager::CuratedSeedSalt()) ^ DownhillRedMaterialSalt, 0,
                                          int(candidates.size()))];
}

}  // namespace

// Both arguments are kept as references and must outlive this object. Pinning reads the current
// cup race, which has to be set by then.
DownhillTrack::DownhillTrack(LaneWorks& works, const DownhillBraidDesign& design) : works(works), design(design) {
    PinDownhillLaneMaterials();
}

// The first call numbers all the tubes that the track has so far, and later calls add just the
// newest. With 4 tubes at the first call these get 0 to 3, and the next one gets 4. After that it
// has to be called for each tube that is to have a number.
void DownhillTrack::RecordDownhillSeedNode() {
    if (pieces.empty())
        for (TrackNode node = works.track.EditTubes().begin(); node != works.LastNode(); ++node) pieces.push_back(node);
    pieces.push_back(works.LastNode());
}

// Both ends are included, so line k belongs to piece firstPiece + k.
std::vector<LaneLine> DownhillTrack::CentreLines(int firstPiece, int lastPiece) const {
    std::vector<LaneLine> lines;
    for (int piece = firstPiece; piece <= lastPiece; ++piece)
        lines.push_back(LaneMeasures::SampleCentreLine(**pieces[piece]));
    return lines;
}

// Colours.

void DownhillTrack::PinDownhillLaneMaterials() {
    // Pinning is all or nothing: with no names, no manager or a name that the palette lacks,
    // `pinned` stays empty and the lane colours come from LaneWorks instead.
    const std::span<const std::string_view> names = DownhillBraidLevelOrder::LaneMaterialsFor(
        FeatureManager::Configuration().DownhillBraids.Config().LevelOrder, RaceInCups::Current().value().raceNumber);
    const Ref<ColorManager> manager = ColorManager::Registered();
    if (names.empty() || !manager) return;
    const ColorManager::Palette& palette = manager->ActiveTubeMaterials;
    std::vector<Colour> found;
    for (const std::string_view name : names) {
        const auto at = std::ranges::find_if(palette, [&](const Colour& one) { return one && one->Name() == name; });
        if (at == palette.end())
            return Log::Warning("[DownhillBraids] Tube material {0} is not in the palette: lane colours unpinned",
                                name);
        found.push_back(*at);
    }
    // The main track has to wear one of the pinned colours. If its present one is not among them
    // it takes the first, and CurrentColorIndex moves with it so that index and material agree.
    if (std::ranges::count(found, ColorManager::TubeMaterial()) == 0) {
        ColorManager::SetTubeMaterial(found[0]);
        manager->CurrentColorIndex = int(std::find(palette.begin(), palette.end(), found[0]) - palette.begin());
    }
    // Brings the track's own colour to the front and keeps the order of the rest, because entries
    // 1 and 2 go to the side lanes: A, B, C with the track in B becomes B, A, C.
    std::stable_partition(found.begin(), found.end(),
                          [](const Colour& one) { return one == ColorManager::TubeMaterial(); });
    pinned = std::move(found);
}

// Settles the colours once, so that lanes laid later match the earlier ones. A pinned list needs
// at least three entries, as 1 and 2 are read here. Chain 0 holds null, since the main lane gets
// no side colour.
void DownhillTrack::ResolveLaneMaterials() {
    if (colours) return;
    if (pinned.empty())
        colours = {{nullptr, works.colours.ResolveLaneMaterial(1), works.colours.ResolveLaneMaterial(2)}};
    else colours = {{nullptr, pinned[1], pinned[2]}};
    if (design.HasShortcut())
        red = pinned.empty() ? works.colours.ResolveLaneMaterial(3) : PickDownhillRedMaterial(pinned);
}

DownhillTrack::Colour DownhillTrack::DownhillLaneMaterial(int chain) {
    ResolveLaneMaterials();
    return (*colours)[chain];
}

// Red needs both the right chain and a colour that was found for it; otherwise the chain's braid
// colour serves.
DownhillTrack::Colour DownhillTrack::ShortcutMaterial(int chain) {
    ResolveLaneMaterials();
    return chain == BraidRouter::RightChain && red ? red : (*colours)[chain];
}

// Run-ins.

TrackNode DownhillTrack::PlaceDownhillRunIn(TrackNode after, float length) {
    // Giving back `after` itself means that nothing was laid, and RemoveDownhillRunIn recognises
    // this by comparing the two nodes.
    if (length <= 0 || !works.HasPlainStrand()) return after;
    const LaneEnd from = LaneMeasures::ExitOf(*after);
    const Vector2 heading = LaneLines::PlanHeading(from.direction);
    // The sign is turned so that a descent counts as positive. A climb starts from 0, and anything
    // steeper than 0.6 is capped.
    const float startGrade = Clamp(-LaneLines::Slope(from.direction), 0.0f, RunInMaxGrade);
    // Steps are at most one unit long, and a short run-in still gets 8 of them to bend in: length
    // 12.5 gives 13 steps, length 3 gives 8.
    const int steps = Max(RunInMinSteps, CeilToInt(length));
    LaneLine lane, tangents;
    for (int i = 0; i <= steps; ++i) {
        // Eases from the grade of the tube before to 0.15, without a kink at either end. From 0.5
        // it has reached 0.325 halfway.
        const float grade = Lerp(startGrade, RunInEndGrade, LaneLines::Smoothstep(float(i) / float(steps)));
        const Vector3 way = LaneLines::AtHeight(heading, -grade);
        lane.push_back(i == 0 ? from.position : lane.back() + way * (length / float(steps)));
        tangents.push_back(way.Normalized());
    }
    // The foot comes on top of `length`, so the strand is 6 units longer in plan than was asked
    // for. It ends at the junction grade, which the split is to continue.
    for (int i = 1; i <= RunInFootSteps; ++i) {
        const float grade = Lerp(RunInEndGrade, LaneLines::JunctionGrade, float(i) / RunInFootSteps);
        lane.push_back(lane.back() + LaneLines::AtHeight(heading, -grade));
        tangents.push_back(LaneLines::AtHeight(heading, -grade).Normalized());
    }
    return works.InsertAfter(after, works.CreateStrand({lane, tangents, 0, int(lane.size()) - 1}, *after));
}

void DownhillTrack::RemoveDownhillRunIn(TrackNode runIn, TrackNode after) {
    if (runIn != after) works.Remove(runIn);
}

// Braids.

std::optional<DownhillTrack::Braid> DownhillTrack::TryPlaceDownhillBraid(const DownhillBraidSectionSpec& spec,
                                                                         std::span<const LaneLine> lines,
                                                                         bool widenTightTurns) {
    // All that can be checked without laying anything is checked first, so these refusals have
    // nothing to undo. FirstPiece must be at least 1, as the braid hangs on the piece before it.
    const LaneWorks::Segment split = works.Split(LaneWorks::FanId), merge = works.Merge(LaneWorks::FunnelId);
    if (!split || !merge || !works.HasPlainStrand() ||
        LaneLines::PlanLength(lines) < DownhillBraidGeometry::MinPlanLength)
        return std::nullopt;
    const TrackNode before = pieces[spec.FirstPiece - 1], entry = PlaceDownhillRunIn(before, spec.RunIn);
    const Colour left = DownhillLaneMaterial(1), right = DownhillLaneMaterial(2);
    // The split has to stand before the lanes can be shaped, because they start from the places
    // where its tubes end.
    LaneChains chains = works.PlaceSplit(split, entry, 1, {{{0, left}, {2, right}}});
    const auto exitOf = [&](int chain) { return chains[chain][0]->GetLastPointPosition(); };
    // The exits are wanted by slot, from left to right, hence chains 1, 0, 2.
    const std::optional<DownhillBraidStrands> strands = BuildDownhillStrands(
        spec, {.pieces = lines, .exits = {exitOf(1), exitOf(0), exitOf(2)}, .widenTightTurns = widenTightTurns});
    // Undone in the reverse order: the split follows the run-in, so it goes first.
    if (!strands) {
        works.RemoveSplit(entry, chains);
        RemoveDownhillRunIn(entry, before);
        return std::nullopt;
    }
    const DownhillTunnelGeometry::LanePieces cuts = DownhillLanePieces(*strands, spec.TunnelPlan);
    // The main lane takes over the nodes in `pieces`, and the merge below is put after the newest
    // of them. The section therefore has to end with the newest piece.
    PlaceMainLane({*strands, cuts, 1}, spec.FirstPiece, chains[0]);
    PlaceSideLane({*strands, cuts, 0}, left, chains[1]);
    PlaceSideLane({*strands, cuts, 2}, right, chains[2]);
    // A lane may end in another slot than it began in. EndSlots goes by starting slot and the
    // merge wants chains: {0, 2, 1} is passed on as {2, 0, 1}.
    const std::array<int, 3>& ends = strands->EndSlots;
    const TrackNode last =
        works.PlaceMerge(merge, pieces[NewestPiece()], chains, {ends[1], ends[0], ends[2]}, {nullptr, left, right});
    return Braid{entry, last, std::move(chains)};
}

std::optional<DownhillBraidStrands> DownhillTrack::BuildDownhillStrands(const DownhillBraidSectionSpec& spec,
                                                                        DownhillBraidGeometry::Request request) {
    // Works on the shared `request`, so a change made to it between calls, such as the wider turns
    // below, holds for each later attempt. The slope that BuildSteepest reports is not needed
    // here.
    const auto build = [&](DownhillBraidPattern pattern, bool isMirrored) {
        request.pattern = pattern;
        request.mirrored = isMirrored;
        float slope = 0;
        return spec.TargetSlope == DownhillBraidSectionSpec::Steepest
                   ? DownhillBraidGeometry::BuildSteepest(request, slope)
                   : DownhillBraidGeometry::Build(request);
    };
    request.targetSlope = spec.TargetSlope;
    std::optional<DownhillBraidStrands> strands = build(spec.Pattern, spec.Mirrored);
    // Only a Cascade has fallbacks. It is tried again mirrored and with widened turns, then as a
    // Stagger on the side first asked for, still widened; null comes back if that fails too.
    if (strands || spec.Pattern != DownhillBraidPattern::Cascade) return strands;
    request.widenTightTurns = true;
    strands = build(DownhillBraidPattern::Cascade, !spec.Mirrored);  // its widest lane bows to the other side
    return strands ? strands : build(DownhillBraidPattern::Stagger, spec.Mirrored);
}

// One set of cuts serves all three lanes: `starts` and `seedPiece` are shared, and only the tunnel
// flags differ by slot. Without a plan the default one is used.
DownhillTunnelGeometry::LanePieces DownhillTrack::DownhillLanePieces(const DownhillBraidStrands& strands,
                                                                     const std::optional<DownhillTunnelPlan>& plan) {
    return DownhillTunnelGeometry::Pieces(
        strands.PieceStarts, DownhillTunnelGeometry::Ranges(strands.Lanes, plan.value_or(DownhillTunnelPlan())));
}

// Makes the strands of one lane, each with the one before as its predecessor, but leaves it to the
// caller to put them into the track.
LaneChain DownhillTrack::CreateLane(const Lane& lane, Tube predecessor) {
    const LaneLine& points = lane.strands.Lanes[lane.slot];
    // Tangents are worked out for the whole lane before it is cut, so that two strands agree in
    // direction where they meet. The ends follow the tube before and the common end direction.
    const LaneLine tangents =
        DownhillShortcutGeometry::Tangents(points, predecessor->GetLastPointDirection(), lane.strands.EndDirection);
    LaneChain strands;
    for (size_t j = 0; j < lane.cuts.seedPiece.size(); ++j) {
        // Strand j runs from starts[j] to starts[j + 1] and shares that last point with the next,
        // so `starts` has one entry more than `seedPiece`.
        predecessor = works.CreateStrand(
            {points, tangents, lane.cuts.starts[j], lane.cuts.starts[j + 1], lane.cuts.tunnel[lane.slot][j]},
            predecessor);
        predecessor->SetBraidPiece(nullptr, lane.slot);
        predecessor->SetDownhillBoost();
        strands.push_back(predecessor);
    }
    return strands;
}

// A piece that a tunnel's end cuts in two is known by its last part from then on.
void DownhillTrack::PlaceMainLane(const Lane& lane, int firstPiece, LaneChain& chain) {
    // Equal entries of `seedPiece` must stand side by side. With firstPiece 10 and seeds 0, 1, 1,
    // 2, the first two strands replace pieces 10 and 11, the third is inserted after the second
    // and becomes piece 11, and the fourth replaces piece 12.
    const LaneChain strands = CreateLane(lane, chain.back());
    const std::vector<int>& seeds = lane.cuts.seedPiece;
    for (size_t j = 0; j < strands.size(); ++j) {
        TrackNode& node = pieces[firstPiece + seeds[j]];
        if (j > 0 && seeds[j] == seeds[j - 1]) node = works.InsertAfter(node, strands[j]);
        else works.Replace(node, strands[j]);
        chain.push_back(strands[j]);
    }
}

void DownhillTrack::PlaceSideLane(const Lane& lane, Colour colour, LaneChain& chain) {
    // CreateLane runs once, before the loop, so the pushes below do not change the tube that the
    // lane starts from.
    for (const Tube& strand : CreateLane(lane, chain.back())) {
        works.AddSideTube(strand, colour);
        chain.push_back(strand);
    }
}

// Shortcuts.

bool DownhillTrack::CanRejoin() const { return works.HasPlainStrand() && works.Merge(LaneWorks::SideJoinId); }

DownhillTrack::Rejoin DownhillTrack::PlaceShortcutRejoin(TrackNode after, int chain) {
    // CanRejoin has to hold before this is called, as the join is used here without a check.
    const LaneWorks::Segment join = works.Merge(LaneWorks::SideJoinId);
    // Only the yaw is applied, so the offset to the right slot stays level on a sloping track.
    const Vector3 beside =
        YawOnly((*after)->GetLastPointRotation()) * Vector3(BraidCatalog::SlotX(BraidCatalog::RightSlot), 0, 0);
    // Both halves of the junction follow the same tube `after`; the side one is not chained to the
    // centre one.
    const Rejoin rejoin{works.InsertAfter(after, works.CreatePiece(join, BraidCatalog::CentreSlot, *after)),
                        works.CreatePiece(join, BraidCatalog::RightSlot, *after, beside)};
    works.AddSideTube(rejoin.side, ShortcutMaterial(chain));
    LaneColours::ColourJunction(*rejoin.node, {nullptr, nullptr, ShortcutMaterial(chain)});
    return rejoin;
}

void DownhillTrack::DropRejoin(const std::optional<Rejoin>& rejoin) {
    // Without a rejoin there is nothing to undo. Otherwise the node stays in the track as a plain
    // strand, and only the side tube disappears.
    if (!rejoin) return;
    works.RemoveSideTube(rejoin->side);
    works.ReplaceJunctionWithPlainStrand(rejoin->node);
}

LaneChain DownhillTrack::ShortcutChain(const Shortcut& shortcut, const LaneLine& lane) {
    // The fork must come before the rejoin in the track, since the walk stops only at the rejoin.
    // The lengths of the tubes between serve as weights for cutting the lane into as many strands.
    std::vector<float> lengths;
    for (TrackNode node = std::next(shortcut.forkNode); node != shortcut.rejoin.node; ++node)
        lengths.push_back((*node)->Length());
    const std::vector<int> starts = LaneLines::PieceStartsByWeights(lane, lengths);
    // Without tunnels this is a list of the same size, all false.
    const std::vector<bool> tunnels =
        shortcut.hasTunnels ? DownhillTunnelGeometry::ShortcutTunnels(lane, starts) : std::vector<bool>(lengths.size());
    const LaneLine tangents =
        DownhillShortcutGeometry::Tangents(lane, shortcut.Start().direction, shortcut.End().direction);
    // The chain includes both junction tubes: 3 tubes between fork and rejoin give a chain of 5.
    LaneChain chain{shortcut.fork};
    for (size_t i = 0; i < lengths.size(); ++i) {
        const Tube strand = works.CreateStrand({lane, tangents, starts[i], starts[i + 1], tunnels[i]}, chain.back());
        works.AddSideTube(strand, ShortcutMaterial(shortcut.chain));
        strand->SetBraidPiece(nullptr, BraidRouter::SlotOfChain(shortcut.chain));
        strand->SetDownhillBoost();
        chain.push_back(strand);
    }
    chain.push_back(shortcut.rejoin.side);
    return chain;
}

// Includes `last`, which must not come before `first`.
LaneChain DownhillTrack::Walk(TrackNode first, TrackNode last) { return LaneChain(first, std::next(last)); }

void DownhillTrack::AppendCentreLines(const LaneChain& tubes, LaneLine& points) {
    // Lines are appended whole, so a point where two tubes meet can occur twice.
    for (const Tube& tube : tubes) {
        const LaneLine line = LaneMeasures::SampleCentreLine(*tube);
        points.insert(points.end(), line.begin(), line.end());
    }
}

BraidSection& DownhillTrack::RegisterDownhillSection(TrackNode entry, const LaneChains& chains, TrackNode lastMain) {
    // Set first, so that the type is in place when the section is registered.
    works.plannedType = BraidRaceType::Single;
    return works.RegisterSection(entry, chains, lastMain);
}

}  // namespace flumeway
