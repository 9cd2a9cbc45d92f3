// The whole game without a window, at the menu of a player who has missions and leagues, on the second day of an event.
// It can end at any moment and begin again with what was stored.
#pragma once

#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "engine/system/Program.h"
#include "engine/system/Script.h"
#include "game/app/StartGame.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/MissionsRewardManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/SpecialMissionsRewardManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"

#include <filesystem>
#include <fstream>

namespace flumeway {

class MissionGame {
public:
    // At every start: `configure` may change the features' records before they are used, and `prepare` runs as soon as the
    // slots are loaded.
    explicit MissionGame(
        std::function<void()> prepare = [] {}, std::function<void()> configure = [] {})
        : prepare(std::move(prepare)), configure(std::move(configure)) {
        folder = (std::filesystem::temp_directory_path() / "missions-XXXXXX").string();
        if (!mkdtemp(folder.data())) throw std::runtime_error("no folder for the stored values");
        Start(engine::DateTime(2026, 1, 14, 12));
        Play(R"({"until": "ready"}, {"cup": 5, "round": 1}, {"onward": "menu"})");
    }
    ~MissionGame() {
        engine::Program::End();
        std::filesystem::remove_all(folder);
    }

    void Restart(double hoursLater = 0) {
        const engine::DateTime date = engine::DateTime::UtcNow() + engine::TimeSpan::FromHours(hoursLater);
        engine::Program::End();
        Start(date);
        Play(R"({"until": "ready"}, {"onward": "menu"})");
    }
    void Play(const std::string& steps) const {  // of a script, without the brackets
        std::ofstream(folder + "/steps.json") << "[" << steps << "]";
        engine::Script::Run(folder + "/steps.json");
        while (engine::Script::IsRunning()) engine::Loop::RunFrame(1.0f / 60);
    }
    static void Wait(float seconds) { engine::Loop::RunFrames(int(seconds * 60)); }

    static MissionsManager& Daily() { return *MissionsManager::Instance(); }
    static SpecialMissionsManager& Special() { return *SpecialMissionsManager::Instance(); }
    static LeaguesManager& Leagues() { return *LeaguesManager::Instance(); }
    static int Balance(CurrencyType type) { return CurrencyManager::Instance()->GetBalance(type); }

    // That mission in a further slot, with a goal out of reach: it counts what is reported, across restarts too.
    static Mission Tally(std::string_view missionId) {
        const MissionsDataOptions options{.storageKeyPrefix = "Tally", .orderedGoalOverride = 1'000'000'000};
        const Mission tally = std::make_shared<MissionsData>(
            *MissionsManager::Configuration()->GetSpecialMissionSettingsById(missionId), options);
        tally->Activate();
        const_cast<MissionSlots&>(Daily().ActiveMissions()).push_back(tally);
        return tally;
    }

private:
    void Start(engine::DateTime date) const {
        engine::Program::Start({.isHeadless = true, .seed = 1, .date = date.ticks, .data = folder});
        StartGame();
        // Between the managers' creation and their start.
        engine::Loop::Sync().Add([this, isDone = false]() mutable {
            if (!MissionsManager::Registered() || std::exchange(isDone, true)) return;
            FeatureManager::Configuration().Leagues.Config().XPRequirementMultiplier =
                LeaguesRemoteConfig().XPRequirementMultiplier;  // the tower is the same however the game is paced
            configure();
            Daily().OnInitialized.Add(prepare);
        });
    }

    std::function<void()> prepare, configure;
    std::string folder;
};

}  // namespace flumeway
