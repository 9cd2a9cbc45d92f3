#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

using engine::TweenHandle;

TweenHandle MotionGroup::Track(TweenHandle handle) {
    _handles.push_back(handle);
    return handle;
}
bool MotionGroup::IsTweening() const { return std::ranges::any_of(_handles, &TweenHandle::IsActive); }

void MotionGroup::Complete() {
    const std::vector<TweenHandle> ending = std::exchange(_handles, {});  // what their callbacks start stays tracked
    for (size_t i = ending.size(); i-- > 0;) ending[i].Complete();
}
void MotionGroup::Kill() {
    const std::vector<TweenHandle> ending = std::exchange(_handles, {});
    for (size_t i = ending.size(); i-- > 0;) ending[i].Cancel();
}

}  // namespace flumeway
