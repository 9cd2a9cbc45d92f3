/*
 * Gives scripts a step that lets a Hand ride one race, a condition to wait on it and a state that
 * prints its result. All of them meet in `lastHand`: RideToTheEnd() marks it as playing, runs the
 * hand once a frame and stores the outcome at the end, and PlayHand() refuses a second hand until
 * then. A further step changes the rival of the first cups.
 */
#include "game/debug/player/HandSteps.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/system/Script.h"
#include "game/debug/player/Hand.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

namespace {

// Kept outside the step, since a hand in the background outlives the step that began it. Starting
// a hand wipes the previous outcome.
struct LastHand {
    bool isPlaying = false;
    HandOutcome outcome;
};
Static<LastHand> lastHand;

HandStyle StyleNamed(const std::string& name) {
    if (name == "idle") return HandStyle::Idle;
    if (name == "middle") return HandStyle::Middle;
    if (name == "aim") return HandStyle::Aim;
    if (name == "fly") return HandStyle::Fly;
    throw std::runtime_error("a hand is idle, middle, aim or fly");
}

Task<> RideToTheEnd(HandStyle style, double startWithin) {
    constexpr double LongestRace = 600;  // seconds
    const double begin = Time::UnscaledNow();
    Hand hand(style);
    *lastHand = {.isPlaying = true};
    bool isLate = false;
    while (!isLate && hand.Play()) {
        co_await NextFrame();
        // Both limits count from the start of the step and in unscaled time, so a paused game uses
        // them up too. Once the race begins, the limit grows from `startWithin` to 600 s, waiting
        // included.
        isLate = Time::UnscaledNow() - begin > (hand.HasBegun() ? LongestRace : startWithin);
    }
    *lastHand = {.outcome = hand.Outcome()};
    // The outcome is stored and the hand marked as done before this throws, so a later step can
    // start another.
    if (isLate) throw std::runtime_error(hand.HasBegun() ? "the race never ended" : "no race began");
}

Task<> PlayHand(Json step) {
    if (lastHand->isPlaying) throw std::runtime_error("another hand still plays");
    // Read before the ride starts, so that a wrong name fails in this step even for a hand in the
    // background.
    const HandStyle style = StyleNamed(step["hand"].AsText());
    const double startWithin = step["within"].AsNumber(60);
    if (step["background"].AsBoolean()) (void)RideToTheEnd(style, startWithin);
    else co_await RideToTheEnd(style, startWithin);
}

bool IsHand(std::string_view state) {
    if (state == "done") return !lastHand->isPlaying;
    if (state != "flying" && state != "sliding") throw std::runtime_error("a hand is done, flying or sliding");
    // Off the tube counts as flying, whatever the cause.
    return PlayerController::Instance()->characterController->IsOnTube() == (state == "sliding");
}

std::string DescribeHand() {
    // While a hand still rides this shows the defaults, such as place 0, because the outcome is
    // copied when it ends.
    const HandOutcome& outcome = lastHand->outcome;
    return "{" +
           Format(R"("place": {0}, "finished": {1}, "seconds": {2:F2}, "jumps": {3}, "trails": {4}, )"
                  R"("trailItems": {5}, "trailItemsCollected": {6}, "riders": {7}, "knockOuts": {8}, "dives": {9})",
                  outcome.place, outcome.hasFinished ? "true" : "false", outcome.seconds, outcome.jumps, outcome.trails,
                  outcome.trailItems, outcome.trailItemsCollected, outcome.riders, outcome.knockOuts, outcome.dives) +
           "}";
}

Task<> ChooseRival(Json step) {
    if (step["rival"].AsText() != "normal") throw std::runtime_error("only the normal rival can be chosen");
    FeatureManager::Configuration().SmartBots.Config().WeakRivalMaxCup = 0;
    co_return;
}

}  // namespace

void HandSteps::Add() {
    Script::AddStep("hand", PlayHand, "text within:number background:boolean");
    Script::AddStep("rival", ChooseRival, "text");
    Script::AddCondition("hand", IsHand);
    Script::AddState("hand", DescribeHand);
}

}  // namespace flumeway
