// The authored downhill races. Each is the track of an early race, grown from a fixed seed, of
// which stretches become lanes, tunnels, shortcuts and jumps. Pieces are the tubes of that
// track, counted from 0 at the start tube; so a design fits only as long as the tubes, their
// order and the level mechanics stay as they are. A test holds them to that.
#pragma once

#include "game/race/braids/geometry/DownhillBraidGeometry.h"
#include "game/race/braids/geometry/DownhillTunnels.h"

#include <string_view>

namespace flumeway {

enum class DownhillBraidLayout {
    Braids = 0,
    Shortcuts = 1,  // no sections, but the one arrangement of DownhillShortcutLayout
};

struct DownhillBraidSectionSpec {
    static constexpr float Steepest = -1;
    static constexpr int NoShortcut = -1;

    int FirstPiece = 0;
    int LastPiece = 0;
    DownhillBraidPattern Pattern = DownhillBraidPattern::Stagger;
    bool Mirrored = false;
    float TargetSlope = 0;
    std::optional<DownhillTunnelPlan> TunnelPlan;
    int ShortcutRejoinPiece = NoShortcut;  // where its third lane comes back, long after the others
    float RunIn = 0;                       // straight, before the split

    bool HasShortcut() const { return ShortcutRejoinPiece != NoShortcut; }
};

struct DownhillSideShortcutSpec {  // a single lane on the right, from after one piece to after another
    int ForkPiece = 0;
    int RejoinPiece = 0;
    bool Tunnel = false;
    float RunIn = 0;
};

struct DownhillBraidDesign {
    int Race = 0;        // its own number, from 1
    int SourceRace = 0;  // whose track it is built on
    uint32_t Seed = 0;
    DownhillBraidLayout Layout = DownhillBraidLayout::Braids;
    std::vector<DownhillBraidSectionSpec> Sections;  // in riding order, as the next
    std::vector<DownhillSideShortcutSpec> SideShortcuts;
    std::vector<int> JumpPieces;  // riders take off from these, and land on the next
    float LayoutRunIn = 0;

    bool IsJumpLaunch(int piece) const;
    bool IsJumpLanding(int piece) const { return IsJumpLaunch(piece - 1); }
    bool HasShortcut() const;  // a lane that needs a colour of its own
};

struct DownhillBraidDesigns {
    static constexpr int Count = 14;
    static const DownhillBraidDesign* Find(int number);  // null where there is none
};

// Which design the race of a number gets.
struct DownhillBraidLevelOrder {
    static constexpr int EveryLevel = -1;
    static constexpr int Default = 0;
    static constexpr int Curated = 1;
    static constexpr int CuratedV2 = 2;

    static int LevelFor(int order, int raceNumber);  // 0: none
    // The names of the colours that its lanes must have; empty: any.
    static std::span<const std::string_view> LaneMaterialsFor(int order, int raceNumber);
};

}  // namespace flumeway
