#include "game/race/track/RaceGemManager.h"

#include "engine/scene/Scene.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/GameObjectPool.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/flow/EventBus.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/PickupFeedback.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

FIELDS(RaceGemController, FIELD_AS(VisualGO, "PowerupContainer"),
       FIELD_AS(SpeedLessFromPlayer, "PowerupSpeedLessFromPlayer"), FIELD_AS(MaxAngle, "PowerupMaxAngle"),
       SpawnDistanceFromEachother, visualObject, collectFX, collectFxTemplate)
FIELDS(RaceGemManager, raceGemTemplate, spawnTimeMinMax)

void RaceGemController::Init() {
    ResetVisual();
    const float player = PlayerDistance();
    float start = player + SpawnDistanceFromPlayer;
    // Behind the power-ups that are on their way.
    const Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered();
    if (powerUps && powerUps->LastPowerupDistance() - player > SpawnDistanceFromPlayer)
        start = powerUps->FurthestPowerupDistance() + SpawnDistanceFromEachother;
    Ride(start, RaceDeterminism::GemStream);
}

void RaceGemController::Collect() {
    if (!PickupFeedback::PlayPooled(collectFxTemplate, collectFX, Owner()) && collectFX) {
        collectFX->SetParent(&Owner());
        collectFX->SetActive(true);
    }
    Vanish();
}

void RaceGemController::Vanish() {
    if (!visualObject) return Leave();
    _collectMotion.Cancel();
    const Ref<RaceGemController> self = this;
    _collectMotion = PickupFeedback::ShrinkAway(*visualObject, [=] {
        if (self) self->Leave();
    });
}

void RaceGemController::Leave() {
    std::erase(RaceGemManager::Instance()->CurrentGems, Ref<RaceGemController>(this));
    ReturnToPool();
}

void RaceGemController::ReturnToPool() {
    StopRiding();
    ResetVisual();
    GameObjectPool::ReturnOrDestroy(&Owner());
}

void RaceGemController::RememberVisual() {
    if (visualObject && !std::exchange(_visualBaseScaleCached, true)) _visualBaseScale = visualObject->LocalScale();
}

void RaceGemController::ResetVisual() {
    _collectMotion.Cancel();
    RememberVisual();
    if (visualObject) {
        visualObject->SetLocalScale(_visualBaseScale);
        visualObject->SetActive(true);
    }
    if (collectFX) collectFX->SetActive(false);
}

void RaceGemManager::OnStart() { EventBus::OnGameCompleted.Add(this, &RaceGemManager::DestroyCurrentGems); }

void RaceGemManager::RemoveOtherGems() {
    for (const Ref<RaceGemController>& gem : std::vector(CurrentGems)) gem->Vanish();
    for (const Ref<CollectableController>& gem : Scenes::FindComponents<CollectableController>())
        if (gem->Owner().HasTag("gem") && !gem->IsCollected()) gem->Vanish();
}

void RaceGemManager::DestroyCurrentGems() {
    while (!CurrentGems.empty()) {
        const Ref<RaceGemController> last = CurrentGems.back();
        CurrentGems.pop_back();
        if (last) last->ReturnToPool();
    }
    SceneManager::Instance()->ForgetGem();
}

}  // namespace flumeway
