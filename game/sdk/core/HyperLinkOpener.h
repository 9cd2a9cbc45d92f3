// On a label: a click on one of its links opens what the link names, which is the address of a web page.
#pragma once

#include "engine/interface/EventSystem.h"

namespace flumeway {

class HyperLinkOpener : public engine::Component, public engine::PointerClickHandler {
    COMPONENT_TYPE(HyperLinkOpener, engine::Component)

public:
    void OnPointerClick(engine::PointerEvent& event) override;
};

}  // namespace flumeway
