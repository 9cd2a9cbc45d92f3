// Bodies to cast rays and spheres against: many that stand (slides) and many that move. Nothing is
// simulated here. Bodies may be added, moved and removed at any time, on one thread; queries see the
// world as it stood at the last Update, allocate nothing, and may run on several threads at once.
//
// Candidates reach a collector in no particular order; answers that are kept by the rules of
// ClosestHit and TouchList are the same for any order in which the bodies were added.
//
// Why not a library: Embree casts a ray in half the time (0.2 µs for 0.4, tools/benchmark/Space.cpp), but it sweeps no
// spheres or boxes, and does not promise the same bits on Arm. A step of a race with nine riders takes 14 µs in all.
#pragma once

#include "engine/space/Shape.h"

namespace engine {

// Two bodies, or a query and a body, meet only where each belongs to something that the other collides with.
struct CollisionFilter {
    uint32_t belongsTo = ~0u, collidesWith = ~0u;

    bool Meets(CollisionFilter b) const { return (belongsTo & b.collidesWith) && (b.belongsTo & collidesWith); }
    bool operator==(const CollisionFilter&) const = default;
};

struct Body {
    ShapeRef shape;
    Pose pose;
    CollisionFilter filter;
    uint64_t user = 0;   // whatever the owner finds it by; also the last rule between equal hits
    bool moves = false;  // those that move often are kept apart from those that stand
    MinMax box;          // around it, in the world; kept by Update

    Vector3 Center() const { return box.Center(); }
};

struct CastHit {
    const Body* body = nullptr;  // until the next Update
    float fraction = 0;          // of the way, 0 to 1; 0 also for what touched at the start
    Vector3 point;
    // Rays: the surface's own normal, which for triangles is the front, also when they are hit from behind.
    // Shapes: from the body to the shape. What starts inside a solid gets the way turned round.
    Vector3 normal;
};

struct Touch {
    const Body* body = nullptr;
    // Of points and spheres alone: from the middle to the body's nearest point, 0 inside a solid.
    float distance = 0;
    Vector3 point, normal;
};

// Is given the candidates of a cast. Only those up to `limit` still come, and only from bodies that it wants.
// Several hits of one body may come, one for each triangle.
class CastCollector {
public:
    float limit = 1;
    virtual bool Wants(const Body&) const { return true; }
    virtual void Add(const CastHit& hit) = 0;

protected:
    ~CastCollector() = default;
};

// Keeps the nearest hit. Between equally near ones: the body whose middle is nearer to the start, then the one
// with the lower x, y, z, then with the lower user value.
class ClosestHit : public CastCollector {
public:
    explicit ClosestHit(Vector3 from) : from(from) {}
    explicit operator bool() const { return hit.body; }
    void Add(const CastHit& candidate) override;
    CastHit hit;

protected:
    virtual bool Accepts(const CastHit&) const { return true; }

private:
    Vector3 from;
};

class TouchCollector {
public:
    int guess = 0;  // where a mesh was touched last: kept from step to step, it often saves the search
    virtual bool Wants(const Body&) const { return true; }
    virtual void Add(const Touch& touch) = 0;  // once for each body

protected:
    ~TouchCollector() = default;
};

// Keeps all of them, in the caller's list.
class TouchList : public TouchCollector {
public:
    explicit TouchList(std::vector<Touch>& list) : list(list) { list.clear(); }
    void Add(const Touch& touch) override { list.push_back(touch); }
    void Sort(Vector3 origin);  // by distance, then as ClosestHit chooses

private:
    std::vector<Touch>& list;
};

// Whether `a` comes before `b` among equally near ones.
bool Precedes(Vector3 origin, const Body& a, const Body& b);

class CollisionWorld {
public:
    int Add(Body body);  // its number, until it is removed
    void Remove(int body);
    Body& Change(int body);  // to write to
    void Update();
    void Clear() { *this = {}; }  // at once

    int Count() const { return count; }  // of bodies, at the last Update
    // As of the last Update; one without a shape where there was none.
    const Body& At(int body) const { return body < static_cast<int>(built.size()) ? built[body] : NoBody; }

    void Ray(Vector3 from, Vector3 way, CollisionFilter filter, CastCollector& collector) const;
    void SphereCast(Vector3 from, float radius, Vector3 way, CollisionFilter filter, CastCollector& collector) const;
    // All that a shape (not a mesh) touches or overlaps.
    void Overlap(const Shape& shape, const Pose& pose, CollisionFilter filter, TouchCollector& collector) const;
    // All within `reach` of a point, with the nearest point of each.
    void Near(Vector3 point, float reach, CollisionFilter filter, TouchCollector& collector) const;

private:
    static const Body NoBody;
    struct Group {  // of bodies that belong to the same things, so that a query passes by all that it cannot meet
        uint32_t belongsTo = 0;
        bool moves = false;
        std::vector<int> bodies;
        std::vector<MinMax> boxes;
        BoundsTree tree;
        int refits = 0;
        bool membersChanged = false, moved = false;
    };
    static bool IsIn(const Group& group, const Body& body) {
        return body.shape && body.moves == group.moves && body.filter.belongsTo == group.belongsTo;
    }
    Group& GroupOf(const Body& body);
    void Refresh(Group& group);

    std::vector<Body> edited, built;  // without a shape: free
    std::vector<int> changed, freeNumbers;
    std::vector<char> isChanged;  // by number: nobody may ask for an Update for a long time
    std::vector<Group> groups;
    int count = 0;

    // For the .cpp alone: visit(body) for what a query may meet, in all groups.
    template <typename Visit>
    void Along(Vector3 from, Vector3 way, Vector3 reach, CollisionFilter filter, const CastCollector& collector,
               Visit visit) const;
    template <typename Visit>
    void Touching(const MinMax& box, CollisionFilter filter, const TouchCollector& collector, Visit visit) const;
};

}  // namespace engine
