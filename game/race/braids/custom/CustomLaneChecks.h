// What is wrong with authored lanes once they are laid: jumps without landings, and lanes that run into each other or
// into the track. For whoever authors levels; a race does not ask.
#pragma once

#include "game/race/braids/BraidSection.h"
#include "game/race/braids/custom/CustomBraidLanes.h"

namespace flumeway {

class CustomLaneChecks {
public:
    explicit CustomLaneChecks(int sectionNumber) : sectionNumber(sectionNumber) {}

    // Metres between lanes, and between a jump and another lane. Either is enough: sideways, or in height.
    static constexpr float LaneClearance = 12, VerticalClearance = 10.5f;
    static constexpr float JumpClearance = 16, JumpVerticalClearance = 20;

    std::vector<std::string> errors;
    std::vector<std::string> warnings;

    void CheckLanePieces(int slot, const LaneChain& pieces);
    // Samples and pieces by slot; `track` is the rest of the level.
    void CollectLaneCrossings(const std::array<LaneLine, 3>& samples, const LaneLine& track, const LaneChains& pieces);

    // Each gives the first place that lacks its room. Lanes meet at their ends, so those are no overlap.
    using Place = std::optional<engine::Vector3>;
    static Place TryFindOverlap(const LaneLine& lane, const LaneLine& other);
    static Place TryFindTrackCrossing(const LaneLine& lane, const LaneLine& track);
    static Place TryFindJumpOverLane(const TubeSceneController& takeOff, const TubeSceneController& landing,
                                     const LaneLine& other);

    static void SampleTube(const TubeSceneController& tube, LaneLine& samples);
    static void SampleCloser(const CustomBraidCloser& closer, LaneLine& samples);

private:
    int sectionNumber;  // from 1
};

}  // namespace flumeway
