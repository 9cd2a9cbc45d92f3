// Bends the label beside it along a circle around its origin: each letter stands upright on the arc, clockwise from
// the top.
#pragma once

#include "engine/interface/Label.h"

namespace flumeway {

class CircularTMPText : public engine::Component {
    COMPONENT_TYPE(CircularTMPText, engine::Component)

public:
    float _radius = 150;
    float _startAngle = 0;  // degrees, of the label's origin
    float _arcDegrees = 0;  // that the whole text spans; 0: it keeps its length

protected:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    void OnTextChanged(engine::Label& label);
    float RadiansPerUnit(std::span<const engine::TextCharacter> characters) const;
    void Warp();

    engine::Ref<engine::Label> _text;
    bool _isDirty = true;
};

}  // namespace flumeway
