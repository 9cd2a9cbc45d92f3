/*
 * Moves a follower through a list of tubes and hands it from each tube to the next. A physics step
 * reads the percent that the follower component or the race world has reached, turns it into a way
 * in the tube and, near the tube's end, looks up the next tube and passes on the way left over.
 * The list is the lane's where one is set, else the level's. Placing and handing over attach the
 * tube first and set the percent after, because currentL is worked out from currentSpline.
 * InitFollower picks the first tube, without which StartFollow does nothing.
 */
#include "game/race/riders/PathFollower.h"

#include "engine/core/Time.h"
#include "engine/space/SplineFollower.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/BraidSection.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/riders/CharController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PathFollowerUtils.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(PathFollower, charController, splineFollower)

namespace {

// A share of the spline, not a distance: a forward tube counts as ended from percent 0.999 on, a
// backward one from 0.001 down.
constexpr double SPLINE_END_PERCENT_EPSILON = 0.001;
constexpr int LaunchRampLookAheadTubes = 8;

// Calling an empty std::function throws, so a callback that was not set is skipped here.
void Tell(const std::function<void()>& callback) {
    if (callback) callback();
}

// Turns a way in the direction of travel into a spline percent. On a backward tube of length 50, a
// way of 10 is the point at distance 40 from the spline's start.
double PercentAtWay(const TubeSceneController& tube, float way) {
    const SplineCurve& curve = tube.splineComputer->Curve();
    return curve.PercentAt(tube.IsBackward() ? curve.Length() - way : way);
}

}  // namespace

void PathFollower::OnStart() { startPos = Owner().Position(); }

void PathFollower::InitFollower() {
    // Comes before Sequence() is asked below, so that a race begins on the main track and not on
    // the lane of the last one.
    ClearLaneSequence();
    _braid.ResetRace();
    Owner().SetPosition(startPos);
    FollowerDistancePassed = TotalPassedTubesLength = RaceSortDistance = RaceSortRemaining = 0;
    _nextAirRaceSortRefreshTime = 0;
    _trackCompleted = false;

    const Ref<LevelManager> level = LevelManager::Registered();
    if (level && level->PathFallowListener) level->PathFallowListener->AddFollower(this);
    const TubeList* const tubes = Sequence();
    currentSpline = tubes && !tubes->empty() ? tubes->front() : nullptr;
    if (charController) DotsRaceSimulation::RegisterRider(this, charController);
    if (splineFollower) SetFollowerPercent(0);
}

void PathFollower::AttachDots() {
    _dotsDriven = true;
    // Taken over before the component is switched off, so FollowerPercent() gives the same place
    // before and after the change of source.
    _dotsPercent = splineFollower->Percent();
    splineFollower->SetEnabled(false);
}

void PathFollower::DetachDots() {
    _dotsDriven = false;
    splineFollower->SetEnabled(true);
}

// Following.

void PathFollower::StartFollow() {
    if (!currentSpline) return;
    const bool isOnTube = splineFollower->spline == currentSpline->splineComputer;
    // Read before the spline is assigned, and put back only where it still means the same place:
    // on the same spline, or when the race world holds the percent.
    const double percent = FollowerPercent();
    splineFollower->spline = currentSpline->splineComputer;
    splineFollower->follow = true;
    if (isOnTube || _dotsDriven) SetFollowerPercent(percent);
    if (charController) charController->SetFollowingTubeCallback();
    isFollowing = true;
    // A step without any way: it refreshes the distance and tells the callback at once, and a
    // follower that already stands at the end of its tube is handed over now.
    Follow(0);
}

void PathFollower::StopFollow() {
    splineFollower->follow = false;
    PauseFollow();
}

void PathFollower::PauseFollow() {
    isFollowing = false;
    _nextAirRaceSortRefreshTime = 0;
}

void PathFollower::SetSpeed(float speed) {
    // The sign carries the direction on the spline and is chosen from the tube at the time of the
    // call; OnPhysicsStep takes the absolute value again.
    splineFollower->followSpeed = currentSpline && currentSpline->IsBackward() ? -Abs(speed) : Abs(speed);
}

void PathFollower::OnPhysicsStep() {
    if (isFollowing) Follow(splineFollower->follow ? Abs(splineFollower->followSpeed) * Time::FixedStep() : 0);
}

