/*
 * Decides whether a race gets lanes from the catalog and lays them piece by piece as the generator
 * steps. Planning leaves a plan in race and sets its state to Pending; TryStepBraid then waits for
 * a spot where the section may split off, switches to Placing and adds one piece per call until
 * the section is complete. The state is then Done, or Pending again while a multi-lane race has
 * another section planned. Tubes and sections are handed to works, which also keeps the reason why
 * no lanes were built.
 */
#include "game/race/braids/catalog/CatalogBraids.h"

#include "engine/core/Profiler.h"
#include "engine/picture/Material.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/LaneMeasures.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelContent.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr int BraidCorridorSamplesPerTube = 8;
constexpr size_t BraidCorridorIgnoredTubes = 2;  // the last of the track, which lead into it
constexpr float BraidCorridorMargin = 4, BraidCorridorClearHeight = 12;

const BraidedLanesRemoteConfig& CatalogSettings() { return FeatureManager::Configuration().BraidedLanes.Config(); }

}  // namespace

bool BraidMultiLaneStepper::LinksDue(float spawnedLength) const {
    // Before the first section links fill a distance; before later ones they are counted, so their
    // real lengths do not matter.
    return section == 0 ? spawnedLength < plan.FirstSplitDistance : _linksPlaced < plan.LinksBeforeSections[section];
}

BraidMultiLaneStepper::Template BraidMultiLaneStepper::NextLink() {
    ++_linksPlaced;
    // The list must not be empty; TryPlanMultiLane makes no stepper without links.
    return linkTemplates[random.Range(0, int(linkTemplates.size()))];
}

bool BraidMultiLaneStepper::NextSection() {
    _linksPlaced = _extraLinks = 0;
    // After false the index is past the last section, and LinksDue must not be asked again.
    return ++section < plan.Sections.size();
}

// Planning.

BraidPlanner CatalogBraids::Planner() const {
    const RaceManager& races = *RaceManager::Instance();
    return {*works.Catalog(), CatalogSettings(), races.CurrentLevelSeed, LaneWorks::BraidRaceNumber(),
            races.SceneLength};
}

// True means that lanes are allowed, not that a plan was found. Where planning fails, the state
// does not become Pending and skipReason says why.
bool CatalogBraids::PlanBraidSection() {
    BraidRaceSpec spec;
    if (!BraidsAllowedThisRace(spec)) return false;
    PlanAllowedBraids(spec);
    return true;
}

bool CatalogBraids::BraidsAllowedThisRace(BraidRaceSpec& spec) {
    const BraidedLanesRemoteConfig& config = CatalogSettings();
    const auto refuse = [&](const char* reason) {
        if (config.IsEnabled) works.skipReason = reason;
        return false;
    };
    if (!works.Catalog()) return refuse(BraidSkipNoCatalog);
    spec = BraidProgression::Resolve(config, LaneWorks::BraidRaceNumber(), RaceManager::Instance()->CurrentLevelSeed,
                                     RaceManager::CuratedSeedSalt());
    // The two switches work in turn: the first makes None a Single, the second makes Single a
    // Multi, so both together turn None into Multi. An intro stays an intro.
    if (spec.Type == BraidRaceType::None && *BraidDebug::ForceSection) spec.Type = BraidRaceType::Single;
    if (spec.Type == BraidRaceType::Single && *BraidDebug::ForceMultiLane) spec.Type = BraidRaceType::Multi;
    // Noted before the refusals below, so it holds what the race drew even when nothing gets
    // built.
    works.rolledType = spec.Type;
    if (spec.Type == BraidRaceType::None) return refuse(BraidSkipRaceNumber);
    if (spec.Type == BraidRaceType::Intro && !BraidProgression::HasConsistentRaceTable(config))
        return refuse(BraidSkipRaceTable);

    const std::vector<int>& scene = works.track.CurrentScene();
    // Refusal is told whether an authored insertion has its place: the scene must equal
    // SecondLevelScene and the index must lie inside it.
    works.skipReason = works.Refusal(spec.IsAuthoredInsertion() && scene == works.track.SecondLevelScene &&
                                     config.Race2InsertAfter >= 0 && config.Race2InsertAfter < int(scene.size()));
    return works.skipReason.empty();
}

