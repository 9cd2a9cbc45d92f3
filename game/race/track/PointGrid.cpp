#include "game/race/track/PointGrid.h"

namespace flumeway {

using namespace engine;

uint64_t PointGrid::GetCellKey(int cellX, int cellY, int cellZ) {
    constexpr uint64_t mask = (1u << 21) - 1;
    return (uint64_t(int64_t(cellX)) & mask) << 42 | (uint64_t(int64_t(cellY)) & mask) << 21 |
           (uint64_t(int64_t(cellZ)) & mask);
}

void PointGrid::Add(Vector3 point) {
    cells[GetCellKey(GetCellIndex(point.x), GetCellIndex(point.y), GetCellIndex(point.z))].push_back(point);
}

void PointGrid::AddRange(std::span<const Vector3> points) {
    for (const Vector3 point : points) Add(point);
}

bool PointGrid::AnyWithin(Vector3 query, float distance) const {
    const int x = GetCellIndex(query.x), y = GetCellIndex(query.y), z = GetCellIndex(query.z);
    for (int dx = -1; dx <= 1; ++dx)
        for (int dy = -1; dy <= 1; ++dy)
            for (int dz = -1; dz <= 1; ++dz) {
                const auto cell = cells.find(GetCellKey(x + dx, y + dy, z + dz));
                if (cell == cells.end()) continue;
                for (const Vector3 point : cell->second)
                    if ((point - query).LengthSquared() < distance * distance) return true;
            }
    return false;
}

}  // namespace flumeway
