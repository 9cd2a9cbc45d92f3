// Crosses the label beside it out, with a stroke that is as long as the text.
#pragma once

#include "engine/interface/Label.h"

namespace flumeway {

class StruckText : public engine::Component {
    COMPONENT_TYPE(StruckText, engine::Component)

protected:
    void OnLateFrame() override;

private:
    engine::Ref<engine::Label> _text;
    engine::Ref<engine::RectTransform> _stroke;
    float _overhang = 8;  // beyond each end
};

}  // namespace flumeway
