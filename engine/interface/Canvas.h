// What interface elements are drawn on. A canvas without another one above is a root: in overlay mode its
// rectangle is the screen, in camera mode it stands in front of its camera, in world mode it is an object
// like others. Nested canvases draw with their parent, unless they override the sorting. Every canvas
// receives pointers: an element that is lifted over others by a canvas of its own stays touchable.
#pragma once

#include "engine/core/Event.h"
#include "engine/interface/Layout.h"

namespace engine {

class Camera;

enum class CanvasMode { Overlay, Camera, World };
ENUM_NAMES(CanvasMode, Overlay, Camera, World)

class Canvas final : public Component {
    COMPONENT_TYPE(Canvas, Component)
public:
    Canvas();
    ~Canvas() override;

    CanvasMode Mode() const { return mode; }
    void SetMode(CanvasMode value);
    Ref<Camera> GetCamera() const { return camera; }  // that draws it; pointers come through it
    void SetCamera(Ref<Camera> value);
    void SetPlaneDistance(float value);  // from the camera, in camera mode
    // Higher is drawn later and hit first. Nested canvases use it only while they override the sorting.
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value);
    bool OverridesSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value);

    bool IsRoot() const;
    Ref<Canvas> Root() const;
    float ScaleFactor() const;  // pixels for one unit of the root's rectangle

    static void ForceUpdate() { Layout::Settle(); }  // all layout, at once

protected:
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }

private:
    friend class RectTransform;
    friend class InterfaceTree;
    struct RootPlace {
        Vector2 size;
        Vector3 position;
        Quaternion rotation;
        float scale;
    };
    bool FindRootPlace(RootPlace& place) const;  // false where nothing but its own fields decides
    void Changed();

    CanvasMode mode = CanvasMode::Overlay;
    Ref<Camera> camera;
    float planeDistance = 100;
    int sortingOrder = 0;
    bool overrideSorting = false;
};

// On a root canvas: its rectangle keeps a reference size whatever the screen measures.
class CanvasScaler final : public Component {
    COMPONENT_TYPE(CanvasScaler, Component)
public:
    enum class ScaleMode { PixelSize, ScreenSize };
    ScaleMode Mode() const { return mode; }
    Vector2 ReferenceResolution() const { return referenceResolution; }
    float Match() const { return match; }  // 0: the width decides, 1: the height
    void SetMode(ScaleMode value);
    void SetReferenceResolution(Vector2 value);
    void SetMatch(float value);
    float ScaleFor(Vector2 screen) const;
    bool showsAll = true;  // on wide screens the scale shrinks until the whole reference is in view

protected:
    void OnFieldsRead() override;
    void OnEnable() override;

private:
    void Changed();
    ScaleMode mode = ScaleMode::ScreenSize;
    Vector2 referenceResolution{1080, 1920};
    float match = 0, scaleFactor = 1;
};
inline const EnumTable& EnumTableOf(CanvasScaler::ScaleMode) {
    static const EnumTable table{{0, "PixelSize"}, {1, "ScreenSize"}};
    return table;
}

// Fades, switches off or lets touches through everything below it. Groups multiply.
class CanvasGroup final : public Component {
    COMPONENT_TYPE(CanvasGroup, Component)
public:
    CanvasGroup();
    ~CanvasGroup() override;
    float alpha = 1;
    bool interactable = true;    // false: buttons and the like below it take no presses
    bool blocksRaycasts = true;  // false: pointers pass through everything below it
    bool standsAlone = false;

    static float AlphaOf(const SceneObject& object);  // the product of all groups above it
    static bool IsInteractable(const SceneObject& object);
};

}  // namespace engine
