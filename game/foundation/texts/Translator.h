// Fills the label on its object with the text of a key, in the chosen language. A text that is longer than the design
// shrinks until it fits, once, when it is first drawn.
#pragma once

#include "engine/interface/Label.h"

namespace flumeway {

class Translator : public engine::Component {
    COMPONENT_TYPE(Translator, engine::Component)

public:
    std::string key;
    bool _atStart = true, _onEnable = false;  // when it translates by itself

    engine::Ref<engine::Label> TextMesh();
    virtual void Translate(std::string_view languageCode = {},
                           bool forceAutoSize = false);  // no code: the chosen language
    void UpdateRightToLeft();                            // direction and alignment, by the chosen language

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    void OnPreRenderText(engine::Label& label);
    engine::Ref<engine::Label> _textMesh;
    bool isFitted = false;  // its automatic size is off until the next text
};

}  // namespace flumeway
