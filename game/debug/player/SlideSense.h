// Where across the slide a player would ride: clear of obstacles and of the rivals before and behind, over the
// boosters, and into a rival who rides alongside.
#pragma once

#include "engine/space/Collider.h"

#include <array>
#include <vector>

namespace flumeway {

class CharController;

class SlideSense {
public:
    float ChooseRoll(const CharController& rider);  // degrees

private:
    static constexpr int Lines = 21;     // across the slide
    static constexpr float Widest = 80;  // degrees of roll, of the outermost
    static float RollOf(int line) { return Widest * (2 * float(line) / (Lines - 1) - 1); }

    void FindObstacles();
    void Weigh(const CharController& rider, const engine::Collider& thing, float range, float cost);

    std::array<float, Lines> costs{};
    std::vector<engine::Ref<engine::Collider>> obstacles;
    double nextSearch = 0;  // of the frame clock
};

}  // namespace flumeway
