/*
 * Mirrors the scene's colliders as bodies in a collision world, answers ray and sphere queries
 * from it, and tells components when triggers begin or stop touching. A collider's body number is
 * also its index in the member list, which remembers what was last seen of it. Queries bring the
 * world up to date at most once per frame and step unless a collider was added or removed; the
 * trigger pass does so each time it runs. That pass compares the pairs touching now with those of
 * the pass before, and the differences become exit and enter calls.
 */
#include "engine/space/Physics.h"

#include "engine/core/Static.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Loop.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float MaxDistance = 10000;

// What Refresh saw of a collider last time, kept to compare with. An entry without a collider is a
// free number.
struct Member {
    Collider* collider = nullptr;
    ShapeRef shape;
    Matrix4 place;
    int layer = 0;
};

// A trigger's pair, by what never changes and rises with creation.
struct Pair {
    int first = 0, second = 0;  // instance identifiers
    Ref<Collider> a, b;

    // Agrees with the equality below, as sorting, removing doubles and taking set differences
    // need. Body numbers would not do, since a number may go to another collider after a removal.
    bool operator<(const Pair& other) const {
        return first != other.first ? first < other.first : second < other.second;
    }
    bool operator==(const Pair& other) const { return first == other.first && second == other.second; }
};

struct State {
    CollisionWorld world;
    std::vector<Member> members;  // by body number
    std::vector<Pair> touching;
    int frame = -1, step = -1;
    // isOld forces the next query to update even within the same frame and step.
    bool isOld = true, isWatching = false, watchesTriggers = true, hitsTriggers = true;
    Vector3 gravity{0, -9.81f, 0};

    // Brings the world up to date. Only colliders that have changed cost more than a glance.
    void Refresh() {
        // Starts from isOld because a removed collider leaves an empty entry, in which the loop
        // finds no change.
        bool changed = isOld;
        for (int i = 0; i < static_cast<int>(members.size()); i++) {
            Member& member = members[i];
            if (!member.collider) continue;
            const SceneObject& object = member.collider->Owner();
            const ShapeRef& shape = member.collider->GetShape();
            const bool moved = !(object.World() == member.place);
            if (!moved && shape == member.shape && object.Layer() == member.layer) continue;
            member = {member.collider, shape, object.World(), object.Layer()};
            Body& body = world.Change(i);
            body.shape = shape;
            body.pose = member.collider->Place();
            // The body accepts everything, so the query's own layer mask alone decides. Layer 3
            // gives the bit 8.
            body.filter = {1u << (member.layer & 31), ~0u};
            changed = true;
        }
        if (changed) world.Update();
        isOld = false;
        frame = Loop::FrameNumber();
        step = Loop::StepNumber();
    }

    void RefreshOnce() {
        // A collider that moves after the first query of a step is seen by later queries of that
        // step only after an explicit Refresh, or once a collider is added or removed.
        if (isOld || frame != Loop::FrameNumber() || step != Loop::StepNumber()) Refresh();
    }

    // The low 32 bits of the user value are the body number. The entry must still have its
    // collider, so the world has to be updated after a removal before hits are looked up.
    Collider& ColliderOf(const Body& body) { return *members[static_cast<uint32_t>(body.user)].collider; }
};

Static<State> state;

class SceneHit final : public ClosestHit {
public:
    SceneHit(Vector3 from, TriggerRule rule, bool skipsStart) : ClosestHit(from), skipsStart(skipsStart) {
        hitsTriggers = rule == TriggerRule::Collide || (rule == TriggerRule::UseGlobal && state->hitsTriggers);
    }
    bool Wants(const Body& body) const override { return hitsTriggers || !state->ColliderOf(body).IsTrigger(); }

protected:
    // Rays ignore what they touch at their very start, such as a solid they begin in; sphere casts
    // keep it.
    bool Accepts(const CastHit& candidate) const override { return !skipsStart || candidate.fraction > 0; }

private:
    bool hitsTriggers, skipsStart;
};

bool Cast(Vector3 origin, float radius, Vector3 direction, RaycastHit& hit, float maxDistance, LayerMask layers,
          TriggerRule triggers) {
    state->RefreshOnce();
    hit = {};
    // Keeps the way finite when the caller passes infinity.
    const float distance = Min(maxDistance, MaxDistance);
    const Vector3 way = direction.Normalized() * distance;
    if (!(distance > 0) || way == Vector3{}) return false;
    SceneHit closest(origin, triggers, radius == 0);
    if (radius > 0) state->world.SphereCast(origin, radius, way, {~0u, layers.bits}, closest);
    else state->world.Ray(origin, way, {~0u, layers.bits}, closest);
    if (!closest) return false;
    const CastHit& found = closest.hit;
    // The way is as long as the distance, so a fraction of 0.25 on 40 units is 10 units.
    hit = {&state->ColliderOf(*found.body), found.point, found.normal, found.fraction * distance};
    return true;
}

// To the components beside a collider, and beside the body that it belongs to.
void Tell(const Ref<Collider>& own, const Ref<Collider>& other, Hook hook, void (*call)(Component&, Ref<Collider>)) {
    if (!own) return;
    std::vector<SceneObject*> objects{&own->Owner()};
    // A body on the collider's own object is not listed again, or its components would be told
    // twice.
    if (const Ref<RigidBody> body = own->AttachedBody(); body && &body->Owner() != objects[0])
        objects.push_back(&body->Owner());
    // Gathered before the first call, because a listener may add or destroy components. Each one,
    // and the other collider, is checked again just before its call.
    std::vector<Ref<Component>> listeners;
    for (SceneObject* object : objects) {
        for (Component* component : object->Components()) {
            if (component->GetType().Has(hook)) listeners.push_back(component);
        }
    }
    for (const Ref<Component>& listener : listeners) {
        if (listener && listener->IsActiveAndEnabled() && other) call(*listener, other);
    }
}

