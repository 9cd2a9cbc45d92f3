// Carries one object along the track, from tube to tube, and knows how far it has come. A racer that the race world
// drives keeps its follower component only as a record of its inputs: whether it moves, and how fast.
//
// Percents are those of a tube's spline. Ways and distances are measured in the direction of travel, which on a
// backward tube leads from the spline's end to its start.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/braids/BraidRider.h"

#include <functional>
#include <optional>

namespace engine {
class SplineFollower;
}

namespace flumeway {

class BraidSplitFloor;
class CharController;
class SceneManager;

class PathFollower : public engine::Component {
    COMPONENT_TYPE(PathFollower, engine::Component)

public:
    using Tube = engine::Ref<TubeSceneController>;
    static constexpr int ExecutionOrder = -50;  // the follower component has moved; bodies look where it is

    engine::Ref<CharController> charController;  // none for pickups and projectiles
    engine::Ref<engine::SplineFollower> splineFollower;

    // Told on the way; each may be missing.
    using FollowerUpdateCallback = std::function<void()>;      // after every step
    using ReachedSplineEndCallback = std::function<void()>;    // of any tube
    using ReachedCutTubeEndCallback = std::function<void()>;   // a jump over a gap has begun
    using ReachedLastTubeEndCallback = std::function<void()>;  // the finish
    using ReachedLaneFinishCallback = std::function<void()>;   // of a lane that is not the main one
    using ReachedLaneDeadEndCallback = std::function<void()>;  // no next tube, and no finish
    void SetFollowerUpdateCallback(FollowerUpdateCallback callback) { followerUpdateCallback = std::move(callback); }
    void SetReachedSplineEndCallback(ReachedSplineEndCallback callback) {
        reachedSplineEndCallback = std::move(callback);
    }
    void SetReachedCutTubeEndCallback(ReachedCutTubeEndCallback callback) {
        reachedCutTubeEndCallback = std::move(callback);
    }
    void SetReachedLastTubeEndCallback(ReachedLastTubeEndCallback callback) {
        reachedLastTubeEndCallback = std::move(callback);
    }
    void SetReachedLaneFinishCallback(ReachedLaneFinishCallback callback) {
        reachedLaneFinishCallback = std::move(callback);
    }
    void SetReachedLaneDeadEndCallback(ReachedLaneDeadEndCallback callback) {
        reachedLaneDeadEndCallback = std::move(callback);
    }

    void InitFollower();  // for a race: at the start of the track
    void StartFollow();
    void StopFollow();
    void PauseFollow();  // as above, but the race world goes on moving the racer
    bool IsFollowing() const { return isFollowing; }
    void SetSpeed(float speed);  // metres per second

    // Where it is.
    Tube CurrentSpline() const { return currentSpline; }
    double FollowerPercent() const;
    float FollowerDistancePassed = 0;  // along the track
    float TotalPassedTubesLength = 0;  // of the track before the current tube
    bool TryGetSuccessorTube(Tube from, int steps, Tube& successor) const;
    bool IsLaunchRampWithin(float distance) const;

    // Placing.
    void SetFollowerPercent(double percent);
    void SetFollowOffsetDistance(float raceDistance);
    void SetFollowOffsetSpline(Tube tube, float percent);
    float AdjustReviveDistanceForCutTubeStart(float raceDistance) const;  // off the edge that the racer fell from
    void FindNearest();                                                   // to the racer's body; the racer is told

    // For the ranking. In the air these only move forward.
    float RaceSortDistance = 0, RaceSortRemaining = 0;
    void RefreshRaceSortDistance();
    void MarkTrackCompleted();
    bool TryGetTrackPointAhead(engine::Vector3 position, float distanceAhead, float maxProjectionDistance,
                               float minRaceDistance, engine::Vector3& point, bool& isPastTrackEnd) const;

    // A racing lane, or the main track without one.
    void SetLaneSequence(const TubeList* lane);
    void ClearLaneSequence() { SetLaneSequence(nullptr); }
    bool HasLaneSequence() const { return _laneTubes && !_laneTubes->empty(); }
    float SequenceTotalLength() const;
    int ResolveLaneIndex(SceneManager& generator) const;  // -1 without one

