// A round hole that closes over the screen and opens again; on a full-screen image.
#pragma once

#include "engine/interface/Image.h"

namespace flumeway {

class CircularTransition : public engine::Component {
    COMPONENT_TYPE(CircularTransition, engine::Component)

public:
    static constexpr const char* ShaderName = "Custom/CircularTransition";
    float Value = 0.5f;  // 0: everything is covered, 1: nothing
    float Smoothness = 0.1f;

    void SetValue(float value);
    void SetSmoothness(float value);

protected:
    void OnCreate() override;
    void OnFrame() override { UpdateProperties(); }
    void OnDestroy() override;

private:
    void UpdateProperties();
    engine::Ref<engine::Image> _image;
    engine::Ref<engine::Material> _material;  // its own
};

}  // namespace flumeway
