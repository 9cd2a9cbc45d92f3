/*
 * Owns the one set of sync and bot objects that stand between the scene and the race world, and
 * fixes the order in which they run. PrepareForRace ends the earlier world, empties the syncs,
 * makes sure the driver object exists and begins a new world. After that FixedStep moves riders
 * along the slide and FlightStep moves bodies and deals with contacts, the second only if the
 * first went ahead in the same physics step. Changes of the level come in through SyncLevel, from
 * the loop as well as from FixedStep.
 */
#include "game/race/bridge/DotsRaceSimulation.h"

#include "engine/core/Profiler.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/space/Physics.h"
#include "game/race/bridge/DotsContactSync.h"
#include "game/race/bridge/DotsFlyerSync.h"
#include "game/race/bridge/DotsRaceDriver.h"
#include "game/race/bridge/DotsRiderSync.h"
#include "game/race/bridge/DotsSlideSync.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/rivals/DotsBotBrains.h"
#include "game/race/rivals/DotsBotReactions.h"
#include "game/race/rivals/DotsBotSensors.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/simulation/RaceSimulationWorld.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using engine::ProfilerMarker;
using engine::Ref;

namespace {

// Counted in physics steps, not in seconds: with a step of 0.02 seconds, 50 of them last one
// second.
constexpr int MenuSettleSteps = 50;

// The syncs keep handles that belong to one race world, so all of them must be emptied before
// another begins.
struct Bridge {
    DotsSlideSync slides;
    DotsRiderSync riders;
    DotsFlyerSync flyers;
    DotsContactSync contacts;
    DotsBotSensors botSensors;
    DotsBotBrains botBrains;
    DotsBotReactions botReactions;

    Ref<DotsRaceDriver> driver;
    bool stepping = false;  // the first half of this physics step moved the world
    int structure = -1;     // of the race world, as last seen
    int menuSettleStepsLeft = 0;
};
engine::Static<Bridge> bridge;

RaceWorld& World() { return RaceSimulationWorld::World(); }

ProfilerMarker riderInputs("DotsRace.RiderInputs"), riderStep("DotsRace.RiderStep"),
    riderOutputs("DotsRace.RiderOutputs"), flyerInputs("DotsRace.FlyerInputs"), proxies("DotsRace.Proxies"),
    flightStep("DotsRace.FlightStep"), flyerOutputs("DotsRace.FlyerOutputs"), slideSync("DotsRace.SlideSync"),
    contactDiscovery("DotsRace.ContactDiscovery"), botSensors("DotsRace.BotSensors"), botBrains("DotsRace.BotBrains"),
    botReactions("DotsRace.BotReactions");

template <typename Work>
void Measured(ProfilerMarker& marker, Work work) {
    // The scope lives as long as the work runs, so the measurement also ends if the work throws.
    const ProfilerMarker::Scope scope(marker);
    work();
}

// Resetting the riders also detaches their followers. The slides are not touched here;
// PrepareForRace resets them itself.
void ForgetRacers() {
    bridge->flyers.Reset();
    bridge->riders.Reset();
    bridge->contacts.Reset();
    bridge->botSensors.Reset();
    bridge->botBrains.Reset();
    bridge->botReactions.Reset();
}

}  // namespace

bool DotsRaceSimulation::IsActive() { return RaceSimulationWorld::IsRunning(); }
DotsRiderSync& DotsRaceSimulation::Riders() { return bridge->riders; }
DotsContactSync& DotsRaceSimulation::Contacts() { return bridge->contacts; }

void DotsRaceSimulation::PrepareForRace() {
    RaceSimulationWorld::End();
    bridge->slides.Reset();
    ForgetRacers();
    // The driver object outlives scene loads, so later races find it again. A second one would run
    // both halves twice in each physics step.
    if (!bridge->driver) {
        engine::SceneObject& object = engine::SceneObject::Create("DotsRaceDriver");
        engine::Scenes::KeepAcrossLoads(object);
        bridge->driver = &object.AddComponent<DotsRaceDriver>();
        object.AddComponent<DotsRaceLateDriver>();
    }
    bridge->contacts.Start();
    // While the race world tells of contacts, the engine's own watch over triggers is off;
    // Shutdown turns it on again.
    engine::Physics::SetWatchesTriggers(false);
    RaceSimulationWorld::Begin(engine::Time::FixedStep());
    RaceDeterminism::BeginRace(LevelRandom::Seed());
    // Removed first, so that preparing another race does not leave SyncLevel registered twice.
    engine::Loop::Sync().Remove(&SyncLevel);
    engine::Loop::Sync().Add(&SyncLevel);
}

void DotsRaceSimulation::Shutdown() {
    engine::Physics::SetWatchesTriggers(true);
    ForgetRacers();
}

