// A query looks through the boxes of the bodies, then, in the frame of each body that it may meet, at the
// body itself. Contacts are found by walking up to them: see Approach.
#include "engine/space/CollisionWorld.h"

#include "engine/space/Distance.h"
#include "engine/space/Triangles.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float ContactGap = 2e-6f;  // closer than this is contact

// The opposite turn. Rotations of bodies have length 1.
Quaternion Back(Quaternion q) { return {-q.x, -q.y, -q.z, q.w}; }

// From a point to the hull of a body's points, without its radius.
Gap GapTo(const Shape& shape, Vector3 point) {
    Vector3 nearest;
    switch (shape.GetKind()) {
        case Shape::Kind::Sphere: nearest = shape.Points()[0]; break;
        case Shape::Kind::Capsule: {
            const Vector3 start = shape.Points()[0], way = shape.Points()[1] - start;
            const float square = way.LengthSquared();
            nearest = start + way * (square > 0 ? Clamp01(Dot(point - start, way) / square) : 0);
            break;
        }
        case Shape::Kind::Box: {
            const Vector3 local = shape.Frame().LocalPoint(point), half = shape.HalfSize();
            nearest = shape.Frame().Point(Min(Max(local, -half), half));
            if (Abs(local.x) <= half.x && Abs(local.y) <= half.y && Abs(local.z) <= half.z) nearest = point;
            break;
        }
        default:
            const Gap gap = Between({&point, 1}, shape.Points());
            return gap.distance > 0 ? gap : Gap{0, {}, point};
    }
    const Vector3 way = point - nearest;
    const float distance = way.Length();
    return distance > 0 ? Gap{distance, way / distance, nearest} : Gap{0, {}, nearest};
}

// Room for the points of a shape somewhere else. Not cleared, since that takes longer than most uses.
struct Placed {
    union {
        Vector3 points[Shape::MaxPoints];
    };
    size_t count = 0;

    Placed(const Shape& shape, const Pose& pose) {
        for (Vector3 point : shape.Points()) points[count++] = pose.Point(point);
    }
    operator std::span<const Vector3>() const { return {points, count}; }
};

// Two boxes are apart where a side of one, or a way across an edge of each, has room between them.
bool BoxesTouch(const Pose& a, Vector3 halfA, const Pose& b, Vector3 halfB) {
    const Quaternion toA = Back(a.rotation);
    const Vector3 way = toA * (b.position - a.position);
    if (Abs(way.x) <= halfA.x && Abs(way.y) <= halfA.y && Abs(way.z) <= halfA.z) return true;  // its middle lies inside
    const Quaternion turn = toA * b.rotation;
    const Vector3 axes[] = {turn.Right(), turn.Up(), turn.Forward()};
    const auto sizes = [](Vector3 v) { return Vector3{Abs(v.x), Abs(v.y), Abs(v.z)}; };
    const auto exceeds = [](Vector3 apart, Vector3 reach) {
        return (Abs(apart.x) > reach.x + ContactGap) || (Abs(apart.y) > reach.y + ContactGap) ||
               (Abs(apart.z) > reach.z + ContactGap);
    };
    const Vector3 spans[] = {sizes(axes[0]), sizes(axes[1]), sizes(axes[2])};
    if (exceeds(way, halfA + spans[0] * halfB.x + spans[1] * halfB.y + spans[2] * halfB.z)) return false;
    if (exceeds({Dot(way, axes[0]), Dot(way, axes[1]), Dot(way, axes[2])},
                halfB + Vector3{Dot(spans[0], halfA), Dot(spans[1], halfA), Dot(spans[2], halfA)}))
        return false;
    // One edge of the second with all three of the first. Parallel edges give nothing, which the gap covers.
    const auto edgesApart = [&](int k, int l, float halfL, int m, float halfM) {
        const Vector3 span = spans[k];
        const Vector3 reachA{halfA.y * span.z + halfA.z * span.y, halfA.z * span.x + halfA.x * span.z,
                             halfA.x * span.y + halfA.y * span.x};
        return exceeds(Cross(axes[k], way), reachA + spans[m] * halfL + spans[l] * halfM);
    };
    return !edgesApart(0, 1, halfB.y, 2, halfB.z) && !edgesApart(1, 2, halfB.z, 0, halfB.x) &&
           !edgesApart(2, 0, halfB.x, 1, halfB.y);
}

struct Contact {
    float share = 0;
    Gap gap;
};

