// Lets the registered smart bots decide, in the order of their registration, and steers them. A bot decides in every
// step while it is near or seen, else now and then.
#pragma once

#include "engine/core/Object.h"
#include "game/race/rivals/BotBrain.h"

#include <optional>
#include <unordered_map>
#include <vector>

namespace engine {
class SceneObject;
}

namespace flumeway {

class CharController;
class SimpleBehaviourTreeAIController;
class SmartBotController;
class SmartBotSensors;

class DotsBotBrains {
public:
    void Reset();
    void Register(engine::Ref<CharController> character);  // others than smart bots are passed over
    void Step();

private:
    struct Bot {
        engine::Ref<SmartBotController> controller;
        engine::Ref<CharController> character;
        int stream = 0;  // of chance
        bool started = false;
        int stepsUntilNext = 0;
        BotBrain brain;
        BotProfile baseProfile;
        int sensesVersion = -1;
        BotSenses senses;
        engine::Ref<CharController> opponent;
        BotBrainInput input;  // of this step
        bool decides = false;
    };

    bool IsDue(Bot& bot) const;
    void ApplyStreakChaserProfile(Bot& bot) const;
    void RefreshSenses(Bot& bot);
    BotObstacleSide SideOf(engine::Ref<engine::SceneObject> object);
    engine::Ref<CharController> RacerOf(engine::Ref<engine::SceneObject> object);

    std::vector<Bot> bots;
    std::optional<bool> isFtueRace;                                       // asked once a race
    std::unordered_map<engine::ObjectId, BotObstacleSide> obstacleSides;  // of what was sensed before
    std::unordered_map<engine::ObjectId, engine::Ref<CharController>> racers;
};

}  // namespace flumeway
