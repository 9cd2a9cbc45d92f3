// What the stand-ins of outside services answer, told beforehand by a test or a script:
//
//     LocalAnswers::Tell("rewarded", {.success = false, .after = 2});
//     {"answer": "rewarded", "success": false, "after": 2}
//
//     connect       the start of all services            interstitial, rewarded   an advertisement that is shown
//     load          the next rewarded video              purchase, restore        the store
//     privacy       the player's consent                 review                   its request, then its launch
//     signin        to the game services: silently, then by asking
//     notifications the player's permission for them
//
// Each answer serves one question; what nobody told has an answer of its own: a page that asks the player, mostly.
// {"ask": "rewarded"} lets a script ask the question itself.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace flumeway {

struct LocalAnswer {
    bool success = true;
    float after = 0;     // unscaled seconds; 0 is the next frame, below 0 inside the call
    float late = 0;      // seconds more, after the page of the store or the advertisement has gone
    int times = 1;       // 0: never; 2: the same twice
    std::string reason;  // of a purchase: a TolvexPurchaseFailureReason, or "Deferred"
};

class LocalAnswers {
public:
    static void Tell(std::string_view question, LocalAnswer answer);  // several queue up
    static std::optional<LocalAnswer> Take(std::string_view question);
    // As the answer says. `gone` runs once, at the end of what lay over the game.
    static void Give(LocalAnswer answer, std::function<void(bool success)> callback, std::function<void()> gone = {});
    static void AddSteps();
};

}  // namespace flumeway
