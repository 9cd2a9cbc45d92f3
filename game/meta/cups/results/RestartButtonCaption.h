// What the button of an eliminated player says: in an area the race is run again, an ordinary cup is left for the menu.
#pragma once

#include "engine/interface/Image.h"
#include "game/foundation/texts/Translator.h"

namespace flumeway {

class RestartButtonCaption : public engine::Component {
    COMPONENT_TYPE(RestartButtonCaption, engine::Component)

protected:
    void OnEnable() override;

private:
    engine::Ref<Translator> _label;
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::Sprite> _againIcon, _menuIcon;
};

}  // namespace flumeway
