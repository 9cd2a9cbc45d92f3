// Marks the rectangle in which an audible advertisement shows its picture; the race's interface keeps clear of it.
// Where the settings allow no such advertisements its object goes, so that no room is kept for nothing.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class AudioAdPositionBehaviour : public engine::Component {
    COMPONENT_TYPE(AudioAdPositionBehaviour, engine::Component)

protected:
    void OnCreate() override;
};

}  // namespace flumeway
