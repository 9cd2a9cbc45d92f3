#include "game/ui/BackKeyButton.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/interface/Selectable.h"

namespace flumeway {

using namespace engine;

FIELDS(BackKeyButton)

static Static<double> lastBackKey(-1);  // unscaled seconds: one press closes one thing

void BackKeyButton::OnFrame() {
    if (!Input::IsKeyDown(Key::Escape) || *lastBackKey == Time::UnscaledNow()) return;
    const RectTransform& place = *RectTransform::Of(Owner());
    const Ref<Graphic> front = EventSystem::FrontAt(place.LocalToScreen(place.GetRect().Center()));
    if (!front || !front->Owner().IsBelow(Owner())) return;
    lastBackKey = Time::UnscaledNow();
    if (const Ref<EventSystem> events = EventSystem::Current()) events->Select(nullptr);  // typing ends, as at a touch
    GetComponent<Button>()->Click();
}

}  // namespace flumeway
