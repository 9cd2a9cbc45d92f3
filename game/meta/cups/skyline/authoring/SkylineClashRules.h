// Where the city can embrace the track: loops with room for a tower in their middle, and straights that can run
// through a building. Metres and degrees; `first` and `last` are indices of the centre line.
#pragma once

#include "game/meta/cups/skyline/authoring/SkylinePlacement.h"
#include "game/meta/cups/skyline/authoring/SkylineTrackField.h"

namespace flumeway {

struct SkylineLoop {
    int First = 0;
    int Last = 0;
    engine::Vector2 Centre;
    float MinRadius = 0;
    float MinY = 0;
    float MaxY = 0;
    float Turn = 0;  // in all, positive
};

struct SkylineStraight {
    int First = 0;
    int Last = 0;
    engine::Vector2 Centre;  // of its chord
    float Yaw = 0;
    float Length = 0;
    float MinY = 0;
    float MaxY = 0;
    float MeanY = 0;

    engine::Vector2 Direction() const;
};

struct SkylineClashRules {
    using Equations = std::array<std::array<double, 4>, 3>;

    static constexpr float TubeHalfWidth = 3.16f;
    static constexpr float TubeRimHeight = 3.2f;
    static constexpr float MinLoopTurn = 250;
    static constexpr float MaxLoopRadius = 30;
    static constexpr float LoopRoundness = 4;  // how far a point may lie from the circle
    static constexpr int MinLoopSamples = 6;
    static constexpr float MinSegment = 0.25f;
    static constexpr float TowerGap = 1.5f;
    static constexpr float MinTowerRadius = 4;
    static constexpr float MaxTowerRadius = 9;
    static constexpr float MaxLateral = 0.8f;
    static constexpr float MaxSlope = 0.12f;
    static constexpr float MaxRise = 0.5f;
    static constexpr float TunnelLift = 1.5f;
    static constexpr float TunnelRoom = 3;
    static constexpr float MinWall = 3;
    static constexpr float MinRoof = 6;
    static constexpr float PassageArc = 14;  // so much track before and after a tunnel may pass near its building
    static constexpr float TowerAboveLoop = 28;
    static constexpr float RingThickness = 1.4f;
    static constexpr float RingDepth = 2.4f;
    static constexpr const char* RingId = "clash_ring";
    static constexpr const char* TunnelId = "clash_tunnel";

    // Footprints.
    static engine::Vector2 Flat(engine::Vector3 v) { return v.XZ(); }
    static engine::Vector2 Axis(float yaw);    // a piece's own x, on the ground
    static engine::Vector2 Normal(float yaw);  // and its z
    static float Reach(const SkylinePlacement& placement, engine::Vector2 axis);
    static bool Overlaps(const SkylinePlacement& a, const SkylinePlacement& b, float gap);

    // Loops.
    static std::vector<SkylineLoop> FindLoops(const SkylinePolyline& line);
    static bool TryFitLoop(const SkylinePolyline& line, int first, int last, float turn, SkylineLoop& loop);
    static bool FitCircle(const SkylinePolyline& line, int first, int last, engine::Vector2& centre, float& radius);
    static bool Solve3(Equations rows, double& a, double& b, double& c);
    static float TowerRadius(const SkylineLoop& loop);  // 0: no room for one
    static bool TowerClear(const SkylinePolyline& line, engine::Vector2 centre, float radius, float topY);

    // Straights. Those that are found overlap each other.
    static std::vector<SkylineStraight> FindStraights(const SkylinePolyline& line, float length);
    static bool TryStraight(const SkylinePolyline& line, int first, int last, SkylineStraight& straight);
    static float TunnelRadius(const SkylineStraight& straight);
    static float TunnelCentreY(const SkylineStraight& straight);
    static float MinBuildingWidth(const SkylineStraight& straight);
    static float MinBuildingTop(const SkylineStraight& straight);
    static std::vector<float> ArcFromWindow(const SkylinePolyline& line, int first, int last);
    static bool BuildingClear(const SkylinePolyline& line, const SkylineStraight& straight, float length, float width,
                              float topY);
};

}  // namespace flumeway
