/*
 * Shows the way to the pool and the distance left, only while slingshot mode asks the player to
 * reach it. PoolLandingGuidance decides this at its start and again at slingshot play and
 * countdown, and hides itself when the game is completed. If wanted, it ties the canvas to the
 * race's camera and shows the counter, which measures anew in each frame.
 */
#include "game/ui/indicators/PoolLandingGuidance.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "game/foundation/interface/FormatUtils.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(DistanceToPlayerCounter, _distanceCounterText, _target)
FIELDS(PoolLandingGuidance, _canvas, _poolCenter, _counter)

void DistanceToPlayerCounter::Show() { _distanceCounterText->Owner().SetActive(true); }
void DistanceToPlayerCounter::Hide() { _distanceCounterText->Owner().SetActive(false); }

void DistanceToPlayerCounter::OnFrame() {
    const Ref<PlayerController> player = PlayerController::Registered();
    // The player may not be there yet, so the search repeats each frame until it succeeds.
    if (!_playerTransform && player && player->characterController)
        _playerTransform = &player->characterController->charRigidController->Owner();
    // Emptied, so that no old distance stays on screen.
    if (!_playerTransform || !_target) return _distanceCounterText->SetText("");
    // Rounded before formatting: 12.4 is passed on as 12.
    const float distance = Round(Distance(_playerTransform->Position(), _target->Position()));
    _distanceCounterText->SetText(FormatUtils::FormatDistance(distance));
}

void PoolLandingGuidance::OnStart() {
    UpdateVisibility();
    // Deactivating the object doesn't remove these listeners, so a later event can bring it back.
    EventBus::OnSlingshotPlay.Add(this, &PoolLandingGuidance::UpdateVisibility);
    EventBus::OnCountDownStart.Add(this, &PoolLandingGuidance::UpdateVisibility);
    EventBus::OnGameCompleted.Add(this, &PoolLandingGuidance::Hide);
}

void PoolLandingGuidance::UpdateVisibility() {
    constexpr int OverTheWorld = 1;
    const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered();
    const bool isWanted = LevelManager::CurrentMode() == LevelMode::Slingshot && slingshot &&
                          slingshot->CurrentObjective() == SlingshotObjective::ReachPool;
    Owner().SetActive(isWanted);
    const Ref<CameraController> camera = CameraController::Registered();
    if (!isWanted || !_canvas || !camera) return;
    _canvas->SetCamera(camera->camera);
    _canvas->SetSortingOrder(OverTheWorld);
    _counter->Show();
}

}  // namespace flumeway
