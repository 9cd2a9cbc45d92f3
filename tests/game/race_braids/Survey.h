// Measures the lanes of a whole track from outside, as a rider would meet them.
#pragma once

#include "engine/picture/Renderer.h"
#include "game/race/braids/BraidSection.h"
#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/LaneWorks.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <gmock/gmock.h>

#include <cstdlib>

namespace flumeway {

inline int SeedsOfLanes(int usually) {
    const char* const wanted = std::getenv("FLUME_SEEDS");
    return wanted ? std::atoi(wanted) : usually;
}

struct Survey {
    using Tube = engine::Ref<TubeSceneController>;

    float gap = 0, kink = 0;           // the worst joint, in metres and degrees
    float seam = 0;                    // in the pattern of walls and water, metres
    float climb = -1, fall = 0;        // the steepest places of side lanes, in degrees
    float nearest = engine::Infinity;  // of a side lane to any other slide, away from the junctions
    std::string worst;                 // where the gap is

    explicit Survey(SceneManager& track) {
        Tube before;
        for (const Tube& tube : track.Tubes()) Joint(std::exchange(before, tube), tube);
        for (const auto& section : track.Braids().BraidSections())
            for (int chain = 1; chain < 3; ++chain)
                Lane(section->EntryTube, section->PiecesOf(chain), section->ExitTubeOf(chain), track);
        for (int i = 1; i < track.LaneCount(); ++i)
            Lane(nullptr, {track.GetLaneSequence(i)->begin(), track.GetLaneSequence(i)->end()}, nullptr, track);
    }

    void ExpectSound() const {
        EXPECT_LT(gap, 0.001f) << worst;
        EXPECT_LT(kink, 3);
        EXPECT_LT(seam, 0.1f);
        EXPECT_LT(climb, 25);
        EXPECT_LT(fall, 80);
        EXPECT_GT(nearest, 5);
    }

private:
    void Joint(Tube before, Tube after) {
        if (!before || !after || before->isCutTube) return;
        const float apart = Distance(before->GetLastPointPosition(), after->GetFirstPointPosition());
        if (apart > gap) worst = before->Owner().Name() + " to " + after->Owner().Name();
        gap = engine::Max(gap, apart);
        kink = engine::Max(kink, Angle(before->GetLastPointDirection(), after->GetFirstPointDirection()));
        seam = engine::Max(seam, engine::Abs(PatternAt(*before, true) - PatternAt(*after, false)));
    }

    static float PatternAt(const TubeSceneController& tube, bool exit) {
        const engine::Vector4 along = tube.GetMeshRenderer()->Properties().GetVector("_Along");
        return along.x + (exit == tube.IsBackward() ? 0 : tube.Length()) * along.y;
    }

    void Lane(Tube before, const LaneChain& pieces, Tube after, SceneManager& track) {
        if (pieces.empty()) return;
        for (const Tube& tube : pieces) Joint(std::exchange(before, tube), tube);
        Joint(before, after);

        LaneLine lane, others;
        for (size_t i = 1; i + (after ? 1 : 0) < pieces.size(); ++i)  // a racing lane ends in no junction
            std::ranges::copy(LaneMeasures::SampleCentreLine(*pieces[i]), back_inserter(lane));
        for (const Tube& tube : track.AllSlides())
            if (std::ranges::find(pieces, tube) == pieces.end())
                std::ranges::copy(LaneMeasures::SampleCentreLine(*tube), back_inserter(others));
        for (size_t i = 1; i < lane.size(); ++i) {
            if (Distance(lane[i], lane[i - 1]) < 0.1f) continue;
            const float degrees = 90 - Angle(lane[i] - lane[i - 1], engine::Vector3::Up());
            climb = engine::Max(climb, degrees);
            fall = engine::Max(fall, -degrees);
        }
        if (!lane.empty()) nearest = engine::Min(nearest, LaneLines::ClosestApproach(lane, others, 25));
    }
};

}  // namespace flumeway