void CatalogBraids::PlanAllowedBraids(const BraidRaceSpec& spec) {
    const BraidPlanner planner = Planner();
    const LaneWorks::Segment forced = BraidCatalog::Find(works.Catalog()->braids, *BraidDebug::ForcedBraidId);
    const bool isIntro = spec.Type == BraidRaceType::Intro && !forced;
    race.isAuthoredInsertion = !works.track.IsNewScene();

    std::optional<BraidPlan> plan;
    // An insertion goes by a count of tubes, so it needs segments but no distance. Otherwise, a
    // Multi race that cannot be planned as such falls back to a single section.
    if (race.isAuthoredInsertion) plan = planner.PlanIntroSegments(spec);
    else if (spec.Type == BraidRaceType::Multi && !forced && TryPlanMultiLane()) plan = race.multi->Section();
    else plan = isIntro ? planner.PlanIntro(spec) : planner.Plan(forced);
    if (!plan) {
        // The same seed draws the same segments again, so if an intro's segments can be chosen
        // here, it was their place that failed.
        works.skipReason = !isIntro                          ? BraidSkipNoPlan
                           : planner.PlanIntroSegments(spec) ? BraidSkipNoRoom
                                                             : BraidSkipRaceTable;
        return;
    }
    works.plannedType = race.multi ? BraidRaceType::Multi : isIntro ? BraidRaceType::Intro : BraidRaceType::Single;
    // This passes over the floor that Place enforces, but still keeps the section clear of the end
    // margin.
    if (*BraidDebug::ForcedStartFraction >= 0)
        plan->StartDistance = Min(planner.sceneLength * *BraidDebug::ForcedStartFraction, planner.LatestStart(*plan));
    race.plan = std::move(*plan);
    race.state = BraidState::Pending;
}

bool CatalogBraids::TryPlanMultiLane() {
    const std::vector<SceneManager::Template>& all = works.track.m_TubeObjects;
    std::vector<SceneManager::Template> links;
    // Names without a matching tube are passed over. A name listed twice is entered twice, and so
    // is drawn twice as often.
    for (const std::string_view name : BraidPlanner::SplitIds(CatalogSettings().MultiLaneLinkTubes)) {
        const auto found =
            std::find_if(all.begin(), all.end(), [&](const auto& one) { return one && one->Name() == name; });
        if (found != all.end()) links.push_back(*found);
    }
    if (links.empty()) return false;
    std::optional<BraidMultiPlan> plan = Planner().PlanMulti(LevelContent::StartGridEnd());
    if (plan) race.multi.emplace(std::move(*plan), std::move(links));
    return bool(plan);
}

void CatalogBraids::Prewarm() const {
    // race.plan holds just the current section, so a multi-lane race has to go through its whole
    // list.
    if (!race.multi) return PrewarmBraidPlan(race.plan);
    for (const BraidPlan& plan : race.multi->Sections()) PrewarmBraidPlan(plan);
}

void CatalogBraids::PrewarmBraidPlan(const BraidPlan& plan) const {
    for (const LaneWorks::Segment& segment : plan.Segments)
        for (const BraidStrand& strand : segment->strands) works.track.PrewarmTubePrefab(strand.tube);
}

// Waiting for a place.

bool CatalogBraids::TryStepBraid() {
    if (race.state != BraidState::Pending && race.state != BraidState::Placing) return false;
    static ProfilerMarker marker("Braid.BuildStep");
    const ProfilerMarker::Scope scope(marker);
    // When this returns false, the state has left Pending: either a section has begun, and its
    // first piece is laid in this same step, or the lanes were given up.
    if (race.state == BraidState::Pending && race.multi && TryStepMultiLane()) return true;
    if (race.state == BraidState::Pending) TryBeginSingleSection();
    if (race.state != BraidState::Placing) return false;
    PlaceNextBraidPiece();
    return true;
}

