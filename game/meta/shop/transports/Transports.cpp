#include "game/meta/shop/transports/Transports.h"

#include "engine/picture/Animator.h"
#include "engine/picture/Renderer.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/effects/InertiaRotation.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterVisualContainer.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(TransportModel)
FIELDS(TransportBuoy)
FIELDS(TransportGlider)

void TransportModel::OnCreate() {
    if (const Ref<MeshRenderer> own = GetComponent<MeshRenderer>()) renderers.push_back(own);
    for (SceneObject* const child : Owner().Children())
        if (const Ref<MeshRenderer> renderer = child->GetComponent<MeshRenderer>()) renderers.push_back(renderer);
}

void TransportModel::OnEnable() {
    using Racer = EventBus::Racer;
    Listen(EventBus::OnCharacterStatusChange, [this](Racer rider, CharacterStatus, CharacterStatus now) {
        if (!charController || rider != charController) return;
        Follow(now);
        OnOwnStatus(now);
    });
    Listen(EventBus::OnFinishJumpStart_CharController, [this](Racer rider) {
        if (charController && rider == charController) DisableModel();
    });
    const auto endRace = [this] {  // who leaves by the house button sees the riders for another moment
        if (charController && GameManager::Instance()->gameEndReason != GameEndReason::Aborted) DisableModel();
    };
    Listen(EventBus::OnGameCompleted, endRace);
    Listen(EventBus::OnFinishPosition, [=](int) { endRace(); });
    Listen(EventBus::OnDie, [this] {
        if (charController && !isAi) DisableModel();
    });
}

void TransportModel::Show(bool value) {
    isVisible = value;
    for (const Ref<MeshRenderer>& renderer : renderers)
        if (renderer) renderer->SetEnabled(value);
}

void TransportModel::EnableModel(bool forShowcase) {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!race || !race->IsRaceActive) return;
    isShowcase = isShowcase || forShowcase;
    Show(true);
}

void TransportModel::DisableModel() {
    if (!isShowcase) Show(false);
}

void TransportModel::Follow(CharacterStatus status) {
    if (charController->CharacterAlive() && IsShownIn(status)) EnableModel();
    else DisableModel();
}

void TransportModel::SyncWithCharacter() {
    if (!charController || !GameManager::GameStarted() || charController->isFinishJump() ||
        charController->enteredPool())
        return;
    Follow(charController->GetCharacterStatus());
}

// The floatie.

void TransportBuoy::OnEnable() {
    TransportModel::OnEnable();
    animator = GetComponent<Animator>();
    const auto hide = [this] {
        if (charController) DisableModel();
    };
    Listen(EventBus::OnStartButton, [this] { EnableModel(); });
    Listen(EventBus::OnCountDownStart, [this] { EnableModel(); });
    Listen(EventBus::OnCountDownFinish, [this] { PlayAnimation(true); });
    Listen(EventBus::OnFinishJumpStart, hide);
    Listen(EventBus::OnSlingshotPlay, [this] { Show(true); });
    Listen(EventBus::SlingshotReleased, hide);
    Listen(EventBus::OnRevive, [this] {
        if (charController && charController->IsPlayer()) EnableModel();
    });
}

bool TransportBuoy::IsShownIn(CharacterStatus status) const { return status == CharacterStatus::OnTube; }

void TransportBuoy::OnOwnStatus(CharacterStatus status) {
    const bool hasLanded = status == CharacterStatus::OnTube && GameManager::GameStarted();  // not put at the start
    if (!isAi && hasLanded) AudioLibrary::PlaySFX(SFXAudioType::floatieLand);
}

void TransportBuoy::EnableModel() {
    EnableModel(false);
    if (animator) animator->SetEnabled(false);
}

void TransportBuoy::Show(bool value) {
    TransportModel::Show(value);
    if (charController && charController->CharVisualContainer)
        charController->CharVisualContainer->SetLocalPosition(value ? CharacterVisualContainer::TransportElevation()
                                                                    : Vector3());
}

void TransportBuoy::OnWaterStateChanged(bool value) {
    currentOnWater = value;
    if (animator) animator->SetBool("OnWater", value);
}

void TransportBuoy::PlayAnimation(bool onWater) {
    if (animator && !animator->IsEnabled()) {
        animator->SetEnabled(true);
        animator->Rebind();
    }
    OnWaterStateChanged(onWater);
}

void TransportBuoy::OnFrame() {
    if (!IsVisible()) return;
    Swing();
    const Ref<CharController> player = animator && GameManager::GameStarted() ? PlayerController::Rider() : nullptr;
    if (player && player->IsOnWater() != currentOnWater) PlayAnimation(!currentOnWater);
}

// The rider's inertia turns a rig of its own, which outlasts skins and floaties.
void TransportBuoy::Swing() {
    const Ref<InertiaRotation> inertia = charController ? charController->inertiaRotationRotation : nullptr;
    if (!inertia || !inertia->rig) return;
    if (!restRotation) restRotation = Owner().LocalRotation();
    Owner().SetLocalRotation(inertia->rig->LocalRotation() * *restRotation);
}

// The glider.

void TransportGlider::OnEnable() {
    TransportModel::OnEnable();
    Listen(EventBus::SlingshotReleased, [this] { EnableModel(); });
}

void TransportGlider::OnStart() {
    openScale = Owner().LocalScale();
    lean = Owner().LocalRotation();
}

// Folds while its rider dives.
void TransportGlider::OnFrame() {
    if (!charController || !charController->charRigidController) return;
    const float open = 1 - SmoothStep(0, 1, charController->charRigidController->DiveIntensity());
    if (std::exchange(openness, open) != open) Owner().SetLocalScale(openScale * Vector3{open, open, 1});
}

// It spins with a rider who was hit, but always leans ahead: leaning back it would hide him.
void TransportGlider::OnLateFrame() {
    if (!IsVisible() || !charController || !charController->charVisualController) return;
    const Ref<HumanoidController> figure = charController->charVisualController->humanoidController;
    if (!figure) return;
    const Quaternion now = figure->ObstacleSpin();
    if (std::exchange(spin, now) != now) Owner().SetLocalRotation(now.Inverse() * lean * now);
}

bool TransportGlider::IsShownIn(CharacterStatus status) const {
    return status != CharacterStatus::OnTube && status != CharacterStatus::InSlingshot;
}

}  // namespace flumeway
