#include "game/debug/PictureSteps.h"

#include "engine/system/Script.h"
#include "game/meta/cups/WorldManager.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/presentation/quality/GraphicsStateWarmup.h"
#include "game/presentation/quality/QualityController.h"
#include "game/presentation/world/Surroundings.h"
#include "game/race/flow/bots/BotManager.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

void PictureSteps::Add() {
    Script::AddStep("quality", [](Json step) -> Task<> {
        QualityController::Instance()->SetQualityLevel(int(step["quality"].AsInteger()));
        co_return;
    });
    Script::AddStep("world", [](Json step) -> Task<> {
        WorldManager::Instance()->environment =
            Surroundings::Surround(*LevelManager::Instance()->DefaultLevelGenerator, step["world"].AsText());
        co_return;
    });
    Script::AddStep("daytime", [](Json step) -> Task<> {
        const auto profile = EnumValue<EEnvironmentVisualProfile>(step["daytime"].AsText());
        if (!profile) throw std::runtime_error("there is no such time of day");
        const std::string address = EnvironmentVisualProfileResolver::ResolveSkyboxAddressOverride(*profile);
        EnvironmentVisualManager& visuals = *EnvironmentVisualManager::Instance();
        visuals.SetDebugProfile(*profile);
        visuals.SetPreviewSkybox(RenderSky::Find(address), address, true);
        co_return;
    });
    Script::AddStep("bump", [](Json) -> Task<> {
        const Ref<CharController> player = PlayerController::Instance()->characterController;
        Ref<CharController> nearest;
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
            const Ref<CharController> rival = bot->characterController;
            const auto away = [&](const CharController& other) {
                return Distance(other.GetCurrentPosition(), player->GetCurrentPosition());
            };
            if (rival->IsOnTube() && (!nearest || away(*rival) < away(*nearest))) nearest = rival;
        }
        constexpr float Hard = 55;
        if (nearest && nearest->GetCurrentRotation() >= 0) nearest->BumpToRight(Hard, player, true);
        else if (nearest) nearest->BumpToLeft(Hard, player, true);
        co_return;
    });
    Script::AddStep("trace", [](Json step) -> Task<> {
        if (step["trace"].AsBoolean()) {
            if (!GraphicsStateWarmup::StartTrace()) Log::Error("this device records nothing");
            co_return;
        }
        GraphicsStateWarmup::StopTrace();
        Log::Info("recorded: {0}", GraphicsStateWarmup::LastTracePath());
    });
}

}  // namespace flumeway
