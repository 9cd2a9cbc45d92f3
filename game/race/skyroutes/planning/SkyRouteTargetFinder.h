// Picks places to land that a jump could reach, then flies towards them. A table of how a jump falls tells at once
// where it cannot lead, so that few flights are simulated. Of all routes between the same two tubes the best one
// stays. Each list that it gives has the best route first.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlanning.h"

#include <map>

namespace flumeway {

class SkyRouteTargetFinder {
public:
    using Routes = SkyRoutePlan::Routes;
    using Pads = std::vector<SkyPadInfo>;
    explicit SkyRouteTargetFinder(const SkyRoutePlanning& planning);

    Routes FindShortcuts(int lane);
    // Over this pad, and over others that lie ahead of it.
    Routes FindPadRoutes(int padIndex, const Pads& pads);

private:
    static constexpr float MIN_TARGET_DISTANCE = 1;  // metres
    static constexpr int MIN_LANE_SAMPLES = 8;

    using Place = SkyRoutePlanning::Place;
    using BestPerSection = std::map<uint64_t, std::shared_ptr<SkyRoute>>;
    enum class ELaunchCheck : uint8_t { UNCHECKED = 0, ALLOWED = 1, BLOCKED = 2 };
    struct TargetCandidate {
        Place place;
        engine::Vector3 surface;
        float skipped = 0;  // metres of slide
        float turn = 0;     // degrees from where the rider looks
        float order = 0;    // the lowest first: how straight the way is, or how well a bounce fits
    };
    struct PadSearch {
        const Pads& pads;
        std::vector<float> progress;  // of each pad along its lane, 0 to 1
        Place launch;
        std::vector<int> chain;  // of pads, in the order of the flight
        BestPerSection best;
    };

    // Lanes.
    float Progress(Place place) const { return planning.At(place).distance / _laneLengths[size_t(place.lane)]; }
    float GetSkippedTrack(Place launch, Place target) const;
    bool SkipsEnough(Place launch, Place target, float skipped) const;
    std::vector<Place> LaunchesOf(int lane) const;  // that are tried; none on a short lane
    bool IsLaunchAllowed(Place place);
    ELaunchCheck IsLaunchAllowedUncached(Place place) const;
    float GetKickerBonus(Place launch) const;

    // How a jump falls: heights above the launch sample at each metre of its way.
    void BuildDropTable();
    float MaxReach() const { return float(_dropTable.size() - 1); }
    float GetDropHeight(float distance) const;
    bool IsOnFallCurve(float distance, float height, float slack = 0) const;

    // Shortcuts.
    void CollectTargets(Place launch);
    std::shared_ptr<SkyRoute> TryBuildAimedRoute(Place launch, const TargetCandidate& target);
    std::shared_ptr<SkyRoute> FinishRoute(ESkyRouteKind kind, Place launch, const TargetCandidate& target,
                                          bool hasLanded);
    bool SimulateAimedFlight(Place launch, const TargetCandidate& target);
    enum class Descent { Flies, Landed, Missed };
    Descent TestDescent(const FlightArcSimulator& simulator, engine::Vector3 target);
    void KeepBestPerSection(BestPerSection& best, std::shared_ptr<SkyRoute> route) const;
    Routes TakeBest(BestPerSection& best) const;

    // Bounce pads.
    std::vector<float> BuildPadProgress(const Pads& pads) const;
    bool IsPadInJumpReach(Place launch, const SkyPadInfo& pad, float padProgress) const;
    void ExtendPadChain(PadSearch& search);
    bool SimulatePadFlight(const PadSearch& search, const TargetCandidate* target);
    std::vector<int> CollectNextPads(const PadSearch& search, int lastStep) const;
    float GetBouncedReach(int padStep, float height) const;
    void CollectPadTargets(const PadSearch& search, int padStep);
    bool TryMakePadTarget(const PadSearch& search, int padStep, Place place, TargetCandidate& target) const;
    bool TryFindNaturalLanding(int padStep, float padProgress, Place& landing) const;
    std::shared_ptr<SkyRoute> TryBuildPadRoute(const PadSearch& search, const TargetCandidate& target);

    const SkyRoutePlanning& planning;
    std::vector<float> _laneLengths;
    std::vector<Place> _landings;  // that are tried
    float _aimYawRate = 0;         // degrees per second
    std::vector<float> _dropTable;
    std::vector<std::vector<ELaunchCheck>> _launchChecks;
    std::vector<TargetCandidate> _targets;    // of the launch that is looked at
    std::vector<engine::Vector3> _arcBuffer;  // of the last flight, as the next three
    engine::Vector3 _arrivalVelocity;
    engine::Vector3 _bounceHeading;  // before the last pad
    std::vector<int> _padSteps;      // at which the pads were touched
};

}  // namespace flumeway
