#include "game/race/rivals/SmartBotController.h"

#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/SimpleBehaviourTreeAIController.h"
#include "game/race/rivals/SmartBotBehaviorProfile.h"
#include "game/race/rivals/SmartBotSensors.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(SmartBotController, _simpleAIController, FIELD_AS(Sensors, "_sensors"))

void SmartBotController::InitBot(int index, float offset, float rotation) {
    BotController::InitBot(index, offset, rotation);
    _activationSequence.Stop();
    if (_simpleAIController) _simpleAIController->Init(*this);
    if (Sensors) {
        Sensors->ResetSensors();
        Sensors->SetSensorsState(characterController->IsOnTube());
    }
    const Ref<SmartBotBehaviorProfile> profile = GetBehaviorProfile<SmartBotBehaviorProfile>();
    if (!profile) return;
    const int stream = characterController->RaceStream();
    Speed = RaceDeterminism::RandomValue(stream, profile->MoveSpeed);
    IsAccurate = RaceDeterminism::Value(stream) <= profile->Accuracy;
}

void SmartBotController::ActivateBotBehavior() {
    constexpr float Earliest = 1, Latest = 3;  // seconds
    _activationSequence.Stop();
    const float delay = RaceDeterminism::Range(characterController->RaceStream(), Earliest, Latest);
    _activationSequence = StartRoutine(Awake(RaceDeterminism::Time() + delay));
}

Routine SmartBotController::Awake(float raceTime) {
    co_await RaceDeterminism::WaitUntilTime(raceTime);
    EnableControl();
}

void SmartBotController::EnableControl() {
    BotController::EnableControl();
    SetThinking(true);
}

// Whoever takes the control gives it back, also before the bot would have woken.
void SmartBotController::DisableControl() {
    _activationSequence.Stop();
    BotController::DisableControl();
    SetThinking(false);
}

void SmartBotController::SetThinking(bool on) {
    if (_simpleAIController) on ? _simpleAIController->EnableBehavior() : _simpleAIController->DisableBehavior();
    if (Sensors) Sensors->Activate(on);
}

void SmartBotController::OnDisable() { _activationSequence.Stop(); }

Ref<SimpleBehaviourTreeAIController> SmartBotController::DotsSimpleAI() const {
    return dynamic_cast<SimpleBehaviourTreeAIController*>(_simpleAIController.Get());
}

}  // namespace flumeway
