#include "game/race/riders/CharacterVisualContainer.h"

#include "engine/picture/Animator.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/skins/ShopItemsPreviewManager.h"
#include "game/meta/shop/transports/TransportLocationData.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"

namespace flumeway {

using namespace engine;

FIELDS(CharacterVisualContainer, humanoidController, charVisualController, shark, sharkPowerUp, biteEffect,
       biteEffectSharkPowerUp, meteorEffect, defaultYPos)

void CharacterVisualContainer::OnStart() {
    if (sharkPowerUp) shark = sharkPowerUp;
    if (biteEffectSharkPowerUp) biteEffect = biteEffectSharkPowerUp;
}

void CharacterVisualContainer::SetSkin(bool isPlayer, Ref<PlayerProfile> profile, bool isInitialization) {
    const Ref<CardManager> cards = CardManager::Registered();
    if (!profile || !cards) return;
    const std::string id = profile->CharacterCardId();
    if (!isPlayer && !id.empty() && id == _currentSkinCardId && humanoidController) return HideShark();
    RemoveSkin();
    _currentSkinCardId = id;
    const Ref<SceneObject> look = id.empty() ? nullptr : cards->GetModel(id);
    if (!look) return HideShark();
    SceneObject& skin = Copy(*look, &Owner());
    if (isPlayer) {
        EventBus::OnCharacterInstantiate.Raise(Ref<SceneObject>(&skin));
        const Ref<ShopItemsPreviewManager> stage = ShopItemsPreviewManager::Registered();
        if (stage && GameManager::IsMainMenuActive()) stage->InitializeCharacter(*look, !isInitialization);
    }
    humanoidController = skin.FindBelow<HumanoidController>(true);
    if (humanoidController) humanoidController->charVisualController = charVisualController;
    HideShark();
}

// Effects and sharks stand beside the skin, and stay.
void CharacterVisualContainer::RemoveSkin() {
    if (humanoidController) Destroy(&humanoidController->Owner());
}

// The shark.

void CharacterVisualContainer::HideShark() {
    if (!shark || !humanoidController) return;
    humanoidController->Owner().SetActive(true);
    shark->Owner().SetActive(false);
}

void CharacterVisualContainer::ShowShark() {
    if (!shark) return;
    if (humanoidController) humanoidController->Owner().SetActive(false);
    shark->Owner().SetActive(true);
}

void CharacterVisualContainer::SharkKill() {
    if (biteEffect) biteEffect->Play();
    if (shark && shark->Owner().IsActiveInTree()) shark->SetTrigger("Bite");
}

void CharacterVisualContainer::SetSharkFalling(bool falling) {
    if (shark && shark->Owner().IsActiveInTree()) shark->SetBool("Fall", falling);
}
void CharacterVisualContainer::SharkFall() { SetSharkFalling(true); }
void CharacterVisualContainer::SharkLand() { SetSharkFalling(false); }

void CharacterVisualContainer::StartMeteor() {
    if (meteorEffect) meteorEffect->Play();
}
void CharacterVisualContainer::StopMeteor() {
    if (meteorEffect) meteorEffect->Stop();
}

// Heights.

void CharacterVisualContainer::GiveOffset(float offset) {
    const Vector3 at = Owner().LocalPosition();
    Owner().SetLocalPlace({at.x, defaultYPos + offset, at.z}, Quaternion::Euler(0, 180, 0));
}

void CharacterVisualContainer::ResetOffset() {
    const Vector3 at = Owner().LocalPosition();
    Owner().SetLocalPlace({at.x, defaultYPos, at.z}, {});
}

Vector3 CharacterVisualContainer::TransportElevation() {
    const Ref<TransportLocationData> locations = TransportLocationData::Registered();
    const bool hasCards = FeatureManager::IsOn(&FeatureConfiguration::Cards) && locations;
    return hasCards ? locations->playerHumanoidElevation : Vector3{};
}

}  // namespace flumeway
