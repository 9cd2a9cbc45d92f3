// Builds the current race's downhill design into its track. The generator lays plain tubes; this counts them, and
// whenever the last piece of a part of the design lies there, that part is built.
#pragma once

#include "game/race/braids/downhill/DownhillShortcuts.h"

namespace flumeway {

class DownhillBraids {
public:
    explicit DownhillBraids(LaneWorks& works) : works(works) {}

    bool PlanDownhillBraids();  // whether the race took a design
    bool IsDownhillBraidRace() const { return race.has_value(); }
    void ApplyDownhillJump(TubeSceneController& tube);  // a middle tube, before it is joined
    void TryBuildDownhillBraid();                       // after that
    void FinishDownhillTrack();
    void ReportDownhillBraids() const;
    int PartsMissed() const;  // with those that the track was too short for
    void Reset();

private:
    struct Race {
        Race(LaneWorks& works, const DownhillBraidDesign& design) : track(works, design) {}

        DownhillTrack track;
        size_t sectionCursor = 0;
        size_t sideShortcutCursor = 0;
        bool isJumpLaunched = false;  // from the piece before
        // What waits for its rejoin.
        std::optional<TunnelShortcut> tunnelShortcut;
        std::optional<SideShortcut> sideShortcut;
        std::optional<DistinctLanes> distinctLanes;
        DownhillShortcutLayout layout;
    };

    void TryBuildDownhillSideShortcut();
    void TryBuildDistinctLanes(const DownhillBraidSectionSpec& spec);
    bool WaitForLongerStretch(const DownhillBraidSectionSpec& spec) const;
    bool BuildDownhillSection(const DownhillBraidSectionSpec& spec);

    LaneWorks& works;
    std::optional<Race> race;
    const DownhillBraidDesign* _downhillMismatchDesign = nullptr;  // not built: the level has another seed
};

}  // namespace flumeway
