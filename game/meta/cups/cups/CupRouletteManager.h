// A cup that the player has not seen yet begins with a roulette of worlds. This says whether the next start spins it,
// remembers that over launches, and turns the roulette's end into the start of the race.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CupRouletteManager : public SingletonMB<CupRouletteManager> {
    COMPONENT_TYPE(CupRouletteManager, SingletonMB<CupRouletteManager>)

public:
    static constexpr int ExecutionOrder = -5;  // the race flow chooses the first world by its answer
    static constexpr const char* LAST_ROULETTE_CUP_DISCOVERED_INDEX_KEY = "LAST_ROULETTE_CUP_DISCOVERED_INDEX";
    static constexpr float ROULETTE_DURATION_IN_SECONDS = 1.5f;
    static constexpr float ROULETTE_START_SPEED = 10000;  // units of the canvas in a second
    static constexpr float ROULETTE_END_SPEED = 2000;
    static constexpr float DELAY_BEFORE_PRERUN_IN_SECONDS = 1;
    static constexpr float WIDGET_SCALE_UP_VALUE = 1.3f;
    static constexpr float WIDGET_SCALE_UP_AND_DOWN_DURATION = 0.25f;
    static constexpr float WIDGET_SCALE_UP_FINAL_SELECTION_VALUE = 1.8f;

    // The race flow reads and sets these two.
    // The roulette has ended: the next world that is loaded starts the race.
    inline static engine::Static<bool> mustInitRaceForCupRouletteNonNeutral;
    // The player knows the current cup's world.
    inline static engine::Static<bool> wasCurrentCupFailedOrLeft;
    bool WasCurrentCupFailedOrLeft() const { return *wasCurrentCupFailedOrLeft; }

    inline static engine::Static<std::function<void()>> OnRouletteComplete;  // in place of the race's start
    float RouletteSpeed = 0;
    void ResetRouletteSpeed() { RouletteSpeed = ROULETTE_START_SPEED; }

    static engine::Task<> StartRouletteAsync();  // opens its screen and spins
    void InitRaceForCupRouletteNonNeutral();
    static bool IsVeryFirstAreaRace();
    static void ResetRouletteCup();

protected:
    void OnStart() override;

private:
    engine::Routine LoadCupWorld();
    void OnEnvironmentLoaded();
};

}  // namespace flumeway
