/*
 * Hooks the interface into the engine: a script step that shows a template, two handlers that run
 * before rendering, and an event system that outlives scene loads.
 */
#include "engine/interface/Interface.h"

#include "engine/data/Assets.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/InterfaceTree.h"
#include "engine/interface/ModelSprite.h"
#include "engine/scene/Scene.h"
#include "engine/system/Script.h"

#include <stdexcept>

namespace engine {

// {"show": "gallery/widgets"}: a template over everything else, in place of the one shown before.
static Task<> Show(Json step) {
    const std::string& address = step["show"].AsText();
    const Ref<SceneObject> page = Assets::Template(address);
    if (!page) throw std::runtime_error("there is no template " + address);
    // The page before goes only once the new template is found, so a wrong address throws and
    // leaves the old page standing. The name "Shown" is how the next call finds this one.
    if (const Ref<SceneObject> before = Scenes::FindObject("Shown")) Destroy(before);
    SceneObject& root = SceneObject::Create("Shown");
    root.AddComponent<RectTransform>();
    root.AddComponent<Canvas>().SetSortingOrder(32000);
    root.AddComponent<CanvasScaler>();
    Copy(*page, &root);
    co_await NextFrame();
}

void Interface::Start() {
    Script::AddStep("show", Show);
    Graphics::AboutToRender().Add(&ModelSprite::DrawNext);
    Graphics::AboutToRender().Add(&InterfaceTree::Draw);
    SceneObject& object = SceneObject::Create("EventSystem");
    object.AddComponent<EventSystem>();
    Scenes::KeepAcrossLoads(object);
}

}  // namespace engine