// Whether it placed a link.
bool CatalogBraids::TryStepMultiLane() {
    const bool isLate = IsPastLatestBraidStart(), isDue = race.multi->LinksDue(works.track.SpawnedSceneLength());
    if (!isLate && !isDue && MaySplitHere()) {
        StartBraidSection();
        return false;
    }
    // Past the latest start even links that are due no longer help. Where no link is due but the
    // track may not split, extra links buy another try until TryExtraLink refuses.
    if (isLate || (!isDue && !race.multi->TryExtraLink())) {
        GiveUp();
        return false;
    }
    const LaneWorks::Tube link = works.track.PopPooledTube(race.multi->NextLink());
    // Must come before Append, while the back of the list is still the tube to join and the list's
    // size is this tube's index.
    link->SetPosition(int(works.track.Tubes().size()), works.track.Tubes().back());
    works.Append(link);
    return true;
}

void CatalogBraids::TryBeginSingleSection() {
    if (race.isAuthoredInsertion) {
        // With Race2InsertAfter at 4, it waits while 5 tubes or fewer stand. The first step after
        // that is the one chance: the section starts there or is given up.
        if (CatalogSettings().Race2InsertAfter + 1 >= AuthoredTubeCount()) return;
        return MaySplitHere() ? StartBraidSection() : GiveUp();
    }
    if (IsPastLatestBraidStart()) return GiveUp();
    // If one of these fails, the state stays Pending and the next step tries again. MaySplitHere
    // comes last because it samples the tubes laid so far.
    if (works.track.SpawnedSceneLength() >= race.plan.StartDistance && works.track.IsAtTubePatternBoundary() &&
        MaySplitHere())
        StartBraidSection();
}

bool CatalogBraids::IsPastLatestBraidStart() const {
    return works.track.SpawnedSceneLength() > Planner().LatestStart(race.plan);
}

bool CatalogBraids::MaySplitHere() const {
    if (FeatureManager::IsOn(&FeatureConfiguration::LevelMechanics) &&
        LevelMechanicsManager::Instance()->IsMidSequence())
        return false;
    return LaneMeasures::IsBraidEntryTube(works.track.Tubes().back()) && IsBraidCorridorClear();
}

// No tube so far stands in the box that the section will fill.
bool CatalogBraids::IsBraidCorridorClear() const {
    const TubeList& tubes = works.track.Tubes();
    // Turned by yaw alone, so the box stays level however steep the last tube ends.
    const Pose exit = tubes.back()->LastPoint(), frame{exit.position, YawOnly(exit.rotation)};
    const float halfWidth = works.Catalog()->maxLateralReach + BraidCatalog::DesignSlideWidth / 2 + BraidCorridorMargin;
    float drop = 0;
    for (const LaneWorks::Segment& segment : race.plan.Segments) drop += segment->drop;
    // The box grows downward by the section's whole drop: segments that drop 5, 0 and 5 make it
    // reach from 22 below the exit to 12 above.
    const Bounds corridor =
        Bounds::FromMinMax({-halfWidth, -BraidCorridorClearHeight - drop, -BraidCorridorMargin},
                           {halfWidth, BraidCorridorClearHeight, race.plan.SectionLength + BraidCorridorMargin});
    const auto crosses = [&](const LaneWorks::Tube& tube) {
        for (int i = 0; tube->splineComputer && i <= BraidCorridorSamplesPerTube; ++i) {
            const Vector3 point =
                tube->splineComputer->Curve().Evaluate(double(i) / BraidCorridorSamplesPerTube).position;
            if (corridor.Contains(frame.LocalPoint(point))) return true;
        }
        return false;
    };
    // Min keeps prev from stepping before the beginning when fewer than two tubes stand.
    const auto ignored = std::prev(tubes.end(), std::ptrdiff_t(Min(tubes.size(), BraidCorridorIgnoredTubes)));
    return std::none_of(tubes.begin(), ignored, crosses) &&
           std::none_of(works.sideTubes.begin(), works.sideTubes.end(), crosses);
}

void CatalogBraids::GiveUp() {
    race.state = BraidState::Done;
    // Sections that were already begun stay, and such a race does not count as skipped for want of
    // room.
    if (works.sections.empty()) works.skipReason = BraidSkipNoRoom;
}

// Laying.

