/*
 * Stands an island at a tube's position and rotation, hides small props close to the track, and
 * swaps the global fog while the island exists. Creation records the props' bounds in island
 * space, so that SetPosition can later carry them to wherever the island stands and test them
 * against points sampled on the track's curves. Race events switch the content child on and off.
 * The delayed hide and the handlers that restore the content share coroutineCanceled: whoever
 * settles the visibility first sets it, and a hide still waiting then does nothing.
 */
#include "game/presentation/world/EnvironmentController.h"

#include "engine/picture/Environment.h"
#include "engine/space/Collider.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(EnvironmentController, isStartEnvironment, useFogRuntime, fogStart, fogEnd, fogColor, fogEnabled)

bool PropClearance::IsClearableProp(Vector3 boundsSize, bool hasCollider, float maxSize) {
    // Squared size below 1e-10 counts as empty bounds, which have nothing to hide. With a maxSize
    // of 40, bounds of 12 x 5 x 40 pass and 12 x 5 x 41 do not.
    return !hasCollider && boundsSize.LengthSquared() >= 1e-10f &&
           Max(Max(boundsSize.x, boundsSize.y), boundsSize.z) <= maxSize;
}

bool PropClearance::IsWithinReach(const Bounds& propBounds, const std::vector<Vector3>& trackSamples, float reach) {
    // Both sides stay squared, so a reach of 6 accepts a squared distance of up to 36. Without
    // samples the answer is false.
    return std::ranges::any_of(trackSamples,
                               [&](Vector3 at) { return propBounds.DistanceSquared(at) <= reach * reach; });
}

void EnvironmentController::OnCreate() {
    _batches = Owner().FindAllBelow<BatchingParent>(true);
    CacheProps();
}

void EnvironmentController::CacheProps() {
    // SetPosition moves and turns the island after this, so world bounds would go stale; local
    // ones stay valid and are converted again in HidePropsOnTrack.
    const Matrix4 toLocal = Owner().World().AffineInverse();
    for (const Ref<MeshRenderer>& renderer : Owner().FindAllBelow<MeshRenderer>(true)) {
        // A renderer that is inactive at this moment is never considered later, even if it is
        // switched on. Whatever belongs to a pool is left out too.
        if (!renderer->IsActiveAndEnabled() || renderer->FindAbove<PoolController>()) continue;
        const Bounds bounds = renderer->WorldBounds();
        if (PropClearance::IsClearableProp(bounds.Size(), bool(renderer->GetComponent<Collider>()), MaxClearedPropSize))
            _props.push_back({renderer, bounds.Transformed(toLocal), {}});
    }
}

void EnvironmentController::OnStart() {
    const Ref<WorldManager> worlds = WorldManager::Registered();
    // Unless all three hold, no handler is registered and race events leave the content child as
    // it is.
    if (FeatureManager::IsOn(&FeatureConfiguration::HybridMeta) && worlds && worlds->environment) {
        worlds->environment->Add(*this);
        EventBus::OnRaceStart.Add(this, &EnvironmentController::HideEnvironment);
        EventBus::OnMainMenu.Add(this, &EnvironmentController::OnMainMenuEnvironment);
        EventBus::OnSlingshotPlay.Add(this, &EnvironmentController::RestoreEnvironment);
        EventBus::OnRestartLevel.Add(this, &EnvironmentController::RestoreForNextRound);
    }
    if (useFogRuntime) {
        const EnvironmentSettings& now = Environment::Current();
        // Must be saved before ApplyFog overwrites the settings, or OnDestroy would put the
        // island's own fog back.
        prevFog = {now.fog, now.fogColor, now.fogStart, now.fogEnd};
        ApplyFog();
    }
    if (!Owner().Children().empty()) content = Owner().Children()[0];
}

void EnvironmentController::OnDestroy() {
    if (useFogRuntime) {
        EnvironmentSettings& now = Environment::Current();
        now.fog = prevFog.enabled;
        now.fogColor = prevFog.color;
        now.fogStart = prevFog.start;
        now.fogEnd = prevFog.end;
    }
}

void EnvironmentController::ApplyFog() const {
    if (!FeatureManager::HasConfiguration()) return;
    EnvironmentSettings& now = Environment::Current();
    now.fog = fogEnabled;
    now.fogColor = fogColor;
    now.fogStart = fogStart;
    now.fogEnd = fogEnd;
}

void EnvironmentController::HideEnvironment() {
    // Lowered at each race start, so only a restore or a menu visit after this moment can call off
    // the hide.
    coroutineCanceled = false;
    if (!isStartEnvironment) return;
    UIManager::Instance()->StartRoutine(HideLater(this));  // the island may be switched off meanwhile
}

Routine EnvironmentController::HideLater(Ref<EnvironmentController> island) {
    constexpr float SecondsIntoRace = 3;
    co_await Seconds(SecondsIntoRace);
    // Everything is asked again after the wait: within those three seconds the island may be gone,
    // the race left or the content restored.
    if (island && GameManager::GameStarted() && island->content && !island->coroutineCanceled)
        island->content->SetActive(false);
}

void EnvironmentController::OnMainMenuEnvironment() {
    const Ref<WorldManager> worlds = WorldManager::Registered();
    if (isStartEnvironment && worlds && worlds->environment) worlds->environment->UseFogOf(*this);
    // In Slingshot mode the start island stays hidden in the menu until OnSlingshotPlay restores
    // it; in all other cases the content is shown.
    if (LevelManager::CurrentMode() != LevelMode::Slingshot || !isStartEnvironment) return RestoreEnvironment();
    coroutineCanceled = true;
    if (content) content->SetActive(false);
}