// Walks along `way` until the gap, which measure(share) gives, is down to `reach`. The distance between convex
// bodies falls along a straight way and then only rises, so steps of gap / speed come up to the contact from this
// side and never pass it.
template <typename Measure>
bool Approach(Measure measure, Vector3 way, float reach, float limit, Contact& contact) {
    float share = 0;
    for (int i = 0; i < 48; i++) {
        const Gap gap = measure(share);
        contact.share = share;
        if (gap.distance > 0 || i == 0) contact.gap = gap;  // a point that arrives exactly keeps its last direction
        if (gap.distance <= reach + ContactGap) return true;
        const float speed = -Dot(gap.away, way);
        if (!(speed > 0)) return false;
        share += (gap.distance - reach) / speed;
        if (!(share <= limit)) return false;
    }
    return true;  // grazes it, closer than can be told
}

// Where a ray enters a box around the origin, with the normal there. A start inside gives 0 and no normal.
bool RayMeetsBox(Vector3 from, Vector3 way, Vector3 half, float limit, float& share, Vector3& normal) {
    float leave = limit;
    share = 0;
    normal = {};
    for (int axis = 0; axis < 3; axis++) {
        if (way[axis] == 0) {
            if (Abs(from[axis]) > half[axis]) return false;
            continue;
        }
        const float side = way[axis] > 0 ? 1.0f : -1.0f;
        const float enter = (-side * half[axis] - from[axis]) / way[axis];
        leave = Min(leave, (side * half[axis] - from[axis]) / way[axis]);
        if (enter > share) {
            share = enter;
            normal = {};
            normal[axis] = -side;
        }
    }
    return share <= leave;
}

// What is left of the way after `enter`; a little more, so that rounding drops no hit that lies as far as the one
// that is kept. Report looks closer.
float Left(const CastCollector& collector, float enter) { return collector.limit - enter + 1e-6f; }

// What a cast finds, told to its collector in the world's frame.
struct Report {
    CastCollector& collector;
    const Body& body;
    Vector3 way;

    void operator()(float fraction, Vector3 localPoint, Vector3 localNormal) const {
        if (fraction > collector.limit) return;
        const Vector3 normal = localNormal == Vector3{} ? -way.Normalized() : body.pose.rotation * localNormal;
        collector.Add({&body, fraction, body.pose.Point(localPoint), normal});
    }
};

}  // namespace

bool Precedes(Vector3 origin, const Body& a, const Body& b) {
    const Vector3 p = a.Center(), q = b.Center();
    const float toP = (p - origin).LengthSquared(), toQ = (q - origin).LengthSquared();
    if (toP != toQ) return toP < toQ;
    if (p.x != q.x) return p.x < q.x;
    if (p.y != q.y) return p.y < q.y;
    if (p.z != q.z) return p.z < q.z;
    return a.user < b.user;
}

void ClosestHit::Add(const CastHit& candidate) {
    if (!Accepts(candidate)) return;
    if (hit.body && candidate.fraction >= limit && !Precedes(from, *candidate.body, *hit.body)) return;
    hit = candidate;
    limit = candidate.fraction;
}

void TouchList::Sort(Vector3 origin) {
    std::sort(list.begin(), list.end(), [origin](const Touch& a, const Touch& b) {
        return a.distance != b.distance ? a.distance < b.distance : Precedes(origin, *a.body, *b.body);
    });
}

const Body CollisionWorld::NoBody;

int CollisionWorld::Add(Body body) {
    if (freeNumbers.empty()) {
        freeNumbers.push_back(static_cast<int>(edited.size()));
        edited.emplace_back();
        isChanged.push_back(false);
    }
    const int number = freeNumbers.back();
    freeNumbers.pop_back();
    Change(number) = std::move(body);
    return number;
}

void CollisionWorld::Remove(int body) {
    Change(body) = {};
    freeNumbers.push_back(body);
}

Body& CollisionWorld::Change(int body) {
    if (!std::exchange(isChanged[body], true)) changed.push_back(body);
    return edited[body];
}

void CollisionWorld::Update() {
    built.resize(edited.size());
    for (int number : changed) {
        isChanged[number] = false;
        Body& body = built[number];
        const Body& now = edited[number];
        const bool stays = now.shape && IsIn(GroupOf(now), body);
        if (body.shape && !stays) GroupOf(body).membersChanged = true;
        if (now.shape) (stays ? GroupOf(now).moved : GroupOf(now).membersChanged) = true;
        count += int(now.shape != nullptr) - int(body.shape != nullptr);
        body = now;
        body.pose.rotation = body.pose.rotation.Normalized();
        if (body.shape) body.box = body.shape->BoxAt(body.pose);
    }
    changed.clear();
    for (Group& group : groups) Refresh(group);
}

CollisionWorld::Group& CollisionWorld::GroupOf(const Body& body) {
    for (Group& group : groups)
        if (IsIn(group, body)) return group;
    return groups.emplace_back(Group{body.filter.belongsTo, body.moves});
}

