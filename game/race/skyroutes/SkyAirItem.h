// A thing on a flight route that acts on whoever flies through it: a booster, an obstacle. Racers on a slide pass it
// by.
#pragma once

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/race/simulation/IRacerTriggerReceiver.h"
#include "game/race/skyroutes/SkyAirEffects.h"
#include "game/race/skyroutes/planning/SkyAirItemPlan.h"

#include <memory>
#include <optional>

namespace engine {
class Collider;
class SceneObject;
}  // namespace engine

namespace flumeway {

class CharController;
class ISkyAirItemListener;
class SkyAirItemIdleSound;
enum class HapticEvent;
enum class SFXAudioType;

// Lets each racer through once; an item for a single use only the first one.
class SkyAirItemTriggerGate {
public:
    explicit SkyAirItemTriggerGate(bool isSingleUse = false) : _isSingleUse(isSingleUse) {}
    bool TryTrigger(engine::Ref<CharRigidController> racer);

private:
    bool _isSingleUse;
    std::vector<engine::Ref<CharRigidController>> _racers;
};

class SkyAirItem : public engine::Component, public IRacerTriggerReceiver {
    COMPONENT_TYPE(SkyAirItem, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;

    SkyAirItem();
    engine::Ref<engine::Collider> _trigger;
    Object _visual;       // hidden when it breaks
    Object _breakEffect;  // shown then
    SFXAudioType _playerSfx, _extraSfx;
    bool _hasExtraSfx = false;
    HapticEvent _playerHaptic;
    engine::Ref<SkyAirItemIdleSound> _idleSound;

    // What burns behind the racer for a while: a flame, on a rocket in the place of the racer's glider if it has one.
    Object _racerTrailPrefab, _backRocketPrefab;
    float _flameSeconds = 3.5f;
    engine::Vector3 _backRocketLocalPosition, _backRocketLocalEuler;
    float _backRocketScale = 1;
    engine::Vector3 _flameLocalPosition, _flameLocalEuler;  // on the rocket

    void Init(const SkyAirItemPlan& plan, int routeIndex, int airItemIndex,
              std::weak_ptr<ISkyAirItemListener> listener);
    void OnRacerTriggerEnter(engine::Ref<engine::Collider> racerBox) override;

private:
    void NotifyPlayer();
    void PlayTrail(CharController& racer) const;
    void Break();
    Object SpawnBackRocket(CharController& racer, engine::SceneObject& glider, Object& mount) const;
    Object SpawnFlame(CharController& racer, const Object& rocket) const;

    std::vector<std::unique_ptr<ISkyAirEffect>> _effects;
    std::optional<SkyAirItemTriggerGate> _gate;  // none before Init
    bool _isSingleUse = false;
    std::weak_ptr<ISkyAirItemListener> _listener;
    int _routeIndex = 0, _airItemIndex = 0;
};

}  // namespace flumeway
