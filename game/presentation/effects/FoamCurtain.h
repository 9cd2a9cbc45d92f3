// Water that runs over the lens and off it again. While it covers
// the whole picture, the caller changes what lies behind:
//
//     curtain->Sweep(FoamCurtain::Way::Up, [] { GoBelowTheSurface(); });
#pragma once

#include "engine/picture/Renderer.h"

namespace flumeway {

class FoamCurtain : public engine::Component {
    COMPONENT_TYPE(FoamCurtain, engine::Component)

public:
    enum class Way { Up, Down };

    engine::Ref<engine::Material> foam;
    float coverSeconds = 0.13f, clearSeconds = 0.3f;

    void Sweep(Way way, std::function<void()> behind);  // one that still runs gives up
    void Clear();                                       // at once
    bool IsCovering() const { return isCovering; }      // the whole picture

protected:
    void OnCreate() override;
    void OnDisable() override { Clear(); }

private:
    engine::Routine Run(Way way, std::function<void()> behind);
    void Show(float lower, float upper);

    engine::Ref<engine::MeshRenderer> sheet;
    engine::RoutineHandle sweep;
    float run = 0;
    bool isCovering = false;
};

}  // namespace flumeway
