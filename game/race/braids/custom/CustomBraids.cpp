/*
 * Turns the section data of an authored level into tubes in two phases that share the `race`
 * state. Planning validates and orders the sections and fills `race.entries`; laying moves
 * `race.cursor` through them as the track grows, so planning comes first and element indices must
 * rise. A section with lane elements lays its split, lane entries, closers and merge, and recurses
 * for the sections nested in one lane. That lane runs on the main track, the others beside it.
 * Finished lanes leave anchors, through which numbers placed by hand are later resolved to tubes.
 */
#include "game/race/braids/custom/CustomBraids.h"

#include "engine/core/Log.h"
#include "engine/picture/Material.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/catalog/CatalogBraids.h"
#include "game/race/braids/custom/CustomBraidCurves.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

// Planning.

bool CustomBraids::IsCustomBraidLevelRequested() const {
    // Reads the level from the track's content, not from `race.level`, so it can answer before
    // planning. True means that the level has sections, not that they can be built.
    const Ref<CustomLevelData> level = works.track.Content().GetCupMappedLevelData();
    return level && level->HasBraidSections();
}

// Appends to `race.entries` and leaves the cursor alone, so it counts on a state fresh from Reset.
// The early returns leave `plannedType` unset by this method and give a skip reason instead,
// except for a level without sections, which is left untouched.
void CustomBraids::PlanCustomBraidSections(Ref<CustomLevelData> level) {
    if (!level->HasBraidSections()) return;
    works.track.Braids().DeleteBraidTubes();  // forgets what was planned for a generated track
    if (!works.Catalog()) {
        works.skipReason = BraidSkipNoCatalog;
        return;
    }
    if (!works.JunctionsFitSlides()) {
        works.skipReason = BraidSkipSlideWidth;
        return Log::Warning("[Braids] '{0}': slide size differs from the braid junctions, sections not built",
                            level->Name());
    }
    const CustomBraidSections::Sections& sections = level->BraidSections;
    const CustomBraidSections::Findings findings =
        CustomBraidSections::Validate(works.Catalog(), sections, int(level->Elements.size()),
                                      [this](std::string_view id) { return IsKnownLevelElement(id); });
    if (!findings.messages.empty()) {
        std::string lines;
        for (const std::string& message : findings.messages) lines += "\n" + message;
        Log::Error("[Braids] '{0}': {1} of {2} sections not built, the others are{3}", level->Name(),
                   findings.invalid.size(), sections.size(), lines);
    }
    const std::vector<int> order = CustomBraidSections::InTrackOrder(sections);
    // Asking the top-level sections is enough, because a nested one is laid only from within its
    // parent. An empty order also ends here, since all_of is true for no elements.
    if (std::ranges::all_of(order, [&](int index) { return findings.invalid.contains(index); })) {
        works.skipReason = BraidSkipInvalidSection;
        return;
    }

    race.level = level;
    race.skipped = findings.invalid;
    std::set<int> starts;
    std::string error;
    for (const int index : order) {
        // Numbers are reserved for one section per start. If two left-out sections both follow
        // element 5 and the first has 3 known elements, they reserve 3 and 0. BuildPlan is tested
        // first, so a section without a plan does not take the start from the next one.
        const bool isFirstThere = CustomBraidSections::BuildPlan(works.Catalog(), sections[index], error) &&
                                  starts.insert(sections[index].AfterElementIndex).second;
        race.entries.push_back({index, isFirstThere ? KnownLaneElementCount(sections[index]) : 0});
    }
    // Runs over the whole list, not `order`, so that nested sections are prewarmed too.
    for (int index = 0; index < int(sections.size()); ++index)
        if (!race.skipped.contains(index)) PrewarmCustomLanes(sections[index]);
    works.plannedType = BraidRaceType::Custom;
}

