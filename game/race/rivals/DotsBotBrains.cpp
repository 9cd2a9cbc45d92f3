#include "game/race/rivals/DotsBotBrains.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/SimpleBehaviourTreeAIController.h"
#include "game/race/rivals/SmartBotBehaviorProfile.h"
#include "game/race/rivals/SmartBotController.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/race/rivals/SmartBotSensors.h"
#include "game/race/simulation/Guarded.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/ObstacleController.h"

namespace flumeway {

using namespace engine;

namespace {

BotBrain NewBrain(const SmartBotController& controller) {
    BotBrain brain{.Speed = controller.Speed, .Accurate = controller.IsAccurate};
    if (const auto profile = controller.GetBehaviorProfile<SmartBotBehaviorProfile>())
        brain.Profile = {profile->MoveChance,        profile->AvoidObstaclesChance,
                         profile->AvoidPlayerChance, profile->BumpChance,
                         profile->KillChance,        profile->JumpChance,
                         profile->LandChance,        {profile->ReactionTime.Min, profile->ReactionTime.Max}};
    return brain;
}

}  // namespace

void DotsBotBrains::Reset() { *this = {}; }

void DotsBotBrains::Register(Ref<CharController> character) {
    const Ref<BotCharController> rider = dynamic_cast<BotCharController*>(character.Get());
    if (!rider) return;
    const Ref<SmartBotController> controller = dynamic_cast<SmartBotController*>(rider->botController.Get());
    if (!controller) return;
    for (const Bot& bot : bots)
        if (bot.controller == controller) return;
    bots.push_back({.controller = controller, .character = character, .stream = RaceDeterminism::StreamOf(character)});
}

bool DotsBotBrains::IsDue(Bot& bot) const {
    if (!bot.controller || !bot.character) return false;
    const Ref<SimpleBehaviourTreeAIController> mind = bot.controller->DotsSimpleAI();
    if (!mind) return false;
    if (!mind->DotsLoopActive || !bot.character->CharacterAlive()) {
        bot.started = false;
        return false;
    }
    if (!bot.started) {
        bot.started = true;
        bot.stepsUntilNext = 1;
        bot.brain = NewBrain(*bot.controller);
        bot.baseProfile = bot.brain.Profile;
    }
    if (--bot.stepsUntilNext > 0) return false;
    const int steps = mind->DotsUseHighDetail() ? 1 : RoundToInt(mind->DotsLowDetailWaitTime / Time::FixedStep());
    bot.stepsUntilNext = Max(1, steps);
    return mind->DotsIsEnabled;
}

void DotsBotBrains::ApplyStreakChaserProfile(Bot& bot) const {
    bot.brain.Profile = bot.baseProfile;
    if (!FeatureManager::IsOn(&FeatureConfiguration::SmartBots)) return;
    const Ref<SmartBotRubberBanding> banding = SmartBotRubberBanding::Registered();
    if (!banding || !banding->IsStreakChaser(bot.controller)) return;
    const SmartBotsRemoteConfig& config = FeatureManager::Configuration().SmartBots.Config();
    bot.brain.Profile.BumpChance = Clamp01(config.StreakChaserBumpChance);
    bot.brain.Profile.KillChance = Clamp01(config.StreakChaserKillChance);
    bot.brain.Profile.AvoidPlayerChance = 0;
}

void DotsBotBrains::RefreshSenses(Bot& bot) {
    using Category = SmartBotSensorCategory;
    using Which = SmartBotSensors::TriggeredSensorType;
    const Ref<SmartBotSensors> sensors = bot.controller->Sensors;
    if (!sensors || sensors->DotsVersion == bot.sensesVersion) return;
    bot.sensesVersion = sensors->DotsVersion;
    bot.senses = {};
    bot.opponent = nullptr;
    if (const SmartBotSensor* const obstacle = sensors->GetTriggeredSensor(Category::Obstacle, Which::Closest)) {
        bot.senses.Obstacle = true;
        bot.senses.ObstacleSide = SideOf(obstacle->TriggeredObject);
    }
    if (const SmartBotSensor* const opponent = sensors->GetTriggeredSensor(Category::Player, Which::Closest)) {
        bot.senses.Opponent = true;
        bot.opponent = RacerOf(opponent->TriggeredObject);
    }
    if (const SmartBotSensor* const jump = sensors->GetTriggeredSensor(Category::Jump, Which::Furthest)) {
        bot.senses.Jump = true;
        bot.senses.JumpPoint = jump->IntersectionPoint;
    }
    if (const SmartBotSensor* const land = sensors->GetTriggeredSensor(Category::Land, Which::Furthest)) {
        bot.senses.Land = true;
        bot.senses.LandPoint = land->IntersectionPoint;
    }
}

BotObstacleSide DotsBotBrains::SideOf(Ref<SceneObject> object) {
    const auto [known, isNew] = obstacleSides.try_emplace(object->Id(), BotObstacleSide::None);
    if (!isNew) return known->second;
    if (const Ref<ObstacleController> obstacle = object->FindAbove<ObstacleController>()) {
        using Pos = ObstacleController::ObstaclePos;
        const Pos pos = obstacle->obstaclePos;
        known->second = pos == Pos::Left     ? BotObstacleSide::Left
                        : pos == Pos::Center ? BotObstacleSide::Center
                        : pos == Pos::Right  ? BotObstacleSide::Right
                                             : BotObstacleSide::LeftRight;
    }
    return known->second;
}

Ref<CharController> DotsBotBrains::RacerOf(Ref<SceneObject> object) {
    const auto [known, isNew] = racers.try_emplace(object->Id());
    if (isNew)
        if (const Ref<CharRigidController> rigid = object->GetComponent<CharRigidController>())
            known->second = rigid->charController;
    return known->second;
}

void DotsBotBrains::Step() {
    if (bots.empty()) return;
    const Ref<PlayerController> player = PlayerController::Registered();
    const bool playerOffTube = player && player->characterController &&
                               player->characterController->GetCharacterStatus() != CharacterStatus::OnTube;
    if (!isFtueRace) isFtueRace = FtueRaceHelper::IsFtueCupRace();

    // All look before one of them moves.
    for (Bot& bot : bots) {
        bot.decides = IsDue(bot);
        if (!bot.decides) continue;
        ApplyStreakChaserProfile(bot);
        RefreshSenses(bot);
        BotBrainInput& input = bot.input;
        input = {.Interval = Time::FixedStep() * float(bot.stepsUntilNext),
                 .Time = RaceDeterminism::Time(),
                 .Rotation = bot.character->GetCurrentRotation(),
                 .OnTube = bot.character->GetCharacterStatus() == CharacterStatus::OnTube,
                 .PlayerOffTube = playerOffTube,
                 .FtueRace = *isFtueRace,
                 .Senses = bot.senses,
                 .Random = RaceDeterminism::GetStream(bot.stream)};
        if (bot.opponent) {
            input.Senses.HasOpponentRotation = true;
            input.Senses.OpponentRotation = bot.opponent->GetCurrentRotation();
        }
        if (input.OnTube ? bot.senses.Jump : bot.senses.Land) {
            input.Position = bot.character->charRigidController->Body().Position();
            input.Rotation3D = bot.character->charRigidController->Owner().Rotation();
        }
    }
    for (Bot& bot : bots) {
        if (!bot.decides) continue;
        const BotSteer steer = BotBrainLogic::Evaluate(bot.brain, bot.input);
        RaceDeterminism::SetStream(bot.stream, bot.input.Random);
        if (bot.character && steer.Steer)
            Guarded("a bot's steering", [&] { bot.character->ControlCharacter(steer.Rotation, steer.Delta, 0); });
    }
}

}  // namespace flumeway