void DotsRaceSimulation::RegisterRider(Ref<PathFollower> follower, Ref<CharController> character) {
    if (!IsActive() || !follower || !character) return;
    RaceDeterminism::RegisterRacer(character);
    // The riders come before the flyers, because the handle made here ties the body to the same
    // racer.
    const Handle<Racer> racer = bridge->riders.Register(World(), follower, character);
    bridge->flyers.Register(World(), racer, character, bridge->contacts);
    bridge->botSensors.Register(character);
    bridge->botBrains.Register(character);
}

void DotsRaceSimulation::PlaceRider(Ref<PathFollower> follower, Ref<TubeSceneController> tube, double percent) {
    if (!IsActive() || !tube) return;
    Handle<SlideTube> slide = bridge->slides.TryGetTubeEntity(tube);
    // A tube that was just laid may still wait for its build, so it is built at once. If it has no
    // slide even then, for instance because it is inactive, the rider stays where it was.
    if (!slide) {
        SyncNow();
        slide = bridge->slides.TryGetTubeEntity(tube);
    }
    if (slide) bridge->riders.Place(World(), follower, slide, percent);
}

bool DotsRaceSimulation::TryGetRiderPose(Ref<PathFollower> follower, SlideRiderPose& pose) {
    const bool isDriven = IsActive() && follower && follower->IsDotsDriven();
    const SlideRiderPose* const known = isDriven ? bridge->riders.TryGetPose(World(), follower) : nullptr;
    // The caller's pose is overwritten in either case, with an empty one when the answer is false.
    pose = known ? *known : SlideRiderPose{};
    return known;
}

void DotsRaceSimulation::AddBotReactions(Ref<CharController> character) { bridge->botReactions.Add(character); }

void DotsRaceSimulation::MarkTubeDirty(Ref<TubeSceneController> tube) {
    if (IsActive()) bridge->slides.MarkDirty(tube);
}
void DotsRaceSimulation::ReleaseTube(Ref<TubeSceneController> tube) {
    if (IsActive()) bridge->slides.Release(World(), tube);
}
void DotsRaceSimulation::SyncNow() {
    if (IsActive()) Measured(slideSync, [] { bridge->slides.Sync(World()); });
}

void DotsRaceSimulation::SyncLevel() {
    SyncNow();
    Measured(contactDiscovery, [] { bridge->contacts.Discover(World()); });
}

// In the menu, with a race prepared behind it, the world comes to rest after each change.
bool DotsRaceSimulation::ShouldStep() {
    if (bridge->structure != World().structure) {
        bridge->structure = World().structure;
        // Registering a rider in the menu, for example, changes the structure: this call and the
        // next 49 return true, and the one after returns false until something changes again.
        bridge->menuSettleStepsLeft = MenuSettleSteps;
    }
    const Ref<GameManager> game = GameManager::Registered();
    // Without a game manager, or once the game is initialised or started, the countdown plays no
    // part.
    if (!game || game->GameInitialized || GameManager::GameStarted()) return true;
    if (bridge->menuSettleStepsLeft == 0) return false;
    --bridge->menuSettleStepsLeft;
    return true;
}

void DotsRaceSimulation::FixedStep() {
    // Cleared before the early returns, so that FlightStep is skipped too; a leftover true would
    // let it run on inputs that nobody renewed.
    bridge->stepping = false;
    if (!IsActive()) return;
    RaceDeterminism::Tick();
    SyncLevel();  // what changed since the frame began: waiting for the next one would let frames decide a race
    // Asked after the sync, so a change of structure made there wakes a resting world in this
    // step, not in the next.
    bridge->stepping = ShouldStep();
    if (!bridge->stepping) return;
    RaceWorld& world = World();
    world.timestep = engine::Time::FixedStep();
    Measured(riderInputs, [&] { bridge->riders.PushInputs(world); });
    Measured(riderStep, [&] { world.StepFixed(); });
    Measured(riderOutputs, [&] { bridge->riders.PullOutputs(world); });
    // This is only scheduled here. FlightStep completes it before it touches the flyers, and the
    // other components' physics steps lie in between.
    Measured(botSensors, [&] { bridge->botSensors.Schedule(world); });
}

void DotsRaceSimulation::FlightStep() {
    if (!IsActive() || !bridge->stepping) return;
    RaceWorld& world = World();
    Measured(botSensors, [&] { bridge->botSensors.Complete(); });
    Measured(flyerInputs, [&] { bridge->flyers.PrepareInputs(world, bridge->contacts); });
    // Resized boxes and moved colliders must have reached the race world before the build below
    // takes them in.
    Measured(proxies, [&] { bridge->contacts.PushProxies(world); });
    Measured(flightStep, [&] { world.ScheduleFlightBuild(); });
    Measured(flyerInputs, [&] { bridge->flyers.PushInputs(world); });
    Measured(flightStep, [&] { world.StepFlight(); });
    Measured(flyerOutputs, [&] { bridge->flyers.PullOutputs(world); });
    // Bots decide last, after the bodies have been moved and the riders told of their hits.
    Measured(botBrains, [&] { bridge->botBrains.Step(); });
    Measured(botReactions, [&] { bridge->botReactions.Step(); });
}

}  // namespace flumeway
