// Finds, among many boxes, those that a box touches or that lie along a way. Four branches to a
// node, tested at once. Answers come in an order that depends on the boxes alone.
#pragma once

#include "engine/space/Float4.h"

#include <span>
#include <vector>

namespace engine {

struct MinMax {
    Vector3 min{Infinity, Infinity, Infinity}, max{-Infinity, -Infinity, -Infinity};  // empty

    void Add(Vector3 p) { min = Min(min, p), max = Max(max, p); }
    void Add(const MinMax& box) { min = Min(min, box.min), max = Max(max, box.max); }
    Vector3 Center() const { return (min + max) * 0.5f; }
    MinMax Grown(float reach) const { return {min - Vector3::One() * reach, max + Vector3::One() * reach}; }
};

class BoundsTree {
public:
    void Build(std::span<const MinMax> boxes);  // item i has box i
    void Refit(std::span<const MinMax> boxes);  // the same items have moved: quicker, and good while they moved little
    void ShrinkToFit() { items = std::vector<Item>(); }  // of a tree that is not built again
    bool IsEmpty() const { return nodes.empty(); }

    // visit(item) for each item whose box touches the given one.
    template <typename Visit>
    void Touching(const MinMax& box, Visit visit) const {
        AnyTouching(box, [&](int item) { return visit(item), false; });
    }
    // The same, but only until holds(item) for one of them.
    template <typename Test>
    bool AnyTouching(const MinMax& box, Test holds) const;

    // visit(item, enter) for each item whose box, grown by `reach`, lies on the way, the nearer ones mostly first;
    // `enter` is the share of the way to that box. `limit` is the share that still counts: lowering it inside `visit`
    // ends the search sooner, but items that lie equally far still come.
    template <typename Visit>
    void Along(Vector3 from, Vector3 way, Vector3 reach, const float& limit, Visit visit) const;

private:
    struct Node {
        Float4 planes[6];  // lowest x, y, z and highest x, y, z of the four branches; an unused one is inside out
        int32_t child[4];  // a node, or ~item, or 0 where unused; nodes stand before those below them
    };
    struct Item {
        Vector3 center;
        int32_t index;
    };
    static constexpr int StackSize = 64;       // each level leaves at most three waiting, and halves are about equal
    static constexpr float Slack = 1.000002f;  // above what rounding can do to a share of the way

    int32_t BuildNode(std::span<Item> items, std::span<const MinMax> boxes, MinMax& bounds);
    static void SetBranch(Node& node, int branch, const MinMax& box);

    std::vector<Node> nodes;
    std::vector<Item> items;  // kept for its memory
};

template <typename Test>
bool BoundsTree::AnyTouching(const MinMax& box, Test holds) const {
    if (nodes.empty()) return false;
    const Vector3x4 low = Vector3x4::All(box.min), high = Vector3x4::All(box.max);
    int32_t stack[StackSize];  // not cleared: that would take longer than most searches
    stack[0] = 0;
    for (int count = 1; count > 0;) {
        const int32_t next = stack[--count];
        if (next < 0) {
            if (holds(~next)) return true;
            continue;
        }
        const Node& node = nodes[next];
        const Int4 touches = (node.planes[0] <= high.x) & (node.planes[1] <= high.y) & (node.planes[2] <= high.z) &
                             (node.planes[3] >= low.x) & (node.planes[4] >= low.y) & (node.planes[5] >= low.z);
        for (int bits = Bits(touches); bits; bits &= bits - 1) stack[count++] = node.child[__builtin_ctz(bits)];
    }
    return false;
}

template <typename Visit>
void BoundsTree::Along(Vector3 from, Vector3 way, Vector3 reach, const float& limit, Visit visit) const {
    if (nodes.empty()) return;
    int near[3], far[3];
    Float4 nearOrigin[3], farOrigin[3], inverse[3];
    for (int axis = 0; axis < 3; axis++) {
        const bool back = way[axis] < 0;
        const float speed = Abs(way[axis]) > 1e-30f ? way[axis] : back ? -1e-30f : 1e-30f;  // so that 0 / speed is 0
        const float grow = reach[axis] == 0 ? 0 : reach[axis] + (Abs(from[axis]) + reach[axis]) * 3e-7f;  // rounding
        near[axis] = back ? axis + 3 : axis;
        far[axis] = back ? axis : axis + 3;
        nearOrigin[axis] = Splat(from[axis] + (back ? -grow : grow));
        farOrigin[axis] = Splat(from[axis] - (back ? -grow : grow));
        inverse[axis] = Splat(1 / speed);
    }
    // Two rows, not one of pairs: a pair that was written in halves is slow to read back at once.
    float enters[StackSize];
    int32_t stack[StackSize];
    enters[0] = 0, stack[0] = 0;
    for (int count = 1; count > 0;) {
        float nextEnter = enters[--count];
        int32_t next = stack[count];
        if (nextEnter > limit * Slack) continue;
        while (next >= 0) {
            const Node& node = nodes[next];
            const auto entry = [&](int axis) { return (node.planes[near[axis]] - nearOrigin[axis]) * inverse[axis]; };
            const auto exit = [&](int axis) { return (node.planes[far[axis]] - farOrigin[axis]) * inverse[axis]; };
            const Float4 enter = Max(Max(entry(0), entry(1)), Max(entry(2), Splat(0)));
            const Float4 leave = Min(Min(exit(0), exit(1)), Min(exit(2), Splat(limit)));
            int bits = Bits(enter <= leave * Slack);
            if (!bits) break;
            int nearest = __builtin_ctz(bits);  // goes on at once, the others wait
            while (bits &= bits - 1) {
                int other = __builtin_ctz(bits);
                if (enter[other] < enter[nearest]) std::swap(other, nearest);
                enters[count] = enter[other];
                stack[count++] = node.child[other];
            }
            nextEnter = enter[nearest];
            next = node.child[nearest];
        }
        if (next < 0) visit(~next, nextEnter);
    }
}

}  // namespace engine
