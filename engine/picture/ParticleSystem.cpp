/*
 * Moves particles on the CPU and turns them into drawable geometry. Enabled systems stand in the
 * shared list `active`, through which Animation::MoveParticles calls Simulate. Simulate moves,
 * ages and removes what flies and then calls Emit for what is due. Draw hands over either a place
 * and tint for each mesh or four corners for each picture, which FillCorners computes. Positions
 * and velocities are in world space or the system's own, as `space` says, so code that reads them
 * has to convert accordingly. The list, the random state and the spare memory are shared without a
 * lock.
 */
#include "engine/picture/ParticleSystem.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/Animation.h"
#include "engine/picture/Camera.h"
#include "engine/picture/DrawList.h"
#include "engine/scene/Loop.h"

#include <algorithm>
#include <optional>

namespace engine {

FIELDS(ParticleRange, minimum, maximum)
FIELDS(ParticleBurst, time, count, cycles, interval)
FIELDS(ParticleEmitter, kind, radius, angle, arc, thickness, size, position, rotation)
FIELDS(ParticleSystem, duration, loop, playOnStart, unscaledTime, startDelay, simulationSpeed, maximumParticles, space,
       startLifetime, startSpeed, startSize, startRotation, spin, gravity, drag, startColors, isEmitting, rateOverTime,
       rateOverDistance, bursts, emitter, sizeOverLife, colorOverLife, look, stretch, mesh, heightOverLife, tilesX,
       tilesY, firstTile, tileCount, playTiles)

namespace {

// Reads three forms: an object by its fields, a pair, or a single number that serves as both ends,
// so 3 becomes 3 to 3. Anything else is reported and leaves the value as it was.
struct ParticleRangeType final : RecordValueType {
    ParticleRangeType() : RecordValueType(&ParticleRange::Fields) {}
    bool Read(const Json& json, void* value, ReadContext& context) const override {
        if (json.IsObject()) return RecordValueType::Read(json, value, context);
        const bool isPair = json.IsArray() && json.Size() == 2 && json[0].IsNumber() && json[1].IsNumber();
        if (!isPair && !json.IsNumber()) return context.Problem(json, "expected a number or [minimum, maximum]"), false;
        *static_cast<ParticleRange*>(value) =
            isPair ? ParticleRange(json[0].AsSingle(), json[1].AsSingle()) : ParticleRange(json.AsSingle());
        return true;
    }
};

// Plain pointers: OnEnable adds a system and OnDisable must take it out before it is destroyed.
Static<std::vector<ParticleSystem*>> active;

// Looks have their own chance: it must never change what the game's own source gives.
struct Chance {
    uint32_t state = 0x9E3779B9u;
    float Next() {  // 0 to 1
        // The state must not be zero, for these shifts would then give zero forever. From any
        // other value they never reach it.
        state ^= state << 13, state ^= state >> 17, state ^= state << 5;
        // The upper 24 bits fit a float exactly, so the largest result is 16777215 / 16777216 and
        // 1 is never reached.
        return float(state >> 8) / 16777216.0f;
    }
    float Between(float a, float b) { return a + (b - a) * Next(); }
    float In(ParticleRange range) { return Between(range.minimum, range.maximum); }
    // An even choice of height spreads points evenly over a sphere's surface, while an even choice
    // of two angles would crowd them at the poles. Height 0.6 gives a ring of radius 0.8. Max
    // keeps rounding from giving Sqrt a negative number.
    Vector3 OnSphere() {
        const float y = Between(-1, 1), turn = Between(0, 2 * Pi), r = Sqrt(Max(1 - y * y, 0.0f));
        return {r * Cos(turn), y, r * Sin(turn)};
    }
};
Static<Chance> chance;

struct Particle {
    Vector3 position, velocity;
    float age, life, size, turn, spin, gravity;
    Color32 color;
    uint8_t tile;
};
Static<std::vector<std::vector<Particle>>> spare;  // memory of systems that have gone to sleep, for those that wake

}  // namespace

template <>
const ValueType& ValueTypeOf<ParticleRange>() {
    static const ParticleRangeType type;
    return type;
}

// Made by The() on first need. `lastPosition` means something only while `hasLast` is true;
// `places` and `tints` are refilled by each mesh Draw and stay here to keep their memory.
struct ParticleSystem::Particles {
    std::vector<Particle> flying;
    // `time` starts at minus the start delay. The two others hold the fractions of a particle that
    // earlier steps left over, by time and by distance.
    float time = 0, owed = 0, owedByWay = 0;
    Vector3 lastPosition;
    bool hasLast = false;
    std::optional<Bounds> bounds;  // of what flies, in its own space; none until somebody asks
    std::vector<Matrix4> places;
    std::vector<Color32> tints;
};

ParticleSystem::ParticleSystem() = default;
ParticleSystem::~ParticleSystem() = default;

ParticleSystem::Particles& ParticleSystem::The() const {
    if (!particles) particles = std::make_unique<Particles>();
    return *particles;
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    active->push_back(this);
    std::vector<Particle>& flying = The().flying;  // has its room now, not when the first one flies in a race
    if (flying.capacity() == 0 && !spare->empty()) {
        flying = std::move(spare->back());
        spare->pop_back();
    }
    // With the default maximum of 200 this makes room for 64. A list taken from `spare` that has
    // more room keeps it, since reserve never shrinks.
    flying.reserve(size_t(Clamp(maximumParticles, 0, 64)));  // few need more, and those grow
    if (playOnStart) Play(false);
}
void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    std::erase(*active, this);
    // With `playing` off, the next Play starts from the delay again instead of going on.
    playing = paused = false;
    // Clearing keeps the capacity, so what goes to `spare` next is an empty list with its memory.
    Clear(false);
    if (particles && particles->flying.capacity() > 0) spare->push_back(std::exchange(particles->flying, {}));
}