// Curve tokens do not count as elements. Validation and the reserved anchor counts both use this
// test, which matches laying, where curves get no anchor.
bool CustomBraids::IsKnownLevelElement(std::string_view id) const {
    return !CustomBraidCurves::IsToken(id) && CustomLevelElements::Resolve(works.track._elementsRepository, id);
}

// Says how many anchors a left-out section has to reserve. Unknown ids add nothing, and lists
// beyond the last lane slot are ignored.
int CustomBraids::KnownLaneElementCount(const BraidSectionPlacement& placement) const {
    int count = 0;
    for (size_t slot = 0; slot < Min(placement.LaneElements.size(), size_t(CustomBraidLanes::LaneCount)); ++slot)
        for (const std::string& id : placement.LaneElements[slot].Elements) count += IsKnownLevelElement(id);
    return count;
}

// Needs a section that has a plan, because of PlanOf. Curve tokens are passed over: their tubes
// are made as strands from control points, not from an element's prefab.
void CustomBraids::PrewarmCustomLanes(const BraidSectionPlacement& placement) const {
    catalog.PrewarmBraidPlan(PlanOf(placement));
    for (const BraidLane& lane : placement.LaneElements)
        for (const std::string& id : lane.Elements)
            if (!CustomBraidCurves::IsToken(id))
                works.track.PrewarmTubePrefab(CustomLevelElements::Resolve(works.track._elementsRepository, id));
}

// For sections that passed validation: value() has no fallback when BuildPlan gives no plan, and
// the error text is dropped here.
BraidPlan CustomBraids::PlanOf(const BraidSectionPlacement& placement) const {
    std::string error;
    return CustomBraidSections::BuildPlan(works.Catalog(), placement, error).value();
}

// Laying.

void CustomBraids::PlaceCustomBraidSectionAfter(int elementIndex) {
    // Lays whatever is due up to this element, which may be several sections or none. Entries are
    // in riding order, so the first one that starts later ends the search and stays for a later
    // call.
    while (race.cursor < race.entries.size()) {
        const Entry entry = race.entries[race.cursor];
        const BraidSectionPlacement& placement = race.level->BraidSections[entry.section];
        if (placement.AfterElementIndex > elementIndex) return;
        ++race.cursor;
        // A left-out section still takes its place among the anchors at this point, before later
        // sections add theirs. Sections without lane elements go to the catalog and leave no
        // anchors.
        if (race.skipped.contains(entry.section)) ReserveCustomLaneAnchors(entry.reservedAnchors);
        else if (placement.HasLaneElements()) PlaceCustomLaneSection(entry.section, int(race.cursor), 0);
        else catalog.PlaceSection(PlanOf(placement));
    }
}

