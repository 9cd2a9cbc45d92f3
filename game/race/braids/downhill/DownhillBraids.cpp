/*
 * Carries one design through the laying of a track. PlanDownhillBraids takes it; then, for a
 * middle tube, ApplyDownhillJump makes its cut before it is joined and TryBuildDownhillBraid looks
 * afterwards at what begins or ends there; FinishDownhillTrack corrects the length once the track
 * is complete. All progress lives in `race`, without which these steps do nothing. The cursors
 * only move forward, so a part that failed is counted as missed and the track goes on without it.
 */
#include "game/race/braids/downhill/DownhillBraids.h"

#include "engine/core/Log.h"
#include "game/race/braids/custom/CustomBraids.h"
#include "game/race/braids/downhill/DownhillBraidRaces.h"
#include "game/race/flow/mechanics/TubeMechanics.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int DownhillMaxExtraPieces = 3;  // by which a section that is too short may grow

}  // namespace

// Must come before the next plan: a design left in either field would be reported for a race that
// it does not belong to.
void DownhillBraids::Reset() {
    race.reset();
    _downhillMismatchDesign = nullptr;
}

bool DownhillBraids::PlanDownhillBraids() {
    const DownhillBraidDesign* const design = DownhillBraidRaces::FindCurrent();
    if (!design || works.track.Content().UseCustomLevel()) return false;
    // The piece numbers fit only the track of the design's own seed. On any other level the design
    // is merely remembered, so that the report can name it.
    if (RaceManager::Instance()->CurrentLevelSeed == design->Seed) race.emplace(works, *design);
    else _downhillMismatchDesign = design;
    return race.has_value();
}

void DownhillBraids::ApplyDownhillJump(TubeSceneController& tube) {
    const Ref<LevelMechanicsManager> mechanics = LevelMechanicsManager::Registered();
    if (!race || !mechanics) return;
    DownhillTrack& track = race->track;
    const int piece = int(track.pieces.empty() ? works.track.Tubes().size() - 1 : track.pieces.size());
    // The flag is taken and cleared at once, so a landing is cut only right after a launch that
    // was really cut. A launch that is refused below costs one miss, and its landing stays an
    // ordinary tube.
    const bool isLanding = std::exchange(race->isJumpLaunched, false), isLaunch = track.design.IsJumpLaunch(piece);
    if (!isLaunch && !isLanding) return;
    const Ref<CutTubeLevelMechanic> cut = mechanics->GetMechanic<CutTubeLevelMechanic>(LevelMechanicType::CutTube);
    if (!cut || tube.GetTubeType() != TubeType::Normal || tube.isDownwardTubeType || tube.isCutTube ||
        tube.isCutTubeEnd) {
        ++track.misses;
        return;
    }
    if (isLaunch) cut->CreateIntroCut(tube);
    else cut->CreateOutroCut(tube);
    race->isJumpLaunched = isLaunch;
    tube.ObstaclesAvailable = false;
}

void DownhillBraids::TryBuildDownhillBraid() {
    if (!race) return;
    DownhillTrack& track = race->track;
    track.RecordDownhillSeedNode();
    if (track.design.Layout == DownhillBraidLayout::Shortcuts) return race->layout.TryBuildDownhillShortcuts(track);

    const int piece = track.NewestPiece();
    if (race->tunnelShortcut && race->tunnelShortcut->RejoinPiece() == piece)
        std::exchange(race->tunnelShortcut, {})->BuildTunnelShortcutLane(track);
    // The waiting lanes are taken out of `race` before they are built. This also frees the place
    // for a Distinct section whose split is due at this same piece, further down.
    if (race->distinctLanes && race->distinctLanes->RejoinPiece() == piece)
        std::exchange(race->distinctLanes, {})->BuildDistinctSideLanes(track);
    TryBuildDownhillSideShortcut();

    if (race->sectionCursor >= track.design.Sections.size()) return;
    const DownhillBraidSectionSpec& spec = track.design.Sections[race->sectionCursor];
    if (spec.Pattern == DownhillBraidPattern::Distinct) return TryBuildDistinctLanes(spec);
    if (piece < spec.LastPiece || WaitForLongerStretch(spec)) return;
    // Moves on before the attempt, so a section that fails is counted in misses alone and not also
    // as one never reached.
    ++race->sectionCursor;
    if (!BuildDownhillSection(spec)) ++track.misses;
}