template <class Call>
static void EachBelow(ParticleSystem& system, bool withChildren, Call call) {
    if (!withChildren) return call(system);
    std::vector<Ref<ParticleSystem>> all;
    system.Owner().CollectComponents(all, true);
    for (const Ref<ParticleSystem>& one : all) call(*one);
}

// A paused system goes on where it was, and a running one is left alone unless it does not loop
// and its time is past the duration. A stopped one starts again: a delay of 2 sets the time to -2,
// and nothing is emitted until it passes 0. Particles that still fly are kept.
void ParticleSystem::Play(bool withChildren) {
    EachBelow(*this, withChildren, [](ParticleSystem& one) {
        if (!std::exchange(one.paused, false) || !one.playing) {
            Particles& state = one.The();
            if (!one.playing || (!one.loop && state.time >= one.duration))
                state.time = -one.startDelay, state.owed = state.owedByWay = 0, state.hasLast = false;
        }
        one.playing = true;
    });
}
void ParticleSystem::Stop(bool withChildren, ParticleStop how) {
    EachBelow(*this, withChildren, [how](ParticleSystem& one) {
        one.playing = one.paused = false;
        if (how == ParticleStop::EmittingAndClear) one.Clear(false);
    });
}
void ParticleSystem::Pause(bool withChildren) {
    // Only a playing system can be paused, and it still counts as playing meanwhile.
    EachBelow(*this, withChildren, [](ParticleSystem& one) { one.paused = one.playing; });
}
// The cached bounds may stay: WorldBounds does not read them while nothing flies, and Emit drops
// them before it adds a particle.
void ParticleSystem::Clear(bool withChildren) {
    EachBelow(*this, withChildren, [](ParticleSystem& one) {
        if (one.particles) one.particles->flying.clear();
    });
}
int ParticleSystem::ParticleCount() const { return particles ? int(particles->flying.size()) : 0; }
bool ParticleSystem::IsAlive(bool withChildren) const {
    bool alive = false;
    // The cast only satisfies EachBelow; the call itself just reads.
    EachBelow(const_cast<ParticleSystem&>(*this), withChildren,
              [&](ParticleSystem& one) { alive = alive || one.playing || one.ParticleCount() > 0; });
    return alive;
}

