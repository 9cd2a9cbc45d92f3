// What follows a finished race while no screens tell its result: cheers, some seconds afloat, and back to the menu.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class AfterRace : public engine::Component {
    COMPONENT_TYPE(AfterRace, engine::Component)

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Cheer();
    void Completed();
    engine::Routine SwimThenLeave();
};

}  // namespace flumeway
