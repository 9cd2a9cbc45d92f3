// A scrolling list or grid with as many cells as fit into view. Each cell is a copy of a template and is
// filled anew whenever another item takes it: what fills it drops the handlers of the item before.
//
//     list->SetItems(cards);                       // std::vector<Ref<CardData>>
//     class CardView : public ListCell { void SetData(const Ref<Object>& item) override { ... } };
#pragma once

#include "engine/interface/Layout.h"
#include "engine/interface/ScrollView.h"

#include <functional>

namespace engine {

// On the template of a cell, or on its direct children: each gets the item.
class ListCell : public Component {
    OBJECT_TYPE(ListCell, Component)

public:
    const Ref<Object>& Data() const { return data; }
    int Index() const { return index; }
    virtual void SetData(const Ref<Object>& item) { data = item; }

private:
    friend class PooledList;
    Ref<Object> data;
    int index = -1;
};

// On the content of a ScrollView, which it makes as high as all items.
class PooledList final : public Component {
    COMPONENT_TYPE(PooledList, Component)

public:
    static constexpr int ExecutionOrder = 10;  // after the scroll view moved
    Ref<SceneObject> cell;                     // template, or an object that is hidden
    int columns = 1;
    Vector2 spacing;
    Padding padding;

    // Items are objects given to the cells' ListCell, or numbers given to a function.
    template <class T>
    void SetItems(const std::vector<Ref<T>>& list) {
        SetObjects({list.begin(), list.end()});
    }
    void SetObjects(std::vector<Ref<Object>> list);
    void SetCount(int count, std::function<void(SceneObject& cell, int index)> fill);
    void Sort(const std::function<bool(const Ref<Object>&, const Ref<Object>&)>& comesBefore);  // stable
    int Count() const { return count; }
    void Refresh();                            // fills all visible cells anew
    Ref<SceneObject> CellOf(int index) const;  // none while it is out of view
    Vector2 PositionOf(int index) const;       // normalised scroll position that centres it
    void ScrollTo(int index);
    ScrollView& GetScrollView() const;

protected:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    struct Cell {
        Ref<SceneObject> object;
        int index = -1;
    };
    Vector2 CellSize() const;
    void Show(bool fillAll);
    std::vector<Ref<Object>> items;
    std::function<void(SceneObject&, int)> fill;
    std::vector<Cell> cells;
    int count = 0;
};

}  // namespace engine
