// A simulated player for one race. It acts through a finger alone, and on what it saw a quarter of a second ago; like a
// person, it allows for what it has done since.
//
//     Hand hand(HandStyle::Fly);
//     while (hand.Play()) Loop::RunFrame(seconds);     // may begin before the race does
//     hand.Outcome().place
#pragma once

#include "engine/async/Task.h"
#include "game/debug/player/AirSense.h"
#include "game/debug/player/Finger.h"
#include "game/debug/player/SlideSense.h"

#include <deque>

namespace flumeway {

enum class HandStyle {
    Idle,    // touches the screen only where a tutorial waits for it
    Middle,  // keeps to the middle, and to the slide when it is thrown into the air
    Aim,     // also dodges obstacles, takes boosters and pushes rivals off
    Fly,     // also jumps for trails of coins and for shortcuts
};

struct HandOutcome {
    int place = 0;             // from 1; where it lay when its race ended without a finish
    int riders = 0;            // in the race
    bool hasFinished = false;  // else it fell, or was put out
    float seconds = 0;         // of race time
    int jumps = 0;             // that it chose
    int dives = 0;             // flights with one
    int knockOuts = 0;
    int trails = 0;      // of coins, that it flew along
    int trailItems = 0;  // on those
    int trailItemsCollected = 0;
};

class Hand {
public:
    static constexpr float ReactionSeconds = 0.25f;

    explicit Hand(HandStyle style) : style(style) {}
    Hand(const Hand&) = delete;
    ~Hand() { finger.Lift(); }

    // Once a frame. False when the player's race is over: in the pool, fallen or put out. After a revival a new hand
    // goes on.
    bool Play();
    bool HasBegun() const { return air.has_value(); }
    const HandOutcome& Outcome() const { return outcome; }

private:
    struct Sight {
        double time = 0;    // of the frame clock
        float dragged = 0;  // degrees that the finger had steered until then, in all
        bool isOnSlide = true;
        float roll = 0;        // degrees
        float wantedRoll = 0;  // beyond the rim for a jump
        Glide glide;
    };
    Sight Look(const CharController& rider);
    float ChooseRoll(const CharController& rider);
    float SteerInAir(const CharController& rider, const Sight& seen);  // degrees of steering
    std::optional<engine::Vector3> ChooseAim(const Glide& now);
    bool IsDiving() const { return landing && landing->needsDive; }
    void KeepCount(const CharController& rider);
    void TakeOff(const CharController& rider);

    const HandStyle style;
    Finger finger;
    engine::Task<> doubleTap;  // that spends a full gauge
    SlideSense slide;
    std::optional<AirSense> air;  // from the start of the race on
    std::deque<Sight> sights;     // the oldest is the one that it acts on
    float dragged = 0;            // degrees
    float wantedRoll = 0;
    double nextChoice = 0;  // of the frame clock
    bool wasOnSlide = true;
    double takeOffTime = 0;   // of the frame clock
    bool hasDived = false;    // in this flight
    float wantedLanding = 0;  // of this flight, in metres along the course
    std::optional<AirSense::Landing> landing;
    std::shared_ptr<const SkyRoute> trail;  // of this flight
    int itemsBeforeTrail = 0;
    HandOutcome outcome;
};

}  // namespace flumeway
