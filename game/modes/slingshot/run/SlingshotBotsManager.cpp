#include "game/modes/slingshot/run/SlingshotBotsManager.h"

#include <algorithm>

#include "game/foundation/interface/FormatUtils.h"
#include "game/modes/slingshot/rules/SlingshotStatsManager.h"
#include "game/modes/slingshot/run/SlingshotController.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotCharacterUI, _currentPosition)

void SlingshotCharacterUI::UpdatePosition(int position) {
    Owner().SetActive(true);
    if (std::exchange(shownPosition, position) != position)
        _currentPosition->SetText(FormatUtils::FormatPosition(position));
    const SceneObject& camera = CameraController::Instance()->MainCamera()->Owner();
    const Vector2 distances = _config->slingshotBotSettings.CameraDistanceThreshold;
    const Vector2 sizes = _config->slingshotBotSettings.BotUIScaleThreshold;
    const float size =
        Lerp(sizes.x, sizes.y, InverseLerp(distances.x, distances.y, Distance(camera.Position(), Owner().Position())));
    Owner().SetRotation(camera.Rotation());
    Owner().SetLocalScale(Vector3::One() * size);
}

float SlingshotBotData::DistanceTravelled() const {
    return Abs((_endPosition ? *_endPosition : Bot->GetCurrentPosition()).z - _startPosition.z);
}

int SlingshotBotsManager::NumBots(const SlingshotModeConfig& config) {
    const bool hasRivals = config.DifficultyConfig.CurrentObjective == SlingshotObjective::BeatOpponents;
    return hasRivals ? config.slingshotBotSettings.NumBots : 0;
}

// In pairs, right and left, level with the player at full pull.
void SlingshotBotsManager::SetupBots(int worldLevel) {
    if (NumBots(*_config) < 1) return;
    _botsData.clear();
    const SlingshotBotSettings& settings = _config->slingshotBotSettings;
    const Vector3 right = PlayerController::Rider()->charRigidContainer->Right();
    const Vector3 pulled = _slingshotController->DragStartPosition + _slingshotController->GetForwardDragVector();
    for (const Ref<BotController>& controller : BotManager::Instance()->Bots) {
        const size_t i = _botsData.size();
        const Vector3 aside =
            right * ((settings.FirstBotDistance + settings.BotsDistance * float(i / 2)) * (i % 2 == 0 ? 1.0f : -1.0f));
        const Ref<CharController> bot = controller->characterController;
        bot->ActivateSlingshotMode(pulled + aside, _config->AirDrag, _config->Mass);
        bot->CharVisualContainer->SetActive(false);
        const Vector3 start =
            _slingshotController->SpawnPositionAt(_slingshotStatsManager.GetRandomBotHeight(worldLevel));
        Log::Debug("bot {0} spawns at position {1} height {2}", i, Format("({0}, {1}, {2})", start.x, start.y, start.z),
                   start.y);
        const Ref<SlingshotCharacterUI> label = bot->FindBelow<SlingshotCharacterUI>(true);
        label->Initialize(_config);
        _botsData.push_back({start + aside, bot, label});
    }
}

void SlingshotBotsManager::ThrowBots(int worldLevel) {
    if (!_botsData.empty()) _slingshotController->StartRoutine(Throw(worldLevel));
}

Routine SlingshotBotsManager::Throw(int worldLevel) {
    const SlingshotBotSettings settings = _config->slingshotBotSettings;
    const Vector3 pull = _slingshotController->GetForwardDragVector();
    for (size_t i = 0; i < _botsData.size(); ++i) {
        const bool isRight = i % 2 == 0;
        const float speed = _slingshotStatsManager.GetRandomBotVelocity(worldLevel);
        const Vector3 velocity = _slingshotController->GetRandomVelocity(
            pull, isRight ? settings.BotMinSpreadAngle : 0, isRight ? 0 : settings.BotMaxSpreadAngle, speed);
        Log::Debug("Bot {0} slingshot with velocity {1} magnitude {2} delay {3}", i,
                   Format("({0}, {1}, {2})", velocity.x, velocity.y, velocity.z), speed, settings.DelayBetweenBotSpawn);
        const Ref<CharController> bot = _botsData[i].Bot;
        bot->CharVisualContainer->SetActive(true);
        bot->charRigidContainer->SetRotation(Quaternion::LookRotation(velocity));  // a flight follows the nose
        bot->Slingshot(velocity, false);
        if (!isRight) co_await Seconds(settings.DelayBetweenBotSpawn);
    }
}

int SlingshotBotsManager::BotsBeyond(float distance) const {
    return int(std::ranges::count_if(_botsData,
                                     [&](const SlingshotBotData& bot) { return bot.DistanceTravelled() > distance; }));
}

int SlingshotBotsManager::UpdateBotsPosition(float playerDistance) {
    for (const SlingshotBotData& bot : _botsData) {
        const float distance = bot.DistanceTravelled();
        const int position = 1 + BotsBeyond(distance) + (playerDistance >= distance ? 1 : 0);
        if (position > _config->slingshotBotSettings.MinBotPositionToShowUI) bot.BotCharacterUI->Disable();
        else bot.BotCharacterUI->UpdatePosition(position);
    }
    return 1 + BotsBeyond(playerDistance);
}

void SlingshotBotsManager::NotifyBotFinished(Ref<CharController> bot) {
    const auto found = std::ranges::find(_botsData, bot, &SlingshotBotData::Bot);
    if (found == _botsData.end()) Log::Info("Slingshot: Bot {0} was not found", bot->Owner().Name());
    else if (!found->_endPosition) found->_endPosition = bot->GetCurrentPosition();
}

bool SlingshotBotsManager::AllBotsFinished() const {
    return std::ranges::all_of(_botsData,
                               [](const SlingshotBotData& bot) { return bot._endPosition || bot.Bot->enteredPool(); });
}

int SlingshotBotsManager::GetPlayerPosition(float playerDistance) const {
    return NumBots(*_config) < 1 ? 0 : 1 + BotsBeyond(playerDistance);
}

void SlingshotBotsManager::ReleaseBots() {
    for (const SlingshotBotData& bot : std::exchange(_botsData, {})) {
        if (!bot.Bot) continue;
        bot.Bot->CharVisualContainer->SetActive(true);
        bot.BotCharacterUI->Disable();
    }
}

}  // namespace flumeway
