/*
 * Listens to the manager's state changes and passes each to the floating widget and to the main
 * menu's. A change that is no gain sets both at once. A gain away from the main menu starts a
 * routine that slides the floating widget in, lets it count, and slides it out. The routine and
 * the move each have one handle, so a new gain replaces the one under way.
 */
#include "game/meta/missions/leagues/LeaguesWidgetController.h"

#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/leagues/LeaguesWidgetView.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/ui/ShowPart.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaguesWidgetController, _view, _shownAnchor, _anchor, _staticXpIconTransform)

namespace {

constexpr float WidgetMoveDuration = 0.5f;

bool IsMainMenuCurrent() { return dynamic_cast<MainMenuScreen*>(UIManager::Instance()->CurrentScreen().Get()); }

Ref<LeaguesWidgetView> MenusLeaguesWidget() {
    const Ref<MainMenuScreen> menu = UIManager::Instance()->GetScreen<MainMenuScreen>();
    return menu ? menu->FindBelow<LeaguesWidgetView>(true) : nullptr;
}

void UpdateMenusLeaguesWidget() {
    if (const Ref<LeaguesWidgetView> widget = MenusLeaguesWidget()) widget->UpdateProgress();
}

}  // namespace

void LeaguesWidgetController::Initialize() {
    LeaguesManager::Instance()->StateUpdated.Add(this, &LeaguesWidgetController::OnStateUpdated);
    OnStateUpdated(false);
}

LeaguesWidgetController::Object LeaguesWidgetController::GetStaticXpIconTransform() const {
    return IsMainMenuCurrent() ? MenusLeaguesWidget()->XPIconTransform() : _staticXpIconTransform;
}

void LeaguesWidgetController::OnFrame() {
    // Only the alpha changes, so a gain still under way when the main menu comes up runs to its
    // end unseen.
    if (_view->Owner().IsActive()) GetComponent<CanvasGroup>()->alpha = IsMainMenuCurrent() ? 0 : 1;
}

void LeaguesWidgetController::OnStateUpdated(bool isXpChange) {
    if (!isXpChange || IsMainMenuCurrent()) {
        _view->UpdateProgress();
        return isXpChange ? MenusLeaguesWidget()->UpdateProgressAnimated() : UpdateMenusLeaguesWidget();
    }
    // During a gain the widget stays where it is, and the new slide starts from there instead of
    // jumping back to the anchor.
    if (!showing.IsRunning()) _view->Owner().SetPosition(_anchor->Position());
    ShowPart(_view, true);
    showing.Stop();
    showing = StartRoutine(ShowGain());
}

Routine LeaguesWidgetController::ShowGain() {
    constexpr float SHOW_HOLD_DELAY = 0.75f, HOLD_DELAY = 1;
    MoveTo(_shownAnchor, Ease::OutCubic);
    // The old values stay in view for 0.75 seconds after the slide, so the player sees what the
    // count starts from. With 0.5 in, 1 for the count and 0.5 out, the whole takes 2.75 seconds.
    co_await Seconds(WidgetMoveDuration + SHOW_HOLD_DELAY);
    _view->UpdateProgressAnimated();
    // The main menu's widget is set without counting, so it is already right when the player
    // returns there.
    UpdateMenusLeaguesWidget();
    co_await Seconds(HOLD_DELAY);
    MoveTo(_anchor, Ease::InCubic);
    co_await Seconds(WidgetMoveDuration);
    ShowPart(_view, false);
}

void LeaguesWidgetController::MoveTo(const Object& place, Ease ease) {
    const Object view = &_view->Owner();
    _moveHandle.Cancel();
    _moveHandle = Tween(view->Position(), place->Position(), WidgetMoveDuration,
                        [=](Vector3 position) { view->SetPosition(position); })
                      .Ease(ease)
                      .Link(view)
                      .Start();
}

}  // namespace flumeway
