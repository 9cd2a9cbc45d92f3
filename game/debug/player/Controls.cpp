/*
 * Finds what a tap would reach at this moment and sums up the state of the game. CollectControls
 * walks the object trees; for an object that takes taps, FindPlace cuts its rectangle down to the
 * visible part and probes points of it, and GetsTaps decides whether the frontmost graphic there
 * passes the tap on to it. Situation reads the names of the open views first and then derives the
 * phase from them and the race's state. Nothing is kept between calls, so a result describes only
 * the moment it was taken.
 */
#include "game/debug/player/Controls.h"

#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/Mask.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/foundation/ABTestLoader.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

bool TakesTaps(const SceneObject& object) {
    // A Selectable decides alone: while it is not interactable, click handlers beside it do not
    // count.
    if (const Ref<Selectable> control = object.GetComponent<Selectable>()) return control->IsInteractable();
    return std::ranges::any_of(object.Components(), [](Component* component) {
        return component->IsEnabled() &&
               (ComponentAs<PointerClickHandler>(component) || ComponentAs<PointerDownHandler>(component));
    });
}

Rect OnScreen(const RectTransform& rectangle) {  // in pixels
    const Rect own = rectangle.GetRect();
    const Vector2 a = rectangle.LocalToScreen({own.x, own.y}), b = rectangle.LocalToScreen({own.Right(), own.Top()});
    // A flipped rectangle yields its corners in swapped order; Min and Abs keep the size positive.
    return {Min(a.x, b.x), Min(a.y, b.y), Abs(b.x - a.x), Abs(b.y - a.y)};
}

bool GetsTaps(const SceneObject& object, const Ref<Graphic>& front) {
    // Climbs from the front graphic to the first object that takes taps. A label on a button leads
    // to the button, but another control nested in between keeps the tap and the answer is false.
    for (const SceneObject* taker = front ? &front->Owner() : nullptr; taker; taker = taker->Parent().Get())
        if (taker == &object || TakesTaps(*taker)) return taker == &object;
    return false;
}

// What takes the touches may itself be clear, and its pictures stand below it.
bool IsSeenAt(const SceneObject& object, Vector2 pixel) {
    return std::ranges::any_of(object.FindAllBelow<Graphic>(), [pixel](const Ref<Graphic>& graphic) {
        // One factor of 0 is enough to hide the graphic: its colour, its tint or the canvas groups
        // around it.
        const float alpha = graphic->GetColor().a * graphic->Tint().a * CanvasGroup::AlphaOf(graphic->Owner());
        return alpha > 0 && OnScreen(graphic->GetRectTransform()).Contains(pixel);
    });
}

// Of an object: what the screen and the windows of lists leave of it.
Rect VisiblePart(const RectTransform& rectangle) {
    // Rectangles that do not meet give a negative size: 0 to 100 cut with 150 to 200 is -50 wide.
    // Further cuts keep it negative, and FindPlace rejects it.
    const auto cut = [](const Rect& a, const Rect& b) {
        const Vector2 from(Max(a.x, b.x), Max(a.y, b.y));
        return Rect{from.x, from.y, Min(a.Right(), b.Right()) - from.x, Min(a.Top(), b.Top()) - from.y};
    };
    Rect seen = cut(OnScreen(rectangle), {0, 0, float(Screen::Width()), float(Screen::Height())});
    // Starts at the parent, so a mask on the object itself does not cut it.
    for (Ref<SceneObject> above = rectangle.Owner().Parent(); above; above = above->Parent())
        if (above->GetComponent<RectMask>() || above->GetComponent<Mask>())
            seen = cut(seen, OnScreen(*RectTransform::Of(*above)));
    return seen;
}

