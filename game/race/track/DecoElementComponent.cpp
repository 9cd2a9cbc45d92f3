/*
 * Passes a rider's touch on a decoration to the effect that handles it, and carries collider
 * shapes between a decoration and its placement data. The handler is searched for once and cached;
 * the effects then switch target objects and their particles, for the player's character alone.
 * Race events make the confetti ready again or stop it. Collider shapes are captured in the root's
 * space and written back the inverse way, and both directions choose the collider by the same
 * rule.
 */
#include "game/race/track/DecoElementComponent.h"

#include "engine/picture/ParticleSystem.h"
#include "engine/space/Collider.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/track/CustomLevelData.h"

namespace flumeway {

using namespace engine;

FIELDS(DecoElementComponent, Address, UseSplineAnchor, AnchorTubeIndex, AnchorSplinePercent, LocalOffsetFromSpline,
       LocalEulerAngles, OverrideDistanceLod, ActiveDistance, InactiveDistance)
FIELDS(FxDecoBehaviour, _objectsToEnable, _disableTargetsOnAwake, _triggerOnce)
FIELDS(FxConfettiDecoBehaviour)
FIELDS(FxWinFireworksDecoBehavior)
FIELDS(FxWaterScreenSplashDecoBehavior)

// Who is told.

void DecoElementComponent::CacheCollisionHandler(Ref<IDecoCollisionHandler> handler) {
    _cachedCollisionHandler = handler;
    // Also set when the handler is null, so a decoration without one is not searched again at each
    // touch.
    _hasResolvedCollisionHandler = true;
}

Ref<IDecoCollisionHandler> DecoElementComponent::FindCollisionHandler() const {
    if (const Ref<IDecoCollisionHandler> above = Owner().FindAbove<IDecoCollisionHandler>()) return above;
    return Owner().FindBelow<IDecoCollisionHandler>(true);
}

void DecoElementComponent::NotifyCharacterCollision(Ref<CharRigidController> rider) {
    if (!rider) return;
    if (!_hasResolvedCollisionHandler) CacheCollisionHandler(FindCollisionHandler());
    if (_cachedCollisionHandler) _cachedCollisionHandler->OnDecoCharacterTriggerEnter(rider);
}

// The volume.

namespace {

// The first enabled box wins even when a sphere comes before it; the first enabled sphere counts
// just where there is no such box. Other kinds are passed over.
Ref<Collider> FindSupportedCollider(const SceneObject& root) {
    Ref<Collider> sphere;
    for (const Ref<Collider>& collider : root.FindAllBelow<Collider>(true)) {
        if (!collider->IsEnabled()) continue;
        if (dynamic_cast<BoxCollider*>(collider.Get())) return collider;
        if (!sphere && dynamic_cast<SphereCollider*>(collider.Get())) sphere = collider;
    }
    return sphere;
}

// A divisor within 1e-4 of zero counts as 1: 2 over 0 gives 2, while 2 over -4 gives -0.5.
float SafeDivide(float a, float b) { return a / (Abs(b) > 1e-4f ? b : 1); }
Vector3 SafeDivide(Vector3 a, Vector3 b) { return {SafeDivide(a.x, b.x), SafeDivide(a.y, b.y), SafeDivide(a.z, b.z)}; }
float MaxAbsComponent(Vector3 v) { return Max(Abs(v.x), Max(Abs(v.y), Abs(v.z))); }

// How many units of one object's space make one of the other's.
Vector3 Between(const SceneObject& from, const SceneObject& to) {
    // A collider's object at world scale 6 and a root at 2 give 3, so a size of 1 there is 3 in
    // the root's space.
    return SafeDivide(from.WorldScale(), to.WorldScale());
}
// A sphere has one radius, so the largest axis by magnitude stands for the whole scale: (1, -4, 2)
// against (2, 2, 2) gives 2.
float RadiusBetween(const SceneObject& from, const SceneObject& to) {
    const float divisor = MaxAbsComponent(to.WorldScale());
    return divisor > 0 ? MaxAbsComponent(from.WorldScale()) / divisor : 1;
}

}  // namespace

void DecoColliderUtility::CaptureColliderData(Ref<SceneObject> root, DecoElementPlacement& placement) {
    if (!root) return;
    const Ref<Collider> collider = FindSupportedCollider(*root);
    placement.HasCollider = bool(collider);
    placement.ColliderType = DecoColliderType::None;
    // Centre, size and radius keep their earlier values here, but HasCollider and the type already
    // say that there is none.
    if (!collider) return;
    const SceneObject& object = collider->Owner();
    placement.ColliderSize = {};
    placement.ColliderRadius = 0;
    if (const auto* const box = dynamic_cast<BoxCollider*>(collider.Get())) {
        placement.ColliderType = DecoColliderType::Box;
        // The way through world space takes in rotation and offset between the two objects; the
        // size below gets just the ratio of scales.
        placement.ColliderCenter = root->ToLocal(object.ToWorld(box->Center()));
        placement.ColliderSize = box->Size() * Between(object, *root);
    } else if (const auto* const sphere = dynamic_cast<SphereCollider*>(collider.Get())) {
        placement.ColliderType = DecoColliderType::Sphere;
        placement.ColliderCenter = root->ToLocal(object.ToWorld(sphere->Center()));
        placement.ColliderRadius = sphere->Radius() * RadiusBetween(object, *root);
    }
}

void DecoColliderUtility::ApplyColliderPolicy(Ref<SceneObject> instance, const DecoElementPlacement& placement) {
    if (!instance) return;
    if (!placement.HasCollider) {
        for (const Ref<Collider>& collider : instance->FindAllBelow<Collider>(true)) Destroy(collider);
        return;
    }
    const Ref<Collider> collider = FindSupportedCollider(*instance);
    if (!collider) return;
    const SceneObject& object = collider->Owner();
    const Vector3 center = object.ToLocal(instance->ToWorld(placement.ColliderCenter));
    // The shape changes only where the collider's kind agrees with the recorded type; a box with a
    // Sphere record keeps its own centre and size.
    if (auto* const box = dynamic_cast<BoxCollider*>(collider.Get());
        box && placement.ColliderType == DecoColliderType::Box) {
        box->SetCenter(center);
        box->SetSize(placement.ColliderSize * Between(*instance, object));
    }
    if (auto* const sphere = dynamic_cast<SphereCollider*>(collider.Get());
        sphere && placement.ColliderType == DecoColliderType::Sphere) {
        sphere->SetCenter(center);
        sphere->SetRadius(placement.ColliderRadius * RadiusBetween(*instance, object));
    }
}

// Effects.

namespace {

void PlayAll(const SceneObject& root) {
    for (const Ref<ParticleSystem>& particles : root.FindAllBelow<ParticleSystem>(true)) particles->Play(true);
}
void StopAll(const SceneObject& root) {
    for (const Ref<ParticleSystem>& particles : root.FindAllBelow<ParticleSystem>(true))
        particles->Stop(true, ParticleStop::EmittingAndClear);
}

}  // namespace

void FxDecoBehaviour::OnDecoCharacterTriggerEnter(Ref<CharRigidController> rider) {
    const Ref<CharController> character = rider ? rider->charController : nullptr;
    if (!character || character->charType() != CharController::CharType::Player || (_triggerOnce && _hasTriggered))
        return;
    _hasTriggered = true;
    SetEffectActive(true);
}

void FxDecoBehaviour::SetEffectActive(bool active) {
    for (const Ref<SceneObject>& target : _objectsToEnable) {
        if (!target) continue;
        // Activation comes first so that the particles play on an object that has been switched
        // on.
        target->SetActive(active);
        if (active) PlayAll(*target);
    }
}

void FxConfettiDecoBehaviour::OnDecoCharacterTriggerEnter(Ref<CharRigidController> rider) {
    const Ref<EliminationRaceManager> rounds = EliminationRaceManager::Registered();
    // Without a round manager it acts as usual. A touch ignored here leaves _hasTriggered alone,
    // so it does not use up a single trigger.
    if (!rounds || !rounds->IsPlayerOut()) FxDecoBehaviour::OnDecoCharacterTriggerEnter(rider);
}

void FxConfettiDecoBehaviour::OnCreate() {
    if (_disableTargetsOnAwake) SetEffectActive(false);
}

void FxConfettiDecoBehaviour::OnEnable() {
    Listen(EventBus::OnEliminationRaceScreenShown, &FxConfettiDecoBehaviour::StopTriggeredEffects);
    Listen(EventBus::OnRaceStart, &FxConfettiDecoBehaviour::PrepareForRace);
    Listen(EventBus::OnRestartLevel, &FxConfettiDecoBehaviour::PrepareForRace);
    PrepareForRace();
}

void FxConfettiDecoBehaviour::PrepareForRace() {
    // Gives a once-only effect its trigger back for the next race.
    _hasTriggered = false;
    if (_disableTargetsOnAwake) SetEffectActive(false);
}

void FxConfettiDecoBehaviour::StopTriggeredEffects() {
    // Clears particles below the owner as well, which switching off the targets alone would not
    // reach. _hasTriggered stays, so a once-only effect remains spent until PrepareForRace.
    StopAll(Owner());
    SetEffectActive(false);
}

void FxWaterScreenSplashDecoBehavior::OnStart() {
    if (_disableTargetsOnAwake) SetEffectActive(false);
}

void FxWaterScreenSplashDecoBehavior::SetEffectActive(bool active) {
    // Without targets, the particles below the owner are the effect itself.
    if (!_objectsToEnable.empty()) FxDecoBehaviour::SetEffectActive(active);
    else if (active) PlayAll(Owner());
    else StopAll(Owner());
}

}  // namespace flumeway
