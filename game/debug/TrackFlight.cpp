#include "game/debug/TrackFlight.h"

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/system/Script.h"
#include "game/debug/PictureSteps.h"
#include "game/foundation/ABTestLoader.h"
#include "game/meta/cups/worlds/WorldAddresses.h"
#include "game/race/braids/LaneWorks.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PathFollowerUtils.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

// The only camera that draws from now on, without any interface.
SceneObject& Eye() {
    for (const Ref<Canvas>& canvas : Scenes::FindComponents<Canvas>()) canvas->SetEnabled(false);
    Ref<SceneObject> eye = Scenes::FindObject("Flight camera");
    if (!eye) {
        eye = &SceneObject::Create("Flight camera");
        eye->SetTag("MainCamera");
        Camera& camera = eye->AddComponent<Camera>();
        camera.fieldOfView = 70;
        camera.farPlane = 6000;
    }
    for (const Ref<Camera>& camera : Camera::All()) camera->SetEnabled(&camera->Owner() == eye.Get());
    return *eye;
}

Task<> LayTrack(Json step) {
    while (!ABTestLoader::IsLoadingComplete()) co_await NextFrame();
    GameManager::Instance()->SetEnabled(false);  // no race is prepared on it
    const Ref<SceneManager> track = LevelManager::Instance()->DefaultLevelGenerator;
    if (!track->Tubes().empty()) track->Clear();
    LevelRandom::Set(uint32_t(step["track"].AsInteger()));
    RaceManager& race = *RaceManager::Instance();
    race.IsLaidOutByCup = false;
    race.raceNumber = step.Has("race") ? int(step["race"].AsInteger()) : 2;
    race.ObstaclesEnabled = race.raceNumber > 1;
    ColorManager::Instance()->OverrideColorIndex(step.Has("color") ? int(step["color"].AsInteger()) : -1);
    ColorManager::Instance()->Init();
    if (step.Has("mechanics"))
        LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(step["mechanics"].AsInteger()));
    track->Generate();
    while (!track->IsTrackComplete()) co_await NextFrame();
    const Task<> world = PictureSteps::ShowWorld(WorldAddresses::BEACH_WORLD_ID);
    co_await world;
}

std::string_view KindOf(const TubeSceneController& tube) {
    if (tube.GetTubeType() != TubeType::Normal) return EnumName(tube.GetTubeType());
    return tube.isFinishScene ? "Finish" : tube.isBrake ? "Brake" : tube.isBooster ? "Booster" : "Normal";
}

// A number of metres; the first tube of a kind; or the first thing of that name on a tube.
float WayOf(const Json& place) {
    if (place.IsNumber()) return place.AsSingle();
    for (const Ref<TubeSceneController>& tube : LevelManager::Instance()->Tubes()) {
        if (place.AsText() == KindOf(*tube)) return tube->DistanceFromStart();
        for (SceneObject* const thing : tube->Owner().Children()) {
            if (thing->Name() != place.AsText() + "(Clone)") continue;
            const SplineCurve& curve = tube->splineComputer->Curve();
            const float along = curve.DistanceAt(curve.Project(thing->Position()));
            return tube->DistanceFromStart() + (tube->IsBackward() ? tube->Length() - along : along);
        }
    }
    throw std::runtime_error("this track has no " + place.AsText());
}

Task<> Look(Json step) {
    const float way = Clamp(WayOf(step["look"]) + step["ahead"].AsSingle(), 0.0f,
                            LevelManager::Instance()->GetTotalTubesLength() - 0.01f);
    const PathFollowerUtils::Place place = PathFollowerUtils::FindTube(way);
    const bool isBackward = place.tube->IsBackward();
    const SplineCurve& curve = place.tube->splineComputer->Curve();
    const float along = way - place.distanceBefore;
    const SplineSample sample = curve.Evaluate(curve.PercentAt(isBackward ? curve.Length() - along : along));
    const Vector3 forward = isBackward ? -sample.forward : sample.forward;
    const Quaternion frame = Quaternion::LookRotation(forward, sample.up);

    SceneObject& eye = Eye();
    if (step.Has("from")) {
        const auto beside = [&](const Json& side) {
            return sample.position +
                   YawOnly(frame) * Vector3(side[0].AsSingle(), side[1].AsSingle(), side[2].AsSingle());
        };
        eye.SetPosition(beside(step["from"]));
        eye.LookAt(step.Has("at") ? beside(step["at"]) : sample.position);
    } else {
        eye.SetPlace(sample.position + frame * Vector3(0, 3.05f, -6.5f),
                     Quaternion::LookRotation(frame * Vector3(0, -0.13f, 1), frame * Vector3::Up()));
    }
    co_await NextFrame();
}

std::string DescribeTrack() {
    std::string text;
    float way = 0;
    for (const Ref<TubeSceneController>& tube : LevelManager::Instance()->Tubes()) {
        text += Format("{0:F0} {1} ({2}", way, tube->Owner().Name(), EnumName(tube->GetTubeType()));
        for (SceneObject* const thing : tube->Owner().Children())
            if (const size_t end = thing->Name().find("(Clone)"); end != std::string::npos)
                text += ", " + thing->Name().substr(0, end);
        text += ")\n";
        way += tube->Length();
    }
    return text + Format("{0:F0} end, {1:F0} below the start", way,
                         -LevelManager::Instance()->Tubes().back()->GetLastPointPosition().y);
}

std::string DescribeLanes() {
    SceneManager& track = *LevelManager::Instance()->DefaultLevelGenerator;
    const TrackBraids& braids = track.Braids();
    Json sections = Json::Array();
    for (const auto& section : braids.BraidSections())
        sections.Add(Json::Array({section->StartDistance(), section->EndDistance()}));
    const std::string_view kind = braids.IsDownhillBraidRace() ? "Downhill"
                                  : track.LaneCount() > 1      ? "Racing"
                                                               : EnumName(braids.BuiltBraidRaceType());
    return Json::Object({{"race", LaneWorks::BraidRaceNumber()},
                         {"kind", kind},
                         {"sections", sections},
                         {"skipped", braids.BraidSkipReason()}})
        .ToText();
}

}  // namespace

void TrackFlight::AddSteps() {
    Script::AddStep("track", LayTrack, "number race:number color:number mechanics:number");
    Script::AddStep("look", Look, "number|text ahead:number from:list at:list");
    Script::AddState("track", DescribeTrack);
    Script::AddState("lanes", DescribeLanes);
}

}  // namespace flumeway
