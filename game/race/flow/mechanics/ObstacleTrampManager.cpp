/*
 * Walks along the track, or along one lane, and sets obstacles until an offset lies on no tube.
 * For each offset FindSpot gives the tube and the pose, and the tube's type decides between
 * SpawnObstacles and SpawnObstaclesDownward. Both copy a prefab, attach it to the tube so that
 * angles are relative to it, and finish in Sink, which lowers and counts it. The choices are drawn
 * from Random as the walk goes on, so the order of the draws is part of the result.
 */
#include "game/race/flow/mechanics/ObstacleTrampManager.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/ListUtils.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/mechanics/MovingObstacles.h"
#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/PathFollowerUtils.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(ObstacleTrampManager, LeftObstacles, CenterObstacles, RightObstacles, JetstreamGO, ClosedTubeObstacles,
       ObstaclesDeltaDistance, MovingObstacleConfig)

namespace {

constexpr float FreePartOfTube = 0.3f;  // of open ones, from their start
constexpr float SurfaceOffset = 1.3f, DeepSurfaceOffset = 1.4f;
constexpr float ClosedTubeObstacleChance = 0.7f;

bool IsMovingObstacleOn() {
    // In slingshot mode this is false even when the mechanic's bit is set.
    return FeatureManager::Configuration().LevelMechanics && !LevelManager::Instance()->IsSlingshotMode() &&
           (LevelMechanicsManager::Instance()->GetActiveLevelMechanics() & LevelMechanicType::MovingObstacle) !=
               LevelMechanicType::None;
}

void Roll(SceneObject& obstacle, Vector2 minMaxAngle) {
    const Vector3 angles = obstacle.LocalEuler();
    // Replaces the roll and keeps the other two angles. They are local, so the obstacle has to be
    // attached to its tube before.
    obstacle.SetLocalEuler({angles.x, angles.y, Random::Range(minMaxAngle.x, minMaxAngle.y)});
}

}  // namespace

bool ObstacleTrampManager::FindSpot(float offset, const TubeList* lane, Spot& spot) {
    const PathFollowerUtils::Place place =
        PathFollowerUtils::FindTube(lane ? *lane : LevelManager::Instance()->Tubes(), offset);
    if (!place.tube) return false;
    spot.tube = place.tube;
    // Offset 130 in a tube of length 40 that begins at 100 gives 0.75. This share stays in the
    // direction of the walk; only the place on the curve is mirrored, to 0.25, when the tube runs
    // backward.
    spot.localPercent = (offset - place.distanceBefore) / place.tube->Length();
    const bool isForward = !place.tube->IsBackward();
    spot.place = PoseOn(place.tube->splineComputer->Curve(), isForward ? spot.localPercent : 1 - spot.localPercent,
                        place.tube->followDirection);
    return true;
}

void ObstacleTrampManager::Spawn(float startingPosition, const TubeList* lane) {
    numberOfObstaclesSpawned = 0;
    const Vector2 gap = ObstaclesDeltaDistance;
    // The smallest step is half of this gap, so with 0 the walk below would never move on.
    if (gap.x <= 0) return Log::Error("Obstacles need a gap above 0");
    Spot spot;
    for (float offset = startingPosition; FindSpot(offset, lane, spot);) {
        const TubeType type = spot.tube->GetTubeType();
        // This short step holds wherever nothing is tried, and in closed and downward tubes. With
        // a gap of 20 to 40 they are tried every 10, while open tubes get 20 to 40 between tries.
        float step = gap.x / 2;
        if (type == TubeType::Downward && !spot.tube->isDownwardStartOrEnd) {
            SpawnObstaclesDownward(spot);
        } else if (spot.tube->ObstaclesAvailable && (type == TubeType::Closed || spot.localPercent > FreePartOfTube)) {
            SpawnObstacles(spot);
            // The long step is taken even when SpawnObstacles chose nothing.
            if (type != TubeType::Closed) step = Random::Range(gap.x, gap.y);
        }
        offset += step;
    }
}

ObstacleTrampManager::Template ObstacleTrampManager::RandomStaticObstacle() const {
    // The set is drawn first and each has the same chance, so an obstacle in a small set comes up
    // more often than one in a large set.
    const int set = Random::Range(0, 3);
    return ExtensionMethodsList::GetRandomValue(set == 0 ? LeftObstacles : set == 1 ? CenterObstacles : RightObstacles);
}

// Each one comes once before any comes again.
ObstacleTrampManager::Template ObstacleTrampManager::NextClosedTubeObstacle() {
    if (ClosedTubeObstacles.empty()) return nullptr;
    // A negative index means that a new round is due, as does one past the end. Since the list is
    // shuffled anew, the last of one round can also be the first of the next.
    if (currentClosedTubeObstacleIndex < 0 || currentClosedTubeObstacleIndex >= int(ClosedTubeObstacles.size())) {
        currentClosedTubeObstacleIndex = 0;
        ListUtils::ShuffleList(ClosedTubeObstacles);
    }
    return ClosedTubeObstacles[size_t(currentClosedTubeObstacleIndex++)];
}

