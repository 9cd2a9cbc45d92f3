/*
 * Free fall under a constant pull, without drag, solved for time and for place.
 */
#include "game/presentation/camera/DiveArc.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float Pull = 10;  // metres per second, each second
}

float DiveArc::SecondsTo(float height) const {
    const float drop = place.y - height;
    // The later root: from rest, 5 metres take Sqrt(100) / 10 = 1 second.
    return drop > 0 ? (speed.y + Sqrt(speed.y * speed.y + 2 * Pull * drop)) / Pull : 0;
}

Vector3 DiveArc::After(float seconds) const {
    return place + speed * seconds + Vector3::Down() * (0.5f * Pull * seconds * seconds);
}

}  // namespace flumeway
