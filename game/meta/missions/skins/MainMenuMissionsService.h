// The missions that the main menu shows one after another. All of them count from the beginning, and each pays a pack.
#pragma once

#include "engine/core/StaticEvent.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/missions/MissionsReport.h"
#include "game/meta/missions/MissionsSettings.h"

namespace flumeway {

class MainMenuMissionProgress {
public:
    MainMenuMissionProgress(const MissionsSettings& settings, std::string_view missionId, int goal);

    const std::string& MissionId() const { return _settings.MissionId(); }
    int Goal() const { return goal; }
    int Progress() const { return _progress.Value(); }
    float FillAmount() const { return Share(Progress()); }  // 0 to 1
    bool IsComplete() const { return _rewarded.Value(); }   // and its pack was queued
    std::string GetDescription() const;

    // As the player last saw it.
    int SeenProgress() const;
    float SeenFillAmount() const { return Share(SeenProgress()); }
    bool NeedsCompletionReveal() const { return IsComplete() && SeenProgress() < goal; }
    void MarkProgressSeen() { _seenProgress.SetValue(Progress()); }
    void MarkCompletionSeen() { _seenProgress.SetValue(goal); }

    // True: its progress has changed.
    bool TryReport(const MissionsReport& report);
    bool AddProgress(int amount);

    void Migrate(int progress, bool rewarded);
    void GrantMigratedReward() { RewardIfReached(); }

private:
    float Share(int progress) const;
    void RewardIfReached();

    const MissionsSettings& _settings;
    const int goal;
    const PlayerPrefsInt _progress;
    const PlayerPrefsBool _rewarded;
    const PlayerPrefsInt _seenProgress;
};

struct MainMenuMissionsService {
    using Step = std::shared_ptr<MainMenuMissionProgress>;
    inline static engine::StaticEvent<> ProgressChanged;

    static void ReportMission(const MissionsReport& report);
    static Step GetMissionAwaitingCompletionReveal();  // may be null
    static Step GetNextMission();                      // may be null
};

// Their packs, until they are handed over.
struct MainMenuMissionRewards {
    static void QueueCardPacks(int count);
    static int PendingCount();
    static bool ConsumeOne();  // false: there is none
};

}  // namespace flumeway