namespace {

// Where a particle begins and which way it goes, in the emitter's space.
void Place(const ParticleEmitter& shape, Vector3& at, Vector3& direction) {
    Chance& random = *chance;
    const float turn = random.Between(0, shape.arc * DegreesToRadians);
    const float inner = 1 - Clamp01(shape.thickness);
    // Maps a share from 0 to 1 onto the layer between the inner and the outer surface. Radius 2
    // with thickness 0.25 gives distances from 1.5 to 2.
    const auto outwards = [&](float share) { return shape.radius * Lerp(inner, 1, share); };
    direction = Vector3::Forward();
    switch (shape.kind) {
        // Leaves `at` as the caller set it, so the caller must pass zero.
        case ParticleShape::Point: break;
        case ParticleShape::Sphere:
        case ParticleShape::Hemisphere:
            direction = random.OnSphere();
            if (shape.kind == ParticleShape::Hemisphere) direction.z = Abs(direction.z);
            // Volume grows with the cube of the distance, so with full thickness the cube root
            // fills the ball evenly: a draw of 0.125 lands at half the radius.
            at = direction * outwards(Pow(random.Next(), 1.0f / 3));
            break;
        case ParticleShape::Circle:
            direction = {Cos(turn), Sin(turn), 0};
            // Area grows with the square of the distance, hence the root here: a draw of 0.25
            // lands at half the radius.
            at = direction * outwards(Sqrt(random.Next()));
            break;
        case ParticleShape::Cone: {
            const Vector3 side{Cos(turn), Sin(turn), 0};
            const float out = outwards(Sqrt(random.Next())), lean = Clamp(shape.angle, 0.0f, 89.0f) * DegreesToRadians;
            // Particles lean more the farther out they start: with angle 25 and radius 1, one at
            // 0.5 leans 12.5 degrees. Without a radius there is no distance to go by, so the share
            // is drawn instead.
            const float share = shape.radius > 1e-4f ? out / shape.radius : Sqrt(random.Next());
            at = side * out;
            direction = side * Sin(lean * share) + Vector3::Forward() * Cos(lean * share);
            break;
        }
        case ParticleShape::Box:
            at = {random.Between(-0.5f, 0.5f), random.Between(-0.5f, 0.5f), random.Between(-0.5f, 0.5f)};
            break;
        case ParticleShape::Edge:
            at = {random.Between(-shape.radius, shape.radius), 0, 0};
            direction = Vector3::Up();
            break;
    }
    const Quaternion turned = Quaternion::Euler(shape.rotation);
    // Size is applied first, along the shape's own axes, then rotation, then the offset. The
    // direction is only turned, so the size does not change the speed.
    at = shape.position + turned * (at * shape.size);
    direction = turned * direction;
}

}  // namespace

// What does not fit under maximumParticles is dropped, not owed: with 180 of 200 flying, a count
// of 50 gives 20. A count of zero or less does nothing.
void ParticleSystem::Emit(int count) {
    Particles& state = The();
    const int room = Min(count, maximumParticles - int(state.flying.size()));
    if (room <= 0) return;
    state.bounds.reset();

    if (Loop::IsHeadless()) {  // where nothing is drawn, particles only live and die
        for (int i = 0; i < room; ++i) state.flying.emplace_back().life = Max(chance->In(startLifetime), 0.001f);
        return;
    }
    const bool inWorld = space == ParticleSpace::World;
    // In world space the object's scale goes into speed and size at birth. In local space it is
    // left out here and applied when drawing, so it must not be applied in both.
    const float scale = inWorld ? Abs(Owner().WorldScale().x) : 1;
    for (int i = 0; i < room; ++i) {
        Particle& one = state.flying.emplace_back();
        Vector3 direction;
        one.position = {};
        Place(emitter, one.position, direction);
        if (inWorld) {
            one.position = Owner().ToWorld(one.position);
            direction = Owner().DirectionToWorld(direction);
        }
        one.velocity = direction * (chance->In(startSpeed) * scale);
        one.age = 0;
        // The lower limit keeps life above zero, because drawing divides age by it.
        one.life = Max(chance->In(startLifetime), 0.001f);
        one.size = chance->In(startSize) * scale;
        one.turn = chance->In(startRotation) * DegreesToRadians;
        one.spin = chance->In(spin) * DegreesToRadians;
        one.gravity = chance->In(gravity);
        one.color = startColors.empty()
                        ? Color32()
                        : Color32(startColors[size_t(chance->Next() * float(startColors.size())) % startColors.size()]);
        // The cap at 255 keeps the number within its byte. Mesh particles also use it, to choose
        // the axis they turn about.
        one.tile = uint8_t(chance->Next() * float(Min(Tiles(), 255)));
    }
}

