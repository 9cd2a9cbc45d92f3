#include "engine/interface/InterfaceTree.h"

#include "engine/core/Static.h"
#include "engine/input/Screen.h"

namespace engine {
namespace {

struct State {
    std::vector<Ref<Canvas>> canvases;
    bool rootsAreOld = false;
    Vector2 screen;
    uint32_t version = 1;  // of the whole tree
};
Static<State> state;

}  // namespace

void InterfaceTree::Changed() { ++state->version; }
void InterfaceTree::RootsChanged() { state->rootsAreOld = true; }
void InterfaceTree::Add(Canvas& canvas) {
    std::erase(state->canvases, nullptr);
    state->canvases.push_back(&canvas);
    Changed();
    RootsChanged();
}

void InterfaceTree::FollowScreen() {
    State& s = *state;
    const Vector2 screen = Screen::Size();
    if (!s.rootsAreOld && s.screen == screen) return;
    s.rootsAreOld = false;
    s.screen = screen;
    for (const Ref<Canvas>& canvas : s.canvases)
        if (canvas && canvas->IsRoot())
            if (RectTransform* const rect = RectTransform::Of(canvas->Owner())) rect->Follow();
}

Ray InterfaceTree::ScreenRay(const Ref<Canvas>&, Vector2 screen) { return {{screen.x, screen.y, -1000}, Vector3::Forward()}; }
Vector2 InterfaceTree::WorldToScreen(const Ref<Canvas>&, Vector3 world) { return world.XY(); }

}  // namespace engine
