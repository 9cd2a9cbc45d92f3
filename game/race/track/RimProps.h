// Flags and arches along the rims of the open slides: things that pass close by make the speed felt. They are only
// seen: nothing touches them, and no chance is drawn for them.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class RimProps : public engine::Component {
    COMPONENT_TYPE(RimProps, engine::Component)

public:
    // Models of one mesh each, with their origin on the spline.
    engine::Ref<engine::SceneObject> flags;
    engine::Ref<engine::SceneObject> arch;
    float spacing = 21;  // metres
    int archEvery = 6;   // places

    void Raise(const TubeList& tubes);  // where no other slide runs close by or above
    void Remove();

private:
    std::vector<engine::Ref<engine::Object>> placed;
};

}  // namespace flumeway
