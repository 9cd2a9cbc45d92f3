// What the planner of flight routes makes for a race: each route is a flight over the slides with what hangs along it.
// Plain data without scene objects. The planner's thread builds it; once it is handed over it is the main thread's.
#pragma once

#include "engine/data/Fields.h"
#include "game/race/skyroutes/FlyingRoutesDebug.h"
#include "game/race/skyroutes/planning/SkyAirItemPlan.h"
#include "game/race/skyroutes/planning/SkyArcBand.h"

#include <algorithm>
#include <array>
#include <memory>

namespace flumeway {

enum class ESkyItemType { COIN = 0, GEM = 1, POWER_UP = 2 };
enum class ESkyRouteKind { POOL = 0, JUMP_PAD = 1, SINGLE_LANE = 2 };
enum class ESkyRouteSearch { AIMED = 0, LEGACY = 1 };
ENUM_NAMES(ESkyRouteSearch, AIMED, LEGACY)
enum class ESkyRouteVerdict { UNMARKED = 0, GOOD = 1, BAD = 2 };  // of somebody who looks through the routes
enum class ESkyPatternId { NO_PATTERN = -1, LINE = 0, WAVE = 1, SLALOM = 2, DOUBLE_RAIL = 3, RING = 4 };
ENUM_NAMES(ESkyPatternId, LINE, WAVE, SLALOM, DOUBLE_RAIL, RING)
enum class ESkyShapeId { NO_SHAPE = -1, OVAL = 0, SQUARE = 1, CIRCLE = 2, DIAMOND = 3, STARBURST = 4, ORB = 5 };

enum class ESkyRouteRejection {
    BANNED_LAUNCH = 0,  // nobody may take off from that tube
    NO_LANDING = 1,
    BANNED_LANDING = 2,  // in a closed tube
    TOO_SHORT = 3,       // the arc, or what it saves
    CLEARANCE = 4,       // too close to a slide
    SPACING = 5,         // too close to an accepted route
    NO_PAD_PASS = 6,     // misses its bounce pads
    POOL_MISSED = 7,
    NO_ITEMS = 8,
    LOW_ARC = 9,  // hangs like a ceiling over its own slide
    NO_ITEMS_CLEARANCE = 10,
    NO_ITEMS_REACH = 11,
    KEEP_OUT = 12,  // begins or ends at a place that other things need
    FINISH_ZONE = 13,
    AIM_MISSED = 14,
    AIM_BLOCKED = 15,
    TERRAIN = 16,
    START_ZONE = 17,
    AIM_LANDING_ANGLE = 18,
    NO_SHAPE_ROOM = 19,  // the route keeps its coins
};
ENUM_NAMES(ESkyRouteRejection, BANNED_LAUNCH, NO_LANDING, BANNED_LANDING, TOO_SHORT, CLEARANCE, SPACING, NO_PAD_PASS,
           POOL_MISSED, NO_ITEMS, LOW_ARC, NO_ITEMS_CLEARANCE, NO_ITEMS_REACH, KEEP_OUT, FINISH_ZONE, AIM_MISSED,
           AIM_BLOCKED, TERRAIN, START_ZONE, AIM_LANDING_ANGLE, NO_SHAPE_ROOM)

// Why a route could not be flown anew behind an air item.
enum class ESkyAirRefusal { LANDING = 0, TIME = 1, ANGLE = 2, CLEARANCE = 3, REBUILD = 4 };
ENUM_NAMES(ESkyAirRefusal, LANDING, TIME, ANGLE, CLEARANCE, REBUILD)

struct SkyRouteConstants {  // metres
    static constexpr const char* LOG_PREFIX = "[p]";
    static constexpr float PICKUP_RADIUS = 2.5f;     // where the rules name none
    static constexpr float LANE_SAMPLE_SPACING = 6;  // at most
    static constexpr float MIN_SAMPLE_GAP = 0.05f;   // closer points are one sample
    static constexpr float GRID_CELL = 12;
    static constexpr float BAND_EPSILON = 0.01f;
    static constexpr float NEAR_ZERO = 0.0001f;
    static constexpr float SKY_COLLECTABLE_ACTIVE_DISTANCE = 800;
    static constexpr float SKY_COLLECTABLE_INACTIVE_DISTANCE = 850;
    static constexpr int REACHABILITY_SUBSTEPS = 4;  // pickup tests in each simulated step
    static constexpr float BEGINNING_LAUNCH_PROGRESS = 0.12f;
};

struct SkyRouteItem {
    engine::Vector3 position;
    ESkyItemType type = ESkyItemType::COIN;
    float arcT = 0;  // of the neutral arc's length
    bool operator==(const SkyRouteItem&) const = default;
};
inline int CountItems(const std::vector<SkyRouteItem>& items, ESkyItemType type) {
    return int(std::ranges::count(items, type, &SkyRouteItem::type));
}

// A bounce pad that the flight touches in simulated step `step`, the first after the launch being 1.
struct SkyRoutePadHit {
    int step = 0;
    engine::Vector3 position, forward;
    float yForce = 0;
};

struct SkyRouteAirItem {
    engine::Vector3 position;
    float arcT = 0;
    int itemIndex = 0;  // SkyAirItemPlan::itemIndex
    bool operator==(const SkyRouteAirItem&) const = default;
};

// What an air item does to the flight in step `step`: a new place to land, or another speed for a while.
struct SkyRouteAirEvent {
    int step = 0;
    int airItemIndex = 0;  // in SkyRoute::airItems
    float multiplier = 1, duration = 0;
    bool hasRetarget = false;
    engine::Vector3 retargetPosition;
    float retargetYawRate = 0;  // degrees per second
    float retargetDelay = 0;
    bool operator==(const SkyRouteAirEvent&) const = default;
};

struct SkyRoute {
    int routeIndex = 0;  // in SkyRoutePlan::routes
    ESkyRouteKind kind = ESkyRouteKind::POOL;
    int laneIndex = 0, launchSampleIndex = 0, landingSampleIndex = 0;
    engine::Vector3 launchPosition, landingPosition;
    engine::Vector3 launchForward;            // of the slide, of any length
    engine::Vector3 exitForward;              // level, at the end of the arc
    std::vector<engine::Vector3> neutralArc;  // a point for each simulated step
    std::shared_ptr<const SkyArcBand> band;
    ESkyPatternId patternId = ESkyPatternId::LINE;
    std::vector<SkyRouteItem> items;
    bool isShapeRoute = false;
    ESkyShapeId shapeId = ESkyShapeId::OVAL;
    std::vector<SkyRouteAirItem> airItems;
    std::vector<SkyRouteAirEvent> airEvents;
    float arcLength = 0;
    float skippedTrack = 0;  // metres of slide that the flight saves
    float score = 0;
    float outerSign = 1;            // the side to which the first coins lean: 1 right, -1 left
    float levelLaunchProgress = 0;  // 0 to 1
    float yawRate = 0;              // degrees per second, without an aim
    bool hasAimTarget = false;
    engine::Vector3 aimTarget;
    float aimMaxYawRate = 0, aimSteerDelay = 0;
    std::vector<SkyRoutePadHit> padHits;
    int landingLaneIndex = -1;  // -1: not recorded, the launch lane then
    bool isRampLaunch = false;
    std::string debugInfo;
};

struct SkyRoutePlan {
    using Routes = std::vector<std::shared_ptr<SkyRoute>>;
    using AirRefusals = std::array<int, 5>;

