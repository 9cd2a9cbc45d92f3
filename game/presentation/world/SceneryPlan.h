// Where a world's scenery stands round a track, whatever its shape. Nothing comes near a slide, nor stands between two
// slides that one could fly across. Its choices are drawn from the engine's chance.
#pragma once

#include "engine/core/Maths.h"

#include <optional>
#include <vector>

namespace flumeway {

class SceneryPlan {
public:
    static constexpr float WayStep = 12;    // metres between two places of the way
    static constexpr float Clearance = 17;  // from a slide's middle line

    // An upright cylinder.
    struct Room {
        engine::Vector3 place;
        float radius = 0;
        float above = 0;  // metres from its place
        float below = 0;

        bool IsNear(engine::Vector3 point, float metres) const;
        bool IsCrossedBy(const std::vector<engine::Vector3>& flight) const;  // by one of its places
    };

    // `way`: places along all slides, each slide in riding order.
    SceneryPlan(std::vector<engine::Vector3> way, engine::Vector3 poolAtSeaLevel);
    const std::vector<engine::Vector3>& Way() const { return way; }
    engine::Vector3 Pool() const { return pool; }

    bool TryTake(const Room& room);  // false where a slide or something else is too near
    void Take(const Room& room) { taken.push_back(room); }
    // A free place for a room of that size where riders at `way[index]` look. `rise`: of the place, above the slide.
    std::optional<engine::Vector3> TakeInView(size_t index, Room size, engine::Vector2 rise, float side);

private:
    bool IsBetweenSlides(const Room& room) const;
    bool LoomsOverSlide(const Room& room) const;

    std::vector<engine::Vector3> way;
    engine::Vector3 pool;
    std::vector<Room> taken;
};

}  // namespace flumeway
