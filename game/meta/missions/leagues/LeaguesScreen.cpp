/*
 * Puts the buttons over the tower and swaps the usual camera for it while the screen is open.
 * Opening switches that camera and its projection off, then has the manager show either the scene
 * or the first visit. Closing turns the camera back on, hides the scene and then hands control to
 * the close callback. While open, the tower's focus status decides each frame which arrow is seen.
 */
#include "game/meta/missions/leagues/LeaguesScreen.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/leagues/tower/LeaguesSceneView.h"
#include "game/presentation/camera/CameraController.h"
#include "game/ui/ShowPart.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/stage/Camera3dToUIManager.h"

namespace flumeway {

using namespace engine;

class MainMenuScreen;

FIELDS(LeaguesScreen, _backButton, _upButton, _downButton, _backgroundButton)
METHODS(LeaguesScreen, Callback_OnBackButtonClicked, Callback_OnUpButtonClicked, Callback_OnDownButtonClicked)

void LeaguesScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, std::move(transitionParams));
    // A callback left from an earlier opening is dropped here, so one for this opening has to be
    // set after Open.
    OnCloseCallback = nullptr;
    CameraController::Instance()->SetCameraActive(false);  // the tower's own covers all that it would draw
    Camera3dToUIManager::Instance()->StopProjection();
    const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
    if (leagues->IsFirstTimeUserExperienceComplete() || leagues->IsPendingCompletedSteps()) leagues->ShowScene();
    else leagues->ShowFirstTimeUserExperience();
}

void LeaguesScreen::Close(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Close(useTransition, std::move(transitionParams));
    CameraController::Instance()->SetCameraActive(true);
    LeaguesManager::Instance()->UpdateState(false);
    LeaguesManager::Instance()->HideScene();
    // This comes last so that the callback finds the tower already hidden, and whatever it opens
    // is not undone by the steps above.
    if (const std::function<void()> callback = TakeCloseCallback()) callback();
}

void LeaguesScreen::OnFrame() {
    const int focus = LeaguesManager::Instance()->SceneView()->GetCameraFocusStatus();
    // At -1 only the up button shows, at 1 only the down button, at 0 neither. Both lead to the
    // same refocus, since the player's place itself gives the direction.
    ShowPart(_upButton, focus < 0);
    ShowPart(_downButton, focus > 0);
}

void LeaguesScreen::ToggleBackButtonInteractibility(bool state) {
    _backButton->SetInteractable(state);
    _backgroundButton->SetInteractable(state);
    ShowPart(_backgroundButton, state && LeaguesManager::Config().FasterAnimation);
}

void LeaguesScreen::Callback_OnBackButtonClicked() {
    LoadingView::Show([] { NavigationBar::Instance()->OpenTab<MainMenuScreen>(); }, nullptr, true, true,
                      "Callback_OnBackButtonClicked");
}

void LeaguesScreen::Callback_OnUpButtonClicked() { LeaguesManager::Instance()->SceneView()->ReFocusCamera(false); }

}  // namespace flumeway
