// Where a camera that keeps its direction sees a whole crowd, as large as the picture allows.
#pragma once

#include "engine/core/Maths.h"

namespace engine {
class Camera;
}

namespace flumeway {

class CrowdView {
public:
    // `covered`: the share of the picture's height that lies under something at its upper edge.
    CrowdView(const engine::Camera& camera, float covered);

    void Add(engine::Vector3 point);
    engine::Vector3 Place() const;  // after at least two points

private:
    // One direction of the picture: how far it reaches to both sides, a metre before the camera, and what the points
    // leave of the places to stand.
    struct Axis {
        float above, below;
        float least = -engine::Infinity, most = engine::Infinity;
        void Add(float offset, float depth);
        float Nearest() const { return (most - least) / (above + below); }
        float Middle(float depth) const { return (least + most + (above - below) * depth) / 2; }
    };
    engine::Quaternion direction;
    Axis across, up;
};

}  // namespace flumeway
