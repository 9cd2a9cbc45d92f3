// Makes a particle effect larger or smaller than it was authored: its speed, sizes, times, amounts and emitter.
#pragma once

#include "engine/picture/ParticleSystem.h"

namespace flumeway {

class ParticleSystemScaler : public engine::Component {
    COMPONENT_TYPE(ParticleSystemScaler, engine::Component)

public:
    float scaleFactor = 1;

    void ApplyScale();  // always from the authored values
    void ResetScale();

protected:
    void OnCreate() override;

private:
    struct Authored {
        engine::ParticleRange speed, size, lifetime;
        float rateOverTime, rateOverDistance;
        std::vector<engine::ParticleBurst> bursts;
        engine::ParticleEmitter emitter;
    };
    engine::Ref<engine::ParticleSystem> ps;
    std::optional<Authored> initial;
};

}  // namespace flumeway
