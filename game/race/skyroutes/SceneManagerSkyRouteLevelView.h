// Copies what the planner of flight routes must know out of the finished track. Made on the main thread, read by the
// planner's.
#pragma once

#include "game/race/skyroutes/planning/ISkyRouteLevelView.h"

#include <optional>

namespace flumeway {

class FlyingRouteRules;
class SceneManager;

class SceneManagerSkyRouteLevelView final : public ISkyRouteLevelView {
public:
    // Stores neither reference, and no later call updates the fields, so a changed track needs a
    // new view.
    SceneManagerSkyRouteLevelView(SceneManager& track, const FlyingRouteRules& rules);

    int LaneCount() const override { return int(_lanes.size()); }
    int PadCount() const override { return int(_pads.size()); }
    int KeepOutCount() const override { return int(_keepOuts.size()); }
    int CupIndex() const override { return _cupIndex; }
    int CupCount() const override { return _cupCount; }
    int CupIteration() const override { return _cupIteration; }
    uint32_t LevelSeed() const override { return _levelSeed; }
    // The index is not checked: it must lie in 0 to LaneCount() - 1, and likewise for pads and
    // keep-outs. The reference points into this view and must not outlive it.
    const SkyLane& GetLane(int i) const override { return _lanes[size_t(i)]; }
    const SkyLane& SideStrands() const override { return _sideStrands; }
    const SkyPadInfo& GetPad(int i) const override { return _pads[size_t(i)]; }
    engine::Vector3 GetKeepOut(int i) const override { return _keepOuts[size_t(i)]; }
    // The landing box widened by _poolInflation. Without a pool it returns false and sets bounds
    // to a default box, so the caller's old value is lost.
    bool TryGetPoolBounds(engine::Bounds& bounds) const override;
    bool TryGetPoolLandingBounds(engine::Bounds& bounds) const override;

private:
    void BuildLanes(SceneManager& track);
    void BuildSideStrands(SceneManager& track);
    void BuildPads();
    void BuildKeepOuts(const FlyingRouteRules& rules);
    void AddKeepOutAtPercent(float percent);
    void ReadCups();

    // Never empty once constructed; a lane's index here is the number it was built with.
    std::vector<SkyLane> _lanes;
    SkyLane _sideStrands;
    std::vector<SkyPadInfo> _pads;
    std::vector<engine::Vector3> _keepOuts;
    int _cupIndex = 0, _cupCount = 0, _cupIteration = 1;
    const uint32_t _levelSeed;
    std::optional<engine::Bounds> _poolLandingBounds;
    // Its y is 0 and a negative setting counts as 0, so the box never shrinks.
    engine::Vector3 _poolInflation;
};

}  // namespace flumeway
