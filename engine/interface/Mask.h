// Hides what lies outside: a rectangle, or a shape with round corners. Both cut pointers too.
#pragma once

#include "engine/interface/RectTransform.h"

namespace engine {

class RectMask final : public Component {
    COMPONENT_TYPE(RectMask, Component)

public:
    RectMask();
    ~RectMask() override;
    Vector4 padding;  // left, bottom, right, top; positive makes the window smaller
};

// Rectangles with round corners, up to a full circle. Below it another Mask replaces this one.
class Mask final : public Component {
    COMPONENT_TYPE(Mask, Component)

public:
    Mask();
    ~Mask() override;
    float radius = 10000;  // of the corners; more than half the size: half the size
    float inset = 0;
    bool showGraphic = true;  // false: its own graphic only gives the shape
};

}  // namespace engine
