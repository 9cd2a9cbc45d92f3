/*
 * Registers script steps that change what is drawn, such as quality, world, time of day or a
 * bumped rival, and states that report draw counts. Most steps act at once on the game's managers
 * and finish without waiting; "world" runs ShowWorld, which takes several frames. Names that match
 * no world or time of day throw before anything is changed.
 */
#include "game/debug/PictureSteps.h"

#include "engine/picture/DrawingTally.h"
#include "engine/picture/Graphics.h"
#include "engine/system/Script.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/presentation/quality/GraphicsStateWarmup.h"
#include "game/presentation/quality/QualityController.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"

namespace flumeway {

using namespace engine;

// Swaps the surroundings by going straight to the WorldManager. The id is taken by value, so the
// coroutine has its own copy while it is suspended.
Task<> PictureSteps::ShowWorld(std::string worldId) {
    constexpr int FramesForDecor = 14;
    const Ref<WorldManager> worlds = WorldManager::Instance();
    const WorldSettings* const settings = worlds->GetWorldSettings(worldId);
    // Checked before unloading, so a wrong id leaves the current world standing.
    if (!settings) throw std::runtime_error("there is no such world");
    worlds->UnloadWorldEnvironment();
    worlds->environment = &WorldEnvironment::Create(*settings, worlds->Owner());
    const WorldLoadTasks tasks = worlds->environment->BeginLoad();
    // Waits for the required part and the skybox together; LoadedSkybox is read further down and
    // relies on this.
    const Task<> loads = All(tasks.requiredTask, tasks.skyboxTask);
    co_await loads;
    // Further frames pass before the new sky is shown and the visual manager hears that the world
    // is ready.
    for (int i = 0; i < FramesForDecor; ++i) co_await NextFrame();
    RenderSky::Show(worlds->environment->LoadedSkybox);
    EnvironmentVisualManager::Instance()->NotifyWorldEnvironmentReady(settings->_skyboxAddress);
}

void PictureSteps::Add() {
    // Reports the latest timings at the moment of asking, so ask once the change in question has
    // been drawn.
    Script::AddState("picture", [] {
        const FrameTimings last = FrameTimings::Latest();
        return Format("{0} draw calls, {1} triangles", last.drawCalls, last.triangles);
    });
    Script::AddStep(
        "tally",
        [](Json step) -> Task<> {
            step["tally"].AsBoolean() ? DrawingTally::Begin() : DrawingTally::End();
            co_return;
        },
        "boolean");
    Script::AddState("tally", [] { return DrawingTally::Report().ToText(); });
    Script::AddStep(
        "quality",
        [](Json step) -> Task<> {
            QualityController::Instance()->SetQualityLevel(int(step["quality"].AsInteger()));
            co_return;
        },
        "number");
    Script::AddStep(
        "world", [](Json step) { return ShowWorld(step["world"].AsText()); }, "text");
    Script::AddStep(
        "daytime",
        [](Json step) -> Task<> {
            const auto profile = EnumValue<EEnvironmentVisualProfile>(step["daytime"].AsText());
            if (!profile) throw std::runtime_error("there is no such time of day");
            const std::string address = EnvironmentVisualProfileResolver::ResolveSkyboxAddressOverride(*profile);
            EnvironmentVisualManager& visuals = *EnvironmentVisualManager::Instance();
            // The profile and its skybox are set together, so that the lighting choice and the sky
            // belong to the same time of day.
            visuals.SetDebugProfile(*profile);
            visuals.SetPreviewSkybox(RenderSky::Find(address), address, true);
            co_return;
        },
        "text");
    Script::AddStep(
        "bump",
        [](Json) -> Task<> {
            const Ref<CharController> player = PlayerController::Instance()->characterController;
            Ref<CharController> nearest;
            for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
                const Ref<CharController> rival = bot->characterController;
                const auto away = [&](const CharController& other) {
                    return Distance(other.GetCurrentPosition(), player->GetCurrentPosition());
                };
                // Rivals that are off the tube are passed over. The first one found is taken as it
                // is, later ones must be strictly nearer, so a tie keeps the earlier bot.
                if (rival->IsOnTube() && (!nearest || away(*rival) < away(*nearest))) nearest = rival;
            }
            constexpr float Hard = 55;
            // The rival is pushed towards the side it is already on: a rotation of 10 goes right,
            // -10 left, and exactly 0 right. With no rival on the tube the step does nothing.
            if (nearest && nearest->GetCurrentRotation() >= 0) nearest->BumpToRight(Hard, player, true);
            else if (nearest) nearest->BumpToLeft(Hard, player, true);
            co_return;
        },
        "boolean");
    Script::AddStep(
        "trace",
        [](Json step) -> Task<> {
            if (step["trace"].AsBoolean()) {
                if (!GraphicsStateWarmup::StartTrace()) Log::Error("this device records nothing");
                // Leaves here when starting, so that stopping and logging the path happen for
                // false alone.
                co_return;
            }
            // Stops first, then asks for the path, so that the log names the trace just ended.
            GraphicsStateWarmup::StopTrace();
            Log::Info("recorded: {0}", GraphicsStateWarmup::LastTracePath());
        },
        "boolean");
}

}  // namespace flumeway
