/*
 * Holds the authored downhill braid designs as a table and decides which of them a race gets.
 * LevelFor turns an order and a race number into a design number, with 0 for none, and Find turns
 * that into the design, with null for 0. The table is built once and then shared, so callers hold
 * pointers into it.
 */
#include "game/race/braids/downhill/DownhillBraidDesigns.h"

#include <algorithm>

namespace flumeway {

namespace {

constexpr int DefaultSkippedLevels = 3;
// Read by race number minus one, with 0 for a race without a design. Race 3 gets level 5 here, and
// race 4 does in the second list.
constexpr std::array CuratedLevels{0, 0, 5, 8, 0, 0, 7, 0, 0, 9, 0, 0, 10, 0, 12};
constexpr std::array CuratedV2Levels{0, 0, 0, 5, 0, 0, 8, 0, 0, 7, 0, 0, 9, 0, 0, 10, 0, 0, 12};
// Both are the races that get level 5 in their list, so moving that level means changing these
// too.
constexpr int CuratedWavesRace = 3, CuratedV2WavesRace = 4;
constexpr std::array<std::string_view, 3> CuratedWavesMaterials{"SlideWaves_01", "SlideWaves_02", "SlideWaves_03"};

// Find takes a row by its position, so the numbers must run from 1 without gaps. Fields are given
// by position as well: an empty {} holds the place of a list when a later field is set.
std::vector<DownhillBraidDesign> AuthoredDesigns() {
    using enum DownhillBraidLayout;
    using enum DownhillBraidPattern;
    using Section = DownhillBraidSectionSpec;
    using Tunnels = DownhillTunnelPlan;
    constexpr bool Plain = false, Mirrored = true, Open = false, Closed = true;
    constexpr float Steepest = Section::Steepest, RunIn = 80;
    constexpr int NoShortcut = Section::NoShortcut;
    // Shared by several rows: the first by designs 2, 6, 7 and 12, the second by 4, 8 and 13. A
    // change here reaches them together.
    const Section lastStagger{23, 24, Stagger, Mirrored, 0.3f}, lastCascade{29, 31, Cascade, Mirrored, 0.3f};

    // clang-format off
    return {
        {1, 1, 633, Braids, {{5, 10, Stagger, Plain, 0, {}, NoShortcut, RunIn}, {23, 24, Stagger, Plain, 0.3f}}},
        {2, 2, 684, Braids, {{7, 11, Cascade, Plain, 0, {}, NoShortcut, RunIn}, lastStagger}},
        {3, 3, 677, Braids, {{7, 11, Stagger, Plain, Steepest, Tunnels::OpenCloseHold(), NoShortcut, RunIn},
                             {20, 25, Cascade, Mirrored, 0.45f}, {35, 36, Stagger, Plain, 0.3f}}},
        {4, 4, 85, Braids, {{24, 25, Stagger, Plain, 0.3f}, lastCascade}},
        {5, 4, 85, Shortcuts},
        {6, 1, 633, Braids, {{1, 9, Stagger, Plain, Steepest, Tunnels::Alternating()}, lastStagger}},
        {7, 1, 633, Braids, {{1, 9, Stagger, Plain, Steepest, Tunnels::Alternating(), 17}, lastStagger}},
        {8, 4, 85, Braids, {{24, 25, Stagger, Plain, 0.3f, Tunnels::StaggeredExits()}, lastCascade}, {{11, 19, Open}}},
        {9, 2, 958, Braids, {{6, 10, Stagger, Mirrored, Steepest, Tunnels::Alternating(), NoShortcut, RunIn}},
                            {{16, 23, Closed}, {24, 32, Open}}, {12, 40}},
        {10, 3, 887, Braids, {{2, 7, Stagger, Plain, Steepest, Tunnels::OpenCloseHold(), 22},
                              {29, 31, Cascade, Plain, 0.3f}}, {}, {13, 41}},
        {11, 4, 85, Shortcuts, {}, {}, {}, RunIn},
        {12, 1, 633, Braids, {{2, 9, Distinct, Plain, Steepest, Tunnels::Frequent(), 20}, lastStagger}, {}, {2}},
        {13, 4, 85, Braids, {{24, 25, Stagger, Plain, 0.3f, Tunnels::StaggeredExits(), NoShortcut, RunIn}, lastCascade},
                            {{11, 19, Open, RunIn}}},
        {14, 3, 677, Braids, {{12, 23, Distinct, Plain, Steepest, Tunnels::Frequent(), 33},
                              {35, 37, Cascade, Mirrored, 0.3f}}, {}, {12}},
    };
    // clang-format on
}

}  // namespace

bool DownhillBraidDesign::IsJumpLaunch(int piece) const {
    return std::find(JumpPieces.begin(), JumpPieces.end(), piece) != JumpPieces.end();
}

// The layout alone is enough: designs 5 and 11 list no sections and still count.
bool DownhillBraidDesign::HasShortcut() const {
    return Layout == DownhillBraidLayout::Shortcuts ||
           std::any_of(Sections.begin(), Sections.end(), [](const auto& section) { return section.HasShortcut(); });
}

const DownhillBraidDesign* DownhillBraidDesigns::Find(int number) {
    // Built at the first call and not changed after, so the returned pointers stay valid until the
    // program ends.
    static const std::vector<DownhillBraidDesign> Designs = AuthoredDesigns();
    return number >= 1 && number <= int(Designs.size()) ? &Designs[number - 1] : nullptr;
}

int DownhillBraidLevelOrder::LevelFor(int order, int raceNumber) {
    // Has to come before the lists are read, as race 0 would index before their start.
    if (raceNumber < 1) return 0;
    const auto listed = [&](std::span<const int> levels) {
        // Races past the end of a list get no design.
        return raceNumber <= int(levels.size()) ? levels[raceNumber - 1] : 0;
    };
    // An order that is none of the three named ones takes the last branch, where race 1 gets level
    // 4.
    const int level = order == EveryLevel  ? raceNumber
                      : order == Curated   ? listed(CuratedLevels)
                      : order == CuratedV2 ? listed(CuratedV2Levels)
                                           : raceNumber + DefaultSkippedLevels;
    // Keeps numbers beyond the last design, which the two computed orders can reach, from being
    // given out.
    return level <= DownhillBraidDesigns::Count ? level : 0;
}

// An empty span means that no materials are set for the race. The other one views a constant
// array, so it may be kept.
std::span<const std::string_view> DownhillBraidLevelOrder::LaneMaterialsFor(int order, int raceNumber) {
    if ((order == Curated && raceNumber == CuratedWavesRace) ||
        (order == CuratedV2 && raceNumber == CuratedV2WavesRace))
        return CuratedWavesMaterials;
    return {};
}

}  // namespace flumeway
