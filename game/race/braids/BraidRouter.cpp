/*
 * Pure calculations that turn rolls, weights and positions into lane slots, and keep the text of
 * choices. There is no state, so the same input gives the same lane again.
 */
#include "game/race/braids/BraidRouter.h"

namespace flumeway {

using namespace engine;

int BraidRouter::SlotFromRoll(float rollDegrees, float thresholdDegrees) {
    // Brings the roll to the range around 0 first: with a threshold of 20, 330 counts as -30 and
    // gives slot 0. A roll exactly at the threshold stays in the centre.
    const float roll = DeltaAngle(0, rollDegrees);
    return roll > thresholdDegrees ? 2 : roll < -thresholdDegrees ? 0 : 1;
}

int BraidRouter::WeightedSlot(float unitValue, float weightLeft, float weightCentre, float weightRight) {
    const float left = Max(weightLeft, 0.0f), centre = Max(weightCentre, 0.0f);
    // Negative weights count as 0, and without any weight the centre is taken. Weights 1, 2, 1
    // with 0.5 give the value 2, which lies between 1 and 3: slot 1.
    const float sum = left + centre + Max(weightRight, 0.0f), value = Clamp01(unitValue) * sum;
    return sum <= 0 ? 1 : value < left ? 0 : value < left + centre ? 1 : 2;
}

float BraidRouter::HashedUnitValue(uint32_t levelSeed, int racerStream, int sectionIndex) {
    constexpr uint32_t Range = 1u << 24;
    const uint32_t hash =
        levelSeed * 0x266C89u + uint32_t(racerStream) * 0x852A33u + uint32_t(sectionIndex) * 0xE35E77u + 0x64F4BAu;
    // A float holds 24 bits exactly, so the quotient cannot round up to 1.
    return float(hash % Range) / float(Range);
}

std::string BraidRouter::RecordChoice(std::string choices, int sectionIndex, char letter, bool overwrite) {
    if (sectionIndex < 0) return choices;
    // Skipped sections are filled with NoChoice: R for section 2 turns L into LXR.
    choices = ChoicesForSections(std::move(choices), sectionIndex + 1);
    if (overwrite || choices[sectionIndex] == NoChoice) choices[sectionIndex] = letter;
    return choices;
}

std::string BraidRouter::ChoicesForSections(std::string choices, int sectionCount) {
    if (int(choices.size()) < sectionCount) choices.resize(sectionCount, NoChoice);
    return choices;
}

float BraidRouter::RollTowards(Vector3 axisPoint, Quaternion frame, Vector3 point) {
    const Vector3 way = point - axisPoint;
    const float right = Dot(way, frame * Vector3::Right()), up = Dot(way, frame * Vector3::Up());
    // Too close to the axis there is no direction to measure, so it gives 0. A point as far right
    // as it is below gives 45.
    return right * right + up * up < 1e-10f ? 0 : Atan2(right, -up) * RadiansToDegrees;
}

float BraidRouter::LaneBoundary(float separation, float reach, float minRollDeg) {
    // Where the axes have hardly parted, half their separation is almost 0 and the reach decides.
    // Separation 4, reach 3 and 60 degrees give about 2.6 instead of 2.
    return Max(separation / 2, reach * Sin(Clamp(minRollDeg, 0.0f, 89.0f) * DegreesToRadians));
}

}  // namespace flumeway
