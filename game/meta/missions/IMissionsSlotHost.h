// Who owns slots of missions, as their views see it: the missions of every day, or the event. It also sees to what both
// do alike: a slot is claimed once and bought free once, however often its buttons are pressed or its screen is opened.
#pragma once

#include "game/meta/missions/MissionsData.h"

#include <set>

namespace engine {
class SceneObject;
}  // namespace engine

namespace flumeway {

class MissionsView;

class IMissionsSlotHost {
public:
    using Action = std::function<void()>;
    using Place = engine::Ref<engine::SceneObject>;

    engine::Event<> OnInitialized;        // the slots were loaded
    engine::Event<int> OnMissionChanged;  // that slot has a new mission

    virtual const MissionSlots& ActiveMissions() const = 0;
    virtual int CountdownDurationHours() const = 0;
    virtual bool GemsUnlock() const = 0;  // a cooldown can be ended for gems
    virtual int GemsUnlockPrice() const = 0;
    virtual bool UsesMedalClaimAnimation() const { return true; }
    virtual bool UsesSlotCooldown() const { return true; }
    virtual bool RefillsSlots() const { return true; }  // a new mission follows a claimed one, after its cooldown
    virtual bool HasTimeFor(engine::TimeSpan) const { return true; }  // a mission so far away still comes
    virtual void CheckNavBarNotification(MissionsData&) {}
    virtual void ChangeMission(int missionIndex) = 0;
    virtual Place GetClaimAnimationTarget() const = 0;  // where medals fly; may be none
    Place GetClaimOverlayLayer() const;

    Mission MissionAt(int missionIndex) const;  // may be null
    // Being claimed or bought free.
    bool IsBusy(const MissionsData& mission) const { return busy.contains(mission.Id()); }

    // Nothing is stored until the view's medals have landed, and then all of it. Without a view that is at once.
    void ClaimMission(Mission mission, int missionIndex, engine::Ref<MissionsView> view, Action onComplete = nullptr);

    // The cooldown.
    engine::TimeSpan CooldownLeft(MissionsData& mission) const;  // begins it where its start is lost
    int GemsUnlockCost(const MissionsData& mission) const { return GemsUnlockPrice() * mission.GetRewardAmount(); }
    // `onPaid` comes where it was paid for. The cooldown is over by then, and FinishCooldown is expected.
    void UnlockWithGems(const Mission& mission, const Action& onPaid);
    void UnlockWithVideo(const Mission& mission, Action onPaid);
    void FinishCooldown(const Mission& mission, int missionIndex);  // nothing where it has left that slot

protected:
    ~IMissionsSlotHost() = default;
    virtual void AnnounceMedals(int medals) = 0;       // they have set off
    virtual void PayClaim(MissionsData& mission) = 0;  // gives the medals, and closes it

private:
    bool TryBeginUnlock(const MissionsData& mission);
    void SkipCooldown(MissionsData& mission) const;

    std::set<std::string> busy;  // missions' ids
};

}  // namespace flumeway
