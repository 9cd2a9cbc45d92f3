#include "game/race/track/CollectableController.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Loop.h"
#include "engine/space/Collider.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/skyroutes/SkyItemHoming.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/CustomLevelRuntimeOptimizer.h"
#include "game/race/track/PickupFeedback.h"

namespace flumeway {

using namespace engine;

FIELDS(CollectableController, isSkyRouteItem, rotationSpeed, visualContainer, boxCollider, collectFx, collectFxTemplate,
       _collectableExtraVisuals, freePosition, OverrideDistanceLod, ActiveDistance, InactiveDistance)
FIELDS(CoinController, rotationSpeed, visualContainer, boxCollider, collectFx, collectFxTemplate)
FIELDS(CollectablePickupController, visualContainer, BackgroundSun, CollectEffects, CollectEffectsTemplate)

namespace {

constexpr float SkyRouteActiveDistance = 800, SkyRouteInactiveDistance = 850;
constexpr float CollectFxSeconds = 2, COLLECT_DESTROY_DELAY_SECONDS = 3;

// False when there is no effect at all: then nothing holds the pickup any longer.
bool PlayCollectEffect(SceneObject& pickup, const Ref<SceneObject>& own, const Ref<FxObject>& shared) {
    if (PickupFeedback::PlayPooled(shared, own, pickup)) return true;
    if (!own) return false;
    own->SetParent(nullptr);
    own->SetActive(true);
    Destroy(own, CollectFxSeconds);
    return true;
}

}  // namespace

void PickupSpin::Turn(const Ref<SceneObject>& visual, float degreesPerSecond) {
    if (Loop::IsHeadless()) return;
    ThinOut(*visual);  // before it is seen: what the camera flies past comes into view right before it
    owed += degreesPerSecond * Time::Delta();
    if (!renderer || !renderer->IsActiveAndEnabled()) renderer = visual->FindBelow<Renderer>();
    if (renderer && !renderer->WasSeen()) return;
    visual->SetLocalRotation(visual->LocalRotation() * Quaternion::AngleAxis(std::exchange(owed, 0), Vector3::Up()));
}

// What is not taken passes close to the camera, and would fill the picture.
void PickupSpin::ThinOut(SceneObject& visual) {
    constexpr float Nearby = 9;  // metres from the camera, where the shader begins to leave something out
    const Ref<Camera> camera = Camera::Main();
    const bool isNearby = camera && Distance(camera->Owner().Position(), visual.Position()) < Nearby;
    if (std::exchange(isThin, isNearby) == isNearby) return;
    static Static<std::vector<Ref<Renderer>>> parts;  // kept, since something comes near in every other frame
    parts->clear();
    visual.CollectComponents(*parts, true);
    for (const Ref<Renderer>& part : *parts) ThinsNearby::Thin(*part, "nearby", isThin);
}

void CollectableController::OnCreate() {
    _suppressDistanceLodRegistration = CollectableSpawnManager::SuppressDistanceLodRegistration();
    _renderers = Owner().FindAllBelow<Renderer>(true);
}

void CollectableController::OnEnable() {
    if (!_suppressDistanceLodRegistration) CustomLevelRuntimeOptimizer::TryRegister(this);
    Listen(RaceDeterminism::StepStarted(), &CollectableController::TryReposition);
}

void CollectableController::Setup(int currentPositionPercentage, int numRepositions, int repositionDistance) {
    _maxRepositions = numRepositions;
    _repositionDistancePercentage = repositionDistance;
    _collectablePositionPercentage = currentPositionPercentage;
    _currentRepositionCount = 0;
    _collected = false;
    for (const Ref<SceneObject>& visual : _collectableExtraVisuals) visual->SetActive(true);
}

void CollectableController::OnFrame() {
    if (_runtimeActive && RotateVisuals()) spin.Turn(visualContainer, rotationSpeed);
}

// What the player has passed comes again further on.
void CollectableController::TryReposition() {
    if (!_runtimeActive || _collected || freePosition || !HasRepositions()) return;
    const Ref<CharController> rider = PlayerController::Rider();
    if (!rider || rider->GetCharacterStatus() != CharacterStatus::OnTube) return;
    if (GameManager::Instance()->GetPlayerProgressPercent(rider) <= float(_collectablePositionPercentage + 1)) return;
    const int target = _collectablePositionPercentage + _repositionDistancePercentage;
    if (target > MaxRepositionPercentage) return;
    if (!CollectableSpawnManager::Instance()->TryRepositionCollectable(*this,
                                                                       target)) {  // it tries again in every step
        if (!std::exchange(hasReportedFailure, true))
            Log::Error("Collectable: Error repositioning collectable to {0}%", target);
        return;
    }
    ++_currentRepositionCount;
    _collectablePositionPercentage = target;
}

void CollectableController::Collect() {
    boxCollider->SetEnabled(false);
    _collected = true;
    if (const auto tell = std::exchange(onCollected, nullptr)) tell(this);
    if (PlayCollectEffect(Owner(), collectFx, collectFxTemplate)) DestroyVisual();
    else Destroy(&Owner());
}

void CollectableController::Vanish() {
    boxCollider->SetEnabled(false);
    _collected = true;
    const Ref<SceneObject> self = &Owner();
    PickupFeedback::ShrinkAway(Owner(), [=] { Destroy(self); });
}

void CollectableController::DestroyVisual() {
    const Ref<SceneObject> self = &Owner();
    if (isSkyRouteItem && SkyItemHoming::IsReady()) SkyItemHoming::ChaseAndDestroy(Owner());
    else PickupFeedback::ShrinkAway(Owner(), [=] { Destroy(self); });
}

void CollectableController::ConfigureForSkyRoute(float pickupRadius, float baselinePickupRadius) {
    isSkyRouteItem = freePosition = true;
    CustomLevelRuntimeOptimizer::Unregister(this);
    ConfigureDistanceLod(true, SkyRouteActiveDistance, SkyRouteInactiveDistance);
    visualContainer->SetLocalPosition({});  // on a slide it hangs below its place, over the floor
    if (boxCollider) boxCollider->SetCenter({});
    if (pickupRadius > 0 && baselinePickupRadius > 0 && boxCollider) {
        if (!std::exchange(_hasDefaultBoxColliderSize, true)) _defaultBoxColliderSize = boxCollider->Size();
        boxCollider->SetSize(_defaultBoxColliderSize * (pickupRadius / baselinePickupRadius));
    }
    visualContainer->SetActive(true);
    // The camera flies through. What turns thins out by itself.
    if (!RotateVisuals() && !GetComponent<ThinsNearby>()) Owner().AddComponent<ThinsNearby>();
    SetRuntimeActive(true);
}

void CollectableController::ConfigureDistanceLod(bool useOverride, float activeDistance, float inactiveDistance) {
    OverrideDistanceLod = useOverride;
    ActiveDistance = activeDistance;
    InactiveDistance = inactiveDistance;
}

void CollectableController::ApplySavedDistanceLod(Ref<CollectableController> collectable,
                                                  const CollectableDistanceLodOverride& settings) {
    if (!collectable) return;
    if (settings.OverrideDistanceLod)
        collectable->ConfigureDistanceLod(true, settings.ActiveDistance, settings.InactiveDistance);
    else collectable->OverrideDistanceLod = false;
}

void CollectableController::GetResolvedDistanceLodSqr(float& activeDistanceSqr, float& inactiveDistanceSqr) const {
    const auto [active, inactive] =
        CustomLevelRuntimeOptimizer::ResolveDistanceLodSqr(OverrideDistanceLod, ActiveDistance, InactiveDistance);
    activeDistanceSqr = active;
    inactiveDistanceSqr = inactive;
}

void CollectableController::SetRuntimeActive(bool value) {
    if (value == _runtimeActive) return;
    _runtimeActive = value;
    for (const Ref<Renderer>& renderer : _renderers)
        if (renderer) renderer->SetEnabled(value);
    if (boxCollider && !_collected) boxCollider->SetEnabled(value);
}

void CoinController::OnFrame() { spin.Turn(visualContainer, rotationSpeed); }

void CoinController::Collect() {
    boxCollider->SetEnabled(false);
    const Ref<SceneObject> self = &Owner();
    if (PlayCollectEffect(Owner(), collectFx, collectFxTemplate))
        PickupFeedback::ShrinkAway(Owner(), [=] { Destroy(self); });
    else Destroy(self);
}

void CollectablePickupController::OnStart() { StartRoutine(FaceTheCamera()); }

Routine CollectablePickupController::FaceTheCamera() {
    for (;;) {
        co_await EndOfFrame();
        const Ref<Camera> camera = Camera::Main();
        if (camera && BackgroundSun) BackgroundSun->LookAt(camera->Owner().Position());
    }
}

void CollectablePickupController::Collect(SceneObject& rider) {
    Owner().SetPlace(rider.Position(), rider.Rotation());
    visualContainer->SetActive(false);
    if (!PickupFeedback::PlayPooled(CollectEffectsTemplate, &rider, rider, true) && CollectEffects)
        CollectEffects->SetActive(true);
    Destroy(&Owner(), COLLECT_DESTROY_DELAY_SECONDS);
}

}  // namespace flumeway
