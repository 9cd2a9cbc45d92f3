/*
 * Registers a script step that opens a page template as a popup, by copying it under the popup
 * root and handing the copy to the UIManager.
 */
#include "game/debug/PreviewPopup.h"

#include "engine/data/Assets.h"
#include "engine/system/Script.h"
#include "game/ui/views/UIManager.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

FIELDS(PreviewPopup)

static Task<> Preview(Json step) {
    const std::string& address = step["preview"].AsText();
    const Ref<SceneObject> page = Assets::Template(address);
    // A missing page and a page without the component both end in the same error, before any popup
    // opens.
    const Ref<PreviewPopup> popup = page ? page->GetComponent<PreviewPopup>() : nullptr;
    if (!popup) throw std::runtime_error(address + " is no page with a PreviewPopup");
    UIManager::Instance()->OpenPopup(&CopyOf(*popup, PopupManager::Instance()->_popupRoot.Get()));
    co_await NextFrame();
}

void PreviewPopup::AddSteps() { Script::AddStep("preview", Preview, "text"); }

}  // namespace flumeway
