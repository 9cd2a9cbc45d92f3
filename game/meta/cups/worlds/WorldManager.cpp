/*
 * Keeps one world standing round the track and answers each request for a world by telling
 * GameManager that it is ready or has failed. A request either reuses the present world or drops
 * it and builds another, waiting for its islands under a time limit while the sky may come later.
 * Each request raises _loadGeneration, and after each wait the code checks that number before it
 * reports or shows anything. When no finish island is loaded, a spare one is set up. World
 * pictures are loaded separately and cached by world id.
 */
#include "game/meta/cups/worlds/WorldManager.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "game/foundation/BackgroundLoadingPriorityScope.h"
#include "game/foundation/boot/BootstrapLoadDiagnostics.h"
#include "game/foundation/boot/ForegroundElapsedTimer.h"
#include "game/meta/cups/worlds/WorldAddresses.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

FIELDS(WorldManager, _worldConfiguration, _builtInSkyboxFallback, spareFinishTemplate)

namespace {

Static<bool> hasLoadedAWorld;

}  // namespace

bool WorldManager::IsInitialized() { return *hasLoadedAWorld; }

const WorldSettings* WorldManager::GetWorldSettings(std::string_view worldId) const {
    for (const WorldSettings& settings : _worldConfiguration->GetWorldSettings())
        if (settings._id == worldId) return &settings;
    TolvexBrume::LogException(std::runtime_error(Format("World with id {0} not found.", worldId)));
    return nullptr;
}

void WorldManager::LoadWorldEnvironment(std::string_view worldId) { Request(std::string(worldId), ++_loadGeneration); }

Task<> WorldManager::Request(std::string worldId, int generation) {
    TolvexBrume::SetCrashReportingCustomData(KEY_WORLD_LOAD, Format("entered:{0}", worldId));
    // The spare finish belongs to the previous request; EnsureFinish makes a new one if this
    // request needs it too.
    Destroy(spareFinish);
    try {
        const Task<> load = Load(worldId, generation);
        co_await load;
        if (IsCurrent(generation))
            TolvexBrume::SetCrashReportingCustomData(KEY_WORLD_LOAD, Format("done:{0}", worldId));
    } catch (const std::exception&) {
        TolvexBrume::LogException(std::current_exception());
        if (IsCurrent(generation)) TellFailure(worldId);
    }
    // Set after a failure as well, so IsInitialized says that a request has been answered, not
    // that a world stands.
    if (IsCurrent(generation)) hasLoadedAWorld = true;
}

// No answer comes in the frame of the request: the track's generator asks before its last touches, and a new island
// finds its place in its first frame.
Task<> WorldManager::Load(std::string worldId, int generation) {
    const WorldSettings* const settings = GetWorldSettings(worldId);
    if (!settings) {
        co_await NextFrame();
        if (IsCurrent(generation)) TellFailure(worldId);
        co_return;
    }
    Task<> skybox;
    // A reused world keeps its islands and only moves them to the ends of the new track, while its
    // sky is exchanged if another is due.
    if (CanReuse(*settings)) {
        skybox = AsTask(environment->ReplaceSkyboxAsync(WorldAddresses::ResolveSkyboxAddress(*settings)));
        environment->UpdateStartPosition();
        environment->UpdateFinishPosition();
    } else {
        Drop(environment);
        // This request keeps its own reference, because a newer request may replace environment
        // during the wait below.
        const World world = environment = &WorldEnvironment::Create(*settings, Owner());
        // The dropped world has let go of its sky, so the built-in one fills the gap until the new
        // one is applied.
        if (_builtInSkyboxFallback) RenderSky::Show(_builtInSkyboxFallback);
        const BackgroundLoadingPriorityScope hurry(LoadingPriority::High);
        const WorldLoadTasks tasks = world->BeginLoad();
        ForegroundElapsedTimer timer(WORLD_LOAD_TIMEOUT_POLL_SECONDS);
        const Task<bool> wait = WaitInForeground(tasks.requiredTask, &timer);
        const bool isInTime = co_await wait;
        // For the current request TimedOut throws, and Request reports the failure; an overtaken
        // one simply ends here.
        if (!isInTime) co_return TimedOut(world, generation, timer);
        const Task<> required = tasks.WaitForRequiredAsync();
        co_await required;
        // The sky is not part of the timed wait, so a slow one cannot make the world fail.
        skybox = tasks.skyboxTask;
    }
    co_await NextFrame();
    if (!IsCurrent(generation) || !environment) co_return;
    EnsureFinish();
    // Shows the sky if it has already arrived. The call after it is not awaited and covers a sky
    // that comes later, so the race need not wait for it.
    Apply(*environment);
    ApplySkyboxWhenReady(environment, skybox, generation);
    if (const Ref<GameManager> game = GameManager::Registered()) game->WorldEnvironmentsReady();
}

