// What a rider tells its owner, the player's controller or a bot's. One callback for each event: the one set last.
#pragma once

#include "engine/core/Event.h"

#include <functional>

namespace flumeway {

class CharController;

using DisableControlCallback = std::function<void()>;  // steering is locked
using EnableControlCallback = std::function<void()>;   // and free again
using ImpactCallback = std::function<void()>;
using FinishJumpCallback = std::function<void()>;
using LandedCallback = std::function<void()>;
using GameOverTriggeredCallback = std::function<void()>;
using JumpedCallback =
    std::function<void(bool isSuicide, engine::Ref<CharController> killerChar, bool playerBumpedBot, bool isTrampJump)>;
using KilledCallback = std::function<void(engine::Ref<CharController> deadChar)>;  // none when the victim is the player
using ControlFeedbackCallback = std::function<void(float newRot)>;                 // a collision has moved the roll

struct RiderCallbacks {  // with the arguments of the callbacks above
    engine::Event<> DisableControl, EnableControl, Impact, FinishJump, Landed, GameOverTriggered;
    engine::Event<bool, engine::Ref<CharController>, bool, bool> Jumped;
    engine::Event<engine::Ref<CharController>> Killed;
    engine::Event<float> ControlFeedback;

    template <class... Args>
    static void Set(engine::Event<Args...>& event, std::function<void(Args...)> callback) {
        event.Clear();
        if (callback) event.Add(std::move(callback));
    }
};

}  // namespace flumeway
