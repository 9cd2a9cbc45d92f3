#include "engine/interface/Canvas.h"

#include "engine/input/Screen.h"
#include "engine/interface/InterfaceTree.h"
#include "engine/picture/Camera.h"

#include <cmath>

namespace engine {

FIELDS(Canvas, mode, camera, planeDistance, sortingOrder, overrideSorting)
FIELDS(CanvasScaler, FIELD_AS(mode, "scaleMode"), referenceResolution, match, showsAll, scaleFactor)
FIELDS(CanvasGroup, alpha, interactable, blocksRaycasts, standsAlone)

Canvas::Canvas() { InterfaceTree::Add(*this); }
Canvas::~Canvas() { InterfaceTree::Changed(); }

void Canvas::Changed() {
    InterfaceTree::RootsChanged();
    InterfaceTree::Changed();
}
void Canvas::SetMode(CanvasMode value) {
    mode = value;
    Changed();
}
void Canvas::SetCamera(Ref<Camera> value) {
    camera = value;
    Changed();
}
void Canvas::SetPlaneDistance(float value) {
    planeDistance = value;
    Changed();
}
void Canvas::SetSortingOrder(int value) {
    if (sortingOrder == value) return;
    sortingOrder = value;
    Changed();
}
void Canvas::SetOverrideSorting(bool value) {
    if (overrideSorting == value) return;
    overrideSorting = value;
    Changed();
}

bool Canvas::IsRoot() const { return !Owner().Parent() || !Owner().Parent()->FindAbove<Canvas>(); }
Ref<Canvas> Canvas::Root() const {
    const Canvas* root = this;
    for (Ref<SceneObject> above = Owner().Parent(); above; above = above->Parent())
        if (const Ref<Canvas> canvas = above->GetComponent<Canvas>()) root = canvas.Get();
    return const_cast<Canvas*>(root);
}

float Canvas::ScaleFactor() const {
    const Ref<Canvas> root = Root();
    const Ref<CanvasScaler> scaler = root->GetComponent<CanvasScaler>();
    const Vector2 pixels =
        root->mode == CanvasMode::Camera && root->camera ? root->camera->PixelRect().Size() : Screen::Size();
    return scaler ? scaler->ScaleFor(pixels) : 1;
}

bool Canvas::FindRootPlace(RootPlace& place) const {
    if (mode == CanvasMode::World || !IsRoot() || !Owner().GetScene())
        return false;  // a template fills what it will stand in
    if (mode == CanvasMode::Overlay || !camera) {
        const Vector2 screen = Screen::Size();
        const float scale = ScaleFactor();
        place = {screen / scale, Vector3(screen * 0.5f), Quaternion::Identity(), scale};
        return true;
    }
    // A pane in front of the camera that fills its view.
    const SceneObject& eye = camera->Owner();
    const Vector2 pixels = camera->PixelRect().Size();
    const Ref<CanvasScaler> scaler = GetComponent<CanvasScaler>();
    const float scale = scaler ? scaler->ScaleFor(pixels) : 1;
    const float height = camera->orthographic ? camera->orthographicSize * 2
                                              : 2 * planeDistance * Tan(camera->fieldOfView * 0.5f * DegreesToRadians);
    place = {pixels / scale, eye.Position() + eye.Forward() * planeDistance, eye.Rotation(),
             height / Max(pixels.y, 1.0f) * scale};
    return true;
}

void CanvasScaler::Changed() { InterfaceTree::RootsChanged(); }
void CanvasScaler::OnFieldsRead() { Changed(); }
void CanvasScaler::OnEnable() { Changed(); }
void CanvasScaler::SetMode(ScaleMode value) {
    mode = value;
    Changed();
}
void CanvasScaler::SetReferenceResolution(Vector2 value) {
    referenceResolution = value;
    Changed();
}
void CanvasScaler::SetMatch(float value) {
    match = value;
    Changed();
}
float CanvasScaler::ScaleFor(Vector2 screen) const {
    if (mode == ScaleMode::PixelSize) return Max(scaleFactor, 0.01f);
    const float wide = Max(screen.x / Max(referenceResolution.x, 1.0f), 0.001f),
                high = Max(screen.y / Max(referenceResolution.y, 1.0f), 0.001f);
    const float scale = std::exp2(Lerp(std::log2(wide), std::log2(high), match));
    return showsAll ? Min(scale, Min(wide, high)) : scale;
}

CanvasGroup::CanvasGroup() { InterfaceTree::Changed(); }
CanvasGroup::~CanvasGroup() { InterfaceTree::Changed(); }

float CanvasGroup::AlphaOf(const SceneObject& object) {
    float alpha = 1;
    for (Ref<SceneObject> at = const_cast<SceneObject*>(&object); at; at = at->Parent()) {
        const Ref<CanvasGroup> group = at->GetComponent<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        alpha *= group->alpha;
        if (group->standsAlone) break;
    }
    return alpha;
}
bool CanvasGroup::IsInteractable(const SceneObject& object) {
    for (Ref<SceneObject> at = const_cast<SceneObject*>(&object); at; at = at->Parent()) {
        const Ref<CanvasGroup> group = at->GetComponent<CanvasGroup>();
        if (!group || !group->IsEnabled()) continue;
        if (!group->interactable) return false;
        if (group->standsAlone) break;
    }
    return true;
}

}  // namespace engine
