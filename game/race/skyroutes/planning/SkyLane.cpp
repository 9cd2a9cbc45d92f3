/*
 * Puts tube flags into words and tests whether a point lies in a bounce pad's box, grown by a
 * margin.
 */
#include "game/race/skyroutes/planning/SkyLane.h"

#include <utility>

namespace flumeway {

using namespace engine;

std::string ESkyTubeFlags::Names(int flags) {
    constexpr std::pair<int, const char*> ALL[] = {{FIRST_SCENE, "FIRST_SCENE"}, {FINISH_SCENE, "FINISH_SCENE"},
                                                   {CUT_TUBE, "CUT_TUBE"},       {CUT_TUBE_END, "CUT_TUBE_END"},
                                                   {DOWNWARD, "DOWNWARD"},       {CLOSED, "CLOSED"},
                                                   {RAMP_LIP, "RAMP_LIP"}};
    std::string names;
    // Names come in the table's order: 36 gives "CUT_TUBE, CLOSED". Bits without an entry are
    // passed over.
    for (const auto& [flag, name] : ALL)
        if (flags & flag) names += (names.empty() ? "" : ", ") + std::string(name);
    return names.empty() ? "NONE" : names;
}

bool SkyPadInfo::IsTouching(Vector3 point, float margin) const {
    // In the pad's own frame the turned box lies along the axes, so three comparisons are enough;
    // the border counts as touching.
    const Vector3 local = GetLocalOffset(point);
    return Abs(local.x) <= halfExtents.x + margin && Abs(local.y) <= halfExtents.y + margin &&
           Abs(local.z) <= halfExtents.z + margin;
}

}  // namespace flumeway
