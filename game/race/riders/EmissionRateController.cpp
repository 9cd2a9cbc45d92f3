/*
 * Drives a group of particle systems by one shared rate, each in proportion to what it emitted
 * when the controller was built.
 */
#include "game/race/riders/EmissionRateController.h"

#include "engine/picture/ParticleSystem.h"

namespace flumeway {

using namespace engine;

EmissionRateController::EmissionRateController(Particles particles) : _particles(std::move(particles)) {
    // An empty entry gets a rate too, so both lists keep the same indices.
    for (const Ref<ParticleSystem>& system : _particles) _rates.push_back(system ? system->rateOverTime : 0);
}

void EmissionRateController::SetEmissionRate(float rate) {
    constexpr float MinRateThreshold = 0.25f;
    if (Approximately(rate, _lastEmissionRate) || (rate > 0 && rate < MinRateThreshold)) return;
    _lastEmissionRate = rate;
    // Squared: a rate of 0.5 gives a quarter of a system's own emission.
    for (size_t i = 0; i < _particles.size(); ++i)
        if (_particles[i]) _particles[i]->rateOverTime = rate * rate * _rates[i];
}

}  // namespace flumeway
