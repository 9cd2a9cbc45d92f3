/*
 * Loads one world's sky, islands and decor in coroutines that overlap, and places the islands at
 * the ends of the track. Sky and finish each have a counter: a load takes a number when it begins
 * and compares it after its wait, so a result that was overtaken is not kept. The abandoned flag
 * does the same for the world as a whole. Load faults are caught and reported here, so callers
 * learn the outcome from the public fields and the decor events.
 */
#include "game/meta/cups/worlds/WorldEnvironment.h"

#include "engine/core/Exceptions.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/foundation/BackgroundLoadingPriorityScope.h"
#include "game/meta/cups/worlds/WorldAddresses.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/track/ILevelGenerator.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/TolvexBrume.h"

#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(WorldEnvironment)

namespace {

template <class... Args>
void ReportWorldFault(std::string_view pattern, const Args&... args) {
    TolvexBrume::LogException(std::runtime_error(Format(pattern, args...)));
}

Ref<ILevelGenerator> CurrentGenerator() {
    const Ref<LevelManager> levels = LevelManager::Registered();
    return levels ? levels->LevelGenerator : nullptr;
}

std::string CaughtText() { return TextOf(std::current_exception()); }

}  // namespace

WorldEnvironment& WorldEnvironment::Create(WorldSettings settings, SceneObject& parent) {
    WorldEnvironment& world = SceneObject::Create(settings._id, &parent).AddComponent<WorldEnvironment>();
    world.settings = std::move(settings);
    return world;
}

// Sky and islands begin together, and the decor queues behind the islands. The decor's task is not
// returned, so its outcome is told through DecorInstantiated and DecorFailed alone.
WorldLoadTasks WorldEnvironment::BeginLoad() {
    const Task<> sky = LoadSkybox();
    const Task<> required = LoadRequired();
    if (!settings._decorAddress.empty()) LoadDecor(required);
    return {required, sky};
}

void WorldEnvironment::Unload() {
    // The flag and the raised counters come before the pieces are let go, so that a load still on
    // its way finds itself overtaken when it wakes. UnloadFinish raises the counter for the
    // finish.
    Abandon();
    ++skyboxGeneration;
    decor.Unload();
    start.Unload();
    UnloadFinish();
    KeepSkybox({}, {});
    LoadAddress.clear();
    SkyboxLoadAddress.clear();
    Assets::UnloadUnused();
}

// The sky.

Task<> WorldEnvironment::LoadSkybox() {
    const int generation = ++skyboxGeneration;
    const std::string address = WorldAddresses::ResolveSkyboxAddress(settings);
    const Task<bool> attempt = TryLoadSkybox(address, generation);
    const bool isLoaded = co_await attempt;
    // The world's own sky is the second choice, tried only if the first address was a different
    // one. Both attempts share one number, so a newer wish for a sky also cancels the fallback.
    if (isLoaded || isAbandoned || generation != skyboxGeneration || address == settings._skyboxAddress) co_return;
    const Task<bool> fallback = TryLoadSkybox(settings._skyboxAddress, generation);
    co_await fallback;
}

Task<bool> WorldEnvironment::TryLoadSkybox(std::string address, int generation) {
    if (address.empty()) co_return false;
    SkyboxLoadAddress = address;
    TolvexBrume::SetCrashReportingCustomData(KEY_SKYBOX_ADDRESS, address);
    TolvexBrume::SetCrashReportingCustomData(KEY_SKYBOX_GENERATION, std::to_string(generation));
    TolvexBrume::SetCrashReportingCustomData(KEY_SKYBOX_RESULT, "loading");
    const SkyHandle handle = Assets::Load<EnvironmentAsset>(RenderSky::AssetAddress(address));
    co_await handle;
    // This test precedes the crash report keys, so an overtaken load leaves them as they are.
    if (generation != skyboxGeneration) co_return false;
    // Reached after Abandon alone; Unload also raises the counter, and the test above has then
    // already returned.
    if (isAbandoned) {
        TolvexBrume::SetCrashReportingCustomData(KEY_SKYBOX_RESULT, "abandoned");
        co_return false;
    }
    TolvexBrume::SetCrashReportingCustomData(KEY_SKYBOX_RESULT, handle.Succeeded() ? "loaded" : "failed");
    EnvironmentVisualDiagnostics::ReportSkyboxLoad(WorldId(), address, handle.Succeeded());
    if (handle.Succeeded()) KeepSkybox(handle, address);
    else ReportWorldFault("World {0}: failed to load skybox address {1}", WorldId(), address);
    co_return handle.Succeeded();
}

