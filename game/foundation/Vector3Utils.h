// Vectors out of texts and lists that came from elsewhere; what has not three numbers gives zero.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/Fields.h"

#include <string_view>

namespace flumeway {

struct SerializableVector {  // as remote records hold one: {"x": 0, "y": 1.7, "z": 0}
    float x = 0, y = 0, z = 0;
    static const engine::FieldTable& Fields();
};

struct Vector3Utils {
    static engine::Vector3 ParseSerializable(const SerializableVector& v) { return {v.x, v.y, v.z}; }
    static engine::Vector3 TryParse(std::string_view text);  // "1.5, 2, 3"; a part that is no number counts as 0
    static engine::Vector3 TryParse(const std::vector<float>& values);
};

struct Vector3Extended {
    static bool ContainsNaN(engine::Vector3 v) { return v.x != v.x || v.y != v.y || v.z != v.z; }
};

}  // namespace flumeway