// The lane that nested sections split is the track itself.
void CustomBraids::PlaceCustomLaneSection(int index, int sectionNumber, int depth) {
    // Lays one section from split to merge, with its nested sections in between. It starts at the
    // last main track tube, so a nested call continues from the host lane's newest piece.
    const CustomBraidSections::Sections& sections = race.level->BraidSections;
    const BraidSectionPlacement& placement = sections[index];
    const BraidPlan plan = PlanOf(placement);
    std::vector<int> nested = CustomBraidSections::NestedIn(sections, index);
    // Must happen before the host lane is chosen, so that a left-out nested section has no say in
    // it.
    std::erase_if(nested, [&](int one) { return race.skipped.contains(one); });

    BraidSection& section = works.BeginSection(works.track.Tubes().back());
    section.UseLaneProgress();
    section.IsNested = depth > 0;
    std::vector<Lane> lanes =
        OpenLanes(section, plan, nested.empty() ? BraidCatalog::CentreSlot : sections[nested[0]].ParentSlot());
    PlaceJunction(section, plan.Segments.front(), lanes);
    const bool hasCentre = CustomBraidLanes::LanePresent(plan, BraidCatalog::CentreSlot);
    // Measured on the split piece just laid, in the centre lane if there is one and otherwise in
    // the main chain. The closers are planned against it.
    const LaneEnd splitExit =
        LaneMeasures::ExitOf(section.PiecesOf(hasCentre ? section.ChainForSlot(BraidCatalog::CentreSlot) : 0).front());

    for (Lane& lane : lanes) {
        const BraidLane& authored = placement.LaneElements[lane.slot];
        for (int entry = 0; entry < int(authored.Elements.size()); ++entry) {
            PlaceLaneEntry(section, lane, authored, entry, sectionNumber);
            for (const int inner : nested) {
                // A nested section's AfterElementIndex counts the entries of its parent's lane
                // from 0: with 1 it is laid after the second entry. This is checked even if that
                // entry gave no tube.
                if (lane.chain != BraidRouter::MainChain || sections[inner].AfterElementIndex != entry) continue;
                // The size before the call is the index of the section about to begin. Sections
                // nested deeper come after it.
                const size_t number = works.sections.size();
                PlaceCustomLaneSection(inner, inner + 1, depth + 1);
                // The nested section's main chain becomes part of this lane too, and the tail
                // moves to its last piece. Without that, the next entry would be attached where
                // the nested split began.
                for (const Tube& tube : works.sections[number]->PiecesOf(0)) section.AddPiece(0, lane.tail = tube);
            }
        }
    }
    // The closers come before the last junction because the merge pieces are attached to the lane
    // tails, which the closers move.
    PlaceClosers(section, placement, lanes, splitExit, sectionNumber);
    PlaceJunction(section, plan.Segments.back(), lanes);
    section.MarkPlaced(works.LastNode());
    // Lanes of nested sections get no anchor numbers, though their tubes are still in
    // `race.laneTubes`.
    if (depth == 0) RecordCustomLaneAnchors(lanes);
}

std::vector<CustomBraids::Lane> CustomBraids::OpenLanes(BraidSection& section, const BraidPlan& plan, int hostSlot) {
    // Falls back to a lane that the plan has, trying the centre first. With lanes 0 and 2 only and
    // host 1, it stays at 1, moves to 0 and then keeps 0.
    for (const int other : {1, 0, 2})
        if (!CustomBraidLanes::LanePresent(plan, hostSlot)) hostSlot = other;
    std::array<LaneWorks::Colour, 3> colours{nullptr, works.colours.ResolveLaneMaterial(1),
                                             works.colours.ResolveLaneMaterial(2)};
    // Nested sections ask for materials 3 and 4 on chains 1 and 2, to stand out from their
    // parent's 1 and 2, and keep those where there is no such material. Chain 0 has no lane
    // colour.
    for (int chain = 1; section.IsNested && chain < BraidRouter::ChainCount; ++chain)
        if (const LaneWorks::Colour own = works.colours.ResolveLaneMaterial(chain + 2)) colours[chain] = own;

    // The host lane becomes chain 0 and the others keep their order. For slots 0, 1, 2 that gives
    // chains 1, 0, 2 with host 1, and 1, 2, 0 with host 2.
    const auto chainOf = [&](int slot) { return slot == hostSlot ? 0 : slot < hostSlot ? slot + 1 : slot; };
    section.SetSlotChains(chainOf(0), chainOf(1), chainOf(2));
    std::vector<Lane> lanes;
    for (int slot = 0; slot < CustomBraidLanes::LaneCount; ++slot)
        if (CustomBraidLanes::LanePresent(plan, slot))
            lanes.push_back({slot, chainOf(slot), colours[chainOf(slot)], section.EntryTube});
    return lanes;
}

// The one place where a piece joins its lane. The tail moves along, so anything that needs the old
// tail, such as positioning, has to be done before.
void CustomBraids::AddToLane(BraidSection& section, Lane& lane, Tube tube) {
    if (lane.chain == BraidRouter::MainChain) works.Append(tube);
    else works.AddSideTube(tube, lane.colour);
    section.AddPiece(lane.chain, lane.tail = tube);
}

