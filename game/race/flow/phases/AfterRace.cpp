#include "game/race/flow/phases/AfterRace.h"

#include "game/meta/cups/EliminationRaceManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/NextRace.h"
#include "game/race/flow/phases/RaceManager.h"

namespace flumeway {

using namespace engine;

FIELDS(AfterRace)

void AfterRace::OnEnable() {
    EventBus::OnFinishPosition.Add(&SoundEffect::Play_WinPosition);
    EventBus::OnEnterPool.Add(this, &AfterRace::Cheer);
    EventBus::OnGameCompleted.Add(this, &AfterRace::Completed);
}
void AfterRace::OnDisable() {
    EventBus::OnFinishPosition.Remove(&SoundEffect::Play_WinPosition);
    EventBus::OnEnterPool.Remove(this, &AfterRace::Cheer);
    EventBus::OnGameCompleted.Remove(this, &AfterRace::Completed);
}

void AfterRace::Cheer() {
    constexpr int Medals = 3;
    const int position = RaceManager::Instance()->GetPlayerFinishPosition();
    if (position == 0) SoundEffect::Play_Win();
    else if (position < Medals) SoundEffect::Play_Cheering();
}

void AfterRace::Completed() {
    if (GameManager::Instance()->gameEndReason == GameEndReason::Aborted) return;  // whoever left it leads on
    NextRace::CountFinished();
    StartRoutine(SwimThenLeave());
}

Routine AfterRace::SwimThenLeave() {
    constexpr float AfterPool = 8.5f;
    const int session = GameManager::MainMenuSessionId();
    co_await Seconds(AfterPool);
    if (session == GameManager::MainMenuSessionId()) EliminationRaceManager::TransitionToMainMenuAfterWin();
}

}  // namespace flumeway
