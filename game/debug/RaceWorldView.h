// Draws what the race world knows over the scene: slides as a mosaic (outer walls grey), boxes and spheres of triggers
// and racers by their edges. What is seen but not drawn here cannot be touched.
//
// Scripts: {"raceWorld": true} shows it, and begins a race world where none runs: tracks laid from then on enter it.
#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/scene/Component.h"

namespace flumeway {

class RaceWorldView : public engine::Component {
    COMPONENT_TYPE(RaceWorldView, engine::Component)

public:
    static void Show(bool on);
    static void AddSteps();

protected:
    void OnCreate() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    engine::Ref<engine::Mesh> slides, movers;
    engine::Ref<engine::Material> material;
    int structure = -1;  // of the race world, when the slides were drawn
};

}  // namespace flumeway
