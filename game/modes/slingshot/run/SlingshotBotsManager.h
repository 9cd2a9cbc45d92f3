// The rivals that are shot beside the player where the aim is to land furthest. Under other aims there are none.
#pragma once

#include "engine/async/Routine.h"
#include "engine/interface/Label.h"
#include "engine/scene/Component.h"
#include "game/modes/slingshot/rules/SlingshotModeConfig.h"

namespace flumeway {

class CharController;
class SlingshotController;
class SlingshotStatsManager;

// A bot's place, over its head.
class SlingshotCharacterUI : public engine::Component {
    COMPONENT_TYPE(SlingshotCharacterUI, engine::Component)

public:
    void Initialize(engine::Ref<SlingshotModeConfig> config) { _config = config; }
    void UpdatePosition(int position);
    void Disable() { Owner().SetActive(false); }

private:
    engine::Ref<engine::Label> _currentPosition;
    engine::Ref<SlingshotModeConfig> _config;
    int shownPosition = 0;
};

struct SlingshotBotData {
    engine::Vector3 _startPosition;
    engine::Ref<CharController> Bot;
    engine::Ref<SlingshotCharacterUI> BotCharacterUI;
    std::optional<engine::Vector3> _endPosition = {};  // once its flight is over

    float DistanceTravelled() const;  // forward
};

class SlingshotBotsManager {
public:
    SlingshotBotsManager(engine::Ref<SlingshotModeConfig> config, engine::Ref<SlingshotController> launcher,
                         const SlingshotStatsManager& stats)
        : _config(config), _slingshotController(launcher), _slingshotStatsManager(stats) {}

    static int NumBots(const SlingshotModeConfig& config);

    // A run, in this order. Places count from 1, and a tie is the player's.
    void SetupBots(int worldLevel);
    void ThrowBots(int worldLevel);
    int UpdateBotsPosition(float playerDistance);  // gives the player's
    void NotifyBotFinished(engine::Ref<CharController> bot);
    bool AllBotsFinished() const;
    int GetPlayerPosition(float playerDistance) const;  // 0 without bots
    void ReleaseBots();                                 // as races expect them

private:
    engine::Routine Throw(int worldLevel);
    int BotsBeyond(float distance) const;

    engine::Ref<SlingshotModeConfig> _config;
    engine::Ref<SlingshotController> _slingshotController;
    const SlingshotStatsManager& _slingshotStatsManager;
    std::vector<SlingshotBotData> _botsData;  // as they were placed
};

}  // namespace flumeway
