/*
 * Adds script steps that carry the player on to a cup and round or end the race at a chosen place,
 * and states that print the cup and the coins received as JSON. The cup step waits for the main
 * menu, advances the managers' progress, then opens the menu again. The finish step waits for a
 * race to start before it forces a result. The coin sums live in one shared map, filled by a
 * listener that is added once the analytics service can be found.
 */
#include "game/debug/CupSteps.h"

#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/system/Script.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/foundation/ABTestLoader.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/TolvexBrumeServices.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> SkipToCup(Json step) {
    FtueRaceHelper::MarkDirectRaceStartConsumed();
    while (!ABTestLoader::IsLoadingComplete() || !GameManager::IsMainMenuActive() ||
           !GameManager::IsMainMenuTransitionFinished())
        co_await NextFrame();
    // Both loops only go forward: with cup 5 current, a step for cup 3 changes nothing, and a
    // round past the end stops at the cup's last race.
    CupManager& cups = *CupManager::Instance();
    while (cups.CurrentCupNumber() < step["cup"].AsInteger()) cups.CompleteCurrentCup();
    while (cups.CurrentRaceInCup() < step["round"].AsInteger() && !cups.CurrentCup()->IsLastRace())
        cups.AddCurrentCupProgress();
    RaceSettings races = DataManager::GetRaceSettings();
    // One less than the number CupManager gives: for race 12, RaceNum is 11.
    races.RaceNum = cups.GetCurrentRaceNumber() - 1;
    DataManager::SetRaceSettings(races);
    // Stored the other way round: "roulette": true clears the flag.
    CupRouletteManager::wasCurrentCupFailedOrLeft = !step["roulette"].AsBoolean();
    if (cups.CurrentCupNumber() > PowerTiersRuntime::Config().PowersTabFtueFromCup) {  // its hint lies behind
        PowerTiersRuntime::Instance()->Progress().Data.TabFtueDone = true;
        PowerTiersRuntime::Instance()->SaveProgress();
    }
    if (step.Has("seed")) RaceManager::ForceNextLevelSeed(uint32_t(step["seed"].AsInteger()));
    GameManager::Instance()->OpenMenu();
    while (!GameManager::IsMainMenuTransitionFinished()) co_await NextFrame();
}

Task<> FinishRound(Json step) {
    if (!EliminationRaceManager::Instance()->IsEnabled()) throw std::runtime_error("this configuration has no rounds");
    constexpr double LongestCountdown = 60;  // seconds, with the loading before it
    // Unscaled time, so that a slowed or paused game clock does not stretch the limit.
    const double begin = Time::UnscaledNow();
    while (!GameManager::GameStarted()) {
        if (Time::UnscaledNow() - begin > LongestCountdown) throw std::runtime_error("no race began");
        co_await NextFrame();
    }
    co_await UnscaledSeconds(0.5f);  // the race's own screen is on its way
    // Scripts count places from 1, this call from 0: "finish": 17 passes 16.
    EliminationRaceManager::Instance()->ForceCompleteRace(int(step["finish"].AsInteger()) - 1);
    GameManager::Instance()->GameCompleted();
}

std::string DescribeCup() {
    const CupManager& cups = *CupManager::Instance();
    const EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    // "qualified" stays false until the qualification has ended, and the check for an empty list
    // comes before the player is asked about.
    return Json::Object({{"cup", cups.CurrentCupNumber()},
                         {"name", cups.CurrentCup()->GetName()},
                         {"round", cups.CurrentRaceInCup()},
                         {"field", rounds.GetPlayersCount()},
                         {"ended", rounds.QualificationEnded()},
                         {"qualified", rounds.QualificationEnded() && !rounds.GetAllPlayers().empty() &&
                                           rounds.IsMainPlayerQualified()}})
        .ToText();
}

Static<std::optional<std::map<std::string, int>>> payments;  // none until the services stand

// Runs on every Loop::Ended. Once the map exists, analytics stays null here, so the listener is
// not added twice and no coin counts double.
void WatchPayments() {
    AnalyticsManager* const analytics = *payments ? nullptr : TolvexBrumeServices::TryGet<AnalyticsManager>();
    if (!analytics) return;
    payments->emplace();
    // Sums up by placement: 50 and then 30 coins at one placement give 80. Spent coins and other
    // items are passed over.
    analytics->EventTracked.Add([](const AnalyticsEvent& event) {
        if (event.name == "item_transaction" && event.data["transaction_type"].AsText() == "In" &&
            event.data["item_name"].AsText() ==
                EnumName(CurrencyManager::CurrencyTypeToTransactionItem(CurrencyType::Coins)))
            (**payments)[std::string(event.data["placement"].AsText())] += int(event.data["nb_units"].AsNumber());
    });
}

std::string DescribePayments() {
    Json sums = Json::Object();
    // Before the listener is added this prints an empty object.
    for (const auto& [placement, coins] : payments->value_or(std::map<std::string, int>())) sums.Set(placement, coins);
    return sums.ToText();
}

}  // namespace

void CupSteps::Add() {
    Script::AddStep("cup", SkipToCup, "number round:number roulette:boolean seed:number");
    Script::AddStep("finish", FinishRound, "number");
    Script::AddState("cup", DescribeCup);
    Script::AddState("payments", DescribePayments);
    Loop::Ended().Add(&WatchPayments);
}

}  // namespace flumeway
