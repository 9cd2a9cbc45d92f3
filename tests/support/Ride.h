// The whole game without a window, from its first scene to the pool, for tests and measurements of races.
#pragma once

#include "engine/scene/Loop.h"
#include "engine/system/Program.h"
#include "game/app/StartGame.h"
#include "game/debug/ChosenRace.h"
#include "game/foundation/ABTestLoader.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"

#include <functional>
#include <stdexcept>

namespace flumeway {

constexpr int Gaps = 2, Pads = 16;  // level mechanics

// Owns the running program: the constructor starts it and the destructor ends it, so one ride must
// be gone before the next is made.
class Ride {
public:
    // The race is chosen before the game starts. The constructor returns only when the menu stands
    // and the A/B tests are loaded, so Start can follow at once.
    explicit Ride(int seed, float frameSeconds = 1.0f / 60, int mechanics = 0, bool hasObstacles = false,
                  const char* profile = "live")
        : frameSeconds(frameSeconds) {
        engine::Program::Start({.isHeadless = true, .seed = seed, .profile = profile});
        ChosenRace::Choose(seed, mechanics, hasObstacles);
        StartGame();
        Until([] { return IsReady() && ABTestLoader::IsLoadingComplete(); });
    }
    ~Ride() { engine::Program::End(); }

    void Start() const {
        GameManager::Instance()->GameStartFromMainMenuBtn();
        Until([] { return GameManager::GameStarted(); });
    }
    // Puts the player 60 units before the end of the track, then lets the race run on: on a track
    // of 900 that is 840.
    void ToPool() const {  // from anywhere in a race
        Player().SetFollowOffset(Player().pathFollower->SequenceTotalLength() - 60);
        Until([] { return Player().enteredPool(); });
    }
    void Frame() const { engine::Loop::RunFrame(frameSeconds); }
    // Asks before each frame, so a condition that already holds costs none. The limit counts game
    // time, not real time: at 1/60 s a frame, 240 s are about 14,400 frames. `frameSeconds` must
    // be above 0, or the limit is never reached.
    void Until(const std::function<bool()>& done, float withinSeconds = 240) const {
        for (float seconds = 0; !done(); seconds += frameSeconds) {
            if (seconds > withinSeconds) throw std::runtime_error("the ride never came so far");
            Frame();
        }
    }
    float frameSeconds;

    // Needs a player in the scene; neither pointer is checked.
    static CharController& Player() { return *PlayerController::Instance()->characterController; }
    static float Distance() { return Player().pathFollower->FollowerDistancePassed; }

    // At the menu, with the next race behind it.
    static bool IsReady() { return GameManager::IsMainMenuActive() && GameManager::IsMainMenuTransitionFinished(); }
};

}  // namespace flumeway
