/*
 * Copies a light and the ground height into the global shader values, where they stay until the
 * next call. A light changed afterwards has no effect before that.
 */
#include "game/meta/cups/skyline/city/SkylineCityLighting.h"

#include "engine/picture/Material.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylineCityLight, SunDirection, SunColour, ShadeColour, SkyColour, Ramp, WallDarkeningHeight, WallDarkening,
       ShadowColour, StreetTint)

void SkylineCityLighting::Apply(const SkylineCityLight& light, float groundY) {
    static const NameId SunDirectionId("_SkylineSunDirection"), SunColourId("_SkylineSunColour");
    static const NameId ShadeColourId("_SkylineShadeColour"), SkyColourId("_SkylineSkyColour");
    static const NameId RampId("_SkylineRamp"), AoId("_SkylineAo");
    PropertyBlock& values = ShaderValues::Global();
    // Sent at unit length, whatever the field holds, because the ramp is given in cosines.
    values.SetVector(SunDirectionId, Vector4(light.SunDirection.Normalized()));
    values.SetColor(SunColourId, light.SunColour);
    values.SetColor(ShadeColourId, light.ShadeColour);
    values.SetColor(SkyColourId, light.SkyColour);
    values.SetVector(RampId, {light.Ramp.x, light.Ramp.y, 0, 0});
    // With the default light and the ground at 0 this is (0, 30, 0.45, 0).
    values.SetVector(AoId, {groundY, light.WallDarkeningHeight, light.WallDarkening, 0});
}

}  // namespace flumeway
