#include "game/presentation/effects/ParticleSystemScaler.h"

#include "engine/core/Log.h"

#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(ParticleSystemScaler, scaleFactor)

void ParticleSystemScaler::OnCreate() {
    ps = GetComponent<ParticleSystem>();
    if (ps) return ApplyScale();
    Log::Error("ParticleSystemScaler: there is no particle system on '{0}'", Owner().Name());
    SetEnabled(false);
}

void ParticleSystemScaler::ResetScale() {
    scaleFactor = 1;
    ApplyScale();
}

void ParticleSystemScaler::ApplyScale() {
    if (!ps) ps = GetComponent<ParticleSystem>();
    if (!ps) return;
    if (!initial)
        initial = {ps->startSpeed,       ps->startSize, ps->startLifetime, ps->rateOverTime,
                   ps->rateOverDistance, ps->bursts,    ps->emitter};
    const float f = scaleFactor;
    ps->startSpeed = initial->speed * f;
    ps->startSize = initial->size * f;
    ps->startLifetime = initial->lifetime * f;
    ps->rateOverTime = initial->rateOverTime * f;
    ps->rateOverDistance = initial->rateOverDistance * f;
    ps->bursts = initial->bursts;
    for (ParticleBurst& burst : ps->bursts)
        burst.count = {std::nearbyint(burst.count.minimum * f), std::nearbyint(burst.count.maximum * f)};
    const bool isRound = initial->emitter.kind != ParticleShape::Box && initial->emitter.kind != ParticleShape::Edge;
    if (isRound) ps->emitter.radius = initial->emitter.radius * f;
    else ps->emitter.size = initial->emitter.size * f;
}

}  // namespace flumeway
