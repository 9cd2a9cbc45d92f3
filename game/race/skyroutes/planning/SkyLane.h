// The slides as the planner of flight routes sees them: each racing lane a row of samples, each bounce pad a box.
#pragma once

#include "engine/core/Maths.h"

#include <string>
#include <vector>

namespace flumeway {

struct ESkyTubeFlags {
    enum : int {
        NONE = 0,
        FIRST_SCENE = 1,
        FINISH_SCENE = 2,
        CUT_TUBE = 4,
        CUT_TUBE_END = 8,
        DOWNWARD = 16,
        CLOSED = 32,
        RAMP_LIP = 64,  // where riders leave a cut tube
    };
    static std::string Names(int flags);  // for people
};

struct SkyLaneSample {
    engine::Vector3 position, forward;  // on the slide's middle line
    float distance = 0;                 // from the lane's first sample
    int flags = 0;                      // ESkyTubeFlags
    int tubeIndex = 0;                  // in the lane
    float roofHeight = 0;               // of a closed tube, above the sample

    bool IsTunnel() const { return flags & ESkyTubeFlags::CLOSED; }
    engine::Vector3 Surface() const { return position + engine::Vector3::Up() * roofHeight; }  // that one lands on
};

struct SkyLane {
    int laneIndex = 0;
    std::vector<SkyLaneSample> samples;

    int Count() const { return int(samples.size()); }
    const SkyLaneSample& operator[](int i) const { return samples[size_t(i)]; }
    float Length() const { return samples.empty() ? 0 : samples.back().distance; }
};

struct SkyPadInfo {
    engine::Vector3 position, forward;
    float yForce = 0;  // upwards, of its bounce
    engine::Vector3 halfExtents;
    engine::Quaternion rotation{0, 0, 0, 0};  // all zero: none

    bool IsTouching(engine::Vector3 point, float margin) const;
    engine::Vector3 GetLocalOffset(engine::Vector3 point) const { return GetRotation().Inverse() * (point - position); }
    engine::Quaternion GetRotation() const {
        return rotation == engine::Quaternion{0, 0, 0, 0} ? engine::Quaternion::Identity() : rotation;
    }
    float GetHalfWidth() const { return engine::Max(halfExtents.x, halfExtents.z); }
};

}  // namespace flumeway