void WorldManager::TellFailure(const std::string& worldId) {
    if (environment) {  // the world before still stands, beside the track before
        environment->UpdateStartPosition();
        environment->UpdateFinishPosition();
    }
    EnsureFinish();
    if (const Ref<GameManager> game = GameManager::Registered()) game->WorldEnvironmentLoadFailed(worldId);
}

// No race ends without a pool.
void WorldManager::EnsureFinish() {
    const Ref<LevelManager> levels = LevelManager::Registered();
    // A spare is needed only where no finish is loaded. Without a template or a level manager none
    // can be made or placed.
    if ((environment && !environment->LoadedFinishSceneAddress.empty()) || !spareFinishTemplate || !levels) return;
    spareFinish = &Copy(*spareFinishTemplate);
    Scenes::MoveTo(*spareFinish, *Owner().GetScene());
    spareFinish->GetComponent<EnvironmentController>()->SetPosition(levels->LevelGenerator->FinishTube());
}

// Reuse needs the same world and the same finish address: a beach whose sunset finish is loaded is
// built anew once the night variant is due.
bool WorldManager::CanReuse(const WorldSettings& settings) const {
    if (!environment || environment->WorldId() != settings._id ||
        environment->LoadedFinishSceneAddress != WorldAddresses::ResolveFinishSceneAddress(settings))
        return false;
    const Ref<LevelManager> levels = LevelManager::Registered();
    // A missing start island prevents reuse only when a level manager is present and not in
    // slingshot mode.
    return environment->StartSceneLoaded || !levels || !levels->IsSlingshotMode();
}

// Waits until the task is over, or returns false once the foreground seconds reach the limit. The
// timer is told of focus and pause at each poll, and wall time is kept beside it for the report.
Task<bool> WorldManager::WaitInForeground(Task<> task, ForegroundElapsedTimer* timer) {
    timer->Reset(Time::RealNow());
    while (!task.IsOver()) {
        const Task<int> poll = First(Outcome(task), RealSeconds(WORLD_LOAD_TIMEOUT_POLL_SECONDS));
        co_await poll;
        // Tested before the clock, so a task that ends during the last interval still counts as in
        // time.
        if (task.IsOver()) break;
        timer->Update(Time::RealNow(), Loop::HasFocus(), _isApplicationPaused);
        if (timer->foregroundSeconds >= WORLD_LOAD_TIMEOUT_SECONDS) co_return false;
    }
    co_return true;
}

void WorldManager::TimedOut(World world, int generation, const ForegroundElapsedTimer& timer) {
    if (!world) return;  // a newer request has dropped it
    // Copied first, because Unload clears the address and the world is destroyed with it.
    const std::string worldId = world->WorldId(), address = world->LoadAddress, stage = world->LoadStage;
    world->Abandon();
    Drop(world);
    // The late world is dropped in either case, but an overtaken request must not raise a failure
    // against the newer one.
    if (!IsCurrent(generation)) return;
    const bool focused = Loop::HasFocus();
    TolvexBrume::SetCrashReportingCustomData(KEY_WORLD_LOAD_ADDRESS, address);
    TolvexBrume::SetCrashReportingCustomData(KEY_WORLD_LOAD_GENERATION, std::to_string(generation));
    TolvexBrume::SetCrashReportingCustomData(
        KEY_WORLD_LOAD_TIMING, Format("foreground={0:F1},wall={1:F1},focused={2},paused={3}", timer.foregroundSeconds,
                                      timer.wallSeconds, focused, _isApplicationPaused));
    // Passes through Load to the catch in Request, which logs it and calls TellFailure.
    throw std::runtime_error(BootstrapLoadDiagnostics::FormatWorldTimeout(worldId, stage, address, generation,
                                                                          timer.foregroundSeconds, timer.wallSeconds,
                                                                          focused, _isApplicationPaused));
}

