// Lines of speed before the camera. They come from where the followed rider is in the picture.
#pragma once

#include "engine/picture/ParticleSystem.h"

namespace flumeway {

class SpeedLines {
public:
    using Particles = engine::Ref<engine::ParticleSystem>;

    void Use(Particles speedFx);  // and its sibling, which plays with it
    bool Is(const Particles& fx) const { return fx == speedFx; }
    void Play();
    void Stop();
    void Align(const engine::SceneObject& lens, const engine::Ref<engine::SceneObject>& rider);  // after each frame

private:
    const Particles& FindSibling();  // which may come later
    void Restore();

    Particles speedFx, _speedLineFx;
    engine::Vector3 _speedFxAuthoredLocalPosition, _speedLineFxAuthoredLocalPosition;
};

}  // namespace flumeway
