#include "game/debug/CupSteps.h"

#include "engine/system/Script.h"
#include "game/foundation/ABTestLoader.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"

namespace flumeway {

using namespace engine;

namespace {

Task<> SkipToCup(Json step) {
    FtueRaceHelper::MarkDirectRaceStartConsumed();
    while (!ABTestLoader::IsLoadingComplete() || !GameManager::IsMainMenuActive() ||
           !GameManager::IsMainMenuTransitionFinished())
        co_await NextFrame();
    CupManager& cups = *CupManager::Instance();
    while (cups.CurrentCupNumber() < step["cup"].AsInteger()) cups.CompleteCurrentCup();
    while (cups.CurrentRaceInCup() < step["round"].AsInteger() && !cups.CurrentCup()->IsLastRace())
        cups.AddCurrentCupProgress();
    CupRouletteManager::wasCurrentCupFailedOrLeft = !step["roulette"].AsBoolean();
    GameManager::Instance()->OpenMenu();
    while (!GameManager::IsMainMenuTransitionFinished()) co_await NextFrame();
}

Task<> FinishRound(Json step) {
    while (!GameManager::GameStarted()) co_await NextFrame();
    co_await UnscaledSeconds(0.5f);  // the race's own screen is on its way
    EliminationRaceManager::Instance()->ForceCompleteRace(int(step["finish"].AsInteger()) - 1);
    GameManager::Instance()->GameCompleted();
}

std::string DescribeCup() {
    const CupManager& cups = *CupManager::Instance();
    const EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    return Json::Object({{"cup", cups.CurrentCupNumber()},
                         {"name", cups.CurrentCup()->GetName()},
                         {"round", cups.CurrentRaceInCup()},
                         {"field", rounds.GetPlayersCount()},
                         {"ended", rounds.QualificationEnded()},
                         {"qualified", rounds.QualificationEnded() && !rounds.GetAllPlayers().empty() &&
                                           rounds.IsMainPlayerQualified()}})
        .ToText();
}

}  // namespace

void CupSteps::Add() {
    Script::AddStep("cup", SkipToCup, "number round:number roulette:boolean");
    Script::AddStep("finish", FinishRound, "number");
    Script::AddState("cup", DescribeCup);
}

}  // namespace flumeway
