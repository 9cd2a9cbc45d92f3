// The track that a city was laid out round, and how a live track is compared with it. tools/bake_skyline captures them.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/DataAsset.h"

#include <span>

namespace flumeway {

struct SkylineTubeRecord {
    std::string _name;
    engine::Vector3 _position;  // in the world
    engine::Quaternion _rotation;
    static const engine::FieldTable& Fields();
};

class SkylineTrackData : public engine::DataAsset {
    OBJECT_TYPE(SkylineTrackData, engine::DataAsset)

public:
    int _raceInCup = 0;  // from 1
    uint32_t _seed = 0;
    std::vector<SkylineTubeRecord> _tubes;
    std::vector<engine::Vector3> _polyline;  // its centre line
    engine::Vector3 _poolWaterPosition;
    float _deathPlaneY = 0;
    float _measuredAirborneReach = 0;  // metres, of its longest flight
    std::string _capturedWith;
};

struct SkylineTrackFingerprint {
    static constexpr float PositionTolerance = 0.05f;  // metres
    static constexpr float RotationToleranceDegrees = 0.1f;
    static constexpr int NoMismatch = -1;

    static std::string CleanTubeName(std::string objectName);
    // The first tube that differs, or that only one of them has.
    static int FindMismatch(std::span<const SkylineTubeRecord> expected, std::span<const SkylineTubeRecord> actual);
};

}  // namespace flumeway