void FindPairs(std::vector<Pair>& pairs) {
    std::vector<Touch> touches;
    for (const Member& member : state->members) {
        // Overlap takes no meshes, so a mesh is found from the other collider's side.
        if (!member.collider || !member.shape || member.shape->GetKind() == Shape::Kind::Mesh) continue;
        Collider& collider = *member.collider;
        const Ref<RigidBody> body = collider.AttachedBody();
        if (!body) continue;
        TouchList list(touches);
        const CollisionFilter filter{~0u, Layers::CollidingWith(member.layer)};
        state->world.Overlap(*member.shape, collider.Place(), filter, list);
        for (const Touch& touch : touches) {
            Collider& other = state->ColliderOf(*touch.body);
            if (&other == &collider || !(collider.IsTrigger() || other.IsTrigger())) continue;
            if (other.AttachedBody() == body) continue;
            Pair pair{collider.InstanceId(), other.InstanceId(), &collider, &other};
            // Two colliders with bodies find each other twice. Identifiers 9 and 4 become 4 and 9
            // from both sides, so the second copy drops out below.
            if (pair.first > pair.second) std::swap(pair.first, pair.second), std::swap(pair.a, pair.b);
            pairs.push_back(pair);
        }
    }
    std::sort(pairs.begin(), pairs.end());
    pairs.erase(std::unique(pairs.begin(), pairs.end()), pairs.end());
}

void WatchTriggers() {
    if (!state->watchesTriggers) return;
    state->Refresh();
    std::vector<Pair> now;
    FindPairs(now);
    // The new pairs are stored before anyone is told, and the loops below run over local lists, so
    // listeners may add or remove colliders. With A and B before and B and C now, A has left and C
    // has entered.
    std::vector<Pair> before = std::exchange(state->touching, now), left, entered;
    std::set_difference(before.begin(), before.end(), now.begin(), now.end(), std::back_inserter(left));
    std::set_difference(now.begin(), now.end(), before.begin(), before.end(), std::back_inserter(entered));
    const auto active = [](const Pair& pair) {
        return pair.a && pair.b && pair.a->IsActiveAndEnabled() && pair.b->IsActiveAndEnabled();
    };
    // Whoever was switched off or destroyed leaves without a word.
    for (const Pair& pair : left) {
        if (!active(pair)) continue;
        Tell(pair.a, pair.b, Hook::TriggerExit, &Hooks::Exit);
        Tell(pair.b, pair.a, Hook::TriggerExit, &Hooks::Exit);
    }
    for (const Pair& pair : entered) {
        if (!active(pair)) continue;
        Tell(pair.a, pair.b, Hook::TriggerEnter, &Hooks::Enter);
        Tell(pair.b, pair.a, Hook::TriggerEnter, &Hooks::Enter);
    }
}

}  // namespace

void ColliderList::Add(Collider& collider) {
    if (!state->isWatching) {
        Loop::Triggers().Add(&WatchTriggers);
        state->isWatching = true;
    }
    // Slides stand; everything else may move. Bodies are known by their number, and told apart by their age.
    const bool moves = !dynamic_cast<MeshCollider*>(&collider);
    const int number = collider.number = state->world.Add({nullptr, {}, {}, 0, moves, {}});
    // Written after Add because the number is not known sooner. The identifier sits in the high
    // half, so between otherwise equal hits the lower identifier wins.
    state->world.Change(number).user = uint64_t(collider.InstanceId()) << 32 | uint32_t(number);
    if (number >= static_cast<int>(state->members.size())) state->members.resize(number + 1);
    // The layer of -1 differs from any real one, so the first Refresh fills in shape, pose and
    // filter. Until then the body has no shape and no query meets it.
    state->members[number] = {&collider, nullptr, {}, -1};
    state->isOld = true;
}

void ColliderList::Remove(Collider& collider) {
    state->world.Remove(collider.number);
    state->members[collider.number] = {};
    state->isOld = true;
}

bool Physics::Raycast(Vector3 origin, Vector3 direction, RaycastHit& hit, float maxDistance, LayerMask layers,
                      TriggerRule triggers) {
    return Cast(origin, 0, direction, hit, maxDistance, layers, triggers);
}

bool Physics::SphereCast(Vector3 origin, float radius, Vector3 direction, RaycastHit& hit, float maxDistance,
                         LayerMask layers, TriggerRule triggers) {
    return Cast(origin, radius, direction, hit, maxDistance, layers, triggers);
}

void Physics::Refresh() { state->Refresh(); }
bool Physics::QueriesHitTriggers() { return state->hitsTriggers; }
void Physics::SetQueriesHitTriggers(bool value) { state->hitsTriggers = value; }
Vector3 Physics::Gravity() { return state->gravity; }
// While this is off the stored pairs stay as they were, so the first pass after it is turned on
// again reports changes against those.
void Physics::SetWatchesTriggers(bool value) { state->watchesTriggers = value; }

}  // namespace engine
