// Many small pictures or meshes that fly for a while. What a field describes can be changed at any time;
// particles that already fly keep what they were born with.
// In a headless run they only live and die: they have no place.
#pragma once

#include "engine/picture/Renderer.h"

#include <span>

namespace engine {

struct FlatVertex;

struct ParticleRange {  // a value between both, drawn for each particle; in files a number or [minimum, maximum]
    float minimum = 0, maximum = 0;
    constexpr ParticleRange() = default;
    constexpr ParticleRange(float value) : minimum(value), maximum(value) {}
    constexpr ParticleRange(float minimum, float maximum) : minimum(minimum), maximum(maximum) {}
    constexpr ParticleRange operator*(float factor) const { return {minimum * factor, maximum * factor}; }
    constexpr bool operator==(const ParticleRange&) const = default;
    static const FieldTable& Fields();
};

template <>
const ValueType& ValueTypeOf<ParticleRange>();

struct ParticleBurst {
    float time = 0;
    ParticleRange count{10};
    int cycles = 1;  // 0: for as long as it plays
    float interval = 0.01f;
    static const FieldTable& Fields();
};

enum class ParticleShape { Point, Sphere, Hemisphere, Cone, Circle, Box, Edge };
enum class ParticleSpace { Local, World };
enum class ParticleLook { Billboard, Stretched, Flat, Mesh };  // Flat: lies in the system's xz plane
enum class ParticleStop { Emitting, EmittingAndClear };
ENUM_NAMES(ParticleShape, Point, Sphere, Hemisphere, Cone, Circle, Box, Edge)
ENUM_NAMES(ParticleSpace, Local, World)
ENUM_NAMES(ParticleLook, Billboard, Stretched, Flat, Mesh)

struct ParticleEmitter {
    ParticleShape kind = ParticleShape::Cone;
    float radius = 1;
    float angle = 25;  // of a cone, degrees from its axis, which is the object's z axis
    float arc = 360;
    float thickness = 1;    // 0: from the surface only
    Vector3 size{1, 1, 1};  // of a box; else scales the shape
    Vector3 position, rotation;
    static const FieldTable& Fields();
};

class ParticleSystem : public Renderer {
    COMPONENT_TYPE(ParticleSystem, Renderer)

public:
    float duration = 5;
    bool loop = true;
    bool playOnStart = true;
    bool unscaledTime = false;
    float startDelay = 0;
    float simulationSpeed = 1;
    int maximumParticles = 200;
    ParticleSpace space = ParticleSpace::World;

    ParticleRange startLifetime{1}, startSpeed{1}, startSize{0.2f}, startRotation{0};  // degrees
    ParticleRange spin{0};                                                             // degrees a second
    ParticleRange gravity{0};                                                          // 1: 9.81 m/s² down
    float drag = 0;                  // share of the speed lost in a second
    std::vector<Color> startColors;  // one of them for each particle; none: white
    bool isEmitting = true;          // the emission as a whole can be switched off
    float rateOverTime = 10, rateOverDistance = 0;
    std::vector<ParticleBurst> bursts;
    ParticleEmitter emitter;
    Curve sizeOverLife;      // factors; without keys: 1
    Gradient colorOverLife;  // without keys: white

    ParticleLook look = ParticleLook::Billboard;
    float stretch = 0.1f;              // length for each m/s, for stretched ones
    Ref<Mesh> mesh;                    // for Mesh
    Curve heightOverLife;              // factors for a mesh's own y; without keys: 1
    int tilesX = 1, tilesY = 1;        // pictures on the texture, row by row from the top; each particle takes one
    int firstTile = 0, tileCount = 0;  // of these; count 0: all
    bool playTiles = false;            // or all of them through its life

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true, ParticleStop how = ParticleStop::Emitting);  // the flying ones finish
    void Pause(bool withChildren = true);
    void Clear(bool withChildren = true);
    void Emit(int count);
    void Simulate(float seconds);  // moves on at once

    bool IsPlaying() const { return playing; }
    bool IsPaused() const { return paused; }
    bool IsAlive(bool withChildren = true) const;  // plays, or something still flies
    int ParticleCount() const;
    // Four corners for each flying picture, in the world, turned to whoever looks: for those who draw them themselves.
    struct View {
        Vector3 right, up, eye;
    };
    void FillCorners(const View& view, std::span<FlatVertex> corners) const;
    Bounds WorldBounds() const override;
    ParticleSystem();
    ~ParticleSystem() override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Draw(DrawList& list, const Camera& camera) override;

private:
    friend class Animation;
    struct Particles;
    Particles& The() const;
    static float Factor(const Curve& curve, float shareOfLife) {
        return curve.Keys().empty() ? 1 : curve.Evaluate(shareOfLife);
    }
    int Tiles() const { return Max(tileCount > 0 ? tileCount : tilesX * tilesY, 1); }
    mutable std::unique_ptr<Particles> particles;
    bool playing = false, paused = false;
};

}  // namespace engine
