/*
 * Advances one body by a step: it drops the last step's events, integrates the velocity, moves the
 * body along outer walls, then senses tubes and proxies at the new place. What is sensed is
 * compared with the contacts remembered in the flyer, and only the differences become events. The
 * order matters, since sensing before the move would report the contacts of the old place. An
 * inactive flyer forgets its contacts without exit events, so whatever it still touches when it
 * becomes active again is entered anew.
 */
#include "game/race/simulation/SlideFlightWorld.h"

#include "engine/core/Static.h"
#include "game/race/simulation/RaceWorld.h"

#include <algorithm>
#include <tuple>

namespace flumeway {

using namespace engine;

namespace {

constexpr uint32_t Character = SlidePhysicsCategories::Character;
constexpr CollisionFilter WallFilter{Character, SlidePhysicsCategories::SlideOuterWall};
constexpr CollisionFilter TriggerFilter{Character, SlidePhysicsCategories::Contactable};
constexpr CollisionFilter SensorFilter{Character,
                                       SlidePhysicsCategories::SlideRide | SlidePhysicsCategories::Contactable};

// The first wall on the way. One that is touched at the start but left, or slid along, stops nobody.
class ApproachedWall final : public ClosestHit {
public:
    ApproachedWall(Vector3 from, Vector3 way) : ClosestHit(from), way(way) {}
    void Add(const CastHit& hit) override {
        // A wall stops the way if it lies ahead, or if it is touched already and the way leads
        // into it: way (1, 0, 0) against normal (-1, 0, 0) gives -1. At fraction 0 with a product
        // of 0 or more the wall is only remembered.
        if (hit.fraction > 0 || Dot(way, hit.normal) < 0) return ClosestHit::Add(hit);
        if (!touchedAtStart || Order(hit.normal) < Order(startNormal)) startNormal = hit.normal;
        touchedAtStart = true;
    }
    bool touchedAtStart = false;
    Vector3 startNormal;  // of the one that is left the most slowly

private:
    // The smallest product with the way wins. The normal's components break ties, so the choice
    // does not hang on the order in which hits arrive.
    std::tuple<float, float, float, float> Order(Vector3 normal) const {
        return {Dot(way, normal), normal.x, normal.y, normal.z};
    }
    Vector3 way;
};

// Each pass casts the rest of the way, moves up to the wall and takes the part that leads into it
// out of both the velocity and the rest. What remains after the third wall is dropped, which
// bounds the work in a tight corner.
void SlideAlongWalls(SlideFlyer& flyer, Vector3 way, const CollisionWorld& collisions) {
    constexpr int MaxWallSlides = 3;
    constexpr float WallSlideSkin = 0.001f;  // metres that are kept from the wall
    const bool touchedBefore = flyer.TouchingWall;
    const Vector3 center = flyer.Rotation * flyer.SphereCenter;
    bool touched = false;
    const auto touch = [&](Vector3 normal) {
        // Only the first touch of a step that follows a step without touch counts as a hit; later
        // walls in the same step leave WallNormal as it is.
        if (!touched && !touchedBefore) {
            flyer.WallHit = true;
            flyer.WallNormal = normal;
        }
        touched = true;
    };
    for (int slide = 0; slide < MaxWallSlides && way != Vector3{}; ++slide) {
        ApproachedWall wall(flyer.Position + center, way);
        collisions.SphereCast(flyer.Position + center, flyer.SphereRadius, way, WallFilter, wall);
        if (wall.touchedAtStart) touch(wall.startNormal);
        if (!wall) {
            flyer.Position += way;
            break;
        }
        const Vector3 normal = wall.hit.normal;
        // Removes only motion into the wall: with normal (0, 1, 0), (3, -2, 0) becomes (3, 0, 0),
        // while (3, 2, 0) stays as it is.
        const auto along = [normal](Vector3 v) { return v - normal * Min(Dot(v, normal), 0); };
        touch(normal);
        flyer.Velocity = along(flyer.Velocity);
        flyer.Position += way * wall.hit.fraction;
        // The skin is added to the way and not to the position, so the next cast checks this small
        // push against other walls too.
        way = normal * WallSlideSkin + along(way * (1 - wall.hit.fraction));
    }
    flyer.TouchingWall = touched;
}

void Fly(SlideFlyer& flyer, const RaceWorld& world) {
    const float deltaTime = world.timestep, lightness = flyer.Mass > 0 ? 1 / flyer.Mass : 0;
    Vector3 acceleration = flyer.Force * lightness + flyer.Acceleration;
    if (flyer.UseGravity) acceleration += flyer.Gravity;
    // With a step of 0.02, damping 2 keeps 0.96 of the velocity. Damping 100 would give -1 and
    // turn the flight round, hence the floor at 0.
    const float kept = Max(0, 1 - deltaTime * flyer.LinearDamping);
    // Impulse and VelocityChange act at once, without the time step: at mass 2 and a step of 0.02,
    // a force of 10 adds 0.1 and an impulse of 10 adds 5.
    flyer.Velocity =
        (flyer.Velocity + flyer.Impulse * lightness + flyer.VelocityChange + acceleration * deltaTime) * kept;

    const Vector3 way = flyer.Velocity * deltaTime;
    if (flyer.WallColliderEnabled && flyer.SphereRadius > 0) {
        SlideAlongWalls(flyer, way, world.collisions);
    } else {
        flyer.Position += way;
        flyer.TouchingWall = false;
    }
}

// Something touched, and the place that orders it among the others: events then come in the same order however the
// collision world found them.
template <class T>
struct Sensed {
    Vector3 place;
    T what;
    bool operator<(const Sensed& b) const {
        return std::tie(place.x, place.y, place.z, what) < std::tie(b.place.x, b.place.y, b.place.z, b.what);
    }
};

struct Senses {
    std::vector<Sensed<Handle<SlideTube>>> tubes;
    std::vector<Sensed<RacerContact>> contacts;
};

template <class T>
bool Has(const std::vector<Sensed<T>>& list, const T& what) {
    return std::any_of(list.begin(), list.end(), [&](const Sensed<T>& one) { return one.what == what; });
}

class Sensor : public TouchCollector {
public:
    Sensor(const RaceWorld& world, const SlideFlyer& flyer, RacerSensor kind, Senses& senses)
        : world(world), flyer(flyer), kind(kind), senses(senses) {}

