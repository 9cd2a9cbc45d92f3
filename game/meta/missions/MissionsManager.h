// The missions of every day: three slots, one for each difficulty, which it keeps filled with what can be done. They
// are loaded once the player has come far enough. Its catalogue also serves the event and the missions of skins.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/meta/missions/IMissionsSlotHost.h"
#include "game/meta/missions/MissionsConfiguration.h"

namespace flumeway {

struct MissionsRemoteConfiguration;

class MissionsManager : public SingletonMB<MissionsManager>, public IMissionsSlotHost {
    COMPONENT_TYPE(MissionsManager, SingletonMB<MissionsManager>)

public:
    static constexpr int ExecutionOrder = -9;  // before what an earlier launch left over is credited, which may count
    static constexpr int ActiveMissionsCount = 3;

    static bool IsEnabled();
    static MissionsRemoteConfiguration& Config();
    static engine::Ref<MissionsConfiguration> Configuration();  // none without a manager

    const MissionSlots& ActiveMissions() const override { return activeMissions; }
    int CountdownDurationHours() const override;
    bool GemsUnlock() const override;
    int GemsUnlockPrice() const override;
    void CheckNavBarNotification(MissionsData& mission) override;
    void ChangeMission(int missionIndex) override;
    Place GetClaimAnimationTarget() const override;

    void TryLoadMissionsIfUnlocked();
    void ReplaceImpossible();  // what was done before it became so stays, as with the last locked card
    void ResetProgress();      // every slot begins anew

protected:
    void OnCreate() override;
    void OnStart() override;
    void AnnounceMedals(int medals) override;
    void PayClaim(MissionsData& mission) override;

private:
    void LoadMissions();
    Mission GetMission(int difficulty, std::string_view excluded) const;
    Mission GetSolvableMission(int slot);
    void PutIntoSlot(int slot, Mission mission);
    void ResetInOnceRaceMissionsProgress();

    engine::Ref<MissionsConfiguration> missionsConfiguration;
    MissionSlots activeMissions;
    bool _missionsLoaded = false;
};

}  // namespace flumeway
