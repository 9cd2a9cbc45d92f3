// How far a racer in the air has come, judged by the track below it and by where it is about to land.
#include "engine/space/Spline.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/BraidSection.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/AirLandingDistance.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/AirborneArc.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float AIR_RACE_SORT_REFRESH_INTERVAL_SECONDS = 0.1f;
constexpr float POOL_ARC_CREDIT_MARGIN = 1;
constexpr float POOL_ARC_LOOKAHEAD_SECONDS = 4;
constexpr int POOL_ARC_SEGMENTS = 16;
constexpr int AIR_ARC_SEGMENTS = 5;
constexpr float AIR_ARC_SECONDS = 1.5f;
constexpr float AIR_ARC_MIN_SEGMENT_LENGTH = 0.01f;

float ShareAlong(const TubeSceneController& tube, double percent) {
    return float(tube.IsBackward() ? 1 - percent : percent);
}

// Surely: no part of a tube is further from its middle than the tube is long.
bool IsFurther(const SplineCurve& tube, Vector3 point, float squaredDistance) {
    const float atLeast = Distance(tube.Evaluate(0.5).position, point) - tube.Length();
    return atLeast > 0 && atLeast * atLeast > squaredDistance;
}

Vector3 PlaceAfter(const CharController& racer, float seconds) {
    CharRigidController& rigid = *racer.charRigidController;
    return AirborneArc::Sample(racer.GetCurrentPosition(), rigid.Body().LinearVelocity(), Abs(rigid.GravityForce),
                               seconds);
}

}  // namespace

float PathFollower::Nearest::Progress() const {
    return distanceBefore + strand.ProgressLength(tube->Length()) * ShareAlong(*tube, percent);
}

PathFollower::Nearest PathFollower::FindNearestTube(Vector3 point) const {
    Nearest nearest;
    const auto takeIfNearer = [&](const Tube& tube) {
        if (!tube || !tube->splineComputer) return false;
        const SplineCurve& curve = tube->splineComputer->Curve();
        if (nearest && IsFurther(curve, point, nearest.squaredDistance)) return false;
        const double percent = curve.Project(point);
        const float distance = (curve.Evaluate(percent).position - point).LengthSquared();
        if (nearest && distance >= nearest.squaredDistance) return false;
        nearest.tube = tube;
        nearest.percent = percent;
        nearest.squaredDistance = distance;
        return true;
    };
    const auto scan = [&](const TubeList& tubes) {
        float before = 0;
        for (const Tube& tube : tubes) {
            if (takeIfNearer(tube)) {
                nearest.lane = &tubes;
                nearest.distanceBefore = before;
            }
            before += tube ? tube->Length() : 0;
        }
        if (nearest.lane == &tubes) nearest.laneLength = before;
    };
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<SceneManager> generator = level ? level->DefaultLevelGenerator : nullptr;
    const int lanes = generator ? generator->LaneCount() : 0;
    if (HasLaneSequence() && lanes > 0) {
        for (int i = 0; i < lanes; ++i)
            if (const TubeList* const lane = generator->GetLaneSequence(i)) scan(*lane);
    } else if (const TubeList* const tubes = Sequence()) {
        scan(*tubes);
    }
    const TrackBraids* const braids = HasLaneSequence() ? nullptr : TrackBraids::WithSections();
    if (!braids) return nearest;
    for (const std::shared_ptr<BraidSection>& section : braids->BraidSections())
        for (int chain = 1; section->IsComplete() && chain < BraidRouter::ChainCount; ++chain)
            for (int piece = 0; piece < int(section->PiecesOf(chain).size()); ++piece) {
                if (!takeIfNearer(section->PiecesOf(chain)[piece])) continue;
                nearest.strand.Ride(section, chain, piece);
                nearest.distanceBefore = nearest.strand.DistanceBeforePiece();
            }
    return nearest;
}

bool PathFollower::TryComputeAirborneRaceDistance(Vector3 point, float& distance, float& remaining) const {
    const Nearest nearest = FindNearestTube(point);
    if (!nearest) return false;
    distance = nearest.Progress();
    remaining = nearest.laneLength - distance;
    return true;
}

void PathFollower::AccumulateAirborneRaceDistance(Vector3 point, float& distance, float& remaining) const {
    float pointDistance = 0, pointRemaining = 0;
    if (!TryComputeAirborneRaceDistance(point, pointDistance, pointRemaining)) return;
    distance = AirborneRaceProgress::Ratchet(distance, pointDistance);
    remaining = AirborneRaceProgress::RatchetRemaining(remaining, pointRemaining);
}

