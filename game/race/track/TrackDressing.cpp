#include "game/race/track/TrackDressing.h"

#include "engine/picture/Model.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Ownership.h"
#include "engine/space/Spline.h"
#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/track/RimProps.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(TrackDressing, lip, pillar, pillarsEvery, mostPillarHeight, seaBelowFinish, poolBeyondFinish)

namespace {

constexpr float WallHalfWidth = 4.9f, WallDepth = 3.6f;  // of the ellipse in the middle of a slide's wall
constexpr float WallTop = 1.4f;                          // over the spline
constexpr float LeastUpright = 0.75f;                    // of a slide's up, where a pillar can carry it
constexpr float PillarClearance = 9;                     // sideways, from what passes below
constexpr float PoolClearance = 25;                      // with its rim and podium, from its middle
constexpr float FootTop = 1.8f, HeadBelow = 2.6f;        // of the pillar's parts
constexpr float StalkTop = -1.65f, HeadRim = 0.15f;      // of the head, from its origin
constexpr float MostHeadSize = 1.4f;                     // else it would reach beyond the slide that it carries
constexpr float CourseSpacing = 8;
constexpr int PillarsInMesh = 5;
constexpr float PillarsWholeUpTo = 1200;  // metres, about; from further off only their shafts show

Ref<Mesh> PartOf(const SceneObject& pillar, std::string_view part) {
    const Ref<SceneObject> object = pillar.Find(part);
    const Ref<MeshRenderer> renderer = object ? object->FindBelow<MeshRenderer>(true) : nullptr;
    return renderer ? renderer->mesh : nullptr;
}

// How far the slide sinks below its tangent, a metre before and after a place on the course.
float SinkAt(const std::vector<SplineSample>& course, size_t place) {
    const SplineSample& top = course[place];
    float most = 0;
    for (const size_t i : {place - 1, place + 1}) {
        if (i >= course.size()) continue;
        const Vector3 way = course[i].position - top.position;
        if (way.Length() < 2 * CourseSpacing) most = Max(most, -Dot(way, top.up) / way.LengthSquared());
    }
    return most;
}

// The underside of a slide where a pillar carries it.
struct Belly {
    const SplineSample& slide;
    float sink = 0;

    Vector3 At(Vector2 place) const {
        const float x = Clamp(place.x / WallHalfWidth, -0.9f, 0.9f);
        return slide.position + slide.Right() * (x * WallHalfWidth) + slide.forward * place.y +
               slide.up * (WallTop - WallDepth * Sqrt(1 - x * x) - sink * place.y * place.y);
    }
    float Slope() const { return Sqrt(1 - slide.up.y * slide.up.y) / slide.up.y; }
    Vector2 BelowSpline() const {  // how far aside and onwards that is
        return Vector2(slide.Right().y, slide.forward.y) * ((WallTop - WallDepth) / slide.up.y);
    }
};

// Where riders may be between the end of a slide, where they jump, and the one that they land on.
std::vector<Vector3> FlightsBetween(const TubeList& slides) {
    constexpr float Steering = 9;  // metres to both sides
    std::vector<Vector3> places;
    Ref<TubeSceneController> before;
    for (const Ref<TubeSceneController>& tube : slides) {
        if (before && before->isCutTube) {
            const Vector3 from = before->GetLastPointPosition(), way = tube->GetFirstPointPosition() - from;
            const Vector3 aside = Cross(Vector3::Up(), way).Normalized() * Steering;
            for (float at = 0; at < way.Length(); at += CourseSpacing)
                for (const float side : {-1, 0, 1}) places.push_back(from + way.Normalized() * at + aside * side);
        }
        before = tube;
    }
    return places;
}

// Its stalk stands upright, and its rim lies round the slide, however steep that is.
MeshData HeadUnder(const Belly& belly, MeshData head, Vector3 place, float size) {
    const Vector3 onwards = ProjectOnPlane(belly.slide.forward, Vector3::Up()).Normalized(),
                  right = Cross(Vector3::Up(), onwards);
    const float reach = Min(size, MostHeadSize);
    for (Vector3& vertex : head.vertices) {
        const Vector2 out(Dot(vertex, right), Dot(vertex, onwards));
        const Vector3 rim =
            belly.At(belly.BelowSpline() + out * reach) + belly.slide.up * ((vertex.y - HeadRim) * size);
        vertex = Lerp(place + vertex * size, rim, InverseLerp(StalkTop, -0.05f, vertex.y));
    }
    head.RecalculateNormals();
    return head;
}

}  // namespace

void TrackDressing::DressSlides() {
    dressing.Stop();
    dressing = StartRoutine(DressAllSlides());
}

Routine TrackDressing::DressAllSlides() {
    SceneManager& track = *GetComponent<SceneManager>();
    if (track.IsNetwork()) co_await NextFrame();  // the one that completes a network is full
    if (track.Tubes().empty()) co_return;
    const TubeList slides = track.AllSlides();
    CloseRamps(track.Tubes());
    MarkJumps(slides);
    if (const Ref<RimProps> props = GetComponent<RimProps>()) props->Raise(track.Tubes());
    const Pose end = track.Tubes().back()->LastPoint();
    RaisePillars(slides,
                 end.position + end.rotation * Vector3(0, 0, poolBeyondFinish) + Vector3::Down() * seaBelowFinish);
}

