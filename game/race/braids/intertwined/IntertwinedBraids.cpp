/*
 * Replaces stretches of a growing track with lanes that weave round each other.
 * ResolveIntertwinedRace settles whether the race has them, and TryPlanIntertwinedRace then makes
 * the picker, without which the building methods do nothing. Each new tube goes through
 * TryBuildIntertwinedSection to the picker, which answers with stretches to try; a section is a
 * split, its lanes and a merge. FinishIntertwinedTrack books the added length at the end. The
 * picker's piece numbers are indices into race.pieces, and race.sections, race.sectionLanes and
 * works.sections must stay in step.
 */
#include "game/race/braids/intertwined/IntertwinedBraids.h"

#include "engine/core/Log.h"
#include "engine/core/Profiler.h"
#include "engine/core/Time.h"
#include "engine/picture/Material.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/downhill/DownhillBraidRaces.h"
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelContent.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr float IntertwinedCascadeMinGentle = 160;
constexpr float IntertwinedSectionAllowance = 250;  // that a section may add to the track
constexpr float IntertwinedNextPieceLength = 50;
// Each decision has a salt of its own, because several are rolled for the same section number and
// should not share a value.
constexpr uint32_t IntertwinedCascadeSalt = 0x2545F491, IntertwinedMirrorSalt = 0x9E3779B9;
constexpr uint32_t IntertwinedBoostSalt = 0x85EBCA77, IntertwinedHazardSalt = 0xC2B2AE3D;
constexpr uint32_t IntertwinedForkSalt = 0x27D4EB2F;

// Level mechanics ask for these, with or without a generator.
Static<bool> _intertwinedRaceQualifies;
// Also empty when the race does not qualify, so it tells nothing without
// _intertwinedRaceQualifies.
Static<std::string> _intertwinedSkipReason;

const IntertwinedLanesRemoteConfig& IntertwinedSettings() {
    return FeatureManager::Configuration().IntertwinedLanes.Config();
}

IntertwinedOutlook ReadIntertwinedOutlook(float spawnedLength) {
    const Ref<LevelMechanicsManager> mechanics = LevelMechanicsManager::Registered();
    if (!mechanics || !FeatureManager::IsOn(&FeatureConfiguration::LevelMechanics)) return {};
    return {mechanics->ConvertsNext(LevelMechanicType::DownwardTube, spawnedLength, IntertwinedNextPieceLength),
            mechanics->DistanceToNextRun(LevelMechanicType::DownwardTube, spawnedLength)};
}

// The first lane of a fork is not laid, so it must not fail a clearance test or block later
// sections. Lane numbers in a failure text then count from the second lane.
std::span<const LaneLine> PlacedLanes(const DownhillBraidStrands& strands, bool isFork) {
    return std::span(strands.Lanes).subspan(isFork ? 1 : 0);
}

}  // namespace

// Whether this race has them.

void IntertwinedBraids::ResolveIntertwinedRace() {
    // Forcing the race passes over the setting as well as the progression.
    _intertwinedRaceQualifies =
        *IntertwinedDebug::ForceRace ||
        (IntertwinedSettings().IsEnabled &&
         IntertwinedProgression::Qualifies(IntertwinedSettings(), LaneWorks::BraidRaceNumber(),
                                           RaceManager::Instance()->CurrentLevelSeed, RaceManager::CuratedSeedSalt()));
    _intertwinedSkipReason = !*_intertwinedRaceQualifies         ? ""
                             : DownhillBraidRaces::FindCurrent() ? IntertwinedSkipDownhillBraids
                                                                 : works.Refusal(false);
}

bool IntertwinedBraids::IntertwinedRaceRequested() {
    return *_intertwinedRaceQualifies && _intertwinedSkipReason->empty();
}