// Lays one piece per lane, each from that lane's own tail. Colouring waits for a second loop
// because each piece is given the colours of the whole junction. Slots without a lane stay null in
// both arrays.
void CustomBraids::PlaceJunction(BraidSection& section, LaneWorks::Segment segment, std::vector<Lane>& lanes) {
    std::array<LaneWorks::Colour, 3> colourOfSlot;
    std::array<Tube, 3> pieceOfSlot;
    for (Lane& lane : lanes) {
        AddToLane(section, lane, works.CreatePiece(segment, lane.slot, lane.tail));
        colourOfSlot[lane.slot] = lane.colour;
        pieceOfSlot[lane.slot] = lane.tail;
    }
    if (segment->kind == BraidKind::Merge) LaneWorks::AlignMerge(pieceOfSlot);
    for (const Lane& lane : lanes) LaneColours::ColourJunction(lane.tail, colourOfSlot);
}

void CustomBraids::PlaceLaneEntry(BraidSection& section, Lane& lane, const BraidLane& authored, int entry,
                                  int sectionNumber) {
    const std::string& id = authored.Elements[entry];
    const bool isCurve = CustomBraidCurves::IsToken(id);
    const Tube tube = !isCurve ? works.track.SpawnLevelElement(id)
                               : BuildCustomCurveTube(CustomBraidCurves::Get(authored.Curves, id), lane.tail,
                                                      Format("Section {0}, {1} lane element {2}", sectionNumber,
                                                             CustomBraidLanes::LaneName(lane.slot), entry));
    // An entry that gives no tube is left out, and the lane goes on from its old tail.
    if (!tube) return;
    if (isCurve) {
        tube->SetBraidPiece(nullptr, lane.slot);
    } else {
        SceneManager::ApplySegmentMetadata(tube, id, -1);
        SceneManager::SetOffScreenEntryActive(tube, false);
        tube->ObstaclesAvailable = false;
        SceneManager::ApplyCutTubeMechanic(*tube);
        // A spawned element still has to be placed at the lane's tail, unlike a curve, which was
        // built from it.
        tube->SetPosition(int(works.track.Tubes().size()), lane.tail);
        // The size before the push is the element's place in `content`. An element, a curve and
        // another element give places 0 and 2.
        lane.elements.push_back(int(lane.content.size()));
    }
    lane.content.push_back(tube);
    race.laneTubes.push_back(tube);
    AddToLane(section, lane, tube);
}

void CustomBraids::PlaceClosers(BraidSection& section, const BraidSectionPlacement& placement, std::vector<Lane>& lanes,
                                const LaneEnd& splitExit, int sectionNumber) {
    CustomBraidLanes::Ends ends;
    // The ends of the lanes are gathered first, since the closers are planned together.
    for (const Lane& lane : lanes) ends[lane.slot] = LaneMeasures::ExitOf(lane.tail);
    const CustomBraidLanes::Closers closers = CustomBraidLanes::PlanClosers(placement, ends, splitExit, true);
    if (!closers.manualProblem.empty())
        Log::Error("[Braids] Section {0}: invalid manual merge, {1}. Built with the auto merge instead", sectionNumber,
                   closers.manualProblem);
    for (Lane& lane : lanes) {
        const CustomBraidCloser& closer = closers.ofSlot[lane.slot];
        // Fewer than two points make no strand, so the lane goes into the merge from its present
        // tail.
        if (closer.Points.size() < 2) continue;
        if (!works.HasPlainStrand()) {
            Log::Error("[Braids] No plain strand in the BraidCatalog: custom lanes are not closed");
            continue;
        }
        const Tube tube = works.CreateStrand(closer.Points, closer.EndDirection, lane.tail);
        tube->SetBraidPiece(nullptr, lane.slot);
        tube->SetDownhillBoost();
        // Put in `content` but not in `elements`, so the closer gets no anchor number.
        lane.content.push_back(tube);
        race.laneTubes.push_back(tube);
        AddToLane(section, lane, tube);
    }
}

