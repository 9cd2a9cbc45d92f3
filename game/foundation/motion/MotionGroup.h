// The motions that a view has started, to be ended together.
#pragma once

#include "engine/async/Tween.h"

#include <vector>

namespace flumeway {

class MotionGroup {
public:
    engine::TweenHandle Track(engine::TweenHandle handle);  // gives it back
    bool IsTweening() const;
    void Complete();  // each jumps to its end, the last one tracked first
    void Kill();      // each stops where it is

private:
    std::vector<engine::TweenHandle> _handles;  // those that are over stay until all are ended
};

}  // namespace flumeway
