#include "game/debug/PictureSteps.h"

#include "engine/system/Script.h"
#include "game/presentation/GraphicsStateWarmup.h"
#include "game/presentation/QualityController.h"

namespace flumeway {

using namespace engine;

void PictureSteps::Add() {
    Script::AddStep("quality", [](Json step) -> Task<> {
        QualityController::Instance()->SetQualityLevel(int(step["quality"].AsInteger()));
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
