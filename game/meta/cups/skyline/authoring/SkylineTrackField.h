// How near and how low tracks pass a place, answered from a grid of cells. Metres; distances are level ones.
#pragma once

#include "engine/core/Maths.h"

#include <map>

namespace flumeway {

using SkylinePolyline = std::vector<engine::Vector3>;

class SkylineTrackField {
public:
    using Cell = std::pair<int, int>;
    static constexpr float CellSize = 40;

    SkylineTrackField(std::vector<SkylinePolyline> polylines, std::vector<float> deathPlanes, float maxReach);

    int TrackCount() const { return int(_polylines.size()); }
    const SkylinePolyline& Polyline(int track) const { return _polylines.at(size_t(track)); }
    float DeathPlaneY(int track) const { return _deathPlanes.at(size_t(track)); }
    static Cell CellOf(float x, float z);

    // Out of reach: a cell's size more than the reach, and a height that is no number.
    float HorizontalDistance(int track, float x, float z, float& trackY) const;
    // These three are infinite where nothing is near enough.
    float NearestTrackDistance(float x, float z) const;
    float HeightLimit(float x, float z, float glideMargin) const;  // the lowest death plane of the tracks within it
    float LowestTrackY(float x, float z, float radius) const;

private:
    template <class Visit>
    void EachPointNear(int track, float x, float z, int cells, Visit visit) const;

    std::vector<SkylinePolyline> _polylines;
    std::vector<float> _deathPlanes;
    std::vector<std::map<Cell, SkylinePolyline>> _cells;  // for each track
    float _maxReach = 0;
};

}  // namespace flumeway
