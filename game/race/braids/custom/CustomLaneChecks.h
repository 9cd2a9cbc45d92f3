// What is wrong with authored lanes once they are laid: jumps without landings, and lanes that run into each other or
// into the track. For whoever authors levels; a race does not ask.
#pragma once

#include "game/race/braids/BraidSection.h"
#include "game/race/braids/custom/CustomBraidLanes.h"

namespace flumeway {

class CustomLaneChecks {
public:
    explicit CustomLaneChecks(int sectionNumber) : sectionNumber(sectionNumber) {}

    std::vector<std::string> errors;
    std::vector<std::string> warnings;

    void CheckLanePieces(int slot, const LaneChain& pieces);
    // Samples and pieces by slot; `track` is the rest of the level.
    void CollectLaneCrossings(const std::array<LaneLine, 3>& samples, const LaneLine& track, const LaneChains& pieces);

    static void SampleTube(const TubeSceneController& tube, LaneLine& samples);
    static void SampleCloser(const CustomBraidCloser& closer, LaneLine& samples);

private:
    int sectionNumber;  // from 1
};

}  // namespace flumeway
