/*
 * Declares the fields of the captured track and compares a live track with it, tube by tube and in
 * order, after names are stripped of what instancing adds.
 */
#include "game/meta/cups/skyline/SkylineTrackData.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylineTubeRecord, _name, _position, _rotation)
FIELDS(SkylineTrackData, _raceInCup, _seed, _tubes, _polyline, _poolWaterPosition, _deathPlaneY, _measuredAirborneReach,
       _capturedWith)

std::string SkylineTrackFingerprint::CleanTubeName(std::string objectName) {
    constexpr std::string_view Clone = "(Clone)", Blanks = " \t\n\v\f\r";
    // The search resumes at the same place because the erase pulls the rest forward:
    // "Tube(Clone)(Clone) " becomes "Tube".
    for (size_t at = objectName.find(Clone); at != std::string::npos; at = objectName.find(Clone, at))
        objectName.erase(at, Clone.size());
    // For a blank name the search gives npos, and npos + 1 is 0, so everything is erased.
    objectName.erase(objectName.find_last_not_of(Blanks) + 1);
    return objectName.erase(0, objectName.find_first_not_of(Blanks));
}

int SkylineTrackFingerprint::FindMismatch(std::span<const SkylineTubeRecord> expected,
                                          std::span<const SkylineTubeRecord> actual) {
    const size_t common = Min(expected.size(), actual.size());
    for (size_t i = 0; i < common; ++i) {
        const SkylineTubeRecord &a = expected[i], &b = actual[i];
        // A quaternion and its negative are the same rotation, hence Abs. The cutoff below keeps a
        // dot rounded above 1 out of Acos.
        const float dot = Abs(Dot(a._rotation, b._rotation));
        const float degrees = dot > 0.999999f ? 0 : 2 * Acos(dot) * RadiansToDegrees;
        if (a._name != b._name || (a._position - b._position).LengthSquared() > PositionTolerance * PositionTolerance ||
            degrees > RotationToleranceDegrees)
            return int(i);
    }
    // With 12 tubes against 10 and the first 10 alike, the result is 10.
    return expected.size() == actual.size() ? NoMismatch : int(common);
}

}  // namespace flumeway
