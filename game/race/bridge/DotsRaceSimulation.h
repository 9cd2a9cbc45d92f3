// The bridge between the scene, where riders, tubes and triggers stand, and the race world that moves them. It
// prepares that world for each race and steps it in two halves: the first before, the second after every other
// component's physics step. Calls made while no race world runs do nothing.
#pragma once

#include "engine/core/Object.h"

namespace flumeway {

class CharController;
class DotsContactSync;
class DotsRiderSync;
class PathFollower;
class TubeSceneController;
struct SlideRiderPose;

class DotsRaceSimulation {
public:
    static void PrepareForRace();  // the level seed must hold already; the track is built afterwards
    static bool IsActive();
    static bool CooksPhysXSlides() { return !IsActive(); }  // whether tube meshes need colliders of the engine

    // Riders.
    static void RegisterRider(engine::Ref<PathFollower> follower, engine::Ref<CharController> character);
    static void PlaceRider(engine::Ref<PathFollower> follower, engine::Ref<TubeSceneController> tube, double percent);
    static bool TryGetRiderPose(engine::Ref<PathFollower> follower, SlideRiderPose& pose);
    static void AddBotReactions(engine::Ref<CharController> character);  // has a speed change or a bump to be stepped

    // Tubes: a tube that never reports its geometry is a hole in the slide.
    static void MarkTubeDirty(engine::Ref<TubeSceneController> tube);
    static void ReleaseTube(engine::Ref<TubeSceneController> tube);
    static void SyncNow();  // what is dirty is built now, not at the next frame

    // For the race's queries and reports.
    static DotsRiderSync& Riders();
    static DotsContactSync& Contacts();

private:
    friend class DotsRaceDriver;
    friend class DotsRaceLateDriver;
    static void FixedStep();
    static void FlightStep();
    static void Shutdown();
    static bool ShouldStep();
    static void SyncLevel();
};

}  // namespace flumeway
