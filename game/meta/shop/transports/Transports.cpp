#include "game/meta/shop/transports/Transports.h"

#include "engine/picture/Renderer.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"

namespace flumeway {

using namespace engine;

FIELDS(TransportModel)
FIELDS(TransportBuoy)
FIELDS(TransportGlider)

void TransportModel::OnEnable() {
    if (charController) Show(IsShownIn(charController->GetCharacterStatus()));  // riders keep them from race to race
    EventBus::OnCharacterStatusChange.Add(this, &TransportModel::StatusChanged);
    EventBus::OnFinishJumpStart_CharController.Add(this, &TransportModel::FinishJumped);
    EventBus::OnGameCompleted.Add(this, &TransportModel::RaceEnded);
    EventBus::OnFinishPosition.Add(this, &TransportModel::RaceWon);
}

void TransportModel::OnDisable() {
    EventBus::OnCharacterStatusChange.Remove(this, &TransportModel::StatusChanged);
    EventBus::OnFinishJumpStart_CharController.Remove(this, &TransportModel::FinishJumped);
    EventBus::OnGameCompleted.Remove(this, &TransportModel::RaceEnded);
    EventBus::OnFinishPosition.Remove(this, &TransportModel::RaceWon);
}

void TransportModel::OnStart() {
    if (const Ref<MeshRenderer> own = GetComponent<MeshRenderer>()) renderers.push_back(own);
    for (SceneObject* const child : Owner().Children())
        if (const Ref<MeshRenderer> renderer = child->GetComponent<MeshRenderer>()) renderers.push_back(renderer);
    const Ref<HumanoidController> model = Owner().FindAbove<HumanoidController>();
    if (!charController && model && model->charVisualController)
        charController = model->charVisualController->charController;
}

void TransportModel::Show(bool value) {
    for (const Ref<MeshRenderer>& renderer : renderers)
        if (renderer) renderer->SetEnabled(value);
}

void TransportModel::EnableModel(bool forShowcase) {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!race || !race->IsRaceActive) return;
    isShowcase = forShowcase;
    Show(true);
}

void TransportModel::DisableModel() {
    if (!isShowcase) Show(false);
}

void TransportModel::SyncWithCharacter() {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!charController || !race || !race->IsRaceActive || charController->isFinishJump || charController->enteredPool)
        return;
    if (charController->CharacterAlive && IsShownIn(charController->GetCharacterStatus())) EnableModel();
    else DisableModel();
}

void TransportModel::StatusChanged(Ref<CharController> rider, CharacterStatus, CharacterStatus now) {
    if (!charController || rider != charController) return;
    if (rider->CharacterAlive && IsShownIn(now)) EnableModel();
    else DisableModel();
}

void TransportModel::FinishJumped(Ref<CharController> rider) {
    if (rider == charController) DisableModel();
}

void TransportBuoy::OnEnable() {
    TransportModel::OnEnable();
    EventBus::OnStartButton.Add(this, &TransportBuoy::RaceBegins);
    EventBus::OnCountDownStart.Add(this, &TransportBuoy::RaceBegins);
    EventBus::OnRevive.Add(this, &TransportBuoy::Revived);
}
void TransportBuoy::OnDisable() {
    TransportModel::OnDisable();
    EventBus::OnStartButton.Remove(this, &TransportBuoy::RaceBegins);
    EventBus::OnCountDownStart.Remove(this, &TransportBuoy::RaceBegins);
    EventBus::OnRevive.Remove(this, &TransportBuoy::Revived);
}
void TransportBuoy::Revived() {
    if (charController && charController->IsPlayer()) EnableModel();
}
bool TransportBuoy::IsShownIn(CharacterStatus status) const { return status == CharacterStatus::OnTube; }

void TransportGlider::OnStart() {
    TransportModel::OnStart();
    openScale = Owner().LocalScale();
    DisableModel();
}

// Folds while its rider dives.
void TransportGlider::OnFrame() {
    if (!charController || !charController->charRigidController) return;
    const float open = 1 - SmoothStep(0, 1, charController->charRigidController->DiveIntensity());
    if (std::exchange(openness, open) != open) Owner().SetLocalScale(openScale * Vector3{open, open, 1});
}
bool TransportGlider::IsShownIn(CharacterStatus status) const {
    return status != CharacterStatus::OnTube && status != CharacterStatus::InSlingshot;
}

}  // namespace flumeway
