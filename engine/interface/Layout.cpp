/*
 * Keeps rectangles arranged by collecting marked objects and working them off in rounds. Settle()
 * climbs from a marked object to the outermost of the groups directly above it, and Arrange() goes
 * down from there, first for widths and then for heights. On the way fitters size their own object
 * before groups place children, and both ask Measure(), which merges what an object's sources say.
 * Rectangles are written when a value differs, and marks made during a round wait for the next
 * one.
 */
#include "engine/interface/Layout.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/interface/InterfaceTree.h"

#include <memory_resource>

namespace engine {

FIELDS(LayoutWish, isLeftOut, minWidth, minHeight, preferredWidth, preferredHeight, widthShare, heightShare)
FIELDS(Padding, left, right, top, bottom)
FIELDS(LayoutGroup, padding, childAlignment)
FIELDS(LineLayoutGroup, spacing, controlWidth, controlHeight, expandWidth, expandHeight, reversed)
FIELDS(HorizontalLayoutGroup)
FIELDS(VerticalLayoutGroup)
FIELDS(GridLayoutGroup, cellSize, spacing, columns)
FIELDS(SizeFitter, horizontal, vertical)

namespace {

struct State {
    // Two lists, so that marks made while one is worked through land in the other. Swapping them
    // also keeps their memory.
    std::vector<Ref<SceneObject>> marked, pass;
    bool running = false;
};
Static<State> state;

float Along(Vector2 v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

// Visits enabled controllers and returns whether there was one, whatever the visitor did with it.
// ArrangeAxis() uses that to decide whether to go on to the children.
template <class Visit>
bool EachController(const SceneObject& object, Visit visit) {
    bool any = false;
    for (Component* const component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (LayoutController* const controller = ComponentAs<LayoutController>(component)) {
            any = true;
            visit(*controller);
        }
    }
    return any;
}
bool HasGroup(const SceneObject& object) {
    bool group = false;
    EachController(object, [&](LayoutController& controller) { group |= controller.IsGroup(); });
    return group;
}

void SetSizeAlong(RectTransform& rect, Axis axis, float size) {
    Vector2 wanted = rect.Size();
    (axis == Axis::Horizontal ? wanted.x : wanted.y) = size;
    // An unchanged size is not written, so it cannot set off further work.
    if (wanted != rect.Size()) rect.SetSize(wanted);
}
// Runs the controllers that size their own object. Groups are left out; they need this size to be
// final first.
void Fit(const SceneObject& object, Axis axis) {
    EachController(object, [&](LayoutController& controller) {
        if (!controller.IsGroup()) controller.Arrange(axis);
    });
}

}  // namespace

void Layout::Mark(const SceneObject& object) {
    RectTransform* const rect = RectTransform::Of(object);
    // The flag on the rectangle keeps an object from being queued twice. Objects without a
    // rectangle are ignored.
    if (!rect || std::exchange(rect->marked, true)) return;
    state->marked.push_back(const_cast<SceneObject*>(&object));
}

void Layout::Settle() {
    State& s = *state;
    // Arranging asks rectangles for their sizes, which can lead back here; the inner call must
    // leave the work to the outer one.
    if (s.running) return;
    s.running = true;
    // Comes before the loop, so that whatever this marks is settled in the same run.
    InterfaceTree::FollowScreen();
    for (int round = 0; !s.marked.empty(); ++round) {
        s.pass.swap(s.marked);
        for (const Ref<SceneObject>& one : s.pass) {
            const SceneObject* object = one.Get();
            RectTransform* rect = object ? RectTransform::Of(*object) : nullptr;
            // The flag is cleared before the round is looked at. Otherwise an object given up
            // after round 8 would stay flagged, and Mark() would ignore it from then on. An object
            // that was arranged along with an earlier one has lost its flag and is skipped.
            if (!rect || !std::exchange(rect->marked, false) || round > 8) continue;
            // A changed wish can alter the sizes in each group around it, so arranging starts at
            // the top of the unbroken chain. For a label in a row in a column, that is the column.
            // A parent without an enabled group ends the climb.
            for (Ref<SceneObject> above = object->Parent(); above && HasGroup(*above); above = above->Parent())
                object = above.Get();
            Arrange(*RectTransform::Of(*object));
        }
        s.pass.clear();
        // Rounds 0 to 8 arrange. What is still marked after them is reported, and round 9 merely
        // clears its flags, which ends the loop.
        if (round == 8 && !s.marked.empty() && s.marked[0])
            Log::Error("The layout around '{0}' does not come to rest", s.marked[0]->Name());
    }
    s.running = false;
}

void Layout::RebuildNow(const RectTransform& tree) {
    // Gives Settle() something to do even if nothing had changed. During a running Settle() this
    // just queues the object for the next round.
    Mark(tree.Owner());
    Settle();
}

void Layout::Arrange(RectTransform& tree) {
    // Widths for the whole tree come first, because heights may depend on them, as with wrapped
    // text or the rows of a grid.
    ArrangeAxis(tree.Owner(), Axis::Horizontal);
    ArrangeAxis(tree.Owner(), Axis::Vertical);
}
void Layout::ArrangeAxis(SceneObject& object, Axis axis) {
    // The object's own size must stand before its group shares it out, and the group must have
    // placed the children before they are arranged in turn.
    Fit(object, axis);
    const bool any = EachController(object, [&](LayoutController& controller) {
        if (controller.IsGroup()) controller.Arrange(axis);
    });
    // An object without controllers ends the descent; what lies deeper is arranged through its own
    // marks.
    if (!any) return;
    for (SceneObject* const child : object.Children())
        if (child->IsActive() && RectTransform::Of(*child)) ArrangeAxis(*child, axis);
    // Vertical is the second and last axis, so the object is done and a mark that it got on the
    // way is dropped.
    if (axis == Axis::Vertical) RectTransform::Of(object)->marked = false;
}

bool Layout::IsIgnored(const SceneObject& child) {
    if (!child.IsActive() || !RectTransform::Of(child)) return true;
    const Ref<LayoutWish> element = child.GetComponent<LayoutWish>();
    return element && element->IsEnabled() && element->isLeftOut;
}

// Minimum, preferred size and share are decided separately, each by the highest priority that
// gives a value of at least 0. If a label prefers 120 and a LayoutWish 200, the result is 200,
// while a minWidth of -1 leaves the label's minimum standing.
LayoutSize Layout::Measure(const SceneObject& object, Axis axis) {
    LayoutSize best{-1, -1, -1};
    int priority[3] = {-1, -1, -1};
    for (Component* const component : object.Components()) {
        if (!component->IsEnabled()) continue;
        const LayoutSource* const source = ComponentAs<LayoutSource>(component);
        if (!source) continue;
        const LayoutSize said = source->Measure(axis);
        const int weight = source->LayoutPriority();
        const auto take = [&](float& into, float value, int& highest) {
            if (value < 0 || weight < highest) return;
            // Among sources of equal priority the larger value counts, so the order of components
            // does not matter.
            into = weight > highest ? value : Max(into, value);
            highest = weight;
        };
        take(best.min, said.min, priority[0]);
        take(best.preferred, said.preferred, priority[1]);
        take(best.flexible, said.flexible, priority[2]);
    }
    best.min = Max(best.min, 0.0f);
    // What no source mentioned is still -1 and becomes 0 here, and the preferred size is raised to
    // the minimum. Callers can rely on 0 <= min <= preferred.
    return {best.min, Max(best.preferred, best.min), Max(best.flexible, 0.0f)};
}

LayoutSize LayoutWish::Measure(Axis axis) const {
    if (axis == Axis::Horizontal) return {minWidth, preferredWidth, widthShare};
    return {minHeight, preferredHeight, heightShare};
}

void LayoutGroup::SetPadding(Padding value) {
    padding = value;
    Layout::Mark(Owner());
}
void LayoutGroup::SetChildAlignment(Alignment value) {
    childAlignment = value;
    Layout::Mark(Owner());
}
std::pmr::vector<RectTransform*> LayoutGroup::Children() const {
    // Has no locking, so layout must stay on one thread. It is not deleted, so vectors may return
    // their memory to it at any time.
    static auto* const room = new std::pmr::unsynchronized_pool_resource;  // every arranging asks several times
    std::pmr::vector<RectTransform*> rects(room);
    for (SceneObject* const child : Owner().Children())
        if (!Layout::IsIgnored(*child)) rects.push_back(RectTransform::Of(*child));
    return rects;
}
float LayoutGroup::AlignmentShare(Axis axis) const {
    // Relies on the order of Alignment, three to a row. Bottom is 7: 7 % 3 = 1 gives 0.5 across,
    // and 7 / 3 = 2 gives 1 down.
    return float(axis == Axis::Horizontal ? int(childAlignment) % 3 : int(childAlignment) / 3) * 0.5f;
}
void LayoutGroup::Place(RectTransform& child, Axis axis, float start, float size) {
    const Vector2 old = child.Size();
    Vector2 position = child.AnchoredPosition(), next = old;
    // Both anchors go to the parent's upper left corner, from which start is counted. With equal
    // anchors the size delta is the size itself, so the old size is written back to keep it.
    if (child.AnchorMin() != Vector2(0, 1) || child.AnchorMax() != Vector2(0, 1)) {
        child.SetAnchors({0, 1}, {0, 1});
        child.SetSizeDelta(old);
    }
    if (axis == Axis::Horizontal) {
        next.x = size;
        position.x = start + size * child.Pivot().x;
    } else {
        next.y = size;
        // Positions grow upwards while start counts downwards, hence the signs. With start 10,
        // size 40 and a pivot at 0.5, x becomes 30 and y becomes -30.
        position.y = -start - size * (1 - child.Pivot().y);
    }
    if (child.SizeDelta() != next) child.SetSizeDelta(next);
    if (child.AnchoredPosition() != position) child.SetAnchoredPosition(position);
}

void LineLayoutGroup::SetSpacing(float value) {
    spacing = value;
    Layout::Mark(Owner());
}

namespace {
struct Room {
    LayoutSize size;
    bool controlled, expanded;
};
// Finds the room that a child asks of its row or column. It is not a pure query: an uncontrolled
// child is first sized by its own fitter, so that its current size is the right one to read.
Room RoomOf(RectTransform& child, Axis axis, bool controlled, bool expanded) {
    Room room{{}, controlled, expanded};
    if (controlled) {
        room.size = Layout::Measure(child.Owner(), axis);
    } else {
        Fit(child.Owner(), axis);
        const float own = Along(child.Size(), axis);
        // Minimum and preferred are equal, so a child that keeps its own size is not squeezed.
        room.size = {own, own, 0};
    }
    // Also applies to uncontrolled children: their cell grows, though they do not.
    if (expanded) room.size.flexible = Max(room.size.flexible, 1.0f);
    return room;
}
}  // namespace

LayoutSize LineLayoutGroup::Measure(Axis axis) const {
    const bool controlled = axis == Axis::Horizontal ? controlWidth : controlHeight;
    const bool expanded = axis == Axis::Horizontal ? expandWidth : expandHeight;
    const float around = float(axis == Axis::Horizontal ? padding.left + padding.right : padding.top + padding.bottom);
    LayoutSize sum;
    int count = 0;
    for (RectTransform* const child : Children()) {
        const LayoutSize one = RoomOf(*child, axis, controlled, expanded).size;
        // Sizes add up along the line, and the largest counts across it. Three children of 50 with
        // spacing 10 and padding 5 on both sides give 50 + 60 + 60 + 10 = 180.
        if (axis == along) {
            const float gap = count++ > 0 ? spacing : 0;
            sum = {sum.min + one.min + gap, sum.preferred + one.preferred + gap, sum.flexible + one.flexible};
        } else {
            sum = {Max(sum.min, one.min), Max(sum.preferred, one.preferred), Max(sum.flexible, one.flexible)};
        }
    }
    return {sum.min + around, sum.preferred + around, sum.flexible};
}

void LineLayoutGroup::Arrange(Axis axis) {
    const bool controlled = axis == Axis::Horizontal ? controlWidth : controlHeight;
    const bool expanded = axis == Axis::Horizontal ? expandWidth : expandHeight;
    const float first = float(axis == Axis::Horizontal ? padding.left : padding.top);
    const float last = float(axis == Axis::Horizontal ? padding.right : padding.bottom);
    const float own = Along(RectTransform::Of(Owner())->Size(), axis), inner = own - first - last;
    std::pmr::vector<RectTransform*> children = Children();
    if (reversed && axis == along) std::reverse(children.begin(), children.end());
    const float share = AlignmentShare(axis);

    if (axis != along) {
        for (RectTransform* const child : children) {
            const Room room = RoomOf(*child, axis, controlled, expanded);
            // A controlled child with a share fills the inner room; one without stops at its
            // preferred size. For 100 inside, a minimum of 20 and a preferred 60, that is 100 or
            // 60. Below its minimum it does not shrink but sticks out.
            const float size = !controlled
                                   ? room.size.preferred
                                   : Clamp(inner, room.size.min,
                                           room.size.flexible > 0 ? Max(inner, room.size.min) : room.size.preferred);
            Place(*child, axis, first + (inner - size) * share, size);
        }
        return;
    }
    const LayoutSize total = Measure(axis);
    const float surplus = own - total.preferred;
    // 0 puts the children at their minimum, 1 at their preferred size. With 150 available between
    // a minimum of 100 and a preferred 200 it is 0.5. Totals include the padding, so they are
    // compared with own, not inner.
    const float squeezed = total.preferred > total.min ? Clamp01((own - total.min) / (total.preferred - total.min)) : 1;
    // Room beyond the preferred size is split by shares: 100 left over for shares of 1 and 3 gives
    // 25 and 75.
    const float perShare = surplus > 0 && total.flexible > 0 ? surplus / total.flexible : 0;
    const float taken = Lerp(total.min, total.preferred, squeezed);
    // If no child has a share, the line moves as one block by the alignment; otherwise it starts
    // right after the padding.
    float at = first + (total.flexible == 0 ? (own - taken) * share : 0);
    for (RectTransform* const child : children) {
        const Room room = RoomOf(*child, axis, controlled, expanded);
        const float cell = Lerp(room.size.min, room.size.preferred, squeezed) + room.size.flexible * perShare;
        const float size = controlled ? cell : room.size.preferred;
        // An uncontrolled child may be smaller than its cell and is aligned within it.
        Place(*child, axis, at + (cell - size) * share, size);
        at += cell + spacing;
    }
}

void GridLayoutGroup::SetCellSize(Vector2 value) {
    cellSize = value;
    Layout::Mark(Owner());
}
void GridLayoutGroup::SetSpacing(Vector2 value) {
    spacing = value;
    Layout::Mark(Owner());
}
void GridLayoutGroup::SetColumns(int value) {
    columns = value;
    Layout::Mark(Owner());
}
int GridLayoutGroup::ColumnsFor(float width, int count) const {
    if (columns > 0) return columns;
    const float step = cellSize.x + spacing.x;
    // The spacing is added once because the last column has none behind it: 320 wide with cells of
    // 100 and spacing 10 gives 330 / 110 = 3. The 0.001 keeps rounding from losing a column that
    // just fits.
    const int fitting =
        step > 0 ? FloorToInt((width - float(padding.left + padding.right) + spacing.x + 0.001f) / step) : count;
    // At least 1 even without children, since callers divide by the result.
    return Clamp(fitting, 1, Max(count, 1));
}
LayoutSize GridLayoutGroup::Measure(Axis axis) const {
    const int count = int(Children().size());
    if (axis == Axis::Horizontal) {
        const auto width = [&](int n) {
            return float(padding.left + padding.right) + (cellSize.x + spacing.x) * float(n) - (n > 0 ? spacing.x : 0);
        };
        // Without a fixed number the grid wishes to be about square: 7 children ask for 3 columns.
        // Its minimum is then a single column, while a fixed number makes minimum and preferred
        // width equal.
        const int wanted = columns > 0 ? Min(columns, count) : int(std::ceil(std::sqrt(float(count))));
        return {width(columns > 0 ? wanted : Min(count, 1)), width(wanted), -1};
    }
    // Uses the width that the horizontal pass has settled. Rows are rounded up: 7 children in 3
    // columns give (7 + 2) / 3 = 3.
    const int across = ColumnsFor(RectTransform::Of(Owner())->Width(), count), rows = (count + across - 1) / across;
    const float height =
        float(padding.top + padding.bottom) + (cellSize.y + spacing.y) * float(rows) - (rows > 0 ? spacing.y : 0);
    return {height, height, -1};
}
void GridLayoutGroup::Arrange(Axis axis) {
    const std::pmr::vector<RectTransform*> children = Children();
    const Vector2 own = RectTransform::Of(Owner())->Size();
    const int count = int(children.size()), across = ColumnsFor(own.x, count), rows = (count + across - 1) / across;
    const bool wide = axis == Axis::Horizontal;
    // With fewer children than columns, just the occupied columns are aligned, not the empty ones.
    const int used = wide ? Min(across, count) : rows;
    const float cell = Along(cellSize, axis), step = cell + Along(spacing, axis);
    const float first = float(wide ? padding.left : padding.top), last = float(wide ? padding.right : padding.bottom);
    const float needed = step * float(used) - Along(spacing, axis);
    const float start = first + (Along(own, axis) - first - last - needed) * AlignmentShare(axis);
    // Children fill row by row: with 3 across, child 4 stands in column 1 of row 1. An incomplete
    // last row starts at the same left edge as the others.
    for (int i = 0; i < count; ++i)
        Place(*children[size_t(i)], axis, start + step * float(wide ? i % across : i / across), cell);
}

void SizeFitter::Arrange(Axis axis) {
    const Fit fit = axis == Axis::Horizontal ? horizontal : vertical;
    RectTransform* const rect = RectTransform::Of(Owner());
    if (fit == Fit::Free || !rect) return;
    // Asks the sources on its own object, among them a group there, which in turn measures its
    // children. The share is not used.
    const LayoutSize size = Layout::Measure(Owner(), axis);
    SetSizeAlong(*rect, axis, fit == Fit::Min ? size.min : size.preferred);
}

}  // namespace engine
