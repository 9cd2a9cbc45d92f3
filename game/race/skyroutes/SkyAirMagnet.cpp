/*
 * Hangs a coin magnet on the rider's visual container, as a trigger box in a child object of its
 * own, and decides at the start of each race step whether it is on. It works while the rider is
 * off the tube, out of the slingshot and without another magnet. Disabling the component switches
 * the box off too.
 */
#include "game/race/skyroutes/SkyAirMagnet.h"

#include "engine/space/Collider.h"
#include "game/features/powerups/effects/PowerUpMagnetCollider.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/skyroutes/FlyingRouteRules.h"

namespace flumeway {

using namespace engine;

FIELDS(SkyAirMagnet)

Ref<SkyAirMagnet> SkyAirMagnet::TryCreate(const FlyingRouteRules& rules) {
    const Ref<CharController> rider = PlayerController::Rider();
    if (!rules.airMagnetEnabled || !rider) return nullptr;
    SkyAirMagnet& magnet = rider->CharVisualContainer->AddComponent<SkyAirMagnet>();
    magnet.Build(*rider, rules.airMagnetBoxEdge);
    return &magnet;
}

void SkyAirMagnet::Build(CharController& character, float boxEdge) {
    // Undoes the container's scale, so that the box edge is in world units: a scale of 2 gives
    // 0.5. A scale near zero gives 1 instead of a division by zero.
    const auto inverse = [](float scale) { return Abs(scale) > 0.0001f ? 1 / scale : 1; };
    const Vector3 scale = Owner().WorldScale();
    SceneObject& volume = SceneObject::CreateInactive("SkyAirMagnetCollider", &Owner());
    volume.SetLocalScale({inverse(scale.x), inverse(scale.y), inverse(scale.z)});
    BoxCollider& box = volume.AddComponent<BoxCollider>();
    box.SetTrigger(true);
    box.SetSize(Vector3::One() * boxEdge);
    _character = &character;
    _magnet = &volume.AddComponent<PowerUpMagnetCollider>();
    _magnet->CoinsOnly = true;
}

void SkyAirMagnet::Remove() {
    // The volume is a separate object, so destroying the component alone would leave it on the
    // rider.
    if (_magnet) Destroy(&_magnet->Owner());
    Destroy(this);
}

void SkyAirMagnet::OnEnable() { Listen(RaceDeterminism::StepStarted(), &SkyAirMagnet::OnStepStarted); }

void SkyAirMagnet::OnDisable() { SetMagnetOn(false); }

// The order matters: IsAirborne checks that there is a character, which HasOtherMagnet uses
// unchecked.
void SkyAirMagnet::OnStepStarted() { SetMagnetOn(IsAirborne() && !HasOtherMagnet()); }

void SkyAirMagnet::SetMagnetOn(bool isOn) {
    if (_magnet) _magnet->Owner().SetActive(isOn);
}

bool SkyAirMagnet::IsAirborne() const {
    return _character && !_character->IsOnTube() && _character->GetCharacterStatus() != CharacterStatus::InSlingshot;
}

bool SkyAirMagnet::HasOtherMagnet() {
    _magnetsOnPlayer.clear();
    _character->Owner().CollectComponents(_magnetsOnPlayer);
    // Its own magnet must not count, or it would switch itself off.
    return std::ranges::any_of(_magnetsOnPlayer,
                               [this](const Ref<PowerUpMagnetCollider>& magnet) { return magnet != _magnet; });
}

}  // namespace flumeway
