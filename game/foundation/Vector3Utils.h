// Vectors out of texts and lists that came from elsewhere; what has not three numbers gives zero.
#pragma once

#include "engine/core/Maths.h"

#include <string_view>

namespace flumeway {

struct Vector3Utils {
    static engine::Vector3 TryParse(std::string_view text);  // "1.5, 2, 3"; a part that is no number counts as 0
    static engine::Vector3 TryParse(const std::vector<float>& values);
};

struct Vector3Extended {
    static bool ContainsNaN(engine::Vector3 v) { return v.x != v.x || v.y != v.y || v.z != v.z; }
};

}  // namespace flumeway
