// Keeps its rectangle inside the part of the screen that no notch, corner or gesture bar covers.
#pragma once

#include "engine/core/Event.h"
#include "engine/interface/RectTransform.h"

namespace engine {

class SafeArea final : public Component {
    COMPONENT_TYPE(SafeArea, Component)

public:
    bool top = true, bottom = true, left = true, right = true;
    Event<> Refreshed;            // after the rectangle followed another area
    float TopBandHeight() const;  // units above the area

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void Fit();
    Rect fitted;
    Vector2 fittedScreen;
};

}  // namespace engine
