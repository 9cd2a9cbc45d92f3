#include "game/meta/cups/skyline/city/SkylineCityLighting.h"

#include "engine/picture/Material.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylineCityLight, SunDirection, SunColour, ShadeColour, SkyColour, Ramp, WallDarkeningHeight, WallDarkening,
       ShadowColour, StreetTint)

void SkylineCityLighting::Apply(const SkylineCityLight& light, float groundY) {
    PropertyBlock& values = ShaderValues::Global();
    values.SetVector("_SkylineSunDirection", Vector4(light.SunDirection.Normalized()));
    values.SetColor("_SkylineSunColour", light.SunColour);
    values.SetColor("_SkylineShadeColour", light.ShadeColour);
    values.SetColor("_SkylineSkyColour", light.SkyColour);
    values.SetVector("_SkylineRamp", {light.Ramp.x, light.Ramp.y, 0, 0});
    values.SetVector("_SkylineAo", {groundY, light.WallDarkeningHeight, light.WallDarkening, 0});
}

}  // namespace flumeway
