// Holds what a rider looks like: its skin, and the shark that it may turn into.
#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace flumeway {

class CharVisualController;
class HumanoidController;
class PlayerProfile;

class CharacterVisualContainer : public engine::Component {
    COMPONENT_TYPE(CharacterVisualContainer, engine::Component)

public:
    engine::Ref<HumanoidController> humanoidController;  // of the skin
    engine::Ref<CharVisualController> charVisualController;
    engine::Ref<engine::Animator> shark, sharkPowerUp;
    engine::Ref<engine::ParticleSystem> biteEffect, biteEffectSharkPowerUp, meteorEffect;
    float defaultYPos = 0.4f;

    void SetSkin(bool isPlayer, engine::Ref<PlayerProfile> profile, bool isInitialization);
    const std::string& CurrentSkinCardId() const { return _currentSkinCardId; }

    void HideShark();
    void ShowShark();
    void SharkKill();
    void SharkFall();
    void SharkLand();
    void StartMeteor();
    void StopMeteor();

    // The height of a fallen rider.
    void GiveOffset(float offset);
    void ResetOffset();
    static engine::Vector3 TransportElevation();  // of a rider on its ring

protected:
    void OnStart() override;

private:
    void RemoveSkin();
    void SetSharkFalling(bool falling);
    std::string _currentSkinCardId;
};

}  // namespace flumeway