void CollisionWorld::Refresh(Group& group) {
    constexpr int RefitsBeforeRebuild = 16;  // riders then are some ten metres from where the tree knew them
    if (group.membersChanged) {
        group.bodies.clear();
        for (int i = 0; i < static_cast<int>(built.size()); i++) {
            if (IsIn(group, built[i])) group.bodies.push_back(i);
        }
    } else if (!group.moved) {
        return;
    }
    group.boxes.clear();
    for (int body : group.bodies) group.boxes.push_back(built[body].box);
    const bool rebuild = group.membersChanged || !group.moves || ++group.refits > RefitsBeforeRebuild;
    if (rebuild) {
        group.tree.Build(group.boxes);
        group.refits = 0;
    } else {
        group.tree.Refit(group.boxes);
    }
    group.membersChanged = group.moved = false;
}

template <typename Visit>
void CollisionWorld::Along(Vector3 from, Vector3 way, Vector3 reach, CollisionFilter filter,
                           const CastCollector& collector, Visit visit) const {
    for (const Group& group : groups) {
        if (!(group.belongsTo & filter.collidesWith)) continue;
        group.tree.Along(from, way, reach, collector.limit, [&](int item, float enter) {
            const Body& body = built[group.bodies[item]];
            if (filter.Meets(body.filter) && collector.Wants(body)) visit(body, enter);
        });
    }
}

template <typename Visit>
void CollisionWorld::Touching(const MinMax& box, CollisionFilter filter, const TouchCollector& collector,
                              Visit visit) const {
    for (const Group& group : groups) {
        if (!(group.belongsTo & filter.collidesWith)) continue;
        group.tree.Touching(box, [&](int item) {
            const Body& body = built[group.bodies[item]];
            if (filter.Meets(body.filter) && collector.Wants(body)) visit(body);
        });
    }
}

void CollisionWorld::Ray(Vector3 from, Vector3 way, CollisionFilter filter, CastCollector& collector) const {
    Along(from, way, {}, filter, collector, [&](const Body& body, float enter) {
        const Report report{collector, body, way};
        const Shape& shape = *body.shape;
        const Quaternion toLocal = Back(body.pose.rotation);
        const Vector3 localFrom = toLocal * (from - body.pose.position), localWay = toLocal * way;
        if (shape.GetKind() == Shape::Kind::Mesh) {
            const TriangleMesh& mesh = shape.Triangles();
            const TriangleRay ray(localFrom, localWay);
            mesh.Tree().Along(localFrom, localWay, {}, collector.limit, [&](int item, float) {
                const Triangles4& group = mesh.Groups()[item];
                Float4 share;
                for (int bits = ray.Meets(group, collector.limit, share); bits; bits &= bits - 1) {
                    const int lane = __builtin_ctz(bits);
                    report(share[lane], localFrom + localWay * share[lane], group.Normal(lane));
                }
            });
        } else if (shape.GetKind() == Shape::Kind::Box) {
            const Pose& frame = shape.Frame();
            const Vector3 boxWay = frame.rotation.Inverse() * localWay;
            float share;
            Vector3 normal;
            if (RayMeetsBox(frame.LocalPoint(localFrom), boxWay, shape.HalfSize(), collector.limit, share, normal)) {
                report(share, localFrom + localWay * share, frame.rotation * normal);
            }
        } else {
            Contact contact;
            const Vector3 start = localFrom + localWay * enter;
            const auto gap = [&](float share) { return GapTo(shape, start + localWay * share); };
            if (Approach(gap, localWay, shape.Radius(), Left(collector, enter), contact)) {
                const float share = enter + contact.share;
                const bool inside = share == 0 && contact.gap.distance < shape.Radius();
                report(share, localFrom + localWay * share, inside ? Vector3{} : contact.gap.away);
            }
        }
    });
}