void PathFollower::Follow(float intendedWay) {
    const float before = currentL;
    currentL = WayInTube();
    const float moved = Abs(currentL - before);
    // The two differ when a tube was changed between steps, by a placement for example. Ways in
    // different tubes cannot be subtracted, so the last speed stays. Otherwise 0.4 moved in a step
    // of 0.02 seconds gives 20.
    if (previousSpline == currentSpline) currentSpeed = moved / Time::FixedStep();
    // What the step should have covered but did not is handed on, so that a tube's end costs no
    // speed.
    if (IsAtEnd()) CharReachedSplineEnd(intendedWay - moved);
    else if (currentSpline) FollowerDistancePassed = TotalPassedTubesLength + ProgressInTube();
    Tell(followerUpdateCallback);
    previousSpline = currentSpline;
}

double PathFollower::FollowerPercent() const { return _dotsDriven ? _dotsPercent : splineFollower->Percent(); }

bool PathFollower::IsAtEnd() const {
    if (!currentSpline) return false;
    const float percent = float(FollowerPercent());
    return currentSpline->IsBackward() ? percent <= float(SPLINE_END_PERCENT_EPSILON)
                                       : percent >= float(1 - SPLINE_END_PERCENT_EPSILON);
}

float PathFollower::WayInTube() const {
    if (!currentSpline || !currentSpline->splineComputer) return 0;
    const SplineCurve& curve = currentSpline->splineComputer->Curve();
    const float distance = curve.DistanceAt(FollowerPercent());
    return currentSpline->IsBackward() ? curve.Length() - distance : distance;
}

float PathFollower::ProgressInTube() const {
    const float percent = float(FollowerPercent());
    // Measured by percent, unlike WayInTube, which measures along the curve. At percent 0.25 a
    // backward tube is three quarters done.
    return _braid.ProgressLength(currentSpline->Length()) * (currentSpline->IsBackward() ? 1 - percent : percent);
}

// From tube to tube.

const TubeList* PathFollower::Sequence() const {
    if (HasLaneSequence()) return _laneTubes;
    const Ref<LevelManager> level = LevelManager::Registered();
    return level && level->LevelGenerator ? &level->LevelGenerator->Tubes() : nullptr;
}

// `carryOver` is what the rest of this step's way would have been.
void PathFollower::CharReachedSplineEnd(float carryOver) {
    if (!splineFollower || !splineFollower->spline) return;
    // Told while the old tube is still current. The tube is read only afterwards, so a change made
    // by the callback counts.
    Tell(reachedSplineEndCallback);
    const Tube left = currentSpline;
    if (!left) return;

    // A tube ends a little before its end: what the rider gained there is taken off the next time.
    carryOver -= left->splineComputer->Curve().Length() - currentL + handedOverEarly;
    // With 0.2 of the step left at 99.95 of 100, the next tube starts at 0.2 - 0.05 = 0.15. With
    // nothing left the result is -0.05: the next tube starts at 0 and the 0.05 is kept as a debt
    // for its end.
    handedOverEarly = Max(0.0f, -carryOver);
    carryOver = Max(0.0f, carryOver);
    if (!HasLaneSequence() && TryAdvanceBraid(carryOver)) return;

    float passed = 0;
    Tube next;
    if (const TubeList* const tubes = Sequence()) {
        // Sums the track up to and including the tube just left. With lengths 30, 40 and 50,
        // leaving the second gives 70 and the third as next. Empty entries count as 0, and a tube
        // that is not in the list leaves next empty.
        auto at = tubes->begin();
        while (at != tubes->end() && *at != left) passed += *at ? (*at)->Length() : 0, ++at;
        if (at != tubes->end()) passed += left->Length(), ++at;
        if (at != tubes->end()) next = *at;
    }
    if (!next) {
        if (IsStillBuilding(left)) return;  // it waits here and asks again in the next step
        TotalPassedTubesLength = passed;
        // Cleared before the callbacks, which therefore find no current tube; the finish tests use
        // the local copy.
        currentSpline = nullptr;
        StopFollow();
        if (IsFinishTube(left)) InvokeFinishReached(left);
        else Tell(reachedLaneDeadEndCallback);
        return;
    }
    TotalPassedTubesLength = passed;
    HandOver(next, carryOver);
}

void PathFollower::HandOver(Tube next, float carryOver) {
    const Tube left = currentSpline;
    // The next tube is entered even when a jump follows, so the jump starts with the follower
    // already attached to its target.
    EnterTube(next, carryOver);
    if (left->isCutTube && charController && charController->ShouldTriggerCutTubeJump(next)) {
        StopFollow();
        charController->JumpFromCutTube(next);
        Tell(reachedCutTubeEndCallback);
    } else if (charController && !charController->IsPlayer()) {
        charController->ForceUpdatePositionAndRotation();  // the race world posed the bot where the tube before ended
    }
}