void TrackDressing::Undress() {
    dressing.Stop();
    if (const Ref<RimProps> props = GetComponent<RimProps>()) props->Remove();
    pillarFeet.clear();
    for (const Ref<Object>& object : std::exchange(placed, {})) Destroy(object);
}

// Where a ramp has no gap behind it, the next slide begins at its end with a bend: both are drawn to meet halfway.
void TrackDressing::CloseRamps(const TubeList& slides) {
    Ref<TubeSceneController> before;
    for (const Ref<TubeSceneController>& tube : slides) {
        if (before && before->isCutTube) {
            const Pose end = before->LastPoint(), start = tube->FirstPoint();
            if (Distance(end.position, start.position) < 0.1f) {
                const Vector3 up = (end.rotation * Vector3::Up() + start.rotation * Vector3::Up()).Normalized();
                before->DrawEndAcross(false, up);
                tube->DrawEndAcross(true, up);
            }
        }
        before = tube;
    }
}

// Wherever a slide ends and none begins.
void TrackDressing::MarkJumps(const TubeList& slides) {
    if (!lip) return;
    std::vector<Vector3> entries;
    for (const Ref<TubeSceneController>& tube : slides) entries.push_back(tube->GetFirstPointPosition());
    for (const Ref<TubeSceneController>& tube : slides) {
        const Pose end = tube->LastPoint();
        if (std::ranges::any_of(entries, [&](Vector3 entry) { return Distance(entry, end.position) < 1; })) continue;
        SceneObject& edge = Copy(*lip, end.position, end.rotation, &Owner());
        edge.SetLocalScale({WideTubeLateral::GetPlacementScale(tube), 1, 1});
        placed.push_back(&edge);
    }
}

// Where the slide isn't too high, neither slide nor flight passes below, and the pool isn't. A few pillars share a mesh.
void TrackDressing::RaisePillars(const TubeList& slides, Vector3 poolAtSeaLevel) {
    if (!pillar) return;
    const float sea = poolAtSeaLevel.y;
    std::vector<SplineSample> course;
    std::vector<size_t> carried;  // places on it
    std::vector<Vector3> ways = FlightsBetween(slides);
    for (const Ref<TubeSceneController>& tube : slides) {
        const int count = Max(1, RoundToInt(tube->Length() / CourseSpacing));
        const bool isBackward = tube->IsBackward();
        for (int i = 0; i < count; ++i) {
            const double share = (double(i) + 0.5) / count;
            course.push_back(tube->splineComputer->Curve().Evaluate(isBackward ? 1 - share : share));
            ways.push_back(course.back().position);
        }
    }
    float sinceLast = pillarsEvery;
    for (size_t i = 0; i < course.size(); ++i) {
        if (i > 0) sinceLast += Distance(course[i - 1].position, course[i].position);
        const Vector3 top = course[i].position;
        if (sinceLast < pillarsEvery || top.y - sea > mostPillarHeight || course[i].up.y < LeastUpright) continue;
        if ((top - poolAtSeaLevel).XZ().Length() < PoolClearance) continue;
        const auto isInTheWay = [&](Vector3 way) {
            return way.y < top.y - 4 && (way - top).XZ().Length() < PillarClearance;
        };
        if (std::ranges::any_of(ways, isInTheWay)) continue;
        const auto isTaken = [&](Vector3 foot) { return (foot - top).XZ().Length() < PillarClearance; };
        if (std::any_of(pillarFeet.begin(), pillarFeet.end(), isTaken)) continue;
        carried.push_back(i);
        pillarFeet.push_back({top.x, sea, top.z});
        sinceLast = 0;
    }
    for (size_t first = 0; first < carried.size(); first += PillarsInMesh) {
        MeshData data, far;
        const Vector3 origin = pillarFeet[first];
        for (size_t i = first; i < Min(first + PillarsInMesh, carried.size()); ++i) {
            const Belly belly{course[carried[i]], SinkAt(course, carried[i])};
            const float size = 1 + (belly.slide.position.y - sea) / 90;
            const Vector3 foot = pillarFeet[i];
            const float headTop = belly.At(belly.BelowSpline()).y - Min(size, MostHeadSize) * belly.Slope();
            const float shaft = headTop - sea - (FootTop + HeadBelow) * size;
            const auto append = [&](std::string_view part, Vector3 place, Vector3 scale, MeshData& to) {
                if (const Ref<Mesh> mesh = PartOf(*pillar, part))
                    to.Append(mesh->Data(), Matrix4::Transform(place - origin, {}, scale));
            };
            append("Foot", foot, {size, size, size}, data);
            append("Shaft", foot + Vector3::Up() * (FootTop * size), {size, Max(shaft, 0.1f), size}, data);
            append("Shaft", foot, {size, Max(headTop - sea, 0.1f), size}, far);
            if (const Ref<Mesh> head = PartOf(*pillar, "Head"))
                data.Append(HeadUnder(belly, head->Data(), {foot.x, headTop, foot.z}, size),
                            Matrix4::Transform(-origin, {}, {1, 1, 1}));
        }
        SceneObject& object = SceneObject::Create("Pillars", &Owner());
        object.SetPosition(origin);
        Mesh& mesh = OwnedBy(object, Mesh::Create("pillars", std::move(data)));
        mesh.SetFar(&OwnedBy(object, Mesh::Create("far pillars", std::move(far))),
                    mesh.LocalBounds().extents.Length() / PillarsWholeUpTo);
        MeshRenderer::Add(object, mesh, SharedMaterial("nearby"));
        placed.push_back(&object);
    }
}

}  // namespace flumeway