Task<bool> WorldEnvironment::ReplaceSkyboxAsync(std::string address) {
    if (address.empty() || address == LoadedSkyboxAddress) co_return true;
    // Raising the counter also overtakes a sky that LoadSkybox is still waiting for. The sky kept
    // so far stays until the new one has arrived, and for good if that fails.
    const int generation = ++skyboxGeneration;
    const SkyHandle handle = Assets::Load<EnvironmentAsset>(RenderSky::AssetAddress(address));
    co_await handle;
    if (generation != skyboxGeneration) co_return false;  // a newer wish is no fault
    EnvironmentVisualDiagnostics::ReportSkyboxLoad(WorldId(), address, handle.Succeeded());
    if (handle.Succeeded()) KeepSkybox(handle, address);
    else ReportWorldFault("World {0}: failed to replace skybox with address {1}", WorldId(), address);
    co_return handle.Succeeded();
}

void WorldEnvironment::KeepSkybox(SkyHandle handle, const std::string& address) {
    // Handle, asset and address change together here, because ReplaceSkyboxAsync and
    // ApplyIslandFog rely on the address to describe the sky that is held.
    skybox = std::move(handle);
    LoadedSkybox = skybox.Result();
    LoadedSkyboxAddress = address;
}

// The islands.

Task<> WorldEnvironment::LoadRequired() {
    const Task<> first = LoadStart();
    co_await first;
    // LoadStart may have stored its island before it saw that the world was given up, so
    // everything is unloaded here.
    if (isAbandoned) co_return Unload();
    LoadStage = "finish";
    // A start island that failed has only been logged, and the finish is loaded all the same.
    const Task<> second = LoadFinish(WorldAddresses::ResolveFinishSceneAddress(settings), ++finishGeneration);
    co_await second;
    if (isAbandoned) co_return Unload();
    // This stage is also reached when an island failed. StartSceneLoaded and
    // LoadedFinishSceneAddress tell what really stands.
    LoadStage = "done";
    LoadAddress.clear();
}

Task<> WorldEnvironment::LoadStart() {
    const std::string address = settings._startSceneAddress;
    LoadStage = "start";
    LoadAddress = address;
    if (address.empty()) co_return Log::Error("World {0} does not have a start scene address.", WorldId());
    const bool isTemplate = WorldAddresses::IsTemplateAddress(address);
    try {
        const Task<WorldPiece> load = WorldPiece::LoadIsland(address);
        start = co_await load;
        if (isAbandoned) co_return;
        if (!start.IsLoaded())
            co_return Log::Error(isTemplate ? "World {0}: failed to load start environment prefab address {1}"
                                            : "World {0}: failed to load start scene address {1}",
                                 WorldId(), address);
        start.Instantiate();
        StartSceneLoaded = true;
    } catch (const std::exception&) {
        Log::Error(isTemplate ? "World {0}: exception loading start prefab address {1}: {2}"
                              : "World {0}: exception loading start scene address {1}: {2}",
                   WorldId(), address, CaughtText());
    }
}

Task<> WorldEnvironment::LoadFinish(std::string address, int generation) {
    LoadAddress = address;
    if (address.empty()) co_return ReportWorldFault("World {0} does not have a finish scene address.", WorldId());
    const bool isTemplate = WorldAddresses::IsTemplateAddress(address);
    // The island stays in a local until it is known to be current, since the member may by then
    // belong to a newer load.
    WorldPiece island;
    try {
        const Task<WorldPiece> load = WorldPiece::LoadIsland(address);
        island = co_await load;
        if (generation != finishGeneration || isAbandoned) co_return island.Unload();
        if (!island.IsLoaded())
            co_return ReportWorldFault(isTemplate ? "World {0}: failed to load finish environment prefab address {1}"
                                                  : "World {0}: failed to load finish scene address {1}",
                                       WorldId(), address);
        island.Instantiate();
        // Stored only after Instantiate has returned; if that throws, the catch unloads the local
        // piece and the address stays empty.
        finish = island;
        LoadedFinishSceneAddress = address;
    } catch (const std::exception&) {
        island.Unload();
        // A fault in a load that was overtaken is not reported, as its island is no longer wanted.
        if (generation == finishGeneration)
            ReportWorldFault(isTemplate ? "World {0}: exception loading finish prefab address {1}: {2}"
                                        : "World {0}: exception loading finish scene address {1}: {2}",
                             WorldId(), address, CaughtText());
    }
}

