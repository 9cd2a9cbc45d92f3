// What passes between the steps of rendering.
#pragma once

#include <cmath>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace soundmaker {

constexpr int Rate = 44100;  // samples a second
constexpr double Pi = 3.14159265358979323846;

struct Sound {
    std::vector<float> left, right;  // right is empty for one channel
};

// Repeats from its seed, so that a recipe always gives the same sound.
class Chance {
public:
    explicit Chance(uint32_t seed) : state(seed * 2654435761u + 12345u) { Next(), Next(); }
    double Next() {  // 0 to 1
        state ^= state << 13, state ^= state >> 17, state ^= state << 5;
        if (state == 0) state = 1;
        return state / 4294967296.0;
    }
    double Between(double low, double high) { return low + (high - low) * Next(); }
    uint32_t Seed() { return uint32_t(Next() * 4294967295.0); }

private:
    uint32_t state;
};

// A smooth random line between -1 and 1 that ends where it began.
class Drift {
public:
    Drift(double changesPerSecond, double seconds, uint32_t seed) : seconds(seconds) {
        Chance chance(seed);
        knots.resize(size_t(std::max(2.0, std::round(changesPerSecond * seconds))));
        for (double& knot : knots) knot = chance.Between(-1, 1);
    }
    double At(double time) const {
        const double place = time / seconds * double(knots.size());
        const size_t index = size_t(place);
        const double t = 0.5 - 0.5 * std::cos((place - double(index)) * Pi);
        return knots[index % knots.size()] * (1 - t) + knots[(index + 1) % knots.size()] * t;
    }

private:
    std::vector<double> knots;
    double seconds;
};

inline double Gain(double decibels) { return std::pow(10, decibels / 20); }
inline double Semitones(double count) { return std::pow(2, count / 12); }

}  // namespace soundmaker
