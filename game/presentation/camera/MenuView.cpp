/*
 * Holds the race's camera before the player while the menu is open, then leads it into the race.
 * Events only set flags and note the camera's pose, and OnLateFrame does the moving. Leave notes
 * the menu's pose before the race places its camera, and the next late frame eases from that pose
 * to the one it finds.
 */
#include "game/presentation/camera/MenuView.h"

#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(MenuView)

namespace {

constexpr float FieldOfView = 46;
const Pose Eye{{0, 2.6f, -8}, Quaternion::Euler(7, 0, 0)};  // from the rider's place

CharController& Rider() { return *PlayerController::Instance()->characterController; }

// Who begins with a race has never seen the menu, and may have been put on the slide in this very frame.
Pose RidersPlace() {
    const SceneObject& rider = *Rider().charRigidContainer;
    return {rider.Position(), YawOnly(rider.Rotation())};
}

}  // namespace

void MenuView::OnEnable() {
    Listen(GameManager::onMainMenuReady, &MenuView::Show);
    Listen(GameManager::onMainMenuScreenOpened, &MenuView::OnScreenOpened);
    Listen(EventBus::OnStartButton, &MenuView::Leave);
}

void MenuView::Show(int) {
    turn.Cancel();
    Rider().Owner().SetActive(true);
    // The camera stands 8 metres behind and looks ahead, so half a turn makes him face it.
    Rider().CharVisualContainer->SetLocalEuler({0, 180, 0});
    isShown = true;
    isLensSet = false;
}

// The race's camera takes its place after this.
void MenuView::Leave() {
    before = RidersPlace() * Eye;
    // The exchange comes first, so the menu view ends in every mode, and only the normal one gets
    // the turn.
    isLeaving = std::exchange(isShown, false) && LevelManager::IsNormalMode();  // other modes begin behind the cover
}

void MenuView::OnLateFrame() {
    if (std::exchange(isLeaving, false)) return TurnToCourse();
    if (!isShown) return;
    const Ref<CameraController> rig = CameraController::Instance();
    const Pose rider = RidersPlace();  // it may still find its place on the slide
    rig->Owner().SetPlace(rider.position, rider.rotation);
    // The rig follows the rider in each frame, but the lens is set once, until Show or
    // OnScreenOpened asks for it again.
    if (std::exchange(isLensSet, true)) return;
    rig->SetFoV(FieldOfView);
    rig->ResetFarClipPlane();
    rig->camera->Owner().SetLocalPlace(Eye.position, Eye.rotation);
}

void MenuView::TurnToCourse() {
    constexpr float TurnSeconds = 0.5f, MoveSeconds = 1;
    const Ref<CameraController> rig = CameraController::Instance();
    const Ref<SceneObject> eye = &rig->camera->Owner(), figure = Rider().CharVisualContainer;
    // The noted pose is turned into the space of the rig as it stands now. The tween then works in
    // local values, and the rig can travel on meanwhile.
    const Pose from{rig->Owner().ToLocal(before.position), rig->Owner().Rotation().Inverse() * before.rotation};
    // Has to be read before move(0) overwrites it: this is where the race wants the camera.
    const Pose to{eye->LocalPosition(), eye->LocalRotation()};
    const auto move = [=](float part) {
        eye->SetLocalPlace(Lerp(from.position, to.position, part), Slerp(from.rotation, to.rotation, part));
    };
    // Puts the lens back to the menu's pose in this very frame, or the race's pose would show for
    // a moment.
    move(0);
    rig->TrackCameraMotion(Tween(0.0f, 1.0f, MoveSeconds, move).Ease(Ease::InOutSine).Link(eye).Start());
    // He has turned round when the camera is halfway through its move.
    turn = Tween(180.0f, 0.0f, TurnSeconds,
                 [=](float yaw) {
                     figure->SetLocalEuler({0, yaw, 0});
                 })
               .Ease(Ease::InOutSine)
               .Link(figure)
               .Start();
}

}  // namespace flumeway