void DownhillBraids::TryBuildDownhillSideShortcut() {
    DownhillTrack& track = race->track;
    // The rejoin goes first, so that one side shortcut can end and the next fork at the same
    // piece.
    if (race->sideShortcut && race->sideShortcut->RejoinPiece() == track.NewestPiece())
        std::exchange(race->sideShortcut, {})->BuildSideShortcut(track);
    const std::vector<DownhillSideShortcutSpec>& specs = track.design.SideShortcuts;
    if (!race->sideShortcut && race->sideShortcutCursor < specs.size() &&
        specs[race->sideShortcutCursor].ForkPiece == track.NewestPiece())
        race->sideShortcut = SideShortcut::PlaceSideFork(track, specs[race->sideShortcutCursor++]);
}

void DownhillBraids::TryBuildDistinctLanes(const DownhillBraidSectionSpec& spec) {
    DownhillTrack& track = race->track;
    // The split must be placed on the piece just before the section, while the section's own
    // pieces are still to come. If it fails there, the section is given up at once. If earlier
    // distinct lanes are still waiting, nothing is placed, and the miss is counted at the last
    // piece.
    if (!race->distinctLanes && track.NewestPiece() + 1 == spec.FirstPiece) {
        race->distinctLanes = DistinctLanes::PlaceDistinctSplit(track, spec);
        if (race->distinctLanes) return;
    } else if (track.NewestPiece() < spec.LastPiece) {
        return;
    }
    ++race->sectionCursor;
    if (race->distinctLanes && race->distinctLanes->IsOf(spec)) race->distinctLanes->BuildDistinctTrack(track);
    else ++track.misses;
}

bool DownhillBraids::WaitForLongerStretch(const DownhillBraidSectionSpec& spec) const {
    const DownhillTrack& track = race->track;
    const int piece = track.NewestPiece();
    const size_t next = race->sectionCursor + 1;
    // Growth stops early enough for the next section. If that one starts at piece 14, this one is
    // built at piece 12 at the latest, so the cursor already points to the next at piece 13, where
    // a Distinct split has to be placed.
    if (piece >= spec.LastPiece + DownhillMaxExtraPieces ||
        (next < track.design.Sections.size() && piece + 1 >= track.design.Sections[next].FirstPiece - 1))
        return false;
    return LaneLines::PlanLength(track.CentreLines(spec.FirstPiece, piece)) < DownhillBraidGeometry::MinPlanLength;
}

bool DownhillBraids::BuildDownhillSection(const DownhillBraidSectionSpec& spec) {
    DownhillTrack& track = race->track;
    // Assigns and tests in one step: the result is kept to wait for its rejoin piece, and an empty
    // one means failure.
    if (spec.HasShortcut()) return bool(race->tunnelShortcut = TunnelShortcut::BuildForkBraid(track, spec));
    const std::optional<DownhillTrack::Braid> braid =
        track.TryPlaceDownhillBraid(spec, track.CentreLines(spec.FirstPiece, track.NewestPiece()), true);
    if (braid) track.RegisterDownhillSection(braid->entry, braid->chains, braid->merge);
    return braid.has_value();
}

// While the track grew only its plain pieces counted towards its length, so that a design finds the pieces it names.
void DownhillBraids::FinishDownhillTrack() {
    if (!race) return;
    // Lanes whose rejoin piece never came would leave an open split, so it is turned back into
    // plain track.
    if (race->distinctLanes) std::exchange(race->distinctLanes, {})->FallBackDistinctLanes(race->track);
    float length = 0;
    for (const LaneWorks::Tube& tube : works.track.Tubes()) length += tube->Length();
    // Adds just the difference, as the plain pieces are counted already: with 900 counted and
    // tubes of 1250 in all, 350 is added.
    works.track.AddSceneLength(length - works.track.SpawnedSceneLength());
}

int DownhillBraids::PartsMissed() const {
    // Sections that the cursor has not passed count as missed too: with three sections, the cursor
    // at 2 and one miss, the result is 2.
    return race ? race->track.misses + int(race->track.design.Sections.size() - race->sectionCursor) : 0;
}

void DownhillBraids::ReportDownhillBraids() const {
    const DownhillBraidDesign* const design = race ? &race->track.design : _downhillMismatchDesign;
    if (!design) return;
    const uint32_t played = RaceManager::Instance()->CurrentLevelSeed;
    const int built = race ? int(works.sections.size()) : 0;
    AnalyticsController::TrackDownhillBraidsBuilt(design->Race, design->Seed, played, built, PartsMissed());
    const std::string report =
        Format("[DownhillBraids] Race {0} (seed {1}, played {2}): {3} braids built, {4} parts kept as track",
               design->Race, design->Seed, played, built, PartsMissed());
    // A design that was not built for its seed has no missed parts, yet it is still a warning,
    // because `race` is empty.
    if (race && PartsMissed() == 0) Log::Info("{0}", report);
    else Log::Warning("{0}", report);
}

}  // namespace flumeway
