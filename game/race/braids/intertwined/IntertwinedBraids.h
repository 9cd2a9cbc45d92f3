// Replaces stretches of the track, as soon as they are laid, by two or three lanes that weave round each other. Lanes
// are checked against the track before them only; those that later track comes near are counted, and stay.
#pragma once

#include "game/race/braids/LaneWorks.h"
#include "game/race/braids/geometry/DownhillBraidGeometry.h"
#include "game/race/braids/geometry/IntertwinedClearance.h"
#include "game/race/braids/intertwined/IntertwinedSection.h"
#include "game/race/braids/intertwined/IntertwinedStretchPicker.h"

namespace flumeway {

class IntertwinedBraids {
public:
    explicit IntertwinedBraids(LaneWorks& works) : works(works) {}

    // Before the first tube.
    void ResolveIntertwinedRace();
    static bool IntertwinedRaceRequested();  // its turn has come, and nothing speaks against it
    bool TryPlanIntertwinedRace();           // whether its turn has come: no other lanes are planned then
    void NoteDownhillRaceForIntertwined();
    void NoteNonIntertwinedRace();

    void TryBuildIntertwinedSection();  // after each middle tube
    float IntertwinedExtraLength() const;
    void FinishIntertwinedTrack();
    void Reset() { race = Race(); }

    const IntertwinedSection* TryGetIntertwinedSection(const BraidSection& section) const;  // null in other races
    int IntertwinedWaterfallSections() const;
    int IntertwinedForks() const;
    int IntertwinedSectionMisses() const { return race.misses; }
    IntertwinedAnalytics::PerkRides CountIntertwinedPerkRides(std::string_view choices) const {
        return IntertwinedAnalytics::CountPerkRides(race.sections, choices);
    }

private:
    struct Piece {
        TrackNode node;
        LaneLine line;  // empty once lanes have replaced it
        bool isFall = false;
    };

    std::vector<IntertwinedStretch> Feed(TrackNode node);
    bool TryPlaceIntertwinedSection(const IntertwinedStretch& stretch, IntertwinedSectionKind kind);
    std::optional<DownhillBraidStrands> BuildIntertwinedStrands(const IntertwinedStretch& stretch,
                                                                const LaneChains& split, bool isFork);
    IntertwinedSection Describe(const IntertwinedStretch& stretch, IntertwinedSectionKind kind) const;
    void PlaceLanes(const IntertwinedStretch& stretch, const DownhillBraidStrands& strands, int boostSlot,
                    LaneChains& chains);
    float Roll(uint32_t salt) const;  // for the section that comes next
    int CountIntertwinedLaterTrackMisses() const;

    LaneWorks& works;
    struct Race {
        std::optional<IntertwinedStretchPicker> picker;  // only in an intertwined race
        std::vector<Piece> pieces;
        std::vector<IntertwinedSection> sections;  // as the track's own
        std::vector<std::vector<LaneLine>> sectionLanes;
        PointGrid earlierTrack = IntertwinedClearance::NewTrackGrid();
        int piecesInGrid = 0;
        std::optional<std::array<LaneWorks::Colour, 3>> colours;  // by chain
        float extraLength = 0;                                    // that sections have added to the main track
        int stretchesKept = 0;
        int misses = 0;
        double buildMs = 0;
    } race;
};

}  // namespace flumeway
