// Flights that lead a rider to a chosen place: over a gap, to another lane, and back to the track for who is lost in
// the air.
#pragma once

#include "game/race/riders/GuidedFlight.h"
#include "game/race/riders/RiderDuty.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class RiderFlights : public RiderDuty {
public:
    using RiderDuty::RiderDuty;

    void StartCutTubeGuidedJump(const Tube& nextTube);
    bool TryGuidedJumpToLane(const TubeList& targetLane);
    bool TryStartAirRescueFlight(float distanceAhead, float speed, float maxSeconds, engine::Ease ease,
                                 std::function<void()> onLanded, float minRaceDistance);
    void CheckAirborneStall();  // each step of the player's
    void PoolEntered();         // a flight that was to lead there has arrived
    void CancelCutTubeGuidedJump();
    void Hold(bool isHeld) { flight.Hold(isHeld); }

    void Announce(bool isGuided) { _cutTubeGuidedJumpActive = isGuided; }  // before the take-off
    bool IsGuidedJumpActive() const { return _cutTubeGuidedJumpActive; }
    bool IsAirRescueFlightActive() const { return airRescueFlightActive; }

private:
    void StartGuidedJump(engine::Vector3 end, float duration, float arcScale, engine::Ease ease);
    void CompleteCutTubeGuidedJump(engine::Vector3 landing);
    engine::Vector3 GetCutTubeLandingPosition(const Tube& nextTube, engine::Vector3 approachPosition) const;
    engine::Vector3 ResolveBotCutTubeLandingWorldPosition(Tube cutEndTube, engine::Vector3 approachPosition) const;
    bool TryResolveLaneHopLanding(const TubeList& lane, engine::Vector3& landing) const;
    bool TryGetPoolLanding(engine::Vector3& landing) const;

    GuidedFlight flight;
    bool _cutTubeGuidedJumpActive = false, airRescueFlightActive = false, _airRescueToPool = false;
    std::function<void()> _airRescueLanded;
    engine::Vector3 _airStallAnchor;  // the player hangs here
    double _airStallSince = -1;       // below 0: nothing is watched
};

}  // namespace flumeway
