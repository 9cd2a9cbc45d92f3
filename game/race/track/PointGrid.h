// Points in cubic cells, to ask whether any lies near a place. Answers hold for distances up to the size of a cell.
#pragma once

#include "engine/core/Maths.h"

#include <span>
#include <unordered_map>
#include <vector>

namespace flumeway {

class PointGrid {
public:
    explicit PointGrid(float cellSize) : cellSize(cellSize) {}

    void Add(engine::Vector3 point);
    void AddRange(std::span<const engine::Vector3> points);
    void Clear() { cells.clear(); }
    bool AnyWithin(engine::Vector3 queryPoint, float distance) const;  // strictly nearer

private:
    int GetCellIndex(float coordinate) const { return engine::FloorToInt(coordinate / cellSize); }
    static uint64_t GetCellKey(int cellX, int cellY, int cellZ);

    float cellSize;
    std::unordered_map<uint64_t, std::vector<engine::Vector3>> cells;
};

}  // namespace flumeway
