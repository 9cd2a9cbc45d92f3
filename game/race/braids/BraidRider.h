// Where one racer is while it rides a side lane, and which lanes it has taken in this race. On the main chain it has
// no section: it simply follows the track's list then.
#pragma once

#include "game/race/track/ILevelGenerator.h"

#include <memory>
#include <string>

namespace flumeway {

class BraidSection;

class BraidRider {
public:
    using Tube = engine::Ref<TubeSceneController>;

    std::shared_ptr<const BraidSection> Section;  // it may outlive its track: ask the generator before following it
    int Chain = -1;
    int Piece = -1;
    std::string Choices;    // a letter for each section
    int FloorSwitches = 0;  // changes of lane on the floor of a split

    bool IsOnSideStrand() const { return bool(Section); }
    void ResetRace() { *this = {}; }
    void Ride(std::shared_ptr<const BraidSection> section, int chain, int piece);
    void Leave() { Ride(nullptr, -1, -1); }
    void FollowStrandOf(const BraidRider& other);

    float DistanceBeforePiece() const;
    float ProgressLength(float tubeLength) const;  // what its tube counts for in the race
    // To its next piece, or out of the section. None where the track ends.
    Tube Advance(float& distanceBefore);
    // To the piece at a race distance; it leaves the section where that lies outside.
    bool TryPlace(float distance, Tube& tube, float& along01);
    TubeList TubesAhead(int sharedTubesAfter) const;  // from its piece on, and so many of the track after the lane

    void RecordChoice(int sectionIndex, char letter);
    void RecordChoiceIfMissing(int sectionIndex, char letter);
    void RecordFloorSwitch() { ++FloorSwitches; }
};

}  // namespace flumeway