    uint32_t routeSeed = 0, levelSeed = 0;
    int laneCount = 0;
    Routes routes;
    std::array<int, 20> rejectionCounts{};  // by ESkyRouteRejection
    int routesRolled = 0;
    int shortcutCandidateCount = 0;
    int padsSeen = 0;
    bool isReviewMode = false;  // holds every valid route
    int coinCount = 0, gemCount = 0, powerUpCount = 0;
    int shapeRouteCount = 0;
    AirRefusals airRefusalCounts{};  // by ESkyAirRefusal
    int airRetargetCount = 0, airAttemptCount = 0;
    AirRefusals airAttemptFailures{};
    int airNoSlideAheadCount = 0;
    std::vector<SkyAirItemPlan> airItemPlans;

    SkyRoutePlan(uint32_t routeSeed, uint32_t levelSeed, int laneCount)
        : routeSeed(routeSeed), levelSeed(levelSeed), laneCount(laneCount) {}

    void AddRejection(ESkyRouteRejection reason) { ++rejectionCounts[size_t(reason)]; }
    void AddAirRefusal(ESkyAirRefusal reason) { ++airRefusalCounts[size_t(reason)]; }
    int Rejections(ESkyRouteRejection reason) const { return rejectionCounts[size_t(reason)]; }
    int GetRouteCount(ESkyRouteKind kind) const;
    int GetItemCount() const;
    const SkyAirItemPlan* FindAirItemPlan(int itemIndex) const;
    void RenumberRoutes();
};

struct SkyRoutePlanSettings {
    int minQuantity = 0, maxQuantity = 0;  // of routes
    int coinCap = 0;                       // on routes without a shape
    int gemCap = 0;
    bool blockPowerUps = false;
    bool isReviewMode = false;
    std::vector<SkyAirItemPlan> airItems;
    float airProgress = 0;
    bool shapeRoutesEnabled = false;
    int shapeSize = 0;  // metres, full height
    bool shapeTutorialActive = false, shapeTutorialSuppressed = false;
    FlyingRoutesDebug debug;
};

}  // namespace flumeway
