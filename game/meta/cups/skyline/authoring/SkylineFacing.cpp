/*
 * Scores how much a piece's blind side looks at the track points around it, and picks the quarter
 * turn with the lowest score. BestYaw runs Exposure for each turn, while FacesNearestTrack looks
 * at the nearest point alone. Both get the blind side's level direction from BlindNormal, and
 * nothing is kept between calls.
 */
#include "game/meta/cups/skyline/authoring/SkylineFacing.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float SamePlace = 0.001f;  // metres: there is no direction to what is nearer
}

Vector2 SkylineFacing::BlindNormal(float yaw, Vector3 blindSide) {
    return (Quaternion::Euler(0, yaw, 0) * blindSide).XZ().Normalized();
}

float SkylineFacing::Exposure(Vector3 position, float yaw, Vector3 blindSide, Tracks tracks) {
    const Vector2 normal = BlindNormal(yaw, blindSide);
    float sum = 0;
    for (const SkylinePolyline& track : tracks)
        for (const Vector3 point : track) {
            const Vector2 way = (point - position).XZ();
            const float distance = way.Length();
            // A point 60 m straight in front of the blind side adds 1/60, one at 10 m adds 1/30,
            // and one behind it adds nothing.
            if (distance >= SamePlace && distance <= ViewRadius)
                sum += Max(Dot(normal, way / distance), 0.0f) / Max(distance, MinWeightDistance);
        }
    return sum;
}

float SkylineFacing::BestYaw(Vector3 position, float yaw, Vector3 blindSide, Tracks tracks) {
    float best = yaw, least = Infinity;
    for (int turn = 0; turn < Turns; ++turn) {
        const float candidate = yaw + QuarterTurn * float(turn),
                    exposure = Exposure(position, candidate, blindSide, tracks);
        // A later turn must win by more than 1e-5, so a tie keeps the earlier one, and with no
        // track in view the given yaw stays.
        if (exposure >= least - 1e-5f) continue;
        best = candidate;
        least = exposure;
    }
    return best;
}

bool SkylineFacing::FacesNearestTrack(Vector3 position, float yaw, Vector3 blindSide, Tracks tracks) {
    Vector2 nearest;
    float least = Infinity;
    for (const SkylinePolyline& track : tracks)
        for (const Vector3 point : track) {
            const Vector2 way = (point - position).XZ();
            if (way.Length() <= SamePlace || way.Length() >= least) continue;
            nearest = way;
            least = way.Length();
        }
    // Where no point was found, least is infinite and the first test stops before the division.
    return least <= ViewRadius && Dot(nearest / least, BlindNormal(yaw, blindSide)) > FacingCosine;
}

}  // namespace flumeway
