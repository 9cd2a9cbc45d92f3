// Streaks before the camera of who dives through the air: the steeper the dive, the more of them.
#pragma once

#include "engine/picture/ParticleSystem.h"

namespace flumeway {

class DiveStreaks {
public:
    void Use(engine::Ref<engine::ParticleSystem> divingFx);
    void Play();
    void Stop();                  // those in the picture fly on
    void Drive(float intensity);  // after each frame; 0 to 1

private:
    void SetLoop(bool loop);

    engine::Ref<engine::ParticleSystem> divingFx;
    std::vector<engine::Ref<engine::ParticleSystem>> _divingFxSystems;
    std::vector<float> _divingFxBaseRates;
};

}  // namespace flumeway