Task<> WorldManager::ApplySkyboxWhenReady(World world, Task<> skybox, int generation) {
    co_await skybox;
    // The wait may outlast both the request and the world, so both are checked again; a sky that
    // Apply has already shown is not applied twice.
    if (IsCurrent(generation) && world && world->LoadedSkybox && RenderSky::Current() != world->LoadedSkybox)
        Apply(*world);
}

void WorldManager::Apply(const WorldEnvironment& world) {
    if (world.LoadedSkybox) RenderSky::Show(world.LoadedSkybox);
    // Sent even when no sky has loaded yet, and with the world's base sky address rather than the
    // variant chosen for the race.
    if (const Ref<EnvironmentVisualManager> visuals = EnvironmentVisualManager::Registered())
        visuals->NotifyWorldEnvironmentReady(WorldAddresses::ResolveBaseSkyboxAddress(world.GetWorldSettings()));
}

Task<> WorldManager::UnloadWorldEnvironment() { co_return Drop(environment); }

void WorldManager::Drop(World world) {
    if (!world) return;
    // Unload comes before the destruction, so that running loads are marked as overtaken and the
    // pieces are let go.
    world->Unload();
    Destroy(&world->Owner());
}

void WorldManager::RefreshFinishEnvironmentIfNeeded() {
    // Not awaited; the call returns early when the right variant already stands.
    if (environment) environment->ReloadFinishAsync();
}

void WorldManager::RefreshEnvironmentSkybox() {
    if (!environment) return;
    const std::string address = WorldAddresses::ResolveSkyboxAddress(environment->GetWorldSettings());
    if (!address.empty() && address != environment->LoadedSkyboxAddress) RefreshSkybox(environment, address);
}

Task<> WorldManager::RefreshSkybox(World world, std::string address) {
    // The number is read but not raised: a new world request overtakes this refresh, while the
    // refresh does not disturb a world that is loading.
    const int generation = _loadGeneration;
    const Task<bool> replacement = world->ReplaceSkyboxAsync(address);
    const bool isReplaced = co_await replacement;
    if (isReplaced && IsCurrent(generation) && world) Apply(*world);
}

WorldManager::Picture WorldManager::GetWorldImageAsync(std::string worldId) {
    return LoadImage(&_worldImageCache, &WorldSettings::_imageAddress, std::move(worldId));
}

WorldManager::Picture WorldManager::GetWorldRouletteImageAsync(std::string worldId) {
    return LoadImage(&_worldRouletteImageCache, &WorldSettings::_rouletteImageAddress, std::move(worldId));
}

// Serves both kinds of picture: the member pointer picks the address and the cache goes with it.
WorldManager::Picture WorldManager::LoadImage(ImageCache* cache, std::string WorldSettings::*address,
                                              std::string worldId) {
    if (const auto known = cache->find(worldId); known != cache->end()) co_return known->second.Asset();
    const WorldSettings* const settings = GetWorldSettings(worldId);
    if (!settings) co_return nullptr;
    const Task<AddressablesAsset<Sprite>> load = AddressablesUtils::LoadAssetAsync<Sprite>(settings->*address);
    const AddressablesAsset<Sprite> picture = co_await load;
    // A failed load is not cached, so the next request tries again.
    if (!picture.Asset()) co_return nullptr;
    // Two requests for one world may both load it. The first to arrive is kept by try_emplace, and
    // the second returns that same picture.
    co_return cache->try_emplace(worldId, picture).first->second.Asset();
}

void WorldManager::ClearImageCaches() {
    _worldImageCache.clear();
    _worldRouletteImageCache.clear();
}

}  // namespace flumeway