CustomBraids::Tube CustomBraids::BuildCustomCurveTube(const BraidCurve* curve, Tube predecessor,
                                                      const std::string& where) {
    // The order matters: `curve` is tested before its points are read, and a missing predecessor
    // is caught before its exit is measured.
    const char* const problem = !works.HasPlainStrand() ? "no plain strand in the BraidCatalog"
                                : !curve                ? "no such curve"
                                : !predecessor          ? "nothing before it"
                                : curve->Points.empty() ? "no control point"
                                                        : nullptr;
    if (problem) {
        Log::Error("[Curves] {0}: curve not built ({1})", where, problem);
        return nullptr;
    }
    const LaneEnd from = LaneMeasures::ExitOf(predecessor);
    Vector3 endDirection;
    const LaneLine path = CustomBraidCurves::Build(from.position, CustomBraidLanes::PlanHeading(from.direction, {0, 1}),
                                                   LaneLines::Slope(from.direction), *curve, endDirection);
    return works.CreateStrand(path, endDirection, predecessor);
}

// Anchors.

void CustomBraids::RecordCustomLaneAnchors(const std::vector<Lane>& lanes) {
    for (const Lane& lane : lanes) {
        // `race.contents.size()` is the index of the list that the next line adds. Lanes with 2, 0
        // and 1 elements take three numbers in a row, the third pointing into the third list.
        for (const int at : lane.elements) race.anchors.push_back({lane.content[at], race.contents.size(), at});
        race.contents.emplace_back(lane.content.begin(), lane.content.end());
    }
}

// Adds anchors without a tube. With 4 recorded and a count of 3, the next real anchor is the
// eighth.
void CustomBraids::ReserveCustomLaneAnchors(int count) { race.anchors.resize(race.anchors.size() + size_t(count)); }

TubeList CustomBraids::GetAnchorTubes() const {
    TubeList tubes = works.track.Tubes();
    // Pieces that a braid put on the main track are taken out of this copy, so main track numbers
    // do not shift when a section is added.
    if (works.track.Braids().IsCustomBraidRace())
        tubes.remove_if([&](const Tube& tube) {
            return !tube || tube->isBraidStrand || std::ranges::count(race.laneTubes, tube) > 0;
        });
    return tubes;
}

void CustomBraids::AppendCustomLaneAnchors(std::vector<Tube>& tubes) const {
    if (race.anchors.empty()) return;
    // Pads with empty tubes so that an anchor's index equals its number: after 120 main tubes,
    // places 120 up to the base are null. This holds while the list is no longer than the base.
    tubes.resize(Max(tubes.size(), size_t(CustomBraidLanes::LaneAnchorBase)));
    for (const Anchor& anchor : race.anchors) tubes.push_back(anchor.tube);
}

// False leaves the pattern to the caller as one of the main track. A missing or reserved anchor
// gives true with a warning, so it does not pass for a main track number.
bool CustomBraids::TrySpawnCustomLaneCollectablePattern(const SpawnedCollectablePatternData& pattern) const {
    if (pattern.tubeIndex < CustomBraidLanes::LaneAnchorBase) return false;
    const size_t number = size_t(pattern.tubeIndex - CustomBraidLanes::LaneAnchorBase);
    if (number >= race.anchors.size() || !race.anchors[number].tube) {
        Log::Warning("[Braids] Collectable pattern on lane anchor {0}: no such lane element", pattern.tubeIndex);
        return true;
    }
    SpawnedCollectablePatternData onLane = pattern;
    // The lane's own list is handed over, so the index has to count within that list, curves
    // included.
    onLane.tubeIndex = race.anchors[number].indexInContent;
    CollectableSpawnManager::Instance()->SpawnCollectablePattern(onLane, &race.contents[race.anchors[number].content],
                                                                 0);
    return true;
}

}  // namespace flumeway