bool FindPlace(const SceneObject& object, Control& control) {
    const RectTransform* const rectangle = RectTransform::Of(object);
    const Rect seen = rectangle ? VisiblePart(*rectangle) : Rect();
    if (seen.width <= 0 || seen.height <= 0) return false;
    // The middle is preferred; the other points lie a tenth of the size in from three edges, for
    // when something covers the middle.
    for (const Vector2 part : {Vector2(0.5f, 0.5f), Vector2(0.5f, 0.1f), Vector2(0.5f, 0.9f), Vector2(0.1f, 0.5f)}) {
        const Vector2 pixel(seen.x + seen.width * part.x, seen.y + seen.height * part.y);
        const Ref<Graphic> front = EventSystem::FrontAt(pixel);
        control.place = Vector2(pixel.x / float(Screen::Width()), pixel.y / float(Screen::Height()));
        if (GetsTaps(object, front)) return true;
        // Remembers a clear cover even if a later point is free, so a control can be returned with
        // both a usable place and a name here. The latest such cover wins.
        if (front && !IsSeenAt(front->Owner(), pixel)) control.under = front->Owner().Name();
    }
    return false;
}

void CollectControls(const SceneObject& object, const std::string& path, std::vector<Control>& controls) {
    // An inactive object ends the walk for everything below it.
    if (!object.IsActive()) return;
    // FindPlace stands last in the condition because it probes the screen, which is needless for
    // objects that take no taps.
    if (Control control{.name = object.Name(), .path = path};
        TakesTaps(object) && EventSystem::TakesPresses(object) && FindPlace(object, control)) {
        for (const Ref<Label>& label : object.FindAllBelow<Label>())
            control.text += (control.text.empty() ? "" : " ") + label->Text();
        for (const Ref<Image>& image : object.FindAllBelow<Image>())
            control.showsVideo |= image->GetSprite() == Assets::Get<Sprite>("ui/icons/video");
        controls.push_back(std::move(control));
    }
    // Runs for controls too, so one nested in another is listed on its own. Children without a
    // rectangle are skipped only beneath an object that has one.
    for (const SceneObject* const child : object.Children())
        if (RectTransform::Of(*child) || !RectTransform::Of(object))
            CollectControls(*child, path + "/" + child->Name(), controls);
}

RacePhase PhaseOn(std::string_view screen) {
    const Ref<LoadingView> cover = LoadingView::Registered();
    const Ref<CharController> rider = PlayerController::Rider();
    // Must stay first: the checks below use the rider without testing for null.
    if (!ABTestLoader::IsLoadingComplete() || !rider || (cover && cover->Owner().IsActiveInTree()))
        return RacePhase::Loading;
    if (GameManager::IsMainMenuActive()) return RacePhase::Menu;
    if (!LevelManager::IsNormalMode()) return RacePhase::Slingshot;
    // Tested before the countdown, so a started race counts as Riding even while PreRunScreen is
    // still the current screen.
    if (GameManager::GameStarted() && rider->CharacterAlive() && !rider->enteredPool()) return RacePhase::Riding;
    if (screen == "PreRunScreen") return RacePhase::Countdown;
    // A living rider who is not riding, for example one in the pool, counts as Finished.
    return rider->CharacterAlive() ? RacePhase::Finished : RacePhase::Fallen;
}

}  // namespace

std::vector<Control> Control::All() {
    std::vector<Control> controls;
    for (const Scene* const scene : Scenes::All())
        for (const SceneObject* const root : scene->Roots())
            if (root->FindBelow<Canvas>()) CollectControls(*root, root->Name(), controls);
    return controls;
}

Situation Situation::Now() {
    Situation now;
    if (const Ref<UIManager> views = UIManager::Registered()) {
        if (views->CurrentScreen()) now.screen = views->CurrentScreen()->GetType().name;
        if (views->CurrentPopup()) now.popup = views->CurrentPopup()->GetType().name;
    }
    // Needs the screen's name, so it follows the lookup above. Without a UIManager the names stay
    // empty and the phase is still worked out.
    now.phase = PhaseOn(now.screen);
    return now;
}

}  // namespace flumeway
