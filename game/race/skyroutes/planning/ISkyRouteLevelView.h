// All that the planner of flight routes knows of a level: copies, taken before it starts, that never change.
#pragma once

#include "game/race/skyroutes/planning/SkyLane.h"

namespace flumeway {

class ISkyRouteLevelView {
public:
    virtual ~ISkyRouteLevelView() = default;
    virtual int LaneCount() const = 0;
    virtual int PadCount() const = 0;
    virtual int KeepOutCount() const = 0;
    virtual int CupIndex() const = 0;  // of the current cup, from 0
    virtual int CupCount() const = 0;
    virtual int CupIteration() const = 0;  // from 1: how often the cups began anew
    virtual uint32_t LevelSeed() const = 0;
    virtual const SkyLane& GetLane(int i) const = 0;
    // Of all braids, in one row: no route uses them, but they are in the way.
    virtual const SkyLane& SideStrands() const = 0;
    virtual const SkyPadInfo& GetPad(int i) const = 0;
    virtual engine::Vector3 GetKeepOut(int i) const = 0;                     // a place that other pickups need
    virtual bool TryGetPoolBounds(engine::Bounds& bounds) const = 0;         // in which to look for flights into it
    virtual bool TryGetPoolLandingBounds(engine::Bounds& bounds) const = 0;  // of its water
};

}  // namespace flumeway
