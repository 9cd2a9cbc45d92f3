#include "engine/picture/Environment.h"

#include "engine/core/Static.h"

#include <algorithm>

namespace engine {

FIELDS(EnvironmentSettings, toSun, sun, shade, bounce, ambient, rimColor, rimStrength, glintColor, fog, fogColor,
       fogStart, fogEnd, fogMaximum, fogMode, fogDensity, seaLevel, clearerEvery, skyLow, skyMiddle, skyTop, glowAt,
       glowColor, glowStrength, discAngle, discColor, stars, seaNear, seaMiddle, seaFar, seaLine, lagoon, cloudLight,
       cloudShade, lamps, skybox)
FIELDS(EnvironmentAsset, settings)
FIELDS(Light, color, intensity, turnsSun)

namespace {
Static<EnvironmentSettings> current;
Static<std::vector<Light*>> lights;
}  // namespace

EnvironmentSettings& Environment::Current() { return *current; }

EnvironmentSettings Environment::Blend(const EnvironmentSettings& a, const EnvironmentSettings& b, float t) {
    EnvironmentSettings mixed = t < 0.5f ? a : b;
    const auto mix = [&](auto... fields) { ((mixed.*fields = Lerp(a.*fields, b.*fields, t)), ...); };
    using E = EnvironmentSettings;
    mix(&E::sun, &E::shade, &E::bounce, &E::ambient, &E::rimColor, &E::rimStrength, &E::glintColor, &E::fogColor,
        &E::fogStart, &E::fogEnd, &E::fogMaximum, &E::fogDensity, &E::skyLow, &E::skyMiddle, &E::skyTop, &E::glowColor,
        &E::glowStrength, &E::discAngle, &E::discColor, &E::stars, &E::seaNear, &E::seaMiddle, &E::seaFar, &E::seaLine,
        &E::lagoon, &E::cloudLight, &E::cloudShade, &E::lamps);
    mixed.toSun = Slerp(a.toSun.Normalized(), b.toSun.Normalized(), t);
    return mixed;
}

Light* Light::First() { return lights->empty() ? nullptr : lights->front(); }
void Light::OnEnable() { lights->push_back(this); }
void Light::OnDisable() { std::erase(*lights, this); }

}  // namespace engine
