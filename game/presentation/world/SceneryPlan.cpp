#include "game/presentation/world/SceneryPlan.h"

#include "engine/core/Random.h"

#include <algorithm>
#include <array>

namespace flumeway {

using namespace engine;

SceneryPlan::SceneryPlan(std::vector<Vector3> way, Vector3 poolAtSeaLevel)
    : way(std::move(way)), pool(poolAtSeaLevel) {}

bool SceneryPlan::Room::IsNear(Vector3 point, float metres) const {
    const Vector3 to = point - place;
    const float reach = radius + metres;
    return to.y < above + metres && to.y > -below - metres && to.XZ().LengthSquared() < reach * reach;
}

bool SceneryPlan::Room::IsCrossedBy(const std::vector<Vector3>& flight) const {
    return std::ranges::any_of(flight, [this](Vector3 point) { return IsNear(point, 0); });
}

bool SceneryPlan::TryTake(const Room& room) {
    const float top = room.place.y + room.above, bottom = room.place.y - room.below;
    const auto isWithin = [&](Vector3 place, float reach) {
        return (place - room.place).XZ().LengthSquared() < reach * reach;
    };
    for (const Room& other : taken)
        if (other.place.y - other.below < top && other.place.y + other.above > bottom &&
            isWithin(other.place, room.radius + other.radius))
            return false;
    for (const Vector3& place : way)
        if (place.y < top + Clearance && place.y > bottom - 2 * Clearance && isWithin(place, room.radius + Clearance))
            return false;
    Take(room);
    return true;
}

// Slides within a flight's reach lie on opposite sides of it, one high enough to leave from.
bool SceneryPlan::IsBetweenSlides(const Room& room) const {
    constexpr float Reach = 75, Glide = 45;  // metres to each side; that a flight sinks meanwhile
    constexpr int Sectors = 12;
    const float top = room.place.y + room.above;
    std::array<bool, Sectors> above{}, below{};
    for (const Vector3& place : way) {
        const Vector3 to = place - room.place;
        if (to.XZ().LengthSquared() > Reach * Reach || Abs(place.y - top) > 2 * Glide) continue;
        const auto sector = size_t(int((Atan2(to.x, to.z) / (2 * Pi) + 1) * Sectors) % Sectors);
        above[sector] = true;
        if (place.y < top) below[sector] = true;
    }
    for (size_t sector = 0; sector < Sectors; ++sector)
        if (above[sector] && below[(sector + Sectors / 2) % Sectors]) return true;
    return false;
}

// Riders further down would have nothing but its stem in view.
bool SceneryPlan::LoomsOverSlide(const Room& room) const {
    constexpr float Near = 85, Lower = 50;  // metres
    return std::ranges::any_of(way, [&](Vector3 place) {
        const float down = room.place.y - place.y;
        return down > Lower && down < room.below && (place - room.place).XZ().LengthSquared() < Near * Near;
    });
}

std::optional<Vector3> SceneryPlan::TakeInView(size_t index, Room size, Vector2 rise, float side) {
    constexpr int Tries = 7;
    constexpr float Ahead = 110, Further = 9, AboveSea = 6;  // metres; further aside with each try
    if (index + 1 >= way.size()) return std::nullopt;
    const Vector3 step = way[index + 1] - way[index];
    const Vector3 forward = Vector3(step.x, 0, step.z).Normalized(), right{forward.z, 0, -forward.x};
    const float slideHeight = way[Min(index + size_t(Ahead / WayStep), way.size() - 1)].y;
    for (int i = 0; i < Tries; ++i) {
        const float aside = (size.radius + Clearance + 2 + Further * float(i / 2)) * (i % 2 == 0 ? side : -side);
        size.place = way[index] + forward * (Ahead * Random::Range(0.85f, 1.25f)) + right * aside;
        size.place.y = Max(Min(slideHeight, way[index].y) + Random::Range(rise.x, rise.y), pool.y + AboveSea);
        if (!IsBetweenSlides(size) && !LoomsOverSlide(size) && TryTake(size)) return size.place;
    }
    return std::nullopt;
}

}  // namespace flumeway