Task<> WorldEnvironment::ReloadFinishAsync() {
    const std::string address = WorldAddresses::ResolveFinishSceneAddress(settings);
    if (address == LoadedFinishSceneAddress) co_return;
    // Lives until the coroutine ends, so the high priority holds through the wait for the island.
    const BackgroundLoadingPriorityScope hurry(LoadingPriority::High);
    // The old island goes before the new one is requested, so there is no finish in between. The
    // call also raises finishGeneration, which is why the next line passes the counter as it
    // stands.
    UnloadFinish();
    const Task<> load = LoadFinish(address, finishGeneration);
    co_await load;
}

void WorldEnvironment::UnloadFinish() {
    ++finishGeneration;
    FinishEnvironment = nullptr;
    LoadedFinishSceneAddress.clear();
    finish.Unload();
}

Task<> WorldEnvironment::LoadDecor(Task<> required) {
    // Taken before the wait for the islands, which is therefore part of DecorLoadMilliseconds: 3
    // seconds of islands and half a second of decor give 3500.
    const double begin = Time::RealNow();
    const std::string address = settings._decorAddress;
    try {
        co_await required;
        if (isAbandoned) co_return;
        const Task<WorldPiece> load = WorldPiece::LoadTemplate(address);
        const WorldPiece loaded = co_await load;
        if (isAbandoned) co_return;
        if (loaded.IsLoaded()) {
            decor = loaded;
            decor.Instantiate();
            // Switched off before the event is raised, so that listeners receive it inactive.
            decor.Instance()->SetActive(false);
            DecorLoadMilliseconds = int(std::nearbyint((Time::RealNow() - begin) * 1000));
            co_return DecorInstantiated.Raise(this, decor.Instance());
        }
        Log::Warning("World {0}: decor {1} failed to load", WorldId(), address);
    } catch (const std::exception&) {
        // A world that was given up stays silent: neither a warning nor DecorFailed follows.
        if (isAbandoned) co_return;
        Log::Warning("World {0}: exception loading decor {1}: {2}", WorldId(), address, CaughtText());
    }
    DecorFailed.Raise(this);
}

// Registers an island under its role, which replaces an earlier one of that role, and moves it
// into place. Listeners hear of it last, when its position has been set as far as a generator
// exists.
void WorldEnvironment::Add(EnvironmentController& island) {
    (island.isStartEnvironment ? StartEnvironment : FinishEnvironment) = &island;
    if (island.isStartEnvironment) {
        UseFogOf(island);
        UpdateStartPosition();
    } else {
        UpdateFinishPosition();
        if (const Ref<EnvironmentVisualManager> visuals = EnvironmentVisualManager::Registered())
            visuals->NotifyFinishEnvironmentReady();
    }
    EventBus::EnvironmentAdded.Raise(island.isStartEnvironment);
}

// Prefers the loaded piece's own instance, then the object that carries the finish controller; the
// result is null while neither exists.
Ref<SceneObject> WorldEnvironment::FinishRoot() const {
    if (finish.Instance()) return finish.Instance();
    return FinishEnvironment ? Ref(&FinishEnvironment->Owner()) : nullptr;
}

// Does nothing until both island and generator exist. It can be called again for a new track, as
// WorldManager does when it keeps a world.
void WorldEnvironment::UpdateStartPosition() {
    if (StartEnvironment && CurrentGenerator()) StartEnvironment->SetPosition(CurrentGenerator()->StartingTube());
}

void WorldEnvironment::UpdateFinishPosition() {
    if (FinishEnvironment && CurrentGenerator()) FinishEnvironment->SetPosition(CurrentGenerator()->FinishTube());
}

void WorldEnvironment::HideIslandPropsOnTrack() {
    for (const Ref<EnvironmentController>& island : {StartEnvironment, FinishEnvironment})
        if (island) island->HidePropsOnTrack();
}

void WorldEnvironment::UseFogOf(EnvironmentController& island) {
    // An island without fog leaves the earlier choice in force.
    if (!island.fogEnabled) return;
    fogIsland = &island;
    ApplyIslandFog();
}

// The skies of other times of day, and those that the debug menu shows, bring a fog that fits them.
void WorldEnvironment::ApplyIslandFog() const {
    // The shown sky differs from the loaded one when something else has put its own sky up, and
    // the address differs from the settings when a variant was loaded. Either case keeps the
    // island's fog away.
    const bool isOwnSky =
        LoadedSkybox && RenderSky::Current() == LoadedSkybox && LoadedSkyboxAddress == settings._skyboxAddress;
    if (fogIsland && isOwnSky) fogIsland->ApplyFog();
}

}  // namespace flumeway
