/*
 * Runs an air item from its setup to the trail it leaves on a racer. Init turns the plan into
 * effects and a gate; until then, entries are ignored. A racer who enters in flight and passes the
 * gate gets the effects, the player also gets sound and haptics, and then the trail starts. From
 * there BurnOut owns the trail, so it doesn't depend on the item. All items share one list of
 * burning trails, which decides when a racer's glider is hidden and shown again.
 */
#include "game/race/skyroutes/SkyAirItem.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/space/Collider.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/skyroutes/SkyAirItemLife.h"
#include "game/race/skyroutes/SkyRouteProgressTracker.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(SkyAirItem, _trigger, _visual, _breakEffect, _playerSfx, _extraSfx, _hasExtraSfx, _playerHaptic, _idleSound,
       _racerTrailPrefab, _backRocketPrefab, _flameSeconds, _backRocketLocalPosition, _backRocketLocalEuler,
       _backRocketScale, _flameLocalPosition, _flameLocalEuler)

namespace {

constexpr float FLAME_FADE_SECONDS = 0.65f;

using Glider = Ref<TransportGlider>;
// One entry for each trail, so a glider appears as often as it has trails burning.
Static<std::vector<Glider>> ACTIVE_TRAILS_BY_GLIDER;  // those that burn now; their gliders are hidden meanwhile

void HideGlider(const Glider& glider) {
    if (!glider) return;
    // Only the first trail hides the model; later ones just add their entry.
    if (std::ranges::count(*ACTIVE_TRAILS_BY_GLIDER, glider) == 0) glider->DisableModel();
    ACTIVE_TRAILS_BY_GLIDER->push_back(glider);
}

void ShowGliderIfLastTrail(const Glider& glider) {
    const auto found = std::ranges::find(*ACTIVE_TRAILS_BY_GLIDER, glider);
    if (found == ACTIVE_TRAILS_BY_GLIDER->end()) return;
    ACTIVE_TRAILS_BY_GLIDER->erase(found);
    // With two trails, the end of the first leaves a count of 1 and the glider stays hidden; the
    // second brings it to 0 and shows it.
    if (glider && std::ranges::count(*ACTIVE_TRAILS_BY_GLIDER, glider) == 0) glider->SyncWithCharacter();
}

ConditionWait UntilGoneOrAfter(const Ref<SceneObject>& object, float seconds) {
    const double end = Time::Now() + seconds;
    // Captures by value, because the condition is still checked after this function has returned.
    return Until([=] { return !object || Time::Now() >= end; });
}

Task<> BurnOut(Ref<SceneObject> flame, Ref<SceneObject> mount, Glider glider, float seconds) {
    co_await UntilGoneOrAfter(flame, seconds);
    // The landing guard may have destroyed the flame already; the mount and the glider's entry
    // must be dealt with all the same.
    if (flame) {
        SkyTrailLandingGuard::StopEmitting(*flame);
        co_await UntilGoneOrAfter(flame, FLAME_FADE_SECONDS);
    }
    if (flame) Destroy(flame);
    if (mount) Destroy(mount);
    ShowGliderIfLastTrail(glider);
}

}  // namespace

bool SkyAirItemTriggerGate::TryTrigger(Ref<CharRigidController> racer) {
    // Nothing clears _racers, so a racer let through once is refused until Init makes a new gate.
    if (_isSingleUse ? !_racers.empty() : std::ranges::count(_racers, racer) > 0) return false;
    _racers.push_back(racer);
    return true;
}

std::vector<std::unique_ptr<ISkyAirEffect>> SkyAirEffects::Create(const std::vector<SkyAirEffectPlan>& plans) {
    std::vector<std::unique_ptr<ISkyAirEffect>> effects;
    for (const SkyAirEffectPlan& plan : plans) {
        // Any kind but SPIN becomes a speed effect, so a new kind needs a branch of its own here.
        // SPIN drops the plan's multiplier and duration.
        if (plan.kind == ESkyAirEffect::SPIN) effects.push_back(std::make_unique<SpinAirEffect>());
        else effects.push_back(std::make_unique<FlightSpeedAirEffect>(plan.multiplier, plan.duration));
    }
    return effects;
}

SkyAirItem::SkyAirItem()
    : _playerSfx(SFXAudioType::boosterPick),
      _extraSfx(SFXAudioType::boosterPick),
      _playerHaptic(HapticEvent::BoosterPickUp) {}

void SkyAirItem::Init(const SkyAirItemPlan& plan, int routeIndex, int airItemIndex,
                      std::weak_ptr<ISkyAirItemListener> listener) {
    _effects = SkyAirEffects::Create(plan.effects);
    _isSingleUse = plan.hideOnTrigger;
    // Replaces an earlier gate, so a second Init forgets who has passed.
    _gate.emplace(_isSingleUse);
    _listener = std::move(listener);
    _routeIndex = routeIndex;
    _airItemIndex = airItemIndex;
    if (_idleSound) _idleSound->Play();
    AudioLibrary::WarmSFX(_playerSfx);
    if (_hasExtraSfx) AudioLibrary::WarmSFX(_extraSfx);
}

