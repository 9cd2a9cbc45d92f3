/*
 * Sets flags and arches along the tubes and takes them away again. Raise samples the slides of the
 * whole scene once, then walks its tubes and tests each place against those samples before a model
 * goes there. The props of one tube are merged into one mesh on one object, which is noted in
 * placed. Remove destroys what is noted, so a second Raise without it adds a second set.
 */
#include "game/race/track/RimProps.h"

#include "engine/picture/Model.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/Scene.h"
#include "engine/space/Spline.h"
#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(RimProps, flags, arch, spacing, archEvery)

namespace {

// Of every slide in the scene, lanes included.
std::vector<Vector3> SampleAllSlides() {
    constexpr float Step = 5;
    std::vector<Vector3> samples;
    for (const Ref<TubeSceneController>& tube : Scenes::FindComponents<TubeSceneController>()) {
        // Samples sit in the middle of equal parts no longer than Step: 12 metres give 3 parts,
        // sampled at 1/6, 1/2 and 5/6 of the curve. A tube without a spline gives none.
        const int count = tube->splineComputer ? Max(1, CeilToInt(tube->Length() / Step)) : 0;
        for (int i = 0; i < count; ++i)
            samples.push_back(tube->splineComputer->Curve().Evaluate((double(i) + 0.5) / count).position);
    }
    return samples;
}

// Whether only the slide's own line runs through the room that a prop takes.
bool IsRoomFree(const SplineSample& at, const std::vector<Vector3>& slides) {
    constexpr float OwnLine = 2, Aside = 12, Along = 5, Below = 4, Above = 13;
    const Quaternion toLocal = at.Rotation().Inverse();
    return std::ranges::none_of(slides, [&](Vector3 sample) {
        // A cheap test first: the room's furthest corner is about 18 from the spline, so a sample
        // more than 26 higher or lower cannot lie in it, however the slide tilts.
        if (Abs(sample.y - at.position.y) > 2 * Above) return false;
        const Vector3 way = toLocal * (sample - at.position);
        return Abs(way.z) < Along && Abs(way.x) < Aside && way.y > -Below && way.y < Above &&
               Vector2(way.x, way.y).Length() > OwnLine;
    });
}

}  // namespace

void RimProps::Raise(const TubeList& tubes) {
    const std::vector<Vector3> slides = SampleAllSlides();
    int number = 0;
    for (const Ref<TubeSceneController>& tube : tubes) {
        if (tube->GetTubeType() != TubeType::Normal || tube == tubes.front()) continue;
        if (tube->BraidJunctionSurface()) continue;  // its rims are further apart
        const Vector3 origin = tube->Owner().Position(), size{WideTubeLateral::GetPlacementScale(tube), 1, 1};
        // Rounded to whole places: 100 metres at a spacing of 21 give 5, and a tube shorter than
        // half a spacing gives none.
        const int count = RoundToInt(tube->Length() / spacing);
        MeshData data;
        for (int i = 0; i < count; ++i) {
            const SplineSample at = tube->splineComputer->Curve().Evaluate((double(i) + 0.5) / count);
            if (!IsRoomFree(at, slides)) continue;
            // The number runs on from tube to tube and counts free places alone, so with archEvery
            // at 6 the sixth and twelfth props are arches.
            const SceneObject& model = ++number % archEvery == 0 ? *arch : *flags;
            data.Append(model.FindBelow<MeshRenderer>(true)->mesh->Data(),
                        Matrix4::Transform(at.position - origin, at.Rotation(), size));
        }
        if (data.vertices.empty()) continue;
        SceneObject& object = SceneObject::Create("Rim props", &Owner());
        object.SetPosition(origin);
        Mesh& mesh = OwnedBy(object, Mesh::Create("rim props", std::move(data)));
        MeshRenderer::Add(object, mesh, SharedMaterial("passed"));
        constexpr float Sight = 210;  // metres, where the picture is twice as high: further off they are specks
        Mesh& nothing = OwnedBy(object, Mesh::Create("no rim props"));
        mesh.SetFar(&nothing, mesh.LocalBounds().extents.Length() / Sight);
        placed.push_back(&object);
    }
}

void RimProps::Remove() {
    for (const Ref<Object>& object : std::exchange(placed, {})) Destroy(object);
}

}  // namespace flumeway