ObstacleTrampManager::Template ObstacleTrampManager::ChooseObstacle(const TubeSceneController& tube,
                                                                    bool isMovingObstacle) {
    Template chosen;
    // In normal tubes 4 to 10 out of 0 to 10 give a static obstacle, 7 in 11, and the rest
    // JetstreamGO. Other open types get nothing here, so only a moving obstacle can fill them.
    if (tube.GetTubeType() == TubeType::Closed)
        chosen = Random::Value() <= ClosedTubeObstacleChance ? NextClosedTubeObstacle() : RandomStaticObstacle();
    else if (tube.GetTubeType() == TubeType::Normal)
        chosen = Random::Range(0, 11) > 3 ? RandomStaticObstacle() : JetstreamGO;
    // Comes last and replaces what was chosen, even by nothing when there are no templates. The
    // caller passes true only with MovingObstacleConfig set, and without it no chance is drawn
    // here.
    if (isMovingObstacle && Random::Range(0, 11) <= MovingObstacleConfig->_spawnChance)
        chosen = MovingObstacleConfig->GetObstaclePrefab();
    return chosen;
}

// From the spline to the floor, which is the deeper the higher the slides of this race are.
void ObstacleTrampManager::Sink(SceneObject& obstacle, Vector3 down) {
    // Only the height is scaled: 1.3 down at a multiplier of 2 becomes 2.6, while a sideways part
    // stays as it is.
    obstacle.SetPosition(obstacle.Position() +
                         Vector3(down.x, down.y * WideTubeLateral::TubeHeightMultiplier(), down.z));
    ++numberOfObstaclesSpawned;
}

void ObstacleTrampManager::SpawnObstacles(const Spot& spot) {
    const Template prefab = ChooseObstacle(*spot.tube, MovingObstacleConfig && IsMovingObstacleOn());
    if (!prefab) return;
    SceneObject& obstacle = Copy(*prefab, spot.place.position, spot.place.rotation);
    obstacle.SetParent(&spot.tube->Owner());
    // Read before Roll, so it follows the tube's up. Afterwards it would follow the obstacle's
    // lean and push it to the side.
    const Vector3 down = obstacle.Up() * -SurfaceOffset;  // it stands in the middle, and leans there
    if (const Ref<ObstacleController> controller = obstacle.GetComponent<ObstacleController>()) {
        Roll(obstacle, controller->minMaxAngle);
        WideTubeLateral::ApplyToLocalScaleX(&obstacle, spot.tube);
    } else if (const Ref<MovingObstacleBlades> blades = obstacle.GetComponent<MovingObstacleBlades>()) {
        // A quarter turn about its own up lays its right along the slide, so that the blades sweep
        // across. Up doesn't change by it, so Sink still goes straight to the floor.
        obstacle.SetLocalRotation(obstacle.LocalRotation() * Quaternion::Euler(0, 90, 0));
        // Each call flips the sign, so wheels placed one after the other turn in opposite
        // directions.
        blades->Initialize(MovingObstacleConfig->_rotationSpeed * float(MovingObstacleConfig->GetRotationDirection()));
        return Sink(obstacle, obstacle.Up() * -DeepSurfaceOffset);
    }
    Sink(obstacle, down);
}

void ObstacleTrampManager::SpawnObstaclesDownward(const Spot& spot) {
    // Of 100 values, 0 to 44 take the right set, 45 to 89 the left one, and the last 10 the first
    // center obstacle, or nothing if there is none.
    const int chance = Random::Range(0, 100);
    Template prefab;
    if (chance <= 44) prefab = ExtensionMethodsList::GetRandomValue(RightObstacles);
    else if (chance <= 89) prefab = ExtensionMethodsList::GetRandomValue(LeftObstacles);
    else if (!CenterObstacles.empty()) prefab = CenterObstacles.front();
    if (!prefab) return;
    SceneObject& obstacle = Copy(*prefab, spot.place.position, spot.place.rotation);
    obstacle.SetParent(&spot.tube->Owner());
    if (const Ref<ObstacleController> controller = obstacle.GetComponent<ObstacleController>())
        Roll(obstacle, controller->minMaxAngle);
    WideTubeLateral::ApplyToLocalScaleX(&obstacle, spot.tube);
    // Up is read after Roll here, unlike in SpawnObstacles, so the obstacle sinks along its own
    // leaning axis towards the wall it leans to.
    Sink(obstacle, obstacle.Up() * -DeepSurfaceOffset);
}

}  // namespace flumeway
