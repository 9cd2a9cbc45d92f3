// The city's light. It reaches the city's shaders as global values and leaves everything else alone.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/Fields.h"

namespace flumeway {

struct SkylineCityLight {
    engine::Vector3 SunDirection{-0.580116f, 0.740148f, -0.340068f};  // towards it
    engine::Color SunColour{0.93f, 0.89f, 0.82f};
    engine::Color ShadeColour{0.5f, 0.55f, 0.76f};
    engine::Color SkyColour{0.02f, 0.025f, 0.04f};  // added to what faces up
    engine::Vector2 Ramp{-0.05f, 0.4f};             // cosines to the sun between which shade turns to light
    float WallDarkeningHeight = 30;                 // metres above the ground
    float WallDarkening = 0.45f;
    engine::Color ShadowColour{0.55f, 0.6f, 0.8f};  // these two are not sent
    engine::Color StreetTint{0.74f, 0.77f, 0.9f};
    static const engine::FieldTable& Fields();

    static SkylineCityLight Default() { return {}; }
};

struct SkylineCityLighting {
    static void Apply(const SkylineCityLight& light, float groundY);
};

}  // namespace flumeway
