#include "game/debug/SlideInspection.h"

#include "engine/picture/Renderer.h"
#include "engine/system/Script.h"
#include "game/race/braids/BraidSection.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

class Inspection {
public:
    explicit Inspection(SceneManager& track) {
        Follow("track", track.Tubes(), [](int, const TubeSceneController& tube) { return tube.DistanceFromStart(); });
        for (const auto& section : track.Braids().BraidSections())
            for (int chain = 1; chain < 3; ++chain)
                Follow(Format("section {0}, chain {1}", section->Index, chain), section->PiecesOf(chain),
                       [&](int piece, const TubeSceneController&) { return section->DistanceBefore(chain, piece); });
        for (int i = 1; i < track.LaneCount(); ++i)
            Follow(Format("lane {0}", i), *track.GetLaneSequence(i),
                   [](int, const TubeSceneController& tube) { return tube.DistanceFromStart(); });
    }

    Json faults = Json::Array();

private:
    template <class Tubes, class DistanceOf>
    void Follow(const std::string& lane, const Tubes& tubes, DistanceOf distanceOf) {
        Ref<TubeSceneController> before;
        int piece = 0;
        for (const Ref<TubeSceneController>& tube : tubes) {
            const auto report = [&, at = distanceOf(piece++, *tube)](std::string_view what, float size, float limit) {
                if (size > limit)
                    faults.Add(Json::Object({{"what", what}, {"size", size}, {"lane", lane}, {"at", RoundToInt(at)}}));
            };
            for (const Ref<MeshRenderer>& surface : tube->Owner().FindAllBelow<MeshRenderer>())
                if (surface->isGround && surface->mesh) LookForFolds(surface->mesh->Data(), report);
            if (before && !before->isCutTube && !tube->isCutTubeEnd) LookAtJoint(*before, *tube, report);
            before = tube;
        }
    }

    // Where a slide crosses itself, triangles look against their own normals.
    template <class Report>
    static void LookForFolds(const MeshData& mesh, Report report) {
        constexpr float MostInside = 0.3f, MostOutside = 2.5f;  // square metres; below that nobody sees it
        float inside = 0, outside = 0;
        for (size_t i = 0; i + 2 < mesh.indices.size() && !mesh.uvs.empty() && !mesh.normals.empty(); i += 3) {
            const size_t a = size_t(mesh.indices[i]), b = size_t(mesh.indices[i + 1]), c = size_t(mesh.indices[i + 2]);
            const Vector3 front = Cross(mesh.vertices[b] - mesh.vertices[a], mesh.vertices[c] - mesh.vertices[a]);
            const Vector3 normals = mesh.normals[a] + mesh.normals[b] + mesh.normals[c];
            if (Dot(front, normals) >= -front.Length()) continue;  // the rim of an end stands across its normals
            const float aside = Max(Abs(mesh.uvs[a].x), Max(Abs(mesh.uvs[b].x), Abs(mesh.uvs[c].x)));
            (aside <= 1.001f ? inside : outside) += front.Length() / 2;
        }
        report("folded", inside, MostInside);
        report("folded outside", outside, MostOutside);
    }

    template <class Report>
    static void LookAtJoint(const TubeSceneController& before, const TubeSceneController& after, Report report) {
        constexpr float Gap = 0.15f, Kink = 3, Lean = 4;  // metres, degrees
        const Pose end = before.LastPoint(), start = after.FirstPoint();
        report("gap", Distance(end.position, start.position), Gap);
        report("kink", Angle(before.GetLastPointDirection(), after.GetFirstPointDirection()), Kink);
        report("lean", Angle(end.rotation * Vector3::Up(), start.rotation * Vector3::Up()), Lean);
    }
};

SceneManager& Track() { return *LevelManager::Instance()->DefaultLevelGenerator; }

bool Stand(std::string_view) {
    return LevelManager::Instance()->IsLoaded() && Track().IsTrackComplete() && !Track().IsBuildingLanes();
}

std::string DescribeSlides() {
    SceneManager& track = Track();
    return Json::Object({{"seed", int(RaceManager::Instance()->CurrentLevelSeed)},
                         {"isAuthored", track.Braids().IsDownhillBraidRace() || track.Content().UseCustomLevel()},
                         {"faults", Inspection(track).faults}})
        .ToText();
}

}  // namespace

void SlideInspection::AddSteps() {
    Script::AddCondition("slides", Stand);
    Script::AddState("slides", DescribeSlides);
}

}  // namespace flumeway
