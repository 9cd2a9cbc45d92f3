// Lays one city out round a captured track: a tower on each block of a grid, as high as slide and flights allow.
#pragma once

#include "game/meta/cups/skyline/authoring/SkylineKit.h"
#include "game/meta/cups/skyline/authoring/SkylineLayoutEdits.h"
#include "tools/skyline/Capture.h"

#include <random>

namespace flumeway {

struct CityPlan {
    engine::Ref<SkylineLayoutData> layout;
    SkylineRaceClashes clashes;
    engine::Vector4 tunnelStart;
    engine::Vector4 tunnelEnd;
    engine::Vector4 finishRoof;
};

class CityPlanner {
public:
    static constexpr float GroundY = -520;  // of all three cities, as their presenter has it

    CityPlanner(const Capture& capture, const SkylineKit& kit);
    CityPlan Plan();

private:
    using Role = SkylinePlacementRole;
    using Pieces = std::vector<SkylinePlacement>;
    struct Tower {
        engine::Vector2 site;
        float roof = 0;  // height of the shaft's top, in the world
        float scale = 1;
        float yaw = 0;
        bool isRound = false;
        std::string crown;  // empty: none
        Role role = Role::Fill;
        int detail = 0;
    };

    float Chance(float low, float high);
    SkylinePlacement Piece(const std::string& id, Role role, engine::Vector3 position, float yaw, float scale) const;
    Pieces Build(const Tower& tower) const;
    void Add(const Pieces& pieces);
    void AddClash(const Pieces& pieces);
    bool IsTaken(const SkylinePlacement& piece) const;
    float Ceiling(engine::Vector2 site, float reach) const;  // what all that passes within reach leaves free
    float Skyline(engine::Vector2 site) const;               // the track's height, smoothed over the city

    void PlanDecks();
    void PlanStatues();
    void PlanBlock(engine::Vector2 site);
    void PlanBalloons();
    void PlanLoopTowers();
    void PlanTunnel();

    const Capture& capture;
    const SkylineKit& kit;
    const SkylinePolyline& line;
    SkylineTrackField slide;
    SkylineTrackField air;
    std::mt19937 random;
    engine::Vector2 centre;
    Pieces reserved;  // no block is built where these stand
    CityPlan plan;
};

}  // namespace flumeway