bool IntertwinedBraids::TryPlanIntertwinedRace() {
    if (!*_intertwinedRaceQualifies) return false;
    works.rolledType = BraidRaceType::Intertwined;
    works.skipReason = *_intertwinedSkipReason;
    // True with a skip reason means that the race counts as rolled for this type but gets no
    // picker. Callers that need to know whether lanes will come must look at the planned type,
    // which is set further down.
    if (!works.skipReason.empty()) return true;
    const IntertwinedLanesRemoteConfig& config = IntertwinedSettings();
    race.picker.emplace(
        RaceManager::Instance()->CurrentLevelSeed,
        IntertwinedPickerSettings{LevelContent::StartGridEnd(), config.MinStretchLength, config.MaxStretchLength,
                                  config.MaxSections, config.InterchangeChance});
    works.plannedType = BraidRaceType::Intertwined;
    return true;
}

void IntertwinedBraids::NoteDownhillRaceForIntertwined() {
    if (IntertwinedSettings().IsEnabled && *_intertwinedRaceQualifies) works.skipReason = IntertwinedSkipDownhillBraids;
}

void IntertwinedBraids::NoteNonIntertwinedRace() {
    // A reason that is already there is kept, unlike in NoteDownhillRaceForIntertwined, which
    // overwrites it.
    if (IntertwinedSettings().IsEnabled && works.skipReason.empty()) works.skipReason = IntertwinedSkipRaceInterval;
}

// Watching the track.

float IntertwinedBraids::IntertwinedExtraLength() const {
    return race.picker ? race.extraLength * IntertwinedSettings().ExtraLengthShare : 0;
}

// The number of sections built so far is part of the roll, so it has to be taken before the new
// section is added.
float IntertwinedBraids::Roll(uint32_t salt) const { return race.picker->Unit(int(race.sections.size()), salt); }

// Call this once for each new tube: every call feeds the last node again and gives it a new piece
// number.
void IntertwinedBraids::TryBuildIntertwinedSection() {
    if (!race.picker) return;
    // The first call catches up on the tubes already laid. The stretches offered for them are
    // dropped; building starts with the newest tube.
    if (race.pieces.empty())
        for (TrackNode node = works.track.EditTubes().begin(); node != works.LastNode(); ++node) Feed(node);
    const IntertwinedLanesRemoteConfig& config = IntertwinedSettings();
    for (const IntertwinedStretch& stretch : Feed(works.LastNode())) {
        static ProfilerMarker marker("Braid.Intertwined.Build");
        const ProfilerMarker::Scope scope(marker);
        const double start = Time::RealNow();
        const bool triesFork = config.LaneEndingsEnabled &&
                               (*IntertwinedDebug::ForceForks || Roll(IntertwinedForkSalt) < config.ForkChance);
        // A fork that cannot be placed gives way to a braid on the same stretch. Only if that
        // fails too is the stretch reported to the picker as failed.
        const bool isBuilt = (triesFork && TryPlaceIntertwinedSection(stretch, IntertwinedSectionKind::Fork)) ||
                             TryPlaceIntertwinedSection(stretch, IntertwinedSectionKind::Braid);
        race.buildMs += (Time::RealNow() - start) * 1000;
        if (isBuilt) {
            race.picker->Built(stretch);
            // One section at most is built in a call, and the stretches still on offer are
            // dropped, as the track they were chosen on has changed.
            return;
        }
        race.picker->Failed(stretch);
        ++race.stretchesKept;
    }
}

std::vector<IntertwinedStretch> IntertwinedBraids::Feed(TrackNode node) {
    const TubeSceneController& tube = **node;
    const bool isFall = tube.GetTubeType() == TubeType::Downward || tube.isDownwardTubeType;
    race.pieces.push_back({node, LaneMeasures::SampleCentreLine(tube), isFall});

    const bool isNewest = node == works.LastNode();
    const float spawned = works.track.SpawnedSceneLength();
    const IntertwinedPiece piece{
        .Start = isNewest ? spawned - tube.Length() : 0,
        .Length = tube.Length(),
        .PlanLength = LaneLines::PlanLength(race.pieces.back().line),
        .IsFall = isFall,
        .CanEnter = LaneMeasures::IsBraidEntryTube(*node),
        .CanEndOn = !isFall && LaneMeasures::LeavesAtMergeSlope(tube),
        .Blocks = tube.isCutTube || tube.isCutTubeEnd || tube.ShouldUseClosedTubeMesh() || tube.isFinishScene};
    const IntertwinedLanesRemoteConfig& config = IntertwinedSettings();
    // Room is kept for the share of length already added and for what one more section may add. A
    // scene of 3000 with a margin of 200, 100 added so far and a share of 0.5 gives 3000 - 200 -
    // 50 - 125 = 2625.
    const float endLimit = RaceManager::Instance()->SceneLength - config.EndMarginLength - IntertwinedExtraLength() -
                           config.ExtraLengthShare * IntertwinedSectionAllowance;
    return race.picker->Feed(int(race.pieces.size()) - 1, piece,
                             isNewest ? ReadIntertwinedOutlook(spawned) : IntertwinedOutlook{}, endLimit);
}

