#include "engine/interface/Interface.h"

#include "engine/interface/EventSystem.h"
#include "engine/interface/InterfaceTree.h"
#include "engine/scene/Scene.h"

namespace engine {

void Interface::Start() {
    Graphics::AboutToRender().Add(&InterfaceTree::Draw);
    SceneObject& object = SceneObject::Create("EventSystem");
    object.AddComponent<EventSystem>();
    Scenes::KeepAcrossLoads(object);
}

}  // namespace engine
