// Lets a script open any page as a popup over the current screen: {"preview": "gallery/popup"}. The page's template has
// this component on its root.
#pragma once

#include "game/ui/views/UIView.h"

namespace flumeway {

class PreviewPopup : public UIPopup {
    COMPONENT_TYPE(PreviewPopup, UIPopup)

public:
    static void AddSteps();
};

}  // namespace flumeway