// Building.

bool IntertwinedBraids::TryPlaceIntertwinedSection(const IntertwinedStretch& stretch, IntertwinedSectionKind kind) {
    const bool isFork = kind == IntertwinedSectionKind::Fork;
    const LaneWorks::Segment split = works.Split(isFork ? LaneWorks::SideForkId : LaneWorks::FanId),
                             merge = works.Merge(isFork ? LaneWorks::SideJoinId : LaneWorks::FunnelId);
    // These checks come before anything is placed, so a refusal here has nothing to undo.
    if (!split || !merge || !works.HasPlainStrand()) {
        Log::Debug("[Intertwined] pieces {0} to {1}: no junction", stretch.Entry + 1, stretch.Last);
        return false;
    }
    // A stretch that starts from an interchange hangs on the end of the section before it, so
    // there must be one.
    const TrackNode entry =
        stretch.FromInterchange ? *works.sections.back()->LastMainNode : race.pieces[stretch.Entry].node;
    // The entry piece and the one before it stay out of the grid, since the lanes begin right
    // there and would fail against them. For entry 5, pieces 0 to 3 go in. piecesInGrid carries
    // over between attempts, so a piece is added once. Pieces that became lanes have an empty line
    // and add nothing; their lanes were added when they were built.
    for (; race.piecesInGrid <= stretch.Entry - 2; ++race.piecesInGrid)
        IntertwinedClearance::AddLine(race.earlierTrack, race.pieces[race.piecesInGrid].line);
    if (!race.colours)
        race.colours = {{nullptr, works.colours.ResolveLaneMaterial(1), works.colours.ResolveLaneMaterial(2)}};
    const std::array<LaneWorks::Colour, 3>& colours = *race.colours;

    // The split has to stand before the lanes are shaped, because they begin where its tubes end.
    // If no shape fits, RemoveSplit takes it away again and the stretch remains track. A fork
    // passes -1 for the lane it does not lay.
    LaneChains chains = works.PlaceSplit(split, entry, 1, {{{isFork ? -1 : 0, colours[1]}, {2, colours[2]}}});
    const std::optional<DownhillBraidStrands> strands = BuildIntertwinedStrands(stretch, chains, isFork);
    if (!strands) {
        works.RemoveSplit(entry, chains);
        return false;
    }
    // Describe runs before the section is added, so its rolls use the same section number as those
    // for the shape, and the last section it sees is the previous one.
    race.sections.push_back(Describe(stretch, kind));
    PlaceLanes(stretch, *strands, race.sections.back().BoostSlot, chains);
    const std::array<int, 3>& ends = strands->EndSlots;
    // EndSlots goes by slot and the merge by chain, hence the swap: chain 0 is the centre lane,
    // slot 1.
    const TrackNode last =
        works.PlaceMerge(merge, race.pieces[stretch.Last].node, chains, {ends[1], ends[0], ends[2]}, colours);
    // PlaceLanes has already taken off the track pieces that were replaced, so the sum is the net
    // gain. Pieces of 100 in all, replaced by a chain of 130, add 30.
    for (const LaneWorks::Tube& tube : chains[0]) race.extraLength += tube->Length();

    works.RegisterSection(entry, chains, last);
    const std::span<const LaneLine> lanes = PlacedLanes(*strands, isFork);
    race.sectionLanes.emplace_back(lanes.begin(), lanes.end());
    // Sections built later are tested against these lanes too.
    IntertwinedClearance::AddLanes(race.earlierTrack, lanes);
    works.skipReason.clear();
    return true;
}

