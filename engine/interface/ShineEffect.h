// A band of light that sweeps over an image, once or again and again.
#pragma once

#include "engine/interface/Graphic.h"

namespace engine {

class ShineEffect final : public Component {
    COMPONENT_TYPE(ShineEffect, Component)

public:
    bool playOnEnable = false, loop = false;
    float duration = 0.8f;  // seconds for one sweep, whatever the game's time does
    float pause = 4;        // between sweeps
    float width = 0.25f;    // of the band, as a share of the image
    float strength = 0.7f;

    void Play(bool fromStart = true);
    void Stop(bool reset = true);  // without reset the band stays where it is
    bool IsPlaying() const { return isPlaying; }
    Ref<Material> GetMaterial() const { return material; }  // that the image wears while this is enabled

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Show() const;
    Ref<Material> material;
    float time = 0;
    bool isPlaying = false;
};

}  // namespace engine
