// Every few races a rival just ahead of the player rides a shark for some seconds, around the middle of the race.
#pragma once

#include "engine/scene/SceneObject.h"
#include "game/features/powertiers/progress/PowerLevelStore.h"

#include <span>

namespace flumeway {

class BotController;
class PowerTiersRuntime;

struct BotSharkSchedule {
    static bool OnRaceStart(PowerLevelSaveData& data, int minRaces);  // counts the race; whether it gets one
    static void OnBotShark(PowerLevelSaveData& data, int nextInterval);
    static int DrawInterval(int minRaces, int maxRaces);  // both included
};

struct BotSharkCandidate {
    float Ahead = 0;  // of the player, along the track
    bool IsEligible = false;
};

struct BotSharkPick {
    static constexpr float WindowStart = 0.35f;  // shares of the player's race
    static constexpr float WindowEnd = 0.65f;
    static constexpr float MinAhead = 4;
    static constexpr float MaxAhead = 25;

    static bool IsInWindow(float progress) { return progress >= WindowStart && progress <= WindowEnd; }
    static bool IsWindowOver(float progress) { return progress > WindowEnd; }
    static int Pick(std::span<const BotSharkCandidate> candidates);  // the nearest that fits; -1 without one
};

// The player's shark without its form, copied once, with a copy of the rival on it.
class BotSharkVisual {
public:
    bool Show(const BotController& bot);
    void Pin();  // after the animations of a frame
    void Hide();
    void Dispose();

private:
    engine::Ref<engine::SceneObject> _shark;
    engine::Ref<engine::SceneObject> _riderAnchor;
    engine::Ref<engine::SceneObject> _rider;
    engine::Ref<engine::SceneObject> _hiddenBody;
};

// One race's bot shark: planned at its start, begun and ended in its steps.
class BotSharkRide {
public:
    explicit BotSharkRide(PowerTiersRuntime& runtime) : runtime(runtime) {}

    BotSharkVisual Visual;
    void Plan();
    void OnRaceStep(bool isFinishJump);
    void EndBotShark();
    engine::Ref<BotController> Bot() const { return _botSharkBot; }  // that rides now

private:
    void TryStartBotShark();
    void StartBotShark(BotController& bot);
    bool IsOver() const;

    PowerTiersRuntime& runtime;
    std::vector<BotSharkCandidate> _botSharkCandidates;  // keeps its memory
    bool _isBotSharkPlanned = false;
    engine::Ref<BotController> _botSharkBot;
    float _botSharkEndTime = 0;  // race time
};

}  // namespace flumeway
