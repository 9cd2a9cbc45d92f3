#include "game/sdk/local/SimulatedPanel.h"

#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/Sprite.h"
#include "engine/scene/Scene.h"

namespace flumeway {

using namespace engine;

FIELDS(SimulatedPanel, title, icon, message, countdown, buttons)

void SimulatedPanel::Show(Page page, std::function<void(int)> chosen) {
    const Ref<SceneObject> look = Assets::Template("ui/panels/simulated");
    if (!look) return PostToMainThread([chosen = std::move(chosen)] { chosen(0); });
    SceneObject& object = Copy(*look);
    Scenes::KeepAcrossLoads(object);
    SimulatedPanel& panel = *object.GetComponent<SimulatedPanel>();
    panel.title->SetText(page.title);
    panel.icon->SetSprite(Assets::Get<Sprite>("ui/icons/" + page.icon));
    panel.message->SetText(page.message);
    panel.countdown->Owner().SetActive(page.seconds > 0);
    for (int i = 0; i < int(page.choices.size()); ++i) {
        const Ref<SceneObject> button =
            Assets::Template(i == 0 ? "ui/widgets/button-medium-sun" : "ui/widgets/button-medium");
        SceneObject& choice = Copy(*button, panel.buttons.Get());
        choice.SetName(page.choices[size_t(i)]);
        choice.FindBelow<Label>()->SetText(choice.Name());
        choice.GetComponent<Button>()->Clicked.AddOwned(&panel, [&panel, i] { panel.Choose(i); });
    }
    panel.endsAt = Time::UnscaledNow() + double(page.seconds);
    panel.page = std::move(page);
    panel.chosen = std::move(chosen);
}

void SimulatedPanel::OnFrame() {
    if (page.seconds <= 0) return;
    const int left = int(std::ceil(endsAt - Time::UnscaledNow()));
    if (left <= 0) return Choose(0);
    if (std::exchange(shownSeconds, left) != left) countdown->SetText(std::to_string(left));
}

void SimulatedPanel::Choose(int choice) {
    const auto tell = std::exchange(chosen, nullptr);
    if (!tell) return;
    Destroy(&Owner());
    tell(choice);
}

}  // namespace flumeway
