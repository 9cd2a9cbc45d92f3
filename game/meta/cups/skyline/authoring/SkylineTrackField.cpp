/*
 * Sorts each track's points into square cells, so that questions about a place read only the cells
 * around it. The constructor fills one map for each track, and EachPointNear walks a block of
 * cells for the distance and height queries. Only points are measured, not the lines between them,
 * so their spacing limits how exact the answers are.
 */
#include "game/meta/cups/skyline/authoring/SkylineTrackField.h"

namespace flumeway {

using namespace engine;

SkylineTrackField::SkylineTrackField(std::vector<SkylinePolyline> polylines, std::vector<float> deathPlanes,
                                     float maxReach)
    : _polylines(std::move(polylines)), _deathPlanes(std::move(deathPlanes)), _maxReach(maxReach) {
    for (const SkylinePolyline& line : _polylines) {
        std::map<Cell, SkylinePolyline>& cells = _cells.emplace_back();
        for (const Vector3 point : line) cells[CellOf(point.x, point.z)].push_back(point);
    }
}

SkylineTrackField::Cell SkylineTrackField::CellOf(float x, float z) {
    // Rounding down keeps cells equally wide across zero: x = -1 falls in cell -1 and x = 39 in
    // cell 0.
    return {FloorToInt(x / CellSize), FloorToInt(z / CellSize)};
}

template <class Visit>
void SkylineTrackField::EachPointNear(int track, float x, float z, int cells, Visit visit) const {
    const std::map<Cell, SkylinePolyline>& table = _cells.at(size_t(track));
    const auto [column, row] = CellOf(x, z);
    for (int at = column - cells; at <= column + cells; ++at) {
        // Cells are ordered by column, then row, so the wanted rows of one column lie side by side
        // in the map. The block is square, so visitors also get points beyond their radius.
        const auto end = table.upper_bound({at, row + cells});
        for (auto cell = table.lower_bound({at, row - cells}); cell != end; ++cell)
            for (const Vector3 point : cell->second) visit(Distance(point.XZ(), {x, z}), point.y);
    }
}

float SkylineTrackField::HorizontalDistance(int track, float x, float z, float& trackY) const {
    float best = Infinity;
    trackY = std::numeric_limits<float>::quiet_NaN();
    // With a reach of 100 this looks 4 cells each way, so points left out are at least 160 m off,
    // more than the 140 given when none is found.
    EachPointNear(track, x, z, Max(CeilToInt(_maxReach / CellSize) + 1, 0), [&](float distance, float y) {
        if (distance >= best) return;
        best = distance;
        trackY = y;
    });
    return best == Infinity ? _maxReach + CellSize : best;
}

float SkylineTrackField::NearestTrackDistance(float x, float z) const {
    float nearest = Infinity, y = 0;
    for (int track = 0; track < TrackCount(); ++track) nearest = Min(nearest, HorizontalDistance(track, x, z, y));
    return nearest;
}

float SkylineTrackField::HeightLimit(float x, float z, float glideMargin) const {
    float limit = Infinity, y = 0;
    for (int track = 0; track < TrackCount(); ++track)
        if (HorizontalDistance(track, x, z, y) < glideMargin) limit = Min(limit, DeathPlaneY(track));
    return limit;
}

float SkylineTrackField::LowestTrackY(float x, float z, float radius) const {
    float lowest = Infinity;
    for (int track = 0; track < TrackCount(); ++track)
        EachPointNear(track, x, z, Max(CeilToInt(radius / CellSize), 0), [&](float distance, float y) {
            if (distance <= radius) lowest = Min(lowest, y);
        });
    return lowest;
}

}  // namespace flumeway
