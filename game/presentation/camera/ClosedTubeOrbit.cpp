#include "game/presentation/camera/ClosedTubeOrbit.h"

namespace flumeway {

using namespace engine;

float ClosedTubeOrbit::RiderAngle(Vector3 riderOffset, Vector3 axis, float fallbackDeg) {
    const bool hasAxis = axis.LengthSquared() >= std::numeric_limits<float>::min();
    const Vector3 down = hasAxis ? ProjectOnPlane(Vector3::Down(), axis) : Vector3::Down();
    const Vector3 offset = hasAxis ? ProjectOnPlane(riderOffset, axis) : riderOffset;
    if (down.LengthSquared() < MinPlaneSqrMagnitude || offset.LengthSquared() < MinPlaneSqrMagnitude)
        return fallbackDeg;
    return SignedAngle(down, offset, axis);
}

Vector3 ClosedTubeOrbit::OrbitAround(Vector3 position, Vector3 center, Vector3 axis, float angleDeg) {
    return center + Quaternion::AngleAxis(angleDeg, axis) * (position - center);
}

}  // namespace flumeway
