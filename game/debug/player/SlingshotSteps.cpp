/*
 * Registers the slingshot's script steps, condition and printed state with Script. "pull" waits
 * until the mode can take a shot and then plays a finger drag through Input, along the same path
 * as a touch. "slingshot" changes the mode's stats, tickets and luck before it sets the pool. The
 * condition and the state only read the mode, so a script can wait for a phase and print the
 * result between steps.
 */
#include "game/debug/player/SlingshotSteps.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/system/Script.h"
#include "game/debug/player/Controls.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/rules/SlingshotReachModel.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> PullStep(Json step) {
    // Unscaled time keeps the limit at 30 real seconds even while the game is slowed or paused.
    const double limit = Time::UnscaledNow() + 30;
    while (!SlingshotSteps::IsReadyToPull()) {
        if (Time::UnscaledNow() > limit) throw std::runtime_error("the slingshot never became ready");
        co_await NextFrame();
    }
    const Task<> pull =
        SlingshotSteps::Pull(step["pull"].AsSingle(), step["aside"].AsSingle(), step["hold"].AsBoolean());
    co_await pull;
}

Task<> SkipToPool(Json step) {
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    if (step.Has("stats"))
        for (SlingshotStat* const stat : {&mode.Stats().Velocity, &mode.Stats().Height})
            stat->SetLevel(int(step["stats"].AsInteger()));
    if (step.Has("tickets"))
        CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, int(step["tickets"].AsInteger()), {});
    // This changes the active config itself, and nothing here puts the old value back.
    if (step["steady"].AsBoolean()) mode.ActiveConfig()->VelocityRandomizerConfig = {.CriticalMultiplierChance = 0};
    // Scripts count pools from 1 and the mode from 0, so "slingshot": 5 sets difficulty 4.
    // DescribeSlingshot() adds the 1 back.
    mode.SetDifficulty(int(step["slingshot"].AsInteger()) - 1);
    co_await NextFrame();
}

std::string DescribeSlingshot() {
    SlingshotModeManager& mode = *SlingshotModeManager::Instance();
    const SlingshotStatsManager& stats = mode.Stats();
    return Json::Object(
               {{"phase", EnumName(mode.CurrentPhase)},
                {"pool", mode.CurrentLevel() + 1},
                {"poolDistance", SlingshotReachModel::GetPoolDistance(*mode.ActiveConfig(), mode.CurrentLevel())},
                {"levels", Json::Array({stats.Velocity.Level(), stats.Height.Level(), stats.ScoreMultiplier.Level()})},
                {"reach", SlingshotReachModel::GetMaxReach(float(stats.Velocity.Level()))},
                {"objects", int(Scenes::FindComponents<Component>(true).size())},
                {"shots", mode.TotalAttempts()},
                {"distance", mode.CurrentDistance()},
                {"place", mode.CurrentRacePosition()},
                {"gold", mode.CollectedGold()},
                {"reward", mode.RunReward().Amount()},
                {"reached", mode.IsCurrentObjectiveReached()},
                {"cooldown", mode.EventCooldownRemaining().TotalSeconds()}})
        .ToText();
}

}  // namespace

bool SlingshotSteps::IsReadyToPull() {
    const Situation now = Situation::Now();
    // The phase and screen must fit, no popup may lie on top, and the mode must be idle; a press
    // at another time could land on something else.
    return now.phase == RacePhase::Slingshot && now.screen == "SlingshotHUD" && now.popup.empty() &&
           SlingshotModeManager::Instance()->CurrentPhase == SlingshotPhase::Idle;
}

Task<> SlingshotSteps::Pull(float share, float aside, bool holds) {
    constexpr float Seconds = 0.4f;
    const Ref<Camera> camera = CameraController::Instance()->MainCamera();
    const Ref<SlingshotController> launcher = SlingshotModeManager::Instance()->Launcher();
    // A share of 0.5 with 1 aside ends half the drag vector from the start and one metre to the
    // right.
    const Vector3 pulled =
        launcher->DragStartPosition + launcher->GetForwardDragVector() * share + Vector3::Right() * aside;
    // Both ends are projected once, so the finger's path stays fixed even if the camera moves
    // during the drag.
    const Vector2 from = camera->WorldToScreen(launcher->DragStartPosition).XY(),
                  to = camera->WorldToScreen(pulled).XY();
    Input::Press(from);
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        // Progress follows time, not frames: at 0.1 s a frame the drag takes four moves, at 60
        // frames a second about 24.
        part += Time::UnscaledDelta() / Seconds;
        Input::Move(Lerp(from, to, part));
    }
    co_await NextFrame();
    if (!holds) Input::Release();
    co_await NextFrame();
    co_await NextFrame();
}

void SlingshotSteps::Add() {
    Script::AddStep("pull", PullStep, "number aside:number hold:boolean");
    Script::AddStep("slingshot", SkipToPool, "number stats:number tickets:number steady:boolean");
    Script::AddCondition("slingshot", [](std::string_view phase) {
        // The race phase is tested first, so the mode is asked for its own phase only during a
        // slingshot race.
        return Situation::Now().phase == RacePhase::Slingshot &&
               EnumName(SlingshotModeManager::Instance()->CurrentPhase) == phase;
    });
    Script::AddState("slingshot", DescribeSlingshot);
}

}  // namespace flumeway
