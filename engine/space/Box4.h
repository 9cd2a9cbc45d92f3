// A box for loops that join very many: its three axes are worked on at once. The fourth lane means nothing.
#pragma once

#include "engine/space/BoundsTree.h"

namespace engine {

struct Box4 {
    Float4 min = Splat(Infinity), max = Splat(-Infinity);  // empty

    static Box4 At(Vector3 point) {
        const Float4 lanes = {point.x, point.y, point.z, 0};
        return {lanes, lanes};
    }
    Box4 With(const Box4& other) const { return {Min(min, other.min), Max(max, other.max)}; }
    MinMax Plain() const { return {{min[0], min[1], min[2]}, {max[0], max[1], max[2]}}; }
};

}  // namespace engine