// A cascade that finds no room is tried again without its crossing.
std::optional<DownhillBraidStrands> IntertwinedBraids::BuildIntertwinedStrands(const IntertwinedStretch& stretch,
                                                                               const LaneChains& split, bool isFork) {
    const IntertwinedLanesRemoteConfig& config = IntertwinedSettings();
    const Vector3 centre = split[0][0]->GetLastPointPosition(), right = split[2][0]->GetLastPointPosition();
    // A fork has no left tube to read an exit from, so the right exit is mirrored through the
    // centre: 6 to the right gives 6 to the left.
    DownhillBraidGeometry::Request request{
        .exits = {isFork ? centre * 2 - right : split[1][0]->GetLastPointPosition(), centre, right},
        .mirrored = Roll(IntertwinedMirrorSalt) < 0.5f,
        .targetSlope = config.LaneTargetSlope,
        .maxGradeDegrees = config.MaxLaneGradeDeg,
        .isLaid = {!isFork, true, true}};
    std::vector<LaneLine> lines;
    // The entry piece is left out, as it stays track, and the last piece is included. The lines
    // and the fall flags must keep the same order.
    for (int piece = stretch.Entry + 1; piece <= stretch.Last; ++piece) {
        lines.push_back(race.pieces[piece].line);
        request.fallPieces.push_back(race.pieces[piece].isFall);
    }
    request.pieces = lines;

    const bool wantsCascade = !isFork && config.MultiCrossingsEnabled &&
                              stretch.GentlePlan >= IntertwinedCascadeMinGentle && Roll(IntertwinedCascadeSalt) < 0.5f;
    for (const DownhillBraidPattern pattern : {DownhillBraidPattern::Cascade, DownhillBraidPattern::Stagger}) {
        if (pattern == DownhillBraidPattern::Cascade && !wantsCascade) continue;
        request.pattern = pattern;
        std::optional<DownhillBraidStrands> strands = DownhillBraidGeometry::Build(request);
        // This text stands if no strands come back; a clearance test that fails replaces it with
        // the place where it failed.
        std::string failure = "lanes too steep or too crooked";
        if (strands && IntertwinedClearance::LanesClear(PlacedLanes(*strands, isFork), failure) &&
            IntertwinedClearance::TrackClear(PlacedLanes(*strands, isFork), race.earlierTrack, failure))
            return strands;
        Log::Debug("[Intertwined] pieces {0} to {1}: {2}", stretch.Entry + 1, stretch.Last, failure);
    }
    return std::nullopt;
}

IntertwinedSection IntertwinedBraids::Describe(const IntertwinedStretch& stretch, IntertwinedSectionKind kind) const {
    IntertwinedSection section{.Kind = kind, .HasFall = stretch.HasFall, .IsInterchange = stretch.FromInterchange};
    // Forks get a side slot and no perks. Braids are told the boost slot of the section before, or
    // NoSlot for the first.
    if (kind == IntertwinedSectionKind::Fork) section.SideSlot = BraidCatalog::RightSlot;
    else if (IntertwinedSettings().PerksEnabled)
        section.AssignPerks(race.sections.empty() ? IntertwinedSection::NoSlot : race.sections.back().BoostSlot,
                            Roll(IntertwinedBoostSalt), Roll(IntertwinedHazardSalt));
    return section;
}

