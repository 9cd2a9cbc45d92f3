/*
 * Places boosters beside the track and rewards the racers who touch them. On Process a mechanic
 * hands its configuration to the NearTubeSpawnManager, and on Dispose it has that manager cleared.
 * A pad, or a ring by way of its custom collider, first finds the racer behind the touching
 * collider, then plays the effect, pushes the racer and gives feedback to the player.
 */
#include "game/race/flow/mechanics/AirBoosters.h"

#include "engine/core/Log.h"
#include "engine/space/Collider.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/track/PickupFeedback.h"

namespace flumeway {

using namespace engine;

FIELDS(AirBoosterConfiguration, _showDebugLogs, nearTubeShortcutConfiguration, nearTubeSpawnConfiguration,
       objectToSpawn, _boostDuration, _boostYForce, _boosterPickUpSFX)
FIELDS(BouncePadLevelMechanic, _config, _mixedConfig)
FIELDS(AirBoostRingLevelMechanic, _config)
FIELDS(BouncePad, config, _collectVFX)
FIELDS(AirBoostRing, config, _collectVFX, frontDirection, nextRing)
FIELDS(AirBoostRingCustomCollider, airBoostRing)

namespace {

void FillShortcuts(const AirBoosterConfiguration& config, std::string_view mechanic) {
    NearTubeSpawnManager::Instance()->SpawnShortCutsObjects(config);
    if (config._showDebugLogs) Log::Error("{0} Level Mechanic Processed !", mechanic);
}

// ClearAll isn't told which mechanic asks, so disposing of either one clears the manager as a
// whole. The configuration only decides about the log line and may be missing here.
void EmptyShortcuts(const Ref<AirBoosterConfiguration>& config, std::string_view mechanic) {
    NearTubeSpawnManager::Instance()->ClearAll();
    if (config && config->_showDebugLogs) Log::Error("{0} Level Mechanic Disposed !", mechanic);
}

// The tag must be on the collider's own object, while the controller is searched for from there
// upwards. Anything else that touches a booster yields null, which callers take as "ignore".
Ref<CharRigidController> RacerOf(const Ref<Collider>& box) {
    return box && box->Owner().HasTag("character") ? box->FindAbove<CharRigidController>() : nullptr;
}

// Bots get the same push, but sound and vibration are for the player alone.
void TellPlayer(const CharRigidController& racer, const AirBoosterConfiguration& config) {
    if (!racer.charController || !racer.charController->IsPlayer()) return;
    AudioLibrary::PlaySFX(config._boosterPickUpSFX);
    HapticManager::Apply(HapticEvent::BoosterPickUp);
}

}  // namespace

// The header only declares the enum without its values, so the default sound has to be named here.
AirBoosterConfiguration::AirBoosterConfiguration() : _boosterPickUpSFX(SFXAudioType::startBoost) {}

void BouncePadLevelMechanic::Process(Tube, const TubeList&) {
    const LevelMechanicType active = LevelMechanicsManager::Instance()->GetActiveLevelMechanics();
    // The active mechanics are a bit mask: with the ring bit set as well, pads are placed by the
    // mixed configuration instead of their own.
    const bool isMixed = (active & LevelMechanicType::AirBoostRing) != LevelMechanicType::None;
    FillShortcuts(isMixed ? *_mixedConfig : *_config, "Bounce Pad");
}
void BouncePadLevelMechanic::Dispose() { EmptyShortcuts(_config, "Bounce Pad"); }

void AirBoostRingLevelMechanic::Process(Tube, const TubeList&) { FillShortcuts(*_config, "Air Boost Ring"); }
void AirBoostRingLevelMechanic::Dispose() { EmptyShortcuts(_config, "Air Boost Ring"); }

void BouncePad::OnRacerTriggerEnter(Ref<Collider> racerBox) {
    const Ref<CharRigidController> racer = RacerOf(racerBox);
    if (!racer) return;
    PickupFeedback::PlayPooled(_collectVFX, nullptr, Owner());
    racer->BounceTrigger(Owner(), YForce());
    TellPlayer(*racer, *config);
}

void AirBoostRingCustomCollider::OnRacerTriggerEnter(Ref<Collider> racerBox) { airBoostRing->Collect(racerBox); }

// Who comes from behind gets nothing.
void AirBoostRing::Collect(Ref<Collider> racerBox) {
    const Ref<CharRigidController> racer = RacerOf(racerBox);
    // Position counts here, not velocity: the racer must be on the side that frontDirection looks
    // towards. With the marker at 10 looking along the axis, a racer at 12 gives 2 and collects;
    // one at 8 gives -2 and doesn't, nor does one exactly level with it.
    if (!racer || Dot(racerBox->Owner().Position() - frontDirection->Position(), frontDirection->Forward()) <= 0)
        return;
    PickupFeedback::PlayPooled(_collectVFX, nullptr, Owner(), true);
    racer->FloatingSpeedRingTrigger(Owner(), config->_boostDuration, config->_boostYForce);
    TellPlayer(*racer, *config);
}

}  // namespace flumeway
