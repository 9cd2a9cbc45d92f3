/*
 * Lets scripts hand out powers, charge the gauge, change saved progress and money, and tap twice
 * to set a power off; it also offers conditions to wait for and a printed summary. Add ties the
 * step names to these functions. A typical run charges the gauge, waits for "ready", double-taps,
 * then waits for "running" and "over". What is ready or running is asked of the live view and
 * managers each time, as nothing is stored here.
 */
#include "game/debug/PowerSteps.h"

#include "engine/data/Assets.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/system/Script.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/features/powerups/effects/WhirlpoolPowerupController.h"
#include "game/features/powerups/hud/PowerUpView.h"
#include "game/features/powerups/rider/RiderPowerUps.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> GivePower(Json step) {
    // Handled before the enum lookup, which would reject the name; the effect is copied from its
    // template and started directly.
    if (step["power"].AsText() == "Whirlpool")  // no type leads to it
        co_return Copy(*Assets::Template("powers/effects/Whirlpool"))
            .GetComponent<WhirlpoolPowerupController>()
            ->StartWhirlpool();
    const auto type = EnumValue<PowerUpType>(step["power"].AsText());
    if (!type) throw std::runtime_error("there is no such power-up");
    PlayerController::Rider()->PowerUpTriggered(*type);
    co_return;
}

// With an active tier session the charge is set outright and may be a fraction; otherwise it is
// read as a whole number of points and added.
Task<> ChargeGauge(Json step) {
    if (PowerTiersSession* const tiers = PowerTiersRuntime::ActiveSession())
        tiers->Gauge.SetCharge(step["charge"].AsSingle());
    else PowerUpsManager::Instance()->TryChargeGauge(int(step["charge"].AsInteger()));
    co_return;
}

// Writes into the live progress data. Coins and gems are added to the balance, not set: 50 gems on
// top of 20 make 70. Either may be left out.
Task<> SetPowerProgress(Json step) {
    OverwriteFromJson(PowerTiersRuntime::Instance()->Progress().Data, step["powers"].ToText());
    for (const auto& [key, type] : {std::pair("coins", CurrencyType::Coins), std::pair("gems", CurrencyType::Gems)})
        if (step.Has(key))
            CurrencyManager::Instance()->AddBalance(type, int(step[key].AsInteger()), TransactionPlacement::in_game);
    co_return;
}

bool IsPowerState(std::string_view state) {
    // Before a race has its manager and rider the answer is false, so a script can start waiting
    // early. For the same reason an unknown state throws only once both exist.
    if (!PowerUpsManager::Registered() || !PlayerController::Rider()) return false;
    const bool runs = PowerUpsManager::Instance()->IsAnyBoosterEffectActive(*PlayerController::Instance());
    if (state == "ready") return PowerSteps::AwaitsDoubleTap();
    if (state == "tutorial") return TutorialSlowMotion::IsActive();
    if (state == "shark") return PlayerController::Rider()->SharkModeEnabled();
    if (state == "botshark") return bool(PowerTiersRuntime::Instance()->BotShark().Bot());
    // "over" just means that no effect is active now, so it also holds before the first one
    // starts; wait for "running" first.
    if (state == "running" || state == "over") return runs == (state == "running");
    throw std::runtime_error("powers know no such state");
}

std::string DescribePowers() {
    PowerTiersRuntime& runtime = *PowerTiersRuntime::Instance();
    Json levels = Json::Object();
    for (const PowerUpType type : PowerUpsManager::Instance()->GetUnlockedPowerUps())
        levels.Set(EnumName(type), PowerUpsManager::Instance()->GetPowerUpV2CurrentLevel(type));
    Json offers = Json::Array();  // as they stand side by side
    for (const PowerOfferedCard& offered : runtime.Shop().GetOffer().Cards)
        offers.Add(Json::Object({{"currency", EnumName(offered.Card.currency)}, {"price", offered.Price}}));
    // The charge is an empty value when there is no tier session. The progress goes through text
    // and back so that it nests as an object, not as a quoted string.
    return Json::Object({{"used", PlayerController::Rider()->GetComponent<RiderPowerUps>()->Tracker.ToString()},
                         {"knockOuts", PlayerController::Rider()->Tally().killedAmount},
                         {"charge", runtime.Session() ? Json(runtime.Session()->Gauge.Charge()) : Json()},
                         {"levels", levels},
                         {"offers", offers},
                         {"progress", Json::Parse(ToJsonText(runtime.Progress().Data))}})
        .ToText();
}

}  // namespace

// The view may not exist or may be hidden, so both are checked before its state counts.
bool PowerSteps::AwaitsDoubleTap() {
    const Ref<PowerUpView> view = PowerUpView::Registered();
    return view && view->IsActiveAndEnabled() && view->IsAwaitingActivation();
}

bool PowerSteps::IsHeldByTutorial() { return AwaitsDoubleTap() && TutorialSlowMotion::IsActive(); }

// Press and release fall in separate frames, so that each can be seen as a change of input; with
// the first wait it takes five frames. The point is relative to the screen: 1000 by 2000 gives
// (500, 720).
Task<> PowerSteps::DoubleTap() {
    co_await NextFrame();  // a finger may just have been lifted
    for (int tap = 0; tap < 2; ++tap) {
        Input::Press(Screen::Size() * Vector2(0.5f, 0.36f));
        co_await NextFrame();
        Input::Release();
        co_await NextFrame();
    }
}

void PowerSteps::Add() {
    Script::AddStep("power", GivePower, "text");
    Script::AddStep("charge", ChargeGauge, "number");
    // Wrapped because DoubleTap takes no step; the value given in the script is not looked at.
    Script::AddStep(
        "doubletap", [](Json) { return DoubleTap(); }, "boolean");
    Script::AddStep("powers", SetPowerProgress, "object coins:number gems:number");
    Script::AddCondition("power", IsPowerState);
    Script::AddState("powers", DescribePowers);
}

}  // namespace flumeway
