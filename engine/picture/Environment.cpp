/*
 * Holds the environment in force and the list of enabled lights. Lights enter and leave that list
 * through OnEnable and OnDisable, and whoever fills the frame's values reads both.
 */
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

// Lights stand in the order they were enabled, so when the first is disabled the next oldest takes
// over; one enabled again goes to the end.
Light* Light::First() { return lights->empty() ? nullptr : lights->front(); }
void Light::OnEnable() { lights->push_back(this); }
void Light::OnDisable() { std::erase(*lights, this); }

}  // namespace engine
