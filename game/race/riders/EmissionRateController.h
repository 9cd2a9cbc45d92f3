// Lets particles stream the more, the higher a rate from 0 to 1 is; at 1 as their makers wanted.
#pragma once

#include "engine/core/Object.h"

#include <vector>

namespace engine {
class ParticleSystem;
}

namespace flumeway {

class EmissionRateController {
public:
    using Particles = std::vector<engine::Ref<engine::ParticleSystem>>;
    EmissionRateController() = default;
    explicit EmissionRateController(Particles particles);  // takes what they emit now for the whole

    void SetEmissionRate(float rate);  // a little more than nothing changes nothing

private:
    Particles _particles;
    std::vector<float> _rates;
    float _lastEmissionRate = -1;
};

}  // namespace flumeway
