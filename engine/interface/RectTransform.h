// A rectangle of the interface. Its size and place follow from its parent's rectangle by anchors, so they
// are right whenever they are asked for: layout groups and fitters that are behind run first.
//
// Anchors are shares of the parent's rectangle (0, 0 is its lower left corner); the pivot is a share of
// its own and the origin of its local space. y grows upwards. In overlay canvases one unit of the world
// is one pixel. Writing the scene object's position moves the anchored position, and the reverse.
#pragma once

#include "engine/scene/Component.h"

#include <array>

namespace engine {

class Canvas;

// Shorter than four numbers, in data: {"type": "RectTransform", "anchor": "Stretch", "margins": [20, 0, 20, 8]}.
// Those that stretch take their margins (left, bottom, right, top) in that direction; else position and size
// are as given.
enum class Anchor {
    Custom,
    Center,
    Left,
    Right,
    Top,
    Bottom,
    TopLeft,
    TopRight,
    BottomLeft,
    BottomRight,
    Stretch,
    StretchTop,
    StretchMiddle,
    StretchBottom,
    StretchLeft,
    StretchCenter,
    StretchRight
};
ENUM_NAMES(Anchor, Custom, Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, Stretch,
           StretchTop, StretchMiddle, StretchBottom, StretchLeft, StretchCenter, StretchRight)

class RectTransform final : public Component, public PlaceKeeper {
    COMPONENT_TYPE(RectTransform, Component)

public:
    static RectTransform& Create(std::string name, SceneObject* parent);
    // Null where there is none.
    static RectTransform* Of(const SceneObject& object) { return static_cast<RectTransform*>(object.Keeper()); }
    ~RectTransform() override;

    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    Vector2 Pivot() const { return pivot; }
    Vector2 AnchoredPosition() const;  // of the pivot, from its place between the anchors
    Vector2 SizeDelta() const;         // size less the distance of the anchors
    Vector2 OffsetMin() const;         // lower left corner, from the lower left anchor
    Vector2 OffsetMax() const;         // upper right corner, from the upper right anchor
    void SetAnchorMax(Vector2 value);
    void SetAnchors(Vector2 min, Vector2 max);
    void SetPivot(Vector2 value);  // the anchored position stays, so the rectangle moves
    void SetAnchoredPosition(Vector2 value);
    void SetSizeDelta(Vector2 value);
    void SetOffsetMin(Vector2 value);
    void SetOffsetMax(Vector2 value);
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);  // over the parent, with margins
    void SetSize(Vector2 value);                                                     // whatever the anchors are
    void SetWidth(float value) { SetSize({value, Height()}); }
    void SetHeight(float value) { SetSize({Width(), value}); }

    Rect GetRect() const;  // in its own space: the pivot is at 0, 0
    Vector2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    std::array<Vector3, 4> WorldCorners() const;  // lower left, upper left, upper right, lower right
    Rect WorldRect() const;                       // the upright box around them

    // Places in its own space. Screen points are pixels; `canvas` tells through which camera they are seen.
    bool ScreenToLocal(Vector2 screen, Vector2& local) const;  // false where the view runs along its plane
    Vector2 LocalToScreen(Vector2 local) const;
    bool ContainsScreenPoint(Vector2 screen) const;
    // The box around all rectangles of a tree, seen from this one; inactive objects do not count.
    Bounds RelativeBounds(const SceneObject& tree) const;

    Ref<Canvas> GetCanvas() const;  // the nearest one, its own object's included; none outside
    Ref<Canvas> RootCanvas() const;

    // PlaceKeeper
    void BeforeRead() override;
    void PlaceWritten() override;
    void ParentChanged() override;
    void ChildrenChanged() override;
    PlaceKeeper* AsPlaceKeeper() override { return this; }

protected:
    void OnFieldsRead() override;

private:
    friend class Layout;
    friend class Canvas;
    friend class InterfaceTree;

    void TakeAnchor();
    void Follow();  // takes size and place from the parent's rectangle; the children follow in turn

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, anchoredPosition, sizeDelta{100, 100};
    Anchor anchor = Anchor::Custom;  // these two only between reading data and using it
    Vector4 margins;
    Vector2 size{100, 100}, reference;  // reference: where anchored position 0 is, in the parent's space
    Vector2 followedPivot;              // with which the children were placed
    bool marked = false;                // its layout is behind
};

}  // namespace engine
