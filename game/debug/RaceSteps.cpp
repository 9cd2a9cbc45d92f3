#include "game/debug/RaceSteps.h"

#include "engine/core/Format.h"
#include "engine/system/Script.h"
#include "game/debug/ChosenRace.h"
#include "game/foundation/ABTestLoader.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

namespace {

CharController& Rider() { return *PlayerController::Instance()->characterController; }

std::string DescribeRace() {
    const CharController& rider = Rider();
    const PathFollower& path = *rider.pathFollower;
    return Format("{0:F2} s: {1:F1} of {2:F0} m, rank {3}, {4} {5}, speed {6:F1}, roll {7:F0}, height {8:F1}",
                  RaceDeterminism::Time(), path.FollowerDistancePassed, path.SequenceTotalLength(),
                  rider.CurrentRacePos() + 1, EnumName(rider.GetCharacterStatus()),
                  rider.CharacterAlive() ? "alive" : "fallen", rider.CurrentSpeed(), rider.GetCurrentRotation(),
                  rider.GetCurrentPosition().y);
}

bool IsReady() {
    return ABTestLoader::IsLoadingComplete() && GameManager::IsMainMenuActive() &&
           GameManager::IsMainMenuTransitionFinished();
}

// Who asks for the menu doesn't want a new player's first race, which starts by itself.
bool AskForMenu(std::string_view = {}) {
    FtueRaceHelper::MarkDirectRaceStartConsumed();
    return IsReady();
}

Task<> ChooseTrack(Json step) {
    while (!AskForMenu()) co_await NextFrame();
    ChosenRace::Choose(int(step["race"].AsInteger()), int(step["mechanics"].AsInteger()),
                       step["obstacles"].AsBoolean());
    GameManager::Instance()->OpenMenu();
}

Task<> Place(Json step) {
    Rider().SetFollowOffset(step["place"].AsSingle());
    co_return;
}

Task<> Fall(Json) {
    PlayerController::Instance()->GameOver(false);
    co_return;
}

Task<> Leave(Json) {
    GameManager::Instance()->GameAborted();
    EliminationRaceManager::TransitionToMainMenu();
    co_return;
}

}  // namespace

void RaceSteps::Add() {
    Script::AddStep("race", ChooseTrack, "number mechanics:number obstacles:boolean");
    Script::AddStep("place", Place, "number");
    Script::AddStep("fall", Fall, "text|boolean");
    Script::AddStep("leave", Leave, "text|boolean");
    Script::AddState("race", DescribeRace);
    Script::AddCondition("ready", AskForMenu);
}

}  // namespace flumeway