void SkyAirItem::OnRacerTriggerEnter(Ref<Collider> racerBox) {
    if (!_gate || !racerBox || racerBox->Owner().Tag() != "character") return;
    const Ref<CharRigidController> body = racerBox->Owner().GetComponent<CharRigidController>();
    const Ref<CharController> racer = body ? body->charController : nullptr;
    // The gate is asked last because TryTrigger records the racer: one turned away on a tube must
    // not use up its pass, nor the only pass of an item for a single use.
    if (!racer || racer->GetCharacterStatus() == CharacterStatus::OnTube || !_gate->TryTrigger(body)) return;
    for (const auto& effect : _effects) effect->Apply(*body, *racer);
    if (racer->IsPlayer()) NotifyPlayer();
    PlayTrail(*racer);
    if (_isSingleUse) Break();
}

void SkyAirItem::NotifyPlayer() {
    AudioLibrary::PlayFromPoolSFX(_playerSfx);
    if (_hasExtraSfx) AudioLibrary::PlayFromPoolSFX(_extraSfx);
    const Ref<GameManager> game = GameManager::Registered();
    if (game && game->_hapticManager) game->_hapticManager->ApplyHaptic(_playerHaptic);
    // The listener is held weakly, so the item neither keeps it alive nor calls it once it is
    // gone.
    if (const auto listener = _listener.lock()) listener->OnAirItemTriggered(_routeIndex, _airItemIndex);
}

void SkyAirItem::Break() {
    if (_idleSound) _idleSound->Stop();
    if (_trigger) _trigger->SetEnabled(false);
    if (_visual) _visual->SetActive(false);
    if (_breakEffect) _breakEffect->SetActive(true);
}

// The trail belongs to the racer and ends by itself.
void SkyAirItem::PlayTrail(CharController& racer) const {
    if (!_racerTrailPrefab || _flameSeconds <= 0) return;
    const Ref<TransportView> transports = TransportView::Of(racer);
    const Glider glider = transports ? transports->currentGlider : nullptr;
    // Must be matched by ShowGliderIfLastTrail at the end of BurnOut; a return in between would
    // leave the glider hidden.
    HideGlider(glider);
    // Stays null without a glider or a rocket prefab, which BurnOut allows for.
    Object mount;
    const Object rocket = glider ? SpawnBackRocket(racer, glider->Owner(), mount) : nullptr;
    const Object flame = SpawnFlame(racer, rocket);
    if (const Ref<SkyTrailLandingGuard> guard = flame->GetComponent<SkyTrailLandingGuard>())
        guard->Init(&racer, FLAME_FADE_SECONDS);
    BurnOut(flame, mount, glider, _flameSeconds);
}

// On a mount that stays level however the glider tilts.
SkyAirItem::Object SkyAirItem::SpawnBackRocket(CharController& racer, SceneObject& glider, Object& mount) const {
    if (!_backRocketPrefab) return nullptr;
    mount = &SceneObject::Create("BackRocketMount", &glider);
    // Cancels the glider's own rotation, so the mount starts out aligned with the glider's parent.
    // The stabilizer added below repeats this as the glider turns.
    mount->SetLocalRotation(glider.LocalRotation().Inverse());
    SceneObject& rocket = Copy(*_backRocketPrefab, mount.Get());
    rocket.SetLocalPlace(_backRocketLocalPosition, Quaternion::Euler(_backRocketLocalEuler));
    rocket.SetLocalScale(Vector3::One() * _backRocketScale);
    // Comes after the rocket is attached, so that it takes the glider's layer too.
    mount->SetLayerOfTree(glider.Layer());
    mount->AddComponent<SkyTrailLandingGuard>().Init(&racer, FLAME_FADE_SECONDS);
    mount->AddComponent<SkyBackRocketStabilizer>().Init(&glider);
    return &rocket;
}

SkyAirItem::Object SkyAirItem::SpawnFlame(CharController& racer, const Object& rocket) const {
    // Without a rocket the flame hangs on the racer itself, at its origin and with the prefab's
    // rotation.
    SceneObject& flame = Copy(*_racerTrailPrefab, rocket ? rocket.Get() : &racer.Owner());
    flame.SetLocalPlace(rocket ? _flameLocalPosition : Vector3(),
                        rocket ? Quaternion::Euler(_flameLocalEuler) : flame.LocalRotation());
    // Undoes the scale inherited from the rocket: at 0.5 the flame gets 2 and ends up at 1. A
    // scale of 0 or less gives 1 instead of a division by zero.
    if (rocket) flame.SetLocalScale(Vector3::One() * (_backRocketScale > 0 ? 1 / _backRocketScale : 1));
    return &flame;
}

}  // namespace flumeway
