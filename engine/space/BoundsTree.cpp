#include "engine/space/BoundsTree.h"

#include "engine/space/Box4.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float ApartEnough = 1.7f;  // the girths of two halves, in that of the whole: 2 where they are mixed

float Girth(const MinMax& box) {
    const Vector3 size = box.max - box.min;
    return size.x + size.y + size.z;
}

MinMax CentersOf(const auto& items) {
    Box4 centers;
    for (const auto& item : items) centers = centers.With(Box4::At(item.center));
    return centers.Plain();
}

// In whole fours, so that the lowest nodes are full. What fits one node stays together.
size_t FirstHalfOf(size_t items) { return items <= 4 ? items : (items + 7) / 8 * 4; }

size_t NodesFor(size_t items) {
    if (items <= 4) return items > 1;
    size_t nodes = 1;
    for (const size_t half : {FirstHalfOf(items), items - FirstHalfOf(items)})
        nodes += NodesFor(FirstHalfOf(half)) + NodesFor(half - FirstHalfOf(half));
    return nodes;
}

}  // namespace

void BoundsTree::Build(std::span<const MinMax> boxes) {
    nodes.clear();
    items.clear();
    if (nodes.capacity() == 0) nodes.reserve(NodesFor(boxes.size())), items.reserve(boxes.size());
    for (const MinMax& box : boxes) {
        const Vector3 center = box.Center();  // not a number for an empty box, which nothing finds
        const bool sound = std::isfinite(center.x + center.y + center.z);
        items.push_back({sound ? center : Vector3{}, static_cast<int32_t>(items.size())});
    }
    MinMax bounds;
    if (!items.empty()) BuildNode(items, boxes, bounds);
}

int32_t BoundsTree::BuildNode(std::span<Item> group, std::span<const MinMax> boxes, MinMax& bounds) {
    // Halves across the longest side; the index decides between equals, so that halves never differ. Halves
    // that lie apart as they come, like those of a swept surface, need no sorting.
    const auto split = [](std::span<Item> whole) {
        const size_t half = FirstHalfOf(whole.size());
        if (half == whole.size()) return half;
        const MinMax first = CentersOf(whole.first(half)), second = CentersOf(whole.subspan(half));
        MinMax centers = first;
        centers.Add(second);
        if (Girth(first) + Girth(second) < ApartEnough * Girth(centers)) return half;
        const Vector3 size = centers.max - centers.min;
        const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
        std::nth_element(whole.begin(), whole.begin() + half, whole.end(), [axis](const Item& a, const Item& b) {
            return a.center[axis] != b.center[axis] ? a.center[axis] < b.center[axis] : a.index < b.index;
        });
        return half;
    };

    const auto index = static_cast<int32_t>(nodes.size());
    nodes.emplace_back();
    std::span<Item> branches[4];
    if (group.size() <= 4) {
        std::sort(group.begin(), group.end(), [](const Item& a, const Item& b) { return a.index < b.index; });
        for (size_t i = 0; i < group.size(); i++) branches[i] = group.subspan(i, 1);
    } else {
        const size_t half = split(group);
        const std::span<Item> low = group.first(half), high = group.subspan(half);
        const size_t lowHalf = split(low), highHalf = split(high);
        branches[0] = low.first(lowHalf), branches[1] = low.subspan(lowHalf);
        branches[2] = high.first(highHalf), branches[3] = high.subspan(highHalf);
    }
    for (int i = 0; i < 4; i++) {
        MinMax box;
        int32_t child = 0;
        if (branches[i].size() == 1) {
            box = boxes[branches[i][0].index];
            child = ~branches[i][0].index;
        } else if (!branches[i].empty()) {
            child = BuildNode(branches[i], boxes, box);
        }
        SetBranch(nodes[index], i, box);
        nodes[index].child[i] = child;
        bounds.Add(box);
    }
    return index;
}

void BoundsTree::SetBranch(Node& node, int branch, const MinMax& box) {
    for (int axis = 0; axis < 3; axis++) {
        node.planes[axis][branch] = box.min[axis];
        node.planes[axis + 3][branch] = box.max[axis];
    }
}

void BoundsTree::Refit(std::span<const MinMax> boxes) {
    for (size_t i = nodes.size(); i-- > 0;) {
        Node& node = nodes[i];
        for (int branch = 0; branch < 4; branch++) {
            const int32_t child = node.child[branch];
            MinMax box;
            if (child < 0) {
                box = boxes[~child];
            } else if (child > 0) {
                for (int below = 0; below < 4; below++) {
                    const Float4* planes = nodes[child].planes;
                    box.Add(MinMax{{planes[0][below], planes[1][below], planes[2][below]},
                                   {planes[3][below], planes[4][below], planes[5][below]}});
                }
            }
            SetBranch(node, branch, box);
        }
    }
}

}  // namespace engine
