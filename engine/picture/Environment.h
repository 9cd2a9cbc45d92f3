// The light of a place: sun, shade, what the water throws back, fog, sky, and the sea's colours. One is
// in force at a time; scenes and worlds bring theirs as data assets, and code may change the one in force.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/picture/Material.h"
#include "engine/scene/Component.h"

namespace engine {

enum class FogMode { Linear, ExponentialSquared };
ENUM_NAMES(FogMode, Linear, ExponentialSquared)

// Light terms are multipliers of a surface's colour, in linear light; Colors are sRGB.
struct EnvironmentSettings {
    Vector3 toSun{-0.45f, 0.82f, -0.35f};
    Vector3 sun{1.14f, 1.10f, 1.02f};
    Vector3 shade{0.66f, 0.56f, 0.80f};
    Vector3 bounce{0.02f, 0.20f, 0.24f};  // from the water, on what faces down
    Vector3 ambient;
    Color rimColor = Color::Hex(0xCFF4FF);
    float rimStrength = 0.55f;
    Color glintColor = Color::White();

    bool fog = true;
    Color fogColor = Color::Hex(0xBDEBFF);
    float fogStart = 200, fogEnd = 2200, fogMaximum = 0.85f;
    FogMode fogMode = FogMode::Linear;
    float fogDensity = 0;    // for each metre; takes the place of start and end where the fog is not linear
    float seaLevel = 0;      // height of the water in the world
    float clearerEvery = 0;  // from so many metres above the water one sees twice as far, then thrice...; 0: never

    Color skyLow = Color::Hex(0xCFF3FF), skyMiddle = Color::Hex(0x66C8FF), skyTop = Color::Hex(0x1583F2);
    Vector3 glowAt{-0.3f, 0.4f, 0.9f};  // where the sky glows; zero: where the sun stands
    Color glowColor = Color::Hex(0xD6F4FF);
    float glowStrength = 0.22f;
    float discAngle = 0;  // radius of the sun or moon in degrees, where the sky glows; 0: none
    Color discColor = Color::Hex(0xFFFDE8);
    float stars = 0;  // how bright, 0 to 1
    Color seaNear = Color::Hex(0x0795DC), seaMiddle = Color::Hex(0x16B9E8), seaFar = Color::Hex(0x7CDDF7);
    Color seaLine = Color::Hex(0x7FE9FF), lagoon = Color::Hex(0x4FEBDD);
    Color cloudLight = Color::White(), cloudShade = Color::Hex(0xBFD6FF);
    float lamps = 0;       // how much lanterns glow, 0 to 1
    Ref<Material> skybox;  // none: the gradient above
    static const FieldTable& Fields();
};

class EnvironmentAsset : public DataAsset {
    OBJECT_TYPE(EnvironmentAsset, DataAsset)

public:
    EnvironmentSettings settings;
};

class Environment {
public:
    static EnvironmentSettings& Current();  // begins as a bright day
    static void Apply(const EnvironmentSettings& settings) { Current() = settings; }
};

// Shines along its object's z axis. The first enabled one turns the environment's sun; color and
// intensity multiply it.
class Light : public Component {
    COMPONENT_TYPE(Light, Component)

public:
    Color color = Color::White();
    float intensity = 1;
    bool turnsSun = true;  // false: the sun stands where the environment has it

    static Light* First();  // null: the environment's own sun

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
