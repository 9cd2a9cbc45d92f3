// How racers find their way where lanes part. A slot is a lane's place from the left, 0 to 2; a chain is its number
// within a section, where 0 is the one that stands in the track's list.
#pragma once

#include "engine/core/Maths.h"

#include <string>

namespace flumeway {

struct BraidRouter {
    static constexpr int MainChain = 0;
    static constexpr int LeftChain = 1;
    static constexpr int RightChain = 2;
    static constexpr int ChainCount = 3;
    static constexpr char NoChoice = 'X';

    static int SlotFromRoll(float rollDegrees, float thresholdDegrees);
    static int WeightedSlot(float unitValue, float weightLeft, float weightCentre, float weightRight);
    static float HashedUnitValue(uint32_t levelSeed, int racerStream, int sectionIndex);  // in [0, 1)
    static int ChainForSplitSlot(int slot) { return slot == 0 ? LeftChain : slot == 2 ? RightChain : MainChain; }
    static int SlotOfChain(int chain) { return chain == LeftChain ? 0 : chain == RightChain ? 2 : 1; }

    // A racer's choices are a text with a letter for each section.
    static char SlotLetter(int slot) { return slot == 0 ? 'L' : slot == 2 ? 'R' : 'C'; }
    static char ChainLetter(int chain) { return SlotLetter(SlotOfChain(chain)); }
    static std::string RecordChoice(std::string choices, int sectionIndex, char letter, bool overwrite);
    static std::string ChoicesForSections(std::string choices, int sectionCount);

    // The roll, in degrees, that leads from a slide's axis to a point: 0 straight below it, 90 to the frame's right.
    static float RollTowards(engine::Vector3 axisPoint, engine::Quaternion frame, engine::Vector3 point);
    // How far from the inner lane's axis the outer lane begins, for a rider `reach` from the axis.
    static float LaneBoundary(float separation, float reach, float minRollDeg);
    static bool IsOverOtherLane(float offsetTowardOuter, float boundary, bool onInnerLane, float margin) {
        return onInnerLane ? offsetTowardOuter > boundary + margin : offsetTowardOuter < boundary - margin;
    }
};

}  // namespace flumeway