void PathFollower::EnterTube(Tube tube, float way) {
    Attach(tube);
    SetFollowerPercent(PercentAtWay(*tube, way));
}

void PathFollower::Attach(Tube tube, bool tellRacer) {
    // Must be set before any SetFollowerPercent, which reads it both to place a rider in the race
    // world and to work out currentL.
    currentSpline = tube;
    splineFollower->spline = tube->splineComputer;
    splineFollower->direction = tube->followDirection;
    if (!_dotsDriven) splineFollower->Rebuild();
    if (tellRacer && charController) charController->SetFollowingTubeCallback();
}

bool PathFollower::IsStillBuilding(const Tube& last) const {
    const Ref<LevelManager> level = LevelManager::Registered();
    if (!level || IsFinishTube(last)) return false;
    // On the main track, a missing finish tube means that more tubes are to come.
    if (!HasLaneSequence()) return level->LevelGenerator && !level->LevelGenerator->FinishTube();
    const Ref<SceneManager> generator = level->DefaultLevelGenerator;
    const int lane = generator ? ResolveLaneIndex(*generator) : -1;
    // A lane that the generator does not know counts as complete, so its last tube is a dead end
    // rather than a place to wait.
    return lane >= 0 && !generator->IsLaneComplete(lane);
}

bool PathFollower::IsFinishTube(const Tube& tube) { return tube->isLaneFinishEnd || IsMainFinishTube(tube); }
bool PathFollower::IsMainFinishTube(const Tube& tube) {
    const Ref<LevelManager> level = LevelManager::Registered();
    return level && level->LevelGenerator && level->LevelGenerator->FinishTube() == tube;
}

void PathFollower::InvokeFinishReached(const Tube& left) {
    // Without a callback for lane finishes, such a finish is treated as the main one and completes
    // the track.
    if (left->isLaneFinishEnd && !IsMainFinishTube(left) && reachedLaneFinishCallback)
        return reachedLaneFinishCallback();
    MarkTrackCompleted();
    Tell(reachedLastTubeEndCallback);
}

void PathFollower::MarkTrackCompleted() {
    _trackCompleted = true;
    FollowerDistancePassed = RaceSortDistance = SequenceTotalLength();
    RaceSortRemaining = 0;
}

bool PathFollower::TryGetSuccessorTube(Tube from, int steps, Tube& successor) const {
    successor = nullptr;
    const TubeList* const tubes = Sequence();
    if (!from || steps <= 0 || !tubes) return false;
    TrackBraids::Section section;
    int chain = 0, piece = 0;
    // Pieces of a side chain are looked up in their section; those of the main chain go on to the
    // sequence below.
    if (const TrackBraids* const braids = TrackBraids::WithSections();
        braids && braids->TryFindBraidPiece(from, section, chain, piece) && chain != BraidRouter::MainChain)
        return section->TryGetSuccessor(chain, piece, steps, successor);
    auto at = std::find(tubes->begin(), tubes->end(), from);
    // In a list A, B, C, two steps from A give C, and three stop at the end and give false, as
    // does a tube that is not in the list.
    for (; steps > 0 && at != tubes->end(); --steps) ++at;
    if (at != tubes->end()) successor = *at;
    return bool(successor);
}

bool PathFollower::IsLaunchRampWithin(float distance) const {
    if (!currentSpline) return false;
    if (currentSpline->isCutTube) return true;
    // The distance to the start of the next tube. At 20 in a tube of 50 it is 30, so a distance of
    // 60 looks at the next tube; if that is 40 long and no ramp, 70 is out of reach and the search
    // ends.
    float ahead = currentSpline->Length() - WayInTube();
    Tube next;
    for (int i = 1; i <= LaunchRampLookAheadTubes && distance > ahead; ++i) {
        if (!TryGetSuccessorTube(currentSpline, i, next)) return false;
        if (next->isCutTube) return true;
        ahead += next->Length();
    }
    return false;
}

// Placing.

void PathFollower::SetFollowerPercent(double percent) {
    if (_dotsDriven) {
        _dotsPercent = Clamp(percent, 0.0, 1.0);
        DotsRaceSimulation::PlaceRider(this, currentSpline, _dotsPercent);
    } else {
        splineFollower->SetPercent(percent);
    }
    // Keeps a placement from being measured as movement by the next Follow.
    currentL = WayInTube();
}

