/*
 * Scales how many particles a group of systems emits. Use comes first, as it notes the rates that
 * Drive later multiplies.
 */
#include "game/presentation/camera/DiveStreaks.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float DiveFxActiveThreshold = 0.01f;
}

void DiveStreaks::Use(Ref<ParticleSystem> fx) {
    divingFx = fx;
    if (!divingFx) return;
    _divingFxSystems = divingFx->Owner().FindAllBelow<ParticleSystem>(true);
    // Stored at the same index as its system, which Drive relies on.
    for (const Ref<ParticleSystem>& system : _divingFxSystems) _divingFxBaseRates.push_back(system->rateOverTime);
}

void DiveStreaks::SetLoop(bool loop) {
    for (const Ref<ParticleSystem>& system : _divingFxSystems)
        if (system) system->loop = loop;
}

void DiveStreaks::Play() {
    SetLoop(true);
    if (divingFx && !divingFx->IsPlaying()) divingFx->Play();
}

void DiveStreaks::Stop() {
    SetLoop(false);
    if (divingFx) divingFx->Stop();
}

void DiveStreaks::Drive(float intensity) {
    if (!divingFx) return;
    intensity = Clamp01(intensity);
    // Multiplies the noted rate, not the present one, so frames do not add up: 40 at 0.5 stays 20.
    for (size_t i = 0; i < _divingFxSystems.size(); ++i)
        if (const Ref<ParticleSystem>& system = _divingFxSystems[i])
            system->rateOverTime = _divingFxBaseRates[i] * intensity;
    // Drive only starts the streaks. Ending them is left to Stop.
    if (intensity > DiveFxActiveThreshold && !divingFx->IsPlaying()) Play();
}

}  // namespace flumeway
