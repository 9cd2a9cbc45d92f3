// The areas of the progression map and the nodes on their way, as remote configuration describes them.
#pragma once

#include "engine/data/Fields.h"

#include <string>
#include <vector>

namespace flumeway {

struct AreaNode {
    int _requiredRaceStars = 0;  // from the node before; below 0 counts as 0
    int _maxLoseRaceStars = 0;   // that a lost race costs while this is the node reached last
    std::string _rewardCardId;   // empty: none
    int _rewardCoins = 0;
    int _rewardGems = 0;
    static const engine::FieldTable& Fields();
};

// Played as one cup.
struct ProgressionArea {
    std::string _areaId;
    std::string _worldId;
    std::string _areaName;
    int _levels = 0;  // races; below 1: as many as there are spots
    std::vector<int> _qualifyingSpots;
    std::vector<AreaNode> _areaNodes;
    static const engine::FieldTable& Fields();
};

struct ProgressionAreasList {
    std::vector<ProgressionArea> _progressionAreas;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
