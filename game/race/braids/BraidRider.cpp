/*
 * Moves one racer's place, a section with a chain and a piece, along a side lane and back to the
 * track. Ride sets the three together and Leave clears them together, so an empty Section means
 * the main chain. Distances are asked of the section, which measures them along the main chain.
 * Choices live apart from the place and survive leaving a lane.
 */
#include "game/race/braids/BraidRider.h"

#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/BraidSection.h"

namespace flumeway {

using namespace engine;

void BraidRider::Ride(std::shared_ptr<const BraidSection> section, int chain, int piece) {
    Section = std::move(section);
    Chain = chain;
    Piece = piece;
}

void BraidRider::FollowStrandOf(const BraidRider& other) {
    // If the other has no section, this rider keeps its own place.
    if (other.Section) Ride(other.Section, other.Chain, other.Piece);
}

float BraidRider::DistanceBeforePiece() const { return Section ? Section->DistanceBefore(Chain, Piece) : 0; }

float BraidRider::ProgressLength(float tubeLength) const {
    return Section ? Section->MainLength(Chain, Piece) : tubeLength;
}

BraidRider::Tube BraidRider::Advance(float& distanceBefore) {
    // The caller must have checked that there is a section.
    const LaneChain& pieces = Section->PiecesOf(Chain);
    if (Piece + 1 < int(pieces.size()) && pieces[Piece + 1]) {
        ++Piece;
        distanceBefore = DistanceBeforePiece();
        return pieces[Piece];
    }
    // Both the distance and the exit tube are read before Leave, which drops the section and
    // resets the chain.
    distanceBefore = Section->EndDistanceOf(Chain);
    const Tube exit = Section->ExitTubeOf(Chain);
    Leave();
    return exit;
}

bool BraidRider::TryPlace(float distance, Tube& tube, float& along01) {
    if (!Section) return false;
    // The end is exclusive: a distance exactly there belongs to the tube after the lane. On this
    // path tube and along01 stay untouched.
    if (distance < Section->StartDistance() || distance >= Section->EndDistanceOf(Chain)) {
        Leave();
        return false;
    }
    Piece = Section->PieceAt(Chain, distance);
    tube = Section->PiecesOf(Chain).at(Piece);
    // A share of the main length that the piece stands for, not of its own length: 105 in a piece
    // that begins at 100 and counts for 20 gives 0.25.
    along01 = InverseLerp(0, Section->MainLength(Chain, Piece), distance - DistanceBeforePiece());
    return bool(tube);
}

TubeList BraidRider::TubesAhead(int sharedTubesAfter) const {
    TubeList ahead;
    if (!Section) return ahead;
    const LaneChain& pieces = Section->PiecesOf(Chain);
    ahead.assign(pieces.begin() + Max(Piece, 0), pieces.end());
    for (int steps = 1; steps <= sharedTubesAfter; ++steps) ahead.push_back(Section->TrackTubeAfter(Chain, steps));
    // Steps beyond the track's end were added as null and go here, so the list can be shorter than
    // asked for.
    ahead.remove_if([](const Tube& tube) { return !tube; });
    return ahead;
}

void BraidRider::RecordChoice(int sectionIndex, char letter) {
    Choices = BraidRouter::RecordChoice(std::move(Choices), sectionIndex, letter, true);
}

void BraidRider::RecordChoiceIfMissing(int sectionIndex, char letter) {
    Choices = BraidRouter::RecordChoice(std::move(Choices), sectionIndex, letter, false);
}

}  // namespace flumeway
