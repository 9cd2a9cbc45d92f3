#include "game/meta/cups/showcase/CrowdView.h"

#include "engine/picture/Camera.h"

namespace flumeway {

using namespace engine;

CrowdView::CrowdView(const Camera& camera, float covered) : direction(camera.Owner().Rotation()) {
    const float height = Tan(camera.fieldOfView * 0.5f * DegreesToRadians), width = height * camera.Aspect();
    across = {width, width};
    up = {height * (1 - 2 * covered), height};
}

void CrowdView::Axis::Add(float offset, float depth) {
    least = Max(least, offset - above * depth);
    most = Min(most, offset + below * depth);
}

void CrowdView::Add(Vector3 point) {
    const Vector3 seen = direction.Inverse() * point;
    across.Add(seen.x, seen.z);
    up.Add(seen.y, seen.z);
}

Vector3 CrowdView::Place() const {
    const float depth = Min(across.Nearest(), up.Nearest());
    return direction * Vector3(across.Middle(depth), up.Middle(depth), depth);
}

}  // namespace flumeway