// Old particles move and die before new ones are emitted, so the dead make room under the maximum
// and the newborn first move in the next step. Zero or negative time changes nothing.
void ParticleSystem::Simulate(float seconds) {
    Particles& state = The();
    seconds *= simulationSpeed;
    if (seconds <= 0) return;
    if (!state.flying.empty() && !Loop::IsHeadless()) {
        state.bounds.reset();
        // Local velocities need gravity in local terms, or a turned object's particles would fall
        // sideways.
        const Vector3 down =
            space == ParticleSpace::World ? Vector3(0, -9.81f, 0) : Owner().DirectionToLocal({0, -9.81f, 0});
        // The exponential makes the drag independent of the step length: drag 1 leaves about 37%
        // of the speed after a second, in one step or in sixty.
        const float kept = Exp(-Max(drag, 0.0f) * seconds);
        for (Particle& one : state.flying) {
            one.velocity = (one.velocity + down * (one.gravity * seconds)) * kept;
            one.position += one.velocity * seconds;
            one.turn += one.spin * seconds;
        }
    }
    for (Particle& one : state.flying) one.age += seconds;
    std::erase_if(state.flying, [](const Particle& one) { return one.age >= one.life; });

    float way = 0;
    if (rateOverDistance > 0) {  // else nobody needs to know where it is
        const Vector3 position = Owner().Position();
        // The first step only notes the position, so a system does not emit for the way from
        // wherever it was before.
        if (std::exchange(state.hasLast, true)) way = Distance(position, state.lastPosition);
        state.lastPosition = position;
    } else {
        // Forgets the position, so that way covered while the rate was 0 is not counted once it is
        // raised.
        state.hasLast = false;
    }
    if (playing) {
        const float before = state.time;
        state.time += seconds;
        // Judged by the time before the step, so that the step that crosses the end still emits.
        const bool over = !loop && before >= duration;
        if (isEmitting && state.time > 0 && !over) {
            // Only time after the delay counts: from -0.1 to 0.3 at a rate of 10, 3 particles are
            // owed.
            state.owed += rateOverTime * (state.time - Max(before, 0.0f));
            state.owedByWay += rateOverDistance * way;
            for (const ParticleBurst& burst : bursts)
                for (int cycle = 0; burst.cycles <= 0 || cycle < burst.cycles; ++cycle) {
                    const float at = burst.time + float(cycle) * Max(burst.interval, 0.001f);
                    // This also ends the loop for endless bursts, because the interval is at least
                    // 0.001 and `at` keeps growing. A burst exactly at the new time is not part of
                    // this step.
                    if (at > duration || at >= state.time) break;
                    // The second test catches bursts timed before 0, which the steps during a
                    // delay have passed without emitting.
                    if (at >= before || (before <= 0 && at <= 0)) Emit(RoundToInt(chance->In(burst.count)));
                }
            // Whole particles are emitted and the fractions stay: a rate of 10 at 60 steps a
            // second adds a sixth of a particle each step, so about every sixth step emits one.
            const int due = int(state.owed) + int(state.owedByWay);
            state.owed -= Floor(state.owed);
            state.owedByWay -= Floor(state.owedByWay);
            Emit(due);
        }
        if (state.time >= duration) {
            if (loop) state.time = Repeat(state.time, Max(duration, 0.001f));
            else playing = false;
        }
    }
}

void Animation::MoveParticles() {
    for (ParticleSystem* const system : *active) {
        // A stopped system is still moved until its last particle has died, while a paused one
        // stands still with all that flies.
        if (system->paused || (!system->playing && system->ParticleCount() == 0)) continue;
        system->Simulate(system->unscaledTime ? Time::UnscaledDelta() : Time::Delta());
    }
}

Bounds ParticleSystem::WorldBounds() const {
    if (ParticleCount() == 0) return {Owner().Position(), {}};
    std::optional<Bounds>& bounds = particles->bounds;
    // Computed when asked for and kept until Emit or Simulate drops it, so several questions in
    // one frame cost one pass.
    if (!bounds) {
        Vector3 low = particles->flying[0].position, high = low;
        float largest = 0;
        for (const Particle& one : particles->flying)
            low = Min(low, one.position), high = Max(high, one.position), largest = Max(largest, one.size);
        bounds = Bounds::FromMinMax(low, high);
        // Positions are centres, so the pictures reach beyond them. A plain square of size 1
        // reaches 0.71 at its corners when turned, which a margin of the whole size covers.
        bounds->extents += Vector3::One() * largest;
    }
    return space == ParticleSpace::World ? *bounds : bounds->Transformed(Owner().World());
}