void PathFollower::RefreshRaceSortDistance() {
    if (_trackCompleted) return;
    const float total = SequenceTotalLength();
    float distance = FollowerDistancePassed, remaining = total - FollowerDistancePassed;
    const bool isFlying = !isFollowing && charController && charController->charRigidController &&
                          charController->CharacterAlive() && !charController->IsOnTube();  // nor who waits on the grid
    if (!isFlying) {  // who fell counts where he left the slide: his flight led nowhere
        RaceSortDistance = distance;
        RaceSortRemaining = remaining;
        return;
    }
    const float now = RaceDeterminism::Time();
    if (now < _nextAirRaceSortRefreshTime) return;
    _nextAirRaceSortRefreshTime = now + AIR_RACE_SORT_REFRESH_INTERVAL_SECONDS;
    if (charController->charType() == CharController::CharType::Player) {
        AccumulateAirborneRaceDistance(charController->GetCurrentPosition(), distance, remaining);
        Vector3 landing;
        if (IsArcHeadingForPool()) {
            distance = AirborneRaceProgress::Ratchet(
                distance, AirborneRaceProgress::PoolCreditDistance(total, POOL_ARC_CREDIT_MARGIN));
            remaining = AirborneRaceProgress::RatchetRemaining(remaining, POOL_ARC_CREDIT_MARGIN);
        } else if (TryCastArcLandingPoint(landing)) {
            AccumulateAirborneRaceDistance(landing, distance, remaining);
        }
    }
    RaceSortDistance = AirborneRaceProgress::Ratchet(RaceSortDistance, distance);
    RaceSortRemaining = AirborneRaceProgress::RatchetRemaining(RaceSortRemaining, remaining);
}

bool PathFollower::IsArcHeadingForPool() const {
    const Ref<GameManager> game = GameManager::Registered();
    Bounds water;
    if (!game || !game->poolController || !game->poolController->TryGetWaterSurfaceBounds(water)) return false;
    const Vector3 low = water.Min(), high = water.Max();
    for (int i = 1; i <= POOL_ARC_SEGMENTS; ++i) {
        const Vector3 at = PlaceAfter(*charController, POOL_ARC_LOOKAHEAD_SECONDS / POOL_ARC_SEGMENTS * float(i));
        if (at.y <= high.y && at.x >= low.x && at.x <= high.x && at.z >= low.z && at.z <= high.z) return true;
    }
    return false;
}

bool PathFollower::TryCastArcLandingPoint(Vector3& landing) const {
    landing = {};
    Vector3 from = charController->GetCurrentPosition();
    for (int i = 1; i <= AIR_ARC_SEGMENTS; ++i) {
        const Vector3 to = PlaceAfter(*charController, AIR_ARC_SECONDS / AIR_ARC_SEGMENTS * float(i));
        const Vector3 way = to - std::exchange(from, to);
        RaceHit hit;
        if (way.Length() > AIR_ARC_MIN_SEGMENT_LENGTH &&
            RacePhysics::Raycast(to - way, way, hit, way.Length(), charController->layerMask, TriggerRule::Ignore)) {
            landing = hit.point;
            return true;
        }
    }
    return false;
}

bool PathFollower::TryGetTrackPointAhead(Vector3 position, float distanceAhead, float maxProjectionDistance,
                                         float minRaceDistance, Vector3& point, bool& isPastTrackEnd) const {
    constexpr float DefaultMaxSqrDistance = 10000;
    point = position;
    isPastTrackEnd = false;
    const TubeList* const tubes = Sequence();
    if (!tubes || tubes->empty()) return false;

    _landingTubes.clear();
    _landingTubeLengths.clear();
    int nearest = -1;
    float nearestSqrDistance = 0, along = 0, before = 0, passed = 0;
    for (const Tube& tube : *tubes) {
        const bool hasSpline = tube && tube->splineComputer;
        _landingTubes.push_back(hasSpline ? tube.Get() : nullptr);
        _landingTubeLengths.push_back(hasSpline ? tube->Length() : -1);
        if (!hasSpline) continue;
        const float start = std::exchange(passed, passed + tube->Length());
        const SplineCurve& curve = tube->splineComputer->Curve();
        if (nearest >= 0 && IsFurther(curve, position, nearestSqrDistance)) continue;
        const double percent = curve.Project(position);
        const float distance = (curve.Evaluate(percent).position - position).LengthSquared();
        if (nearest >= 0 && distance >= nearestSqrDistance) continue;
        nearest = int(_landingTubes.size()) - 1;
        nearestSqrDistance = distance;
        along = tube->Length() * ShareAlong(*tube, percent);
        before = start;
    }
    const float limit =
        maxProjectionDistance < 0 ? DefaultMaxSqrDistance : maxProjectionDistance * maxProjectionDistance;
    if (nearest < 0 || nearestSqrDistance > limit) return false;

    const float raceDistance = before + along;
    const bool isAnchor = AirLandingDistance::IsNearestAnchor(raceDistance, minRaceDistance);
    int index;
    if (!AirLandingDistance::TryLocate(_landingTubeLengths, isAnchor ? nearest : 0,
                                       isAnchor ? along + Max(0.0f, distanceAhead)
                                                : AirLandingDistance::Get(raceDistance, minRaceDistance, distanceAhead),
                                       index, along, isPastTrackEnd))
        return false;
    const TubeSceneController& tube = *_landingTubes[size_t(index)];
    const float share = tube.Length() > 0 ? Clamp01(along / tube.Length()) : 1;
    point = tube.splineComputer->Curve().Evaluate(ShareAlong(tube, share)).position;
    return true;
}

}  // namespace flumeway
