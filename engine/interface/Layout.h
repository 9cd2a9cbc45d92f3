// Arranges rectangles: rows, columns, grids, and rectangles that fit their content. What changes only marks
// the layout; it is brought up to date, in one pass, as soon as anybody asks a rectangle for its size or
// place, and before each picture. So sizes are right in the very call that activated or filled something.
#pragma once

#include "engine/interface/RectTransform.h"

namespace engine {

enum class Axis { Horizontal, Vertical };
ENUM_NAMES(Axis, Horizontal, Vertical)

struct LayoutSize {
    float min = 0, preferred = 0, flexible = 0;  // flexible: share of the room that is left
};

// Components that say how much room their rectangle needs. Negative values say nothing.
class LayoutSource {
public:
    virtual LayoutSize Measure(Axis axis) const = 0;  // for the vertical axis the width is settled
    virtual int LayoutPriority() const { return 0; }  // the highest that says something decides

protected:
    ~LayoutSource() = default;
};

// Components that place other rectangles, or size their own.
class LayoutController {
public:
    virtual void Arrange(Axis axis) = 0;
    virtual bool IsGroup() const = 0;  // places its children

protected:
    ~LayoutController() = default;
};

class Layout {
public:
    static void Mark(const SceneObject& object);        // its need of room, or what decides over its children, changed
    static void RebuildNow(const RectTransform& tree);  // also when nothing was marked
    static void Settle();                               // runs what is marked; cheap when nothing is
    static bool IsIgnored(const SceneObject& child);    // inactive, without a rectangle, or left out by its LayoutWish
    static LayoutSize Measure(const SceneObject& object, Axis axis);  // of all its sources

private:
    friend class RectTransform;
    static void Arrange(RectTransform& tree);
    static void ArrangeAxis(SceneObject& object, Axis axis);
};

// Overrides what the other components of its object say. Negative values leave it to them.
class LayoutWish final : public Component, public LayoutSource {
    COMPONENT_TYPE(LayoutWish, Component)
public:
    bool isLeftOut = false;
    float minWidth = -1, minHeight = -1;
    float preferredWidth = -1, preferredHeight = -1;
    float widthShare = -1, heightShare = -1;
    void Changed() { Layout::Mark(Owner()); }  // after setting any of them

    LayoutSize Measure(Axis axis) const override;
    int LayoutPriority() const override { return 1; }

protected:
    void OnEnable() override { Changed(); }
    void OnDisable() override { Changed(); }
    void OnFieldsRead() override { Changed(); }
};

struct Padding {
    int left = 0, right = 0, top = 0, bottom = 0;
    static const FieldTable& Fields();
};

enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
ENUM_NAMES(Alignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

class LayoutGroup : public Component, public LayoutSource, public LayoutController {
    OBJECT_TYPE(LayoutGroup, Component)
public:
    const Padding& GetPadding() const { return padding; }
    void SetPadding(Padding value);
    void SetChildAlignment(Alignment value);
    bool IsGroup() const override { return true; }

protected:
    void OnEnable() override { Layout::Mark(Owner()); }
    void OnDisable() override { Layout::Mark(Owner()); }
    void OnFieldsRead() override { Layout::Mark(Owner()); }
    std::pmr::vector<RectTransform*> Children() const;                            // those that take part
    static void Place(RectTransform& child, Axis axis, float start, float size);  // start: from the left or top
    float AlignmentShare(Axis axis) const;                                        // 0 left or top, 1 right or bottom

    Padding padding;
    Alignment childAlignment = Alignment::TopLeft;
};

// A row or a column.
class LineLayoutGroup : public LayoutGroup {
    OBJECT_TYPE(LineLayoutGroup, LayoutGroup)
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float value);
    LayoutSize Measure(Axis axis) const override;
    void Arrange(Axis axis) override;

protected:
    explicit LineLayoutGroup(Axis along) : along(along) {}

    float spacing = 0;
    bool controlWidth = false, controlHeight = false;  // sets the children's sizes; else they keep their own
    bool expandWidth = false, expandHeight = false;    // shares out all room
    bool reversed = false;

private:
    const Axis along;
};
class HorizontalLayoutGroup final : public LineLayoutGroup {
    COMPONENT_TYPE(HorizontalLayoutGroup, LineLayoutGroup)
public:
    HorizontalLayoutGroup() : LineLayoutGroup(Axis::Horizontal) {}
};
class VerticalLayoutGroup final : public LineLayoutGroup {
    COMPONENT_TYPE(VerticalLayoutGroup, LineLayoutGroup)
public:
    VerticalLayoutGroup() : LineLayoutGroup(Axis::Vertical) {}
};

class GridLayoutGroup final : public LayoutGroup {
    COMPONENT_TYPE(GridLayoutGroup, LayoutGroup)
public:
    Vector2 CellSize() const { return cellSize; }
    void SetCellSize(Vector2 value);
    Vector2 Spacing() const { return spacing; }
    void SetSpacing(Vector2 value);
    int Columns() const { return columns; }
    void SetColumns(int value);  // 0: as many as fit
    LayoutSize Measure(Axis axis) const override;
    void Arrange(Axis axis) override;

private:
    int ColumnsFor(float width, int count) const;
    Vector2 cellSize{100, 100}, spacing;
    int columns = 0;
};

// Makes its rectangle as large as its content: a text, a picture, or the group on the same object.
class SizeFitter final : public Component, public LayoutController {
    COMPONENT_TYPE(SizeFitter, Component)
public:
    enum class Fit { Free, Min, Preferred };
    Fit horizontal = Fit::Free, vertical = Fit::Free;
    void Changed() { Layout::Mark(Owner()); }  // after setting any of them
    void Arrange(Axis axis) override;
    bool IsGroup() const override { return false; }

protected:
    void OnEnable() override { Changed(); }
    void OnFieldsRead() override { Changed(); }
};
inline const EnumTable& EnumTableOf(SizeFitter::Fit) {
    static const EnumTable table{{0, "Free"}, {1, "Min"}, {2, "Preferred"}};
    return table;
}

}  // namespace engine