void ParticleSystem::Draw(DrawList& list, const Camera& camera) {
    if (ParticleCount() == 0) return;
    Particles& state = *particles;
    const Ref<Material> material = GetMaterial();
    const bool inWorld = space == ParticleSpace::World;
    const float scale = inWorld ? 1 : Abs(Owner().WorldScale().x);
    if (look == ParticleLook::Mesh) {
        if (!mesh || !material) return;
        const Quaternion turned = inWorld ? Quaternion::Identity() : Owner().Rotation();
        state.places.clear();
        state.tints.clear();
        for (const Particle& one : state.flying) {
            // The axis follows from the tile number, so it stays the same through a particle's
            // life without being stored. Tile 0 gives about (0, 0.71, 0.71).
            const Vector3 axis = Vector3(Sin(float(one.tile)), 1, Cos(float(one.tile) * 1.7f)).Normalized();
            state.tints.push_back(one.color);
            const float t = one.age / one.life, size = one.size * scale * Factor(sizeOverLife, t);
            state.places.push_back(Matrix4::Transform(inWorld ? one.position : Owner().ToWorld(one.position),
                                                      turned * Quaternion::AngleAxis(one.turn * RadiansToDegrees, axis),
                                                      {size, size * Factor(heightOverLife, t), size}));
        }
        return list.Add(
            {.mesh = mesh.Get(), .material = material.Get(), .renderer = &properties, .order = sortingOrder},
            state.places, state.tints);
    }

    // Static, so that the name is looked up under its lock once and not in each frame.
    static const NameId particleShader("particle");
    DrawList::Flat flat;
    flat.shader = particleShader;
    flat.material = material.Get();
    flat.renderer = &properties;
    flat.order = sortingOrder;
    flat.center = WorldBounds().center;
    const int count = int(state.flying.size());
    const DrawList::Room room = list.AddFlat(flat, count * 4, count * 6);
    FillCorners({camera.Owner().Right(), camera.Owner().Up(), camera.Owner().Position()}, room.vertices);
    // Two triangles share the corners 0 and 2 of each picture. With room.first at 100, particle 1
    // gets 104, 105, 106 and 104, 106, 107.
    for (uint32_t i = 0; i < uint32_t(count); ++i)
        for (uint32_t corner = 0; corner < 6; ++corner)
            room.indices[i * 6 + corner] = room.first + i * 4 + std::array{0u, 1u, 2u, 0u, 2u, 3u}[corner];
}

void ParticleSystem::FillCorners(const View& view, std::span<FlatVertex> corners) const {
    if (!particles) return;
    const bool inWorld = space == ParticleSpace::World;
    const float scale = inWorld ? 1 : Abs(Owner().WorldScale().x);
    size_t vertex = 0;
    for (const Particle& one : particles->flying) {
        // A span that is too short gets only whole pictures; the remaining particles are left out.
        if (vertex + 4 > corners.size()) return;
        const float t = one.age / one.life, half = one.size * scale * Factor(sizeOverLife, t) * 0.5f;
        const Vector3 at = inWorld ? one.position : Owner().ToWorld(one.position);
        Vector3 right = view.right, up = view.up;
        if (look == ParticleLook::Flat) right = Owner().Right(), up = Owner().Forward();
        if (look == ParticleLook::Stretched) {
            const Vector3 velocity = inWorld ? one.velocity : Owner().DirectionToWorld(one.velocity);
            const float speed = velocity.Length();
            // Below this speed the direction of flight is unreliable and the division could be by
            // zero, so the viewer's up is taken.
            up = speed > 1e-3f ? velocity / speed : view.up;
            // At right angles to both the flight and the line to the eye, so the strip shows its
            // broad side to the viewer.
            right = Cross(up, view.eye - at).Normalized();
            // Adds speed times stretch to the length: size 0.2 at speed 10 with stretch 0.1 gives
            // a factor of 6, so a length of 1.2.
            up = up * (1 + speed * stretch / Max(half * 2, 1e-3f));
        } else if (one.turn != 0) {
            const float c = Cos(one.turn), s = Sin(one.turn);
            const Vector3 turned = right * c + up * s;
            up = up * c - right * s;
            right = turned;
        }
        // Played tiles follow the share of life, and Min holds the last one when that share
        // reaches 1. Otherwise the tile drawn at birth is wrapped, since the number of tiles may
        // have changed meanwhile.
        const int tiles = Tiles(),
                  tile = firstTile + (playTiles ? Min(int(t * float(tiles)), tiles - 1) : one.tile % tiles);
        const float width = 1.0f / float(Max(tilesX, 1)), height = 1.0f / float(Max(tilesY, 1));
        // Tiles count from the top but v grows from the bottom. On 4 by 2 tiles, tile 5 is in
        // column 1 of the lower row: u is 0.25 and v is 0.
        const float u = float(tile % Max(tilesX, 1)) * width, v = 1 - float(tile / Max(tilesX, 1) + 1) * height;
        Color32 color = one.color;
        if (!colorOverLife.colorKeys.empty() || !colorOverLife.alphaKeys.empty())
            color = Color32(colorOverLife.Evaluate(t) * Color(one.color));
        // The corners go round from lower left through lower right and upper right to upper left,
        // the order that Draw's indices rely on.
        corners[vertex + 0] = {at - (right + up) * half, {u, v}, color, {}};
        corners[vertex + 1] = {at + (right - up) * half, {u + width, v}, color, {}};
        corners[vertex + 2] = {at + (right + up) * half, {u + width, v + height}, color, {}};
        corners[vertex + 3] = {at - (right - up) * half, {u, v + height}, color, {}};
        vertex += 4;
    }
}

}  // namespace engine