    bool Wants(const Body& body) const override {
        const BodyOwner owner = BodyOwner::Of(body);
        if (!owner.proxy) {
            const SlideSurface* const surface = world.surfaces.Find(owner.surface);
            // A tube can have several surfaces; once it is listed, its other surfaces are refused.
            return surface && !Has(senses.tubes, surface->Tube);
        }
        const ContactProxy* const proxy = world.proxies.Find(owner.proxy);
        if (!proxy || !proxy->Enabled || owner.proxy == flyer.SelfProxy) return false;
        // The sphere senses triggers alone, the box also solid proxies.
        if (kind == RacerSensor::OuterSphere && !proxy->IsTrigger) return false;
        return (kind == RacerSensor::Box ? flyer.BoxLayerMask : flyer.SphereLayerMask) >> (proxy->Layer & 31) & 1;
    }
    void Add(const Touch& touch) override {
        const BodyOwner owner = BodyOwner::Of(*touch.body);
        if (owner.proxy) {
            senses.contacts.push_back({touch.body->Center(), {owner.proxy, kind}});
        } else {
            // Relies on Wants having found the surface; the tube must be in its table and its
            // spline must have a sample. The first sample orders the tube the same way whichever
            // surface was touched.
            const Handle<SlideTube> tube = world.surfaces.Find(owner.surface)->Tube;
            senses.tubes.push_back({world.tubes.Find(tube)->Spline.Samples().front().position, tube});
        }
    }

private:
    const RaceWorld& world;
    const SlideFlyer& flyer;
    RacerSensor kind;
    Senses& senses;
};

// Turns what is sensed now into changes since the last step: `left` is told from the latest contact to the first.
template <class T, typename Left, typename Met>
void Compare(std::vector<T>& known, const std::vector<Sensed<T>>& sensed, Left left, Met met) {
    // Going backwards, an erase moves only entries that were already visited. With A, B, C known
    // and B, D sensed, C and then A are left, D is met, and B, D remain known.
    for (size_t i = known.size(); i-- > 0;) {
        if (Has(sensed, known[i])) continue;
        left(known[i]);
        known.erase(known.begin() + ptrdiff_t(i));
    }
    for (const Sensed<T>& one : sensed) {
        // Also skips repeats within `sensed`, as the first of them has just been added to `known`.
        if (std::find(known.begin(), known.end(), one.what) != known.end()) continue;
        known.push_back(one.what);
        met(one.what);
    }
}

void Sense(SlideFlyer& flyer, const RaceWorld& world) {
    // Shared by the flyers in turn, so it must be emptied first, or the contacts of the flyer
    // before would count for this one.
    static Static<Senses> memory;
    Senses& senses = *memory;
    senses.tubes.clear();
    senses.contacts.clear();
    if (flyer.TubeSensor) {
        Sensor box(world, flyer, RacerSensor::Box, senses);
        // The search begins from the guess that this flyer's last search left, and its new guess
        // is kept for the next step.
        box.guess = flyer.TubeGuess;
        world.collisions.Overlap(*flyer.TubeSensor, {flyer.Position, flyer.Rotation}, SensorFilter, box);
        flyer.TubeGuess = box.guess;
    }
    if (flyer.WallColliderEnabled && flyer.SphereRadius > 0) {
        Sensor sphere(world, flyer, RacerSensor::OuterSphere, senses);
        world.collisions.Near(flyer.Position + flyer.Rotation * flyer.SphereCenter, flyer.SphereRadius, TriggerFilter,
                              sphere);
    }
    std::sort(senses.tubes.begin(), senses.tubes.end());
    std::sort(senses.contacts.begin(), senses.contacts.end());

    Compare(
        flyer.TubeContacts, senses.tubes,  //
        [&](Handle<SlideTube> tube) {
            flyer.TubeEvents.push_back({tube, false});
        },
        [&](Handle<SlideTube> tube) {
            flyer.TubeEvents.push_back({tube, true});
        });
    Compare(
        flyer.Contacts, senses.contacts,
        [&](RacerContact contact) {
            const ContactProxy* const proxy = world.proxies.Find(contact.Proxy);
            // No exit is told for a proxy that is gone or disabled, though Compare forgets the
            // contact all the same. Tubes differ: their exit is reported without a look at the
            // table.
            if (proxy && proxy->Enabled) flyer.ContactEvents.push_back({contact, ContactEventKind::Exit});
        },
        [&](RacerContact contact) {
            flyer.ContactEvents.push_back({contact, ContactEventKind::Enter});
        });
}

}  // namespace

void SlideFlightWorld::Step(SlideFlyer& flyer, const RaceWorld& world) {
    flyer.WallHit = false;
    flyer.TubeEvents.clear();
    flyer.ContactEvents.clear();
    if (!flyer.Active) {
        flyer.TouchingWall = false;
        flyer.TubeContacts.clear();
        flyer.Contacts.clear();
        return;
    }
    if (flyer.Simulated) Fly(flyer, world);
    else flyer.TouchingWall = false;
    Sense(flyer, world);
}

}  // namespace flumeway
