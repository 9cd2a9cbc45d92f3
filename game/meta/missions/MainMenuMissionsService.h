// The missions that the main menu shows one after another; each pays a pack.
#pragma once

#include "engine/core/StaticEvent.h"

namespace flumeway {

class MainMenuMissionProgress {
public:
    int Goal() const;
    int Progress() const;
    float FillAmount() const;  // 0 to 1
    int SeenProgress() const;  // as the player last saw it
    float SeenFillAmount() const;
    bool NeedsCompletionReveal() const;
    std::string GetDescription() const;
    void MarkProgressSeen();
    void MarkCompletionSeen();
};

struct MainMenuMissionsService {
    inline static engine::StaticEvent<> ProgressChanged;
    static std::shared_ptr<MainMenuMissionProgress> GetMissionAwaitingCompletionReveal();  // may be null
    static std::shared_ptr<MainMenuMissionProgress> GetNextMission();                      // may be null
};

// Their packs, until they are handed over.
struct MainMenuMissionRewards {
    static int PendingCount();
    static bool ConsumeOne();  // false: there is none
};

}  // namespace flumeway
