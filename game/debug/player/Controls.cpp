#include "game/debug/player/Controls.h"

#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/interface/Label.h"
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
    if (const Ref<Selectable> control = object.GetComponent<Selectable>()) return control->IsInteractable();
    return std::ranges::any_of(object.Components(), [](Component* component) {
        return component->IsEnabled() &&
               (ComponentAs<PointerClickHandler>(component) || ComponentAs<PointerDownHandler>(component));
    });
}

bool GetsTapAt(const SceneObject& object, Vector2 pixel) {
    if (!Rect{0, 0, float(Screen::Width()), float(Screen::Height())}.Contains(pixel)) return false;
    const Ref<Graphic> front = EventSystem::FrontAt(pixel);
    for (const SceneObject* taker = front ? &front->Owner() : nullptr; taker; taker = taker->Parent().Get())
        if (taker == &object || TakesTaps(*taker)) return taker == &object;
    return false;
}

std::optional<Vector2> FreePlaceOf(const SceneObject& object) {
    const RectTransform* const rectangle = RectTransform::Of(object);
    if (!rectangle) return std::nullopt;
    const Rect rect = rectangle->GetRect();
    for (const Vector2 part : {Vector2(0.5f, 0.5f), Vector2(0.5f, 0.1f), Vector2(0.5f, 0.9f), Vector2(0.1f, 0.5f)}) {
        const Vector2 pixel =
            rectangle->LocalToScreen(Vector2(rect.x + rect.width * part.x, rect.y + rect.height * part.y));
        if (GetsTapAt(object, pixel))
            return Vector2(pixel.x / float(Screen::Width()), pixel.y / float(Screen::Height()));
    }
    return std::nullopt;
}

void CollectControls(const SceneObject& object, const std::string& path, std::vector<Control>& controls) {
    if (!object.IsActive()) return;
    if (const std::optional<Vector2> place = TakesTaps(object) ? FreePlaceOf(object) : std::nullopt) {
        Control control{.name = object.Name(), .path = path, .place = *place};
        for (const Ref<Label>& label : object.FindAllBelow<Label>())
            control.text += (control.text.empty() ? "" : " ") + label->Text();
        for (const Ref<Image>& image : object.FindAllBelow<Image>())
            control.showsVideo |= image->GetSprite() == Assets::Get<Sprite>("ui/icons/video");
        controls.push_back(std::move(control));
    }
    for (const SceneObject* const child : object.Children())
        if (RectTransform::Of(*child) || !RectTransform::Of(object))
            CollectControls(*child, path + "/" + child->Name(), controls);
}

RacePhase PhaseOn(std::string_view screen) {
    const Ref<LoadingView> cover = LoadingView::Instance();
    const Ref<CharController> rider = PlayerController::Rider();
    if (!ABTestLoader::IsLoadingComplete() || !rider || (cover && cover->Owner().IsActiveInTree()))
        return RacePhase::Loading;
    if (GameManager::IsMainMenuActive()) return RacePhase::Menu;
    if (!LevelManager::IsNormalMode()) return RacePhase::Slingshot;
    if (GameManager::GameStarted() && rider->CharacterAlive && !rider->enteredPool) return RacePhase::Riding;
    if (screen == "PreRunScreen") return RacePhase::Countdown;
    return rider->CharacterAlive ? RacePhase::Finished : RacePhase::Fallen;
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
    now.phase = PhaseOn(now.screen);
    return now;
}

}  // namespace flumeway
