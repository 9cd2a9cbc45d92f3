#include "engine/interface/PooledList.h"

#include <algorithm>

namespace engine {

FIELDS(ListCell)
FIELDS(PooledList, cell, columns, spacing, padding)

ScrollView& PooledList::GetScrollView() const { return *FindAbove<ScrollView>(); }

Vector2 PooledList::CellSize() const {
    const RectTransform* const rect = cell ? RectTransform::Of(*cell) : nullptr;
    return rect ? rect->Size() * cell->LocalScale().XY() : Vector2(100, 100);
}

void PooledList::SetObjects(std::vector<Ref<Object>> list) {
    items = std::move(list);
    const int number = int(items.size());
    SetCount(number, [this](SceneObject& object, int index) {
        const auto hand = [&](const Ref<ListCell>& view) {
            if (!view) return;
            view->index = index;
            view->SetData(items[size_t(index)]);
        };
        hand(object.GetComponent<ListCell>());
        for (int i = 0; i < object.ChildCount(); ++i) hand(object.Child(i)->GetComponent<ListCell>());
    });
}
void PooledList::SetCount(int number, std::function<void(SceneObject& cell, int index)> fillWith) {
    count = number;
    fill = std::move(fillWith);
    Show(true);
}
void PooledList::Sort(const std::function<bool(const Ref<Object>&, const Ref<Object>&)>& comesBefore) {
    std::stable_sort(items.begin(), items.end(), comesBefore);
    Show(true);
}
void PooledList::Refresh() { Show(true); }

Ref<SceneObject> PooledList::CellOf(int index) const {
    for (const Cell& one : cells)
        if (one.index == index) return one.object;
    return nullptr;
}

// Cells count from the upper left corner; the rectangle is as high as all of them.
void PooledList::Show(bool fillAll) {
    RectTransform* const own = RectTransform::Of(Owner());
    if (!own || !cell || !IsActiveAndEnabled()) return;
    if (cell->IsActiveInTree()) cell->SetActive(false);
    const Vector2 size = CellSize(), step = size + spacing;
    const int across = Max(columns, 1), rows = (count + across - 1) / across;
    const float height = float(padding.top + padding.bottom) + (rows > 0 ? float(rows) * step.y - spacing.y : 0);
    if (own->Height() != height) own->SetHeight(height);

    const RectTransform& view = GetScrollView().Viewport();
    const Matrix4 toOwn = Owner().World().AffineInverse() * view.Owner().World();
    const Rect window = view.GetRect(), room = own->GetRect();
    const float top = room.Top() - float(padding.top);
    const int first = Clamp(FloorToInt((top - toOwn.Point({0, window.Top()}).y) / Max(step.y, 1.0f)), 0, rows);
    const int last = Clamp(CeilToInt((top - toOwn.Point({0, window.y}).y) / Max(step.y, 1.0f)), first, rows);

    const int from = first * across, to = Min(last * across, count);
    const auto isWanted = [&](const Cell& one) { return one.index >= from && one.index < to; };
    std::erase_if(cells, [](const Cell& one) { return !one.object; });
    for (Cell& one : cells)
        if (!isWanted(one)) one.index = -1;
    const float left = room.x + float(padding.left) +
                       (room.width - float(padding.left + padding.right) - float(across) * step.x + spacing.x) * 0.5f;
    for (int index = from; index < to; ++index) {
        auto found = std::find_if(cells.begin(), cells.end(), [=](const Cell& one) { return one.index == index; });
        const bool isNew = found == cells.end();
        if (isNew) {
            found = std::find_if(cells.begin(), cells.end(), [](const Cell& one) { return one.index < 0; });
            if (found == cells.end()) found = cells.insert(cells.end(), Cell{&Copy(*cell, &Owner())});
            found->index = index;
        }
        SceneObject& object = *found->object;
        RectTransform& rect = *RectTransform::Of(object);
        const Vector2 corner(left + float(index % across) * step.x, top - float(index / across) * step.y);
        const Vector3 place(corner.x + size.x * rect.Pivot().x, corner.y - size.y * (1 - rect.Pivot().y));
        if (object.LocalPosition() != place) object.SetLocalPosition(place);
        object.SetActive(true);
        if ((isNew || fillAll) && fill) fill(object, index);
    }
    for (const Cell& one : cells)
        if (one.index < 0 && one.object) one.object->SetActive(false);
}

Vector2 PooledList::PositionOf(int index) const {
    const ScrollView& view = GetScrollView();
    const RectTransform* const own = RectTransform::Of(Owner());
    const float step = CellSize().y + spacing.y, room = view.Viewport().Height(), hidden = own->Height() - room;
    const float middle = float(padding.top) + (float(index / Max(columns, 1)) + 0.5f) * step - spacing.y * 0.5f;
    return {view.NormalizedPosition().x, hidden > 0 ? 1 - Clamp01((middle - room * 0.5f) / hidden) : 1.0f};
}
void PooledList::ScrollTo(int index) {
    GetScrollView().StopMovement();
    GetScrollView().SetNormalizedPosition(PositionOf(index));
    Show(false);
}

void PooledList::OnEnable() { Show(true); }
void PooledList::OnLateFrame() { Show(false); }

}  // namespace engine