void CollisionWorld::SphereCast(Vector3 from, float radius, Vector3 way, CollisionFilter filter,
                                CastCollector& collector) const {
    const Vector3 reach = Vector3::One() * radius;
    Along(from, way, reach, filter, collector, [&](const Body& body, float enter) {
        const Report report{collector, body, way};
        const Shape& shape = *body.shape;
        const Quaternion toLocal = Back(body.pose.rotation);
        const Vector3 localFrom = toLocal * (from - body.pose.position), localWay = toLocal * way;
        if (shape.GetKind() == Shape::Kind::Mesh) {
            const TriangleMesh& mesh = shape.Triangles();
            mesh.Tree().Along(localFrom, localWay, reach, collector.limit, [&](int item, float groupEnter) {
                const Triangles4& group = mesh.Groups()[item];
                const Vector3 start = localFrom + localWay * groupEnter;
                Float4 share;
                Vector3x4 away;
                int bits = SphereMeets(group, start, localWay, radius, Left(collector, groupEnter), share, away);
                for (; bits; bits &= bits - 1) {
                    const int lane = __builtin_ctz(bits);
                    const Vector3 out = away[lane], center = start + localWay * share[lane];
                    Vector3 normal = out / out.Length();
                    if (out == Vector3{}) {  // starts with its middle on the triangle
                        normal = group.Normal(lane);
                        if (Dot(normal, localWay) > 0) normal = -normal;
                    }
                    report(groupEnter + share[lane], center - out, normal);
                }
            });
        } else {
            Contact contact;
            const Vector3 start = localFrom + localWay * enter;
            const auto gap = [&](float share) { return GapTo(shape, start + localWay * share); };
            if (Approach(gap, localWay, radius + shape.Radius(), Left(collector, enter), contact)) {
                const Vector3 point = contact.gap.point + contact.gap.away * shape.Radius();
                report(enter + contact.share, point, contact.gap.away);
            }
        }
    });
}

void CollisionWorld::Overlap(const Shape& shape, const Pose& pose, CollisionFilter filter,
                             TouchCollector& collector) const {
    if (shape.GetKind() == Shape::Kind::Mesh) return;
    if (shape.GetKind() == Shape::Kind::Sphere) {
        return Near(pose.Point(shape.Points()[0]), shape.Radius(), filter, collector);
    }
    Touching(shape.BoxAt(pose), filter, collector, [&](const Body& body) {
        const Quaternion toLocal = Back(body.pose.rotation);
        const Pose local{toLocal * (pose.position - body.pose.position), toLocal * pose.rotation};
        const auto touches = [&](std::span<const Vector3> others, float radius) {
            return Between(Placed(shape, local), others).distance <= shape.Radius() + radius + ContactGap;
        };
        bool found = false;
        if (body.shape->GetKind() == Shape::Kind::Box && shape.GetKind() == Shape::Kind::Box) {
            found = BoxesTouch(body.shape->Frame(), body.shape->HalfSize(), local * shape.Frame(), shape.HalfSize());
        } else if (body.shape->GetKind() != Shape::Kind::Mesh) {
            found = touches(body.shape->Points(), body.shape->Radius());
        } else {
            const TriangleMesh& mesh = body.shape->Triangles();
            const Pose frame = local * shape.Frame();
            const Vector3 axes[] = {frame.rotation.Right(), frame.rotation.Up(), frame.rotation.Forward()};
            const auto touchesGroup = [&](int item) -> bool {
                const Triangles4& group = mesh.Groups()[item];
                if (shape.GetKind() == Shape::Kind::Box)
                    return BoxTouches(group, frame.position, axes, shape.HalfSize());
                for (int lane = 0; lane < 4 && group.index[lane] >= 0; lane++) {
                    if (touches(std::array{group.a[lane], group.b[lane], group.c[lane]}, 0)) return true;
                }
                return false;
            };
            found = collector.guess < int(mesh.Groups().size()) && touchesGroup(collector.guess);
            found = found || mesh.Tree().AnyTouching(shape.BoxAt(local), [&](int item) {
                return touchesGroup(item) && (collector.guess = item, true);
            });
        }
        if (found) collector.Add({&body});
    });
}

void CollisionWorld::Near(Vector3 point, float reach, CollisionFilter filter, TouchCollector& collector) const {
    const MinMax box = MinMax{point, point}.Grown(reach);
    Touching(box, filter, collector, [&](const Body& body) {
        const Vector3 local = body.pose.LocalPoint(point);
        Gap nearest{Infinity, {}, {}};
        if (body.shape->GetKind() != Shape::Kind::Mesh) {
            nearest = GapTo(*body.shape, local);
            nearest.point += nearest.away * body.shape->Radius();
            nearest.distance = Max(0, nearest.distance - body.shape->Radius());
        } else {
            const TriangleMesh& mesh = body.shape->Triangles();
            mesh.Tree().Touching(MinMax{local, local}.Grown(reach), [&](int item) {
                const Triangles4& group = mesh.Groups()[item];
                const Vector3x4 out = Nearest(From(group, local), Vector3x4::All({})) * Splat(-1);
                const Float4 distance = Sqrt(Dot(out, out));
                for (int lane = 0; lane < 4; lane++) {
                    if (!(distance[lane] < nearest.distance)) continue;
                    const Vector3 away = distance[lane] > 0 ? out[lane] / distance[lane] : group.Normal(lane);
                    nearest = {distance[lane], away, local - out[lane]};
                }
            });
        }
        if (nearest.distance > reach + ContactGap) return;
        collector.Add({&body, nearest.distance, body.pose.Point(nearest.point), body.pose.rotation * nearest.away});
    });
}

}  // namespace engine