void IntertwinedBraids::PlaceLanes(const IntertwinedStretch& stretch, const DownhillBraidStrands& strands,
                                   int boostSlot, LaneChains& chains) {
    for (int chain = 0; chain < BraidRouter::ChainCount; ++chain) {
        if (chains[chain].empty()) continue;
        const int slot = BraidRouter::SlotOfChain(chain);
        const LaneLine& lane = strands.Lanes[slot];
        // The lane leaves in the direction of the split tube already placed and arrives in the one
        // the strands ask for, so its tubes meet both junctions without a kink.
        const LaneLine tangents =
            DownhillShortcutGeometry::Tangents(lane, chains[chain][0]->GetLastPointDirection(), strands.EndDirection);
        for (int k = 0; k < strands.PieceCount(); ++k) {
            // Strand k takes the place of the k-th piece after the entry, and hangs on the tube
            // last added to its chain.
            Piece& piece = race.pieces[stretch.Entry + 1 + k];
            const LaneWorks::Tube strand = works.CreateStrand(
                {lane, tangents, strands.PieceStarts[k], strands.PieceStarts[k + 1]}, chains[chain].back());
            strand->SetBraidPiece(nullptr, slot);
            // A fall has its own boost and takes precedence over the perk, even in the boost slot.
            // It gets no obstacles either.
            if (piece.isFall) strand->SetDownhillBoost();
            else if (slot == boostSlot) strand->SetBraidBoost();
            strand->ObstaclesAvailable = IntertwinedSettings().ObstaclesOnLanes && !piece.isFall;
            chains[chain].push_back(strand);
            if (chain != BraidRouter::MainChain) {
                works.AddSideTube(strand, (*race.colours)[chain]);
                continue;
            }
            // The old tube's length is read before Replace puts the strand in its place.
            race.extraLength -= (*piece.node)->Length();
            works.Replace(piece.node, strand);
            // The emptied line keeps this piece out of the grid of earlier track, where the lanes
            // stand for it.
            piece.line.clear();
        }
    }
}

// The books.

void IntertwinedBraids::FinishIntertwinedTrack() {
    if (!race.picker) return;
    // The scene grows by the whole net length, not by the share that IntertwinedExtraLength gives.
    works.track.AddSceneLength(race.extraLength);
    if (race.sections.empty() && works.skipReason.empty()) works.skipReason = BraidSkipNoRoom;
    race.misses = CountIntertwinedLaterTrackMisses();
    Log::Info(
        "[Intertwined] seed {0}: {1} sections ({2} with falls, {3} forks), {4} stretches kept as track, {5} near later "
        "track, {6:F0} added to the race, {7:F1} ms building them",
        RaceManager::Instance()->CurrentLevelSeed, race.sections.size(), IntertwinedWaterfallSections(),
        IntertwinedForks(), race.stretchesKept, race.misses, race.extraLength, race.buildMs);
}

// Counts sections that track laid after them passes too closely, which could not be tested when
// they were built. It reports and changes nothing.
int IntertwinedBraids::CountIntertwinedLaterTrackMisses() const {
    PointGrid later = IntertwinedClearance::NewTrackGrid();
    TrackNode node = works.LastNode();
    int misses = 0;
    std::string failure;
    // Going from the newest section to the oldest lets one grid serve them all: before each test
    // it gains the track back to that section's end, and afterwards the section's own lanes.
    // Section 0 is thus tested against everything laid after it.
    for (size_t i = race.sections.size(); i-- > 0;) {
        for (; node != *works.sections[i]->LastMainNode; --node)
            IntertwinedClearance::AddLine(later, LaneMeasures::SampleCentreLine(**node));
        misses += !IntertwinedClearance::TrackClear(race.sectionLanes[i], later, failure);
        IntertwinedClearance::AddLanes(later, race.sectionLanes[i]);
    }
    return misses;
}

const IntertwinedSection* IntertwinedBraids::TryGetIntertwinedSection(const BraidSection& section) const {
    // Sections beyond those in the list give null, so callers must check.
    return section.Index < int(race.sections.size()) ? &race.sections[section.Index] : nullptr;
}

int IntertwinedBraids::IntertwinedWaterfallSections() const {
    return int(std::ranges::count(race.sections, true, &IntertwinedSection::HasFall));
}

int IntertwinedBraids::IntertwinedForks() const {
    return int(std::ranges::count(race.sections, IntertwinedSectionKind::Fork, &IntertwinedSection::Kind));
}

}  // namespace flumeway