void CatalogBraids::StartBraidSection() {
    works.BeginSection(works.track.Tubes().back());
    works.skipReason.clear();
    race.state = BraidState::Placing;
    race.segmentCursor = 0;
    race.chainCursor = 0;
    for (int chain = 0; chain < BraidRouter::ChainCount; ++chain) {
        race.chainSlots[chain] = BraidRouter::SlotOfChain(chain);
        race.chainMaterials[chain] =
            chain == BraidRouter::MainChain ? nullptr : works.colours.ResolveLaneMaterial(chain);
    }
}

// Lays the piece of one chain in one segment. The chains take turns within a segment, which is
// closed when the last of them has its piece; with a ChainCount of 3, four segments take twelve
// calls. A chain's first piece joins the entry tube, later ones the chain's own last piece.
void CatalogBraids::PlaceNextBraidPiece() {
    BraidSection& section = *works.sections.back();
    const LaneWorks::Segment segment = race.plan.Segments[race.segmentCursor];
    const int chain = race.chainCursor;
    const LaneChain& pieces = section.PiecesOf(chain);
    const LaneWorks::Tube tube =
        works.CreatePiece(segment, race.chainSlots[chain], pieces.empty() ? section.EntryTube : pieces.back());
    // Segments keep their heading; measured anew at each joint, the chains' headings would drift apart.
    if (!pieces.empty()) tube->Owner().SetRotation(pieces.back()->Owner().Rotation());
    tube->ObstaclesAvailable = CatalogSettings().ObstaclesOnStrands && works.plannedType != BraidRaceType::Custom;
    if (chain != BraidRouter::MainChain) {
        works.AddSideTube(tube, race.chainMaterials[chain]);
    } else if (race.isAuthoredInsertion) {
        works.InsertAfter(works.LastNode(), tube);
        // Kept apart until FinishBraidTrack hands the sum to the track.
        race.uncountedLength += tube->Length();
    } else {
        works.Append(tube);
    }
    race.mainPieceCount += chain == BraidRouter::MainChain;
    section.AddPiece(chain, tube);
    if (++race.chainCursor < BraidRouter::ChainCount) return;

    std::array<LaneWorks::Colour, 3> colourOfSlot;
    for (int each = 0; each < BraidRouter::ChainCount; ++each) {
        // The colour is noted under the slot where the chain entered the segment, so this must
        // come before the move to the exit slot. A chain that goes from slot 0 to 2 notes its
        // colour at 0.
        colourOfSlot[race.chainSlots[each]] = race.chainMaterials[each];
        race.chainSlots[each] = segment->ExitSlot(race.chainSlots[each]);
    }
    // A loop of its own, because a junction is given the colours of the three slots together.
    for (int each = 0; each < BraidRouter::ChainCount; ++each)
        LaneColours::ColourJunction(section.PiecesOf(each).back(), colourOfSlot);
    race.chainCursor = 0;
    if (++race.segmentCursor < race.plan.Segments.size()) return;

    section.MarkPlaced(works.LastNode());
    race.state = race.multi && race.multi->NextSection() ? BraidState::Pending : BraidState::Done;
    // The next plan must be in place before the next step, since the latest start and the corridor
    // are measured from race.plan.
    if (race.state == BraidState::Pending) race.plan = race.multi->Section();
}

// Lays a section in one call behind the track's last tube, without the checks of distance and
// corridor that TryStepBraid makes. The plan needs at least one segment.
void CatalogBraids::PlaceSection(const BraidPlan& plan) {
    race.plan = plan;
    StartBraidSection();
    while (race.state == BraidState::Placing) PlaceNextBraidPiece();
}

// Twelve tubes, three of them main pieces, count as nine.
int CatalogBraids::AuthoredTubeCount() const { return int(works.track.Tubes().size()) - race.mainPieceCount; }

void CatalogBraids::FinishBraidTrack() {
    // The exchange empties the sum, so a second call adds no length twice. A section that still
    // waits now has no track left to split from.
    works.track.AddSceneLength(std::exchange(race.uncountedLength, 0));
    if (race.state == BraidState::Pending) GiveUp();
}

}  // namespace flumeway