// A cup's rounds follow each other without the menu.
void EnvironmentController::RestoreForNextRound() {
    if (LevelManager::IsNormalMode()) RestoreEnvironment();
}

void EnvironmentController::RestoreEnvironment() {
    // Without this a HideLater still waiting would switch the content off again.
    coroutineCanceled = true;
    if (content) content->SetActive(true);
}

void EnvironmentController::SetPosition(Ref<TubeSceneController> tube) {
    if (!tube) return;
    Owner().SetPlace(tube->Owner().Position(), tube->Owner().Rotation());
    if (!isStartEnvironment) {
        AlignPoolWithStart(*tube);
        // The position is read again here because AlignPoolWithStart may have moved the tube.
        ApplyPoolSize(tube->Owner().Position());
    }
    // Comes last, as the steps above may still move the island and the props are tested where it
    // finally stands.
    HidePropsOnTrack();
}

void EnvironmentController::AlignPoolWithStart(TubeSceneController& finish) {
    if (!FeatureManager::HasConfiguration()) return;
    const auto& generation = FeatureManager::Configuration().LevelGeneration;
    const float ahead = generation.Config().minStartFinishDistance;
    // Goes on only with poolForwardEnabled set and either generation testing false or a distance
    // of zero or less.
    if (!generation.Config().poolForwardEnabled || (generation && ahead > 0)) return;
    const Ref<PoolController> pool = Owner().FindBelow<PoolController>(true);
    const Ref<LevelManager> levels = LevelManager::Registered();
    const Ref<TubeSceneController> start =
        levels && levels->LevelGenerator ? levels->LevelGenerator->StartingTube() : nullptr;
    if (!pool || !start) return;
    const auto flat = [](Vector3 way) { return Vector3(way.x, 0, way.z); };
    const Vector3 forward = flat(start->Owner().Forward());
    // A start tube pointing almost straight up leaves a flattened forward shorter than 0.01, too
    // short to give a direction, so world forward takes its place.
    const Vector3 direction = forward.LengthSquared() > 1e-4f ? forward.Normalized() : Vector3::Forward();
    // Brings the pool to the point that lies ahead units before the start tube, without changing
    // heights. With the start at x 0, z 0, direction (0, 0, 1), ahead 50 and the pool at x 3, z
    // 70, the offset is (-3, 0, -20). Island and finish tube both get it, so they stay together.
    const Vector3 offset = flat(start->Owner().Position() + direction * ahead - pool->Owner().Position());
    Owner().SetPosition(Owner().Position() + offset);
    finish.SetWorldPose(finish.Owner().Position() + offset, finish.Owner().Rotation());
}

void EnvironmentController::ApplyPoolSize(Vector3 anchor) {
    const float multiplier = PoolSizeFeature::GetSizeMultiplier();
    if (Approximately(multiplier, 1)) _poolSizeScaler.Reset(&Owner(), anchor);
    else _poolSizeScaler.Apply(&Owner(), anchor, multiplier);
}

void EnvironmentController::SampleTube(const TubeSceneController& tube) {
    // At least one step, so a tube of no length neither divides by zero nor leaves the list empty.
    // A length of 10 gives 4 steps and 5 samples, both ends included.
    const int count = Max(1, CeilToInt(tube.Length() / PropClearanceSampleSpacing));
    _trackSamples.clear();
    for (int i = 0; i <= count; ++i)
        _trackSamples.push_back(tube.splineComputer->Curve().Evaluate(double(i) / count).position);
}

void EnvironmentController::HidePropsOnTrack() {
    // Undone before any of the returns below, so that props come back when the track has changed
    // or no longer qualifies.
    for (const Ref<Renderer>& renderer : _propsHiddenOnTrack)
        if (renderer) renderer->SetEnabled(true);
    _propsHiddenOnTrack.clear();
    const Ref<LevelManager> levels = LevelManager::Registered();
    const Ref<SceneManager> track = levels ? levels->DefaultLevelGenerator : nullptr;
    if (_props.empty() || !track || !track->IsTrackComplete() || levels->Mode != LevelMode::Normal) return;
    for (Prop& prop : _props) prop.world = prop.local.Transformed(Owner().World());
    for (const Ref<TubeSceneController>& tube : Scenes::FindComponents<TubeSceneController>()) {
        if (tube == track->StartingTube() || tube == track->FinishTube() || !tube->splineComputer) continue;
        SampleTube(*tube);
        Bounds reach{_trackSamples[0], {}};
        for (const Vector3 at : _trackSamples) reach.Encapsulate(at);
        // The box grows by the radius on each side, so it misses no prop within reach. It is a
        // cheap first test before the distances to the single samples.
        reach.extents = reach.extents + Vector3::One() * PropClearanceRadius;
        for (const Prop& prop : _props) {
            if (!prop.renderer || !prop.renderer->IsEnabled() || !prop.world.Intersects(reach) ||
                !PropClearance::IsWithinReach(prop.world, _trackSamples, PropClearanceRadius))
                continue;
            // A prop hidden for one tube fails the IsEnabled test for the next, which keeps it
            // from being listed twice.
            prop.renderer->SetEnabled(false);
            _propsHiddenOnTrack.push_back(prop.renderer);
        }
    }
}

}  // namespace flumeway
