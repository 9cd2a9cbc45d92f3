/*
 * Makes rectangles, images and layers in code, each kind upon a simpler one: images and layers
 * start as a NewRect, a dim as a NewLayer. Layers and lifted objects have canvases that override
 * the sorting, which decides what covers what.
 */
#include "game/features/powertiers/ui/BuiltParts.h"

namespace flumeway {

using namespace engine;

RectTransform& BuiltParts::NewRect(std::string name, SceneObject& parent, Vector2 anchorMin, Vector2 anchorMax) {
    RectTransform& rect = RectTransform::Create(std::move(name), &parent);
    rect.Owner().SetLayer(parent.Layer());
    rect.SetAnchors(anchorMin, anchorMax);
    // With no size beyond its anchors it fills the space between them; where both anchors are one
    // point, the caller must give it a size.
    rect.SetSizeDelta({});
    rect.SetAnchoredPosition({});
    return rect;
}

Image& BuiltParts::NewImage(std::string name, SceneObject& parent, Vector2 anchorMin, Vector2 anchorMax, Color color) {
    Image& image = NewRect(std::move(name), parent, anchorMin, anchorMax).Owner().AddComponent<Image>();
    image.SetColor(color);
    image.SetRaycastTarget(false);
    return image;
}

CanvasGroup& BuiltParts::NewLayer(std::string name, SceneObject& parent, int sortingOrder) {
    SceneObject& layer = NewRect(std::move(name), parent, {0, 0}, {1, 1}).Owner();
    // Lift sets its own order first, so the wanted one has to follow.
    Lift(layer).SetSortingOrder(sortingOrder);
    return layer.AddComponent<CanvasGroup>();
}

CanvasGroup& BuiltParts::NewDim(std::string name, SceneObject& parent, Color color) {
    CanvasGroup& dim = NewLayer(std::move(name), parent, DimSortingOrder);
    Image& image = dim.Owner().AddComponent<Image>();
    image.SetColor(color);
    image.SetRaycastTarget(true);
    // Whoever shows the dim must both activate it and raise its alpha.
    dim.alpha = 0;
    dim.Owner().SetActive(false);
    return dim;
}

Canvas& BuiltParts::Lift(SceneObject& object) {
    Canvas& canvas = object.GetComponent<Canvas>() ? *object.GetComponent<Canvas>() : object.AddComponent<Canvas>();
    canvas.SetOverrideSorting(true);
    canvas.SetSortingOrder(DimSortingOrder + 1);
    return canvas;
}

}  // namespace flumeway