void PathFollower::SetFollowOffsetDistance(float raceDistance) {
    const TubeList* const tubes = Sequence();
    // A place on a braid strand is tried first and, if it is taken, does the whole job.
    if (!tubes || TrySetBraidStrandOffset(raceDistance)) return;
    const PathFollowerUtils::Place place = PathFollowerUtils::FindTube(*tubes, raceDistance);
    TotalPassedTubesLength = place.distanceBefore;
    if (!place.tube) return;
    handedOverEarly = 0;
    // At race distance 130, in a tube of length 40 that starts at 100, the share is 0.75, which is
    // percent 0.25 on a backward tube.
    const float share = (raceDistance - place.distanceBefore) / place.tube->Length();
    Attach(place.tube);
    SetFollowerPercent(place.tube->IsBackward() ? 1 - share : share);
}

void PathFollower::SetFollowOffsetSpline(Tube tube, float percent) {
    const TubeList* const tubes = Sequence();
    if (!tube || !tubes) return;
    const PathFollowerUtils::Place place = PathFollowerUtils::FindTube(*tubes, tube);
    TotalPassedTubesLength = place.distanceBefore;
    if (!place.tube) return;
    _braid.Leave();
    Attach(tube);
    // Used as the spline's own percent, with no turning round for a backward tube.
    SetFollowerPercent(percent);
}

float PathFollower::AdjustReviveDistanceForCutTubeStart(float raceDistance) const {
    constexpr float Share = 0.1f, MostUnits = 5;
    const TubeList* const tubes = Sequence();
    if (!tubes) return raceDistance;
    const PathFollowerUtils::Place place = PathFollowerUtils::FindTube(*tubes, raceDistance);
    if (!place.tube || !place.tube->isCutTube) return raceDistance;
    // A tube of length 30 gives 3 units past its start, one of 80 the full 5.
    return place.distanceBefore + Min(Share * place.tube->Length(), MostUnits);
}

void PathFollower::FindNearest() {
    constexpr float MaxProjectionSqrDistance = 10000;
    const Nearest nearest = FindNearestTube(charController->GetCurrentPosition());
    // The limit is squared, so it stands for 100 units. Beyond it the follower is left as it was.
    if (!nearest || nearest.squaredDistance > MaxProjectionSqrDistance)
        return charController->NearestPositionNotFound();
    if (HasLaneSequence() && nearest.lane != _laneTubes) SetLaneSequence(nearest.lane);  // it came down on another lane
    _braid.Leave();
    _braid.FollowStrandOf(nearest.strand);
    RecordBraidLanding(nearest.tube);
    handedOverEarly = 0;
    TotalPassedTubesLength = nearest.distanceBefore;
    // The racer is not told yet: its callback comes after the percent is set, when the new place
    // is complete.
    Attach(nearest.tube, false);
    SetFollowerPercent(nearest.percent);
    charController->SetFollowingTubeCallback();
    charController->NearestPositionFound();
}

// Lanes.

void PathFollower::SetLaneSequence(const TubeList* lane) {
    _laneTubes = lane;
    // No list has this size, so the next SequenceTotalLength() sums the new lane afresh.
    _laneTotalLengthCount = -1;
}

float PathFollower::SequenceTotalLength() const {
    if (!HasLaneSequence()) {
        const Ref<LevelManager> level = LevelManager::Registered();
        return level && level->LevelGenerator ? level->LevelGenerator->SpawnedSceneLength() : 0;
    }
    // A lane may still grow, so the sum is renewed when the number of tubes changes. A tube whose
    // length alone changes is not noticed.
    if (_laneTotalLengthCount != int(_laneTubes->size())) {
        _laneTotalLengthCount = int(_laneTubes->size());
        _laneTotalLength = 0;
        for (const Tube& tube : *_laneTubes) _laneTotalLength += tube ? tube->Length() : 0;
    }
    return _laneTotalLength;
}

int PathFollower::ResolveLaneIndex(SceneManager& generator) const {
    if (!HasLaneSequence()) return -1;
    for (int i = 0; i < generator.LaneCount(); ++i) {
        const TubeList* const lane = generator.GetLaneSequence(i);
        // Lanes are matched by their first and last tubes, not by the address of the list.
        if (lane && !lane->empty() && lane->front() == _laneTubes->front() && lane->back() == _laneTubes->back())
            return i;
    }
    return -1;
}

}  // namespace flumeway
