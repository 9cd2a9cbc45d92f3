/*
 * Plans a city round one captured slide: towers, statues, a tunnel, loop towers and balloons,
 * tested against the slide and the flights over it. Plan runs the steps in a fixed order, since
 * later ones work round what earlier ones left in the layout and in the reserved list. The tunnel
 * and the loop towers go into a separate list of clashes, together with the keys of the blocks
 * they displace. All chance comes from one generator seeded with the track's seed, so an extra
 * draw changes what is drawn after it.
 */
#include "tools/skyline/CityPlanner.h"

#include "engine/core/Format.h"
#include "game/meta/cups/skyline/authoring/SkylineClashRules.h"
#include "game/meta/cups/skyline/authoring/SkylineFacing.h"
#include "game/meta/cups/skyline/authoring/SkylineLayoutRules.h"

namespace flumeway {

using namespace engine;

namespace {

// Metres.
constexpr float BlockSize = 64;  // as content/shaders/skyline draws the streets
constexpr float IslandRadius = 1750;
constexpr float ShaftWidth = 40;
constexpr float BesideSlide = 13, BelowSlide = 13;    // kept free, for the camera too
constexpr float BesideFlight = 14, BelowFlight = 15;  // players steer, and sink earlier than planned
constexpr float PodiumRadius = 37, PodiumDepth = 21;
constexpr float StartRoofY = -20;

// The nearest point of the 64 m grid: (100, -40) goes to (128, -64).
Vector2 BlockAt(Vector2 place) { return Vector2(Round(place.x / BlockSize), Round(place.y / BlockSize)) * BlockSize; }
Vector3 Raised(Vector2 site, float y) { return {site.x, y, site.y}; }

}  // namespace

// Slide and air are kept apart because Ceiling gives them different margins. With a start at the
// origin the centre lies 60 percent of the way to the finish, moved onto the grid. Members are set
// in the order of their declaration, so line must be declared before slide and centre, which read
// it.
CityPlanner::CityPlanner(const Capture& capture, const SkylineKit& kit)
    : capture(capture),
      kit(kit),
      line(capture.track->_polyline),
      slide({line}, {capture.track->_deathPlaneY}, capture.track->_measuredAirborneReach),
      air({capture.flights}, {capture.track->_deathPlaneY}, capture.track->_measuredAirborneReach),
      random(capture.track->_seed),
      centre(BlockAt((line.front() + line.back()).XZ() * 0.6f)) {}

CityPlan CityPlanner::Plan() {
    if (capture.track->_poolWaterPosition.y - PodiumDepth < GroundY + 10)
        throw std::runtime_error(
            Format("the pool, at {0:F0}, lies too deep for the ground", capture.track->_poolWaterPosition.y));
    SkylineLayoutData& layout = *new SkylineLayoutData;
    layout._groundY = GroundY;
    layout._centre = Raised(centre, GroundY);
    layout._islandHalfSize = Vector2::One() * IslandRadius;
    plan.layout = &layout;
    plan.clashes._raceInCup = capture.track->_raceInCup;
    const Vector3 plateSize = kit.Find("plate")->_size;
    // The plate is stretched to the island's width but not in height: a 35 m plate gets scale 100
    // and vertical scale 1/100, and its height is put back. Its top lies on GroundY. It bypasses
    // Add, which would reserve the whole island.
    SkylinePlacement plate =
        Piece("plate", Role::Plate, Raised(centre, GroundY - plateSize.y), 0, 2 * IslandRadius / plateSize.x);
    plate._verticalScale = 1 / plate._scale;
    plate._height = plateSize.y;
    plan.layout->_placements.push_back(plate);
    // Decks and statues come first, to reserve their ground before the blocks. The tunnel and the
    // loop towers come after the blocks, as AddClash can only displace blocks that are already
    // placed, and the balloons last, as they dodge all of these.
    PlanDecks();
    PlanStatues();
    // 27 blocks each way, a grid of 55 by 55; PlanBlock drops the corners outside the circle.
    const int blocks = int(IslandRadius / BlockSize);
    for (int x = -blocks; x <= blocks; ++x)
        for (int z = -blocks; z <= blocks; ++z) PlanBlock(centre + Vector2(float(x), float(z)) * BlockSize);
    PlanTunnel();
    PlanLoopTowers();
    PlanBalloons();
    return plan;
}

float CityPlanner::Chance(float low, float high) { return Lerp(low, high, float(random() >> 8) / float(1 << 24)); }

// Footprint and height follow the uniform scale. Whoever stretches a piece upright has to set both
// _verticalScale and _height afterwards.
SkylinePlacement CityPlanner::Piece(const std::string& id, Role role, Vector3 position, float yaw, float scale) const {
    const SkylineKitEntry* const entry = kit.Find(id);
    if (!entry) throw std::runtime_error("the kit has no " + id);
    return {._kitId = id,
            ._role = role,
            ._position = position,
            ._yaw = yaw,
            ._scale = scale,
            ._footprint = entry->_size.XZ() * scale,
            ._height = entry->_size.y * scale};
}

// The shaft comes first and the crown, if any, last. Callers rely on this with front and back,
// which are the same piece on a bare shaft.
CityPlanner::Pieces CityPlanner::Build(const Tower& tower) const {
    // Only the crown carries the Statue role, so a search by role finds each statue once, at the
    // height of its roof.
    const Role role = tower.role == Role::Statue ? Role::Landmark : tower.role;
    SkylinePlacement shaft = Piece(tower.isRound ? "shaft_round" : "shaft_square", role, Raised(tower.site, GroundY),
                                   tower.yaw, tower.scale);
    // Only the height is stretched: a shaft 50 m high after scaling, with its roof 120 m over the
    // ground, gets 2.4. The factor must be taken before _height is overwritten.
    shaft._verticalScale = (tower.roof - GroundY) / shaft._height;
    shaft._height = tower.roof - GroundY;
    Pieces pieces{shaft};
    if (!tower.crown.empty())
        pieces.push_back(Piece(tower.crown, tower.role, Raised(tower.site, tower.roof), tower.yaw, tower.scale));
    for (SkylinePlacement& piece : pieces) piece._detail = tower.detail;
    return pieces;
}

void CityPlanner::Add(const Pieces& pieces) {
    for (const SkylinePlacement& piece : pieces) {
        plan.layout->_placements.push_back(piece);
        // Blocks and balloons are Fill and stay unreserved, so a clash can still take a block's
        // place.
        if (piece._role != Role::Fill) reserved.push_back(piece);
    }
}

// The blocks in its way go, with all that stands on them.
void CityPlanner::AddClash(const Pieces& pieces) {
    // Two passes, because a block's shaft and crown are separate pieces at one site: if either
    // overlaps, both are listed. Their positions compare equal exactly because both were made from
    // the same site.
    std::vector<Vector2> sites;
    for (const SkylinePlacement& other : plan.layout->_placements)
        if (other._role == Role::Fill && SkylineClashRules::Overlaps(other, pieces.front(), 1))
            sites.push_back(other._position.XZ());
    for (const SkylinePlacement& other : plan.layout->_placements)
        if (other._role == Role::Fill && std::ranges::count(sites, other._position.XZ()))
            plan.clashes._removedKeys.push_back(SkylineLayoutEdits::KeyOf(other));
    plan.clashes._pieces.insert(plan.clashes._pieces.end(), pieces.begin(), pieces.end());
    reserved.push_back(pieces.front());
}

bool CityPlanner::IsTaken(const SkylinePlacement& piece) const {
    return std::ranges::any_of(
        reserved, [&](const SkylinePlacement& other) { return SkylineClashRules::Overlaps(piece, other, 1); });
}

// The height that a top may reach at this site. With the slide at 40 and a flight at 35, the
// limits are 27 and 20, and 20 holds.
float CityPlanner::Ceiling(Vector2 site, float reach) const {
    return Min(slide.LowestTrackY(site.x, site.y, reach + BesideSlide) - BelowSlide,
               air.LowestTrackY(site.x, site.y, reach + BesideFlight) - BelowFlight);
}

float CityPlanner::Skyline(Vector2 site) const {
    double sum = 0, weights = 0;
    // Weights fall with the fourth power of the distance, so the nearest track sets the height.
    // The 900 is 30 m squared and prevents a division by zero under the track. A point overhead
    // weighs 1 / 900 squared, one 90 m away 1 / 9000 squared, a hundred times less.
    for (size_t i = 0; i < line.size(); i += 8) {
        const double squared = (line[i].XZ() - site).LengthSquared() + 900, weight = 1 / (squared * squared);
        sum += line[i].y * weight;
        weights += weight;
    }
    return float(sum / weights);
}

// What carries the start's roof, the pool's terrace and the slide's pillars.
void CityPlanner::PlanDecks() {
    for (const float z : {-2.0f, 30.0f})
        Add(Build({.site = {0, z}, .roof = StartRoofY, .scale = z < 0 ? 1.2f : 1.1f, .role = Role::Landmark}));
    const Vector3 pool = capture.track->_poolWaterPosition;
    Add(Build(
        {.site = pool.XZ(), .roof = pool.y - PodiumDepth, .scale = 1.45f, .isRound = true, .role = Role::FinishRoof}));
    // The podium was the last piece reserved, so this must follow its Add at once. Only the
    // reserved copy widens, to 74 m; the layout keeps the real size.
    reserved.back()._footprint = Vector2::One() * (2 * PodiumRadius);
    plan.finishRoof = Vector4(pool, capture.track->_tubes.back()._rotation.ToEuler().y);
    for (const Vector3 foot : capture.pillarFeet)  // blocks are built round these
        plan.layout->_placements.push_back(
            Build({.site = foot.XZ(), .roof = foot.y + 0.5f, .scale = 0.26f, .isRound = true, .role = Role::Landmark})
                .front());
}

// Each stands where a rider looks for a while: straight ahead, where the slide turns away.
void CityPlanner::PlanStatues() {
    constexpr const char* Statues[] = {"statue_duck", "statue_wheel", "statue_flamingo", "statue_ice_cream"};
    constexpr size_t PointsApart = 70, Heading = 12;
    const SkylinePolyline tracks[] = {line};
    // The seed picks the first statue, so 6 starts with the flamingo. The count moves on only when
    // one is placed, so none is skipped.
    size_t count = capture.track->_seed;
    // The loop runs one step past the end and the index is clamped: 300 points give 20, 90, 160,
    // 230 and 299. Starting at 20 leaves room for Heading behind it.
    for (size_t i = 20; i < line.size() + PointsApart; i += PointsApart) {
        const size_t from = Min(i, line.size() - 1);
        const Vector2 ahead = (line[from] - line[from - Heading]).XZ().Normalized(), right{ahead.y, -ahead.x};
        for (int attempt = 0; attempt < 24; ++attempt) {
            // Three tries at each distance, straight ahead, then right, then left, from 110 m to
            // 285 m. Attempt 4 aims 135 m ahead and 40.5 m to the right before it snaps to the
            // grid.
            const float way = 110 + float(attempt / 3) * 25, aside = float((attempt + 1) % 3 - 1) * way * 0.3f;
            Tower tower{.site = BlockAt(line[from].XZ() + ahead * way + right * aside),
                        .roof = Max(Round(line[from].y - 22 - way * 0.16f), GroundY + 50),
                        .scale = 1.15f,
                        .crown = Statues[count % std::size(Statues)],
                        .role = Role::Statue};
            const SkylinePolyline viewers[] = {{line[from]}};
            const Vector2 toViewer = line[from].XZ() - tower.site;
            const float facing = Round(Atan2(toViewer.x, toViewer.y) * RadiansToDegrees / 90) * 90;
            tower.yaw = SkylineFacing::BestYaw(Raised(tower.site, 0), facing, Vector3::Back(), viewers);
            if (SkylineFacing::FacesNearestTrack(Raised(tower.site, 0), tower.yaw, Vector3::Back(), tracks)) continue;
            const Pieces pieces = Build(tower);
            SkylinePlacement square = pieces.back();  // with the low blocks round it
            square._footprint = Vector2::One() * (2 * BlockSize);
            if (IsTaken(square) || pieces.back().TopY() > Ceiling(tower.site, pieces.back()._footprint.Length() / 2) ||
                !SkylineLayoutRules::Validate(pieces, slide).empty())
                continue;
            Add(pieces);
            ++count;
            break;
        }
    }
}

void CityPlanner::PlanBlock(Vector2 site) {
    constexpr const char* FlatCrowns[] = {"crown_pool", "crown_garden", "crown_pool", "crown_pad"};
    constexpr const char* HighCrowns[] = {"crown_steps",  "crown_dome",  "crown_clock",
                                          "crown_turret", "crown_steps", "crown_dome"};
    if (Distance(site, centre) > IslandRadius - BlockSize) return;
    plan.layout->_cityBlocks.push_back(site);
    float away = Infinity;
    for (size_t i = 0; i < line.size(); i += 4) away = Min(away, Distance(line[i].XZ(), site));
    Tower tower{.site = site, .scale = Round(Chance(0.82f, 1.12f) * 50) / 50};
    // 3.99 keeps the floor at 3 or less, so the yaw is 0, 90, 180 or 270.
    tower.yaw = Floor(Chance(0, 3.99f)) * 90;
    tower.detail = away < 300 ? 0 : int(Chance(0, away < 700 ? 2.3f : 2.9f));

    // Downtown follows the track: most roofs lie below it, to be looked at, and some towers rise far above.
    const float downtown = (Skyline(site) - GroundY) * Lerp(1.0f, 0.4f, InverseLerp(450, 1400, away));
    const Vector2 fromStart = site - line.front().XZ();
    const bool greets = fromStart.y > 230 && fromStart.y < 900 && Abs(fromStart.x) < fromStart.y * 0.5f &&
                        Chance(0, 1) < 0.25f;  // rises above the slide's rims in the first picture
    const bool isGiant = greets || Chance(0, 1) < (away < 130 ? 0.5f : 0.24f);
    // With downtown at 100 m and the track 200 m away, a giant rises 160 to 280 m over the ground
    // and an ordinary tower 62 to 118 m, before the limits below.
    float top = GroundY + (isGiant ? downtown + Chance(60, 130 + Min(away, 400.0f) * 0.25f)
                                   : Max(downtown * Chance(0.62f, 0.98f), 30.0f) + Chance(0, 20));
    if (greets) top = line.front().y + fromStart.y * Chance(0.04f, 0.22f), tower.detail = 0;
    // Blocks less than 96 m from a statue, the diagonal neighbours included, end at most 20 m
    // above its base, so that it stays in view. Greeting towers farther along z than the statue
    // are exempt.
    for (const SkylinePlacement& other : reserved)
        if (other._role == Role::Statue && Distance(other._position.XZ(), site) < 1.5f * BlockSize &&
            !(greets && site.y > other._position.z + 1))
            top = Min(top, other._position.y + 20);
    // 0.76 of the width is a little more than half the diagonal, so the shaft's corners are
    // covered at any yaw.
    const float ceiling = Ceiling(site, ShaftWidth * tower.scale * 0.76f);
    const bool isFlat = top > ceiling || Chance(0, 1) < (isGiant ? 0.0f : 0.5f);
    top = Min(top, ceiling - Chance(0, 14));
    // Names listed twice are drawn twice as often: a pool on about half of the flat roofs.
    tower.crown = isFlat ? FlatCrowns[random() % std::size(FlatCrowns)] : HighCrowns[random() % std::size(HighCrowns)];
    tower.isRound = tower.crown == "crown_dome" || tower.crown == "crown_turret";
    tower.roof = Floor(top - kit.Find(tower.crown)->_size.y * tower.scale);

    Pieces pieces = Build(tower);
    if (away > 110 && !greets) pieces.back()._detail = 2;
    if (IsTaken(pieces.back())) return;
    // Low towers and a few others give way to a park, which is itself dropped if it would reach
    // the ceiling.
    if (tower.roof > GroundY + 12 && Chance(0, 1) > (away < 100 ? 0.04f : 0.16f)) return Add(pieces);
    SkylinePlacement park = Piece("park", Role::Fill, Raised(site, GroundY), tower.yaw, 1);
    park._detail = pieces.back()._detail;
    if (park.TopY() < ceiling) Add({park});
}

void CityPlanner::PlanBalloons() {
    constexpr size_t PointsApart = 26;
    for (size_t i = 76; i < line.size(); i += PointsApart) {
        const float way = Chance(30, 80), yaw = Chance(0, 360), up = Chance(-22, 8);
        SkylinePlacement balloon =
            Piece("balloon", Role::Fill, line[i] + Raised(SkylineClashRules::Normal(yaw) * way, up), 0, 1.6f);
        balloon._detail = 2;
        // A piece that ends below the balloon is no obstacle, which also keeps the ground plate
        // from ruling out the balloons above it.
        const auto isInTheWay = [&](const SkylinePlacement& other) {
            return other.TopY() > balloon._position.y && SkylineClashRules::Overlaps(balloon, other, 2);
        };
        if (balloon.TopY() < Ceiling(balloon._position.XZ(), balloon._footprint.x) &&
            std::ranges::none_of(plan.layout->_placements, isInTheWay) &&
            std::ranges::none_of(plan.clashes._pieces, isInTheWay))
            Add({balloon});
    }
}

// Our spirals ease in and out of each of their tubes, so runs of curled tubes are tried as loops too.
void CityPlanner::PlanLoopTowers() {
    constexpr int SpiralPoints = 84;
    std::vector<SkylineLoop> loops = SkylineClashRules::FindLoops(line);
    // The window moves one point at a time, so one spiral can be fitted many times. The first
    // tower that stands reserves the spot, and IsTaken turns away those that overlap it.
    for (int first = 0; first + SpiralPoints < int(line.size()); ++first) {
        SkylineLoop loop;
        if (SkylineClashRules::TryFitLoop(line, first, first + SpiralPoints, SkylineClashRules::MinLoopTurn, loop) &&
            loop.MinRadius < SkylineClashRules::MaxLoopRadius * 1.2f)
            loops.push_back(loop);
    }
    for (const SkylineLoop& loop : loops) {
        const float radius = SkylineClashRules::TowerRadius(loop);
        if (radius == 0) continue;
        Tower tower{.site = loop.Centre,
                    .roof = loop.MaxY + SkylineClashRules::TowerAboveLoop / 2,
                    .scale = 2 * radius / ShaftWidth,
                    .isRound = true,
                    .crown = "saucer",
                    .role = Role::Clash};
        // Where flights cross the spiral, the tower stays below them.
        const SkylinePlacement crown = Build(tower).back();
        const auto isClear = [&](const SkylinePolyline& points) {
            return SkylineClashRules::TowerClear(points, loop.Centre, radius, tower.roof) &&
                   std::ranges::none_of(points, [&](Vector3 at) {
                       return at.y > tower.roof - 4 && at.y < tower.roof + crown._height + 4 &&
                              Distance(at.XZ(), loop.Centre) < crown._footprint.x / 2 + 4;
                   });
        };
        while (tower.roof > GroundY + 30 && !(isClear(line) && isClear(capture.flights))) tower.roof -= 4;
        // The loop above also stops near 30 m over the ground with the tower still blocked, so the
        // height is tested once more before it is added.
        const Pieces pieces = Build(tower);
        if (tower.roof > GroundY + 30 && !IsTaken(pieces.front())) AddClash(pieces);
    }
}

// On the last straight that is level enough and has room for it. That is mostly the start's, so the building is as
// small as it can be: riders must see the city past it.
void CityPlanner::PlanTunnel() {
    // These come to 22 m and 6.875 m.
    constexpr float Scale = 0.55f, Length = ShaftWidth * Scale, Radius = 12.5f * Scale;
    std::vector<SkylineStraight> straights = SkylineClashRules::FindStraights(line, Length);
    std::ranges::reverse(straights);
    for (const SkylineStraight& straight : straights) {
        const float middle = SkylineClashRules::TunnelCentreY(straight);
        const Pieces building = Build({.site = straight.Centre,
                                       .roof = SkylineClashRules::MinBuildingTop(straight),
                                       .scale = Scale,
                                       .yaw = straight.Yaw,
                                       .crown = "crown_garden",
                                       .role = Role::Clash});
        const auto isHit = [&](Vector3 at) {
            const SkylinePlacement flyer{._position = at};
            return at.y < building.back().TopY() + 4 && SkylineClashRules::Overlaps(flyer, building.back(), 4);
        };
        // A straight that fails any test gives way to the next; if none passes, the race has no
        // tunnel.
        if (SkylineClashRules::TunnelRadius(straight) > Radius ||
            SkylineClashRules::MinBuildingWidth(straight) > Length ||
            !SkylineClashRules::BuildingClear(line, straight, Length, Length, building.back().TopY()) ||
            IsTaken(building.front()) || std::ranges::any_of(capture.flights, isHit))
            continue;
        AddClash(building);
        const Vector3 at = Raised(straight.Centre, middle), half = Raised(straight.Direction(), 0) * (Length / 2);
        const auto addCentred = [&](const char* id, Vector3 place) {
            SkylinePlacement& piece =
                plan.clashes._pieces.emplace_back(Piece(id, Role::Clash, place, straight.Yaw, Scale));
            // A piece's position is its base, so half the height down brings its middle to the
            // place asked for.
            piece._position.y -= piece._height / 2;
        };
        addCentred(SkylineClashRules::TunnelId, at);
        addCentred(SkylineClashRules::RingId, at - half);
        addCentred(SkylineClashRules::RingId, at + half);
        // Here w is a radius, 6.875 m plus half the ring's thickness. BakeCity takes a w above
        // zero to mean that there is a tunnel.
        plan.tunnelStart = Vector4(at - half, Radius + SkylineClashRules::RingThickness / 2);
        plan.tunnelEnd = Vector4(at + half);
        return;
    }
}

}  // namespace flumeway
