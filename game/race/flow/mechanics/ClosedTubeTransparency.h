// Gives closed tubes a roof that one can look through: for each slide colour, a clear material in that colour.
#pragma once

#include "engine/core/Object.h"

namespace engine {
class Material;
}

namespace flumeway {

struct ClosedTubeTransparency {
    static void RegisterTemplate(engine::Ref<engine::Material> material);
    static bool IsEnabled();
    static engine::Ref<engine::Material> GetTransparentMaterial(
        engine::Ref<engine::Material> source);  // shared; none without a template
};

}  // namespace flumeway