    // Lanes that part and join again.
    void FollowBraidStrandOf(const PathFollower& other);  // for what is placed ahead of a racer
    // On a side lane: from its tube on, then so many of the track; `along` is its way in the first. Else empty.
    TubeList GetBraidStrandTubesAhead(int sharedTubes, float& along) const;
    const std::string& BraidChoices() const { return _braid.Choices; }  // a letter for each section
    int BraidFloorSwitches() const { return _braid.FloorSwitches; }
    struct RollLimits {
        float left = 180, right = 180;  // degrees
    };
    bool TryGetBraidRollLimits(RollLimits& limits) const;
    bool TryGetBraidSplitNeighbours(bool& left, bool& right) const;
    struct BraidSplitMove {  // onto the lane beside, at the same place
        Tube Target;
        int Slot = -1;
        double Percent = 0;
        engine::Vector3 AxisPosition;  // of the target's spline
        engine::Quaternion AxisRotation;
        engine::Vector3 BodyPoint;
    };
    // `pushedSide`: -1 or 1 where the racer has rolled beyond its lane's limit.
    bool TryFindBraidSplitStrandUnder(engine::Vector3 body, int pushedSide, float minRollDeg, float controlYaw,
                                      BraidSplitMove& move) const;
    void MoveToBraidSplitStrand(const BraidSplitMove& move);

    // The race world takes the racer over, and gives it back.
    void AttachDots();
    void DetachDots();
    bool IsDotsDriven() const { return _dotsDriven; }
    void SetDotsPercent(double percent) { _dotsPercent = percent; }

protected:
    void OnStart() override;
    void OnPhysicsStep() override;

private:
    struct Nearest {  // the place on the track that is nearest to a point
        Tube tube;
        const TubeList* lane = nullptr;
        double percent = 0;
        float squaredDistance = 0;
        float distanceBefore = 0, laneLength = 0;
        BraidRider strand;  // where the tube is one of a side lane
        explicit operator bool() const { return bool(tube); }
        float Progress() const;
    };

    const TubeList* Sequence() const;  // null without a level
    void Follow(float intendedWay);
    bool IsAtEnd() const;
    float WayInTube() const;
    float ProgressInTube() const;
    void CharReachedSplineEnd(float carryOver);
    void EnterTube(Tube tube, float way);
    void Attach(Tube tube, bool tellRacer = true);
    bool IsStillBuilding(const Tube& last) const;
    static bool IsFinishTube(const Tube& tube);
    static bool IsMainFinishTube(const Tube& tube);
    void InvokeFinishReached(const Tube& left);
    void HandOver(Tube next, float carryOver);

    bool TryAdvanceBraid(float carryOver);
    bool TryRouteIntoBraidSection(Tube entry, float carryOver);
    int ChooseBraidSlot(const BraidSection& section) const;
    bool IsOnLivingStrand() const;
    bool TrySetBraidStrandOffset(float raceDistance);
    void RecordBraidLanding(Tube tube);
    std::optional<BraidSplitFloor> FindBraidSplitFloor() const;

    Nearest FindNearestTube(engine::Vector3 point) const;
    bool TryComputeAirborneRaceDistance(engine::Vector3 point, float& distance, float& remaining) const;
    void AccumulateAirborneRaceDistance(engine::Vector3 point, float& distance, float& remaining) const;
    bool IsArcHeadingForPool() const;
    bool TryCastArcLandingPoint(engine::Vector3& landing) const;

    FollowerUpdateCallback followerUpdateCallback;
    ReachedSplineEndCallback reachedSplineEndCallback;
    ReachedCutTubeEndCallback reachedCutTubeEndCallback;
    ReachedLastTubeEndCallback reachedLastTubeEndCallback;
    ReachedLaneFinishCallback reachedLaneFinishCallback;
    ReachedLaneDeadEndCallback reachedLaneDeadEndCallback;

    bool isFollowing = false;
    engine::Vector3 startPos;
    Tube currentSpline, previousSpline;
    float currentSpeed = 0;     // measured
    float currentL = 0;         // the way in the current tube, at the last step
    float handedOverEarly = 0;  // by so much it is ahead; the next tube makes it good
    bool _dotsDriven = false;
    double _dotsPercent = 0;  // written by the race world in each step
    float _nextAirRaceSortRefreshTime = 0;
    bool _trackCompleted = false;
    BraidRider _braid;
    const TubeList* _laneTubes = nullptr;
    mutable float _laneTotalLength = 0;
    mutable int _laneTotalLengthCount = -1;                         // of the tubes that the length was summed over
    mutable std::vector<const TubeSceneController*> _landingTubes;  // keep their memory
    mutable std::vector<float> _landingTubeLengths;
};

}  // namespace flumeway
