// The medals of every day's missions: coins, gems, then a pack, and after that a new track, longer up to a limit.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/missions/MedalTrack.h"

namespace flumeway {

class MissionsRewardManager : public SingletonMB<MissionsRewardManager>, public MedalTrack {
    COMPONENT_TYPE(MissionsRewardManager, SingletonMB<MissionsRewardManager>)

public:
    engine::Event<int> OnResetsUpdate;  // a new track has begun

    int RewardResets() const;  // from 1: all targets are so many times as far
    int RewardProgress() const override { return rewardProgress.Value(); }
    int GetTotalAmount() const override { return CardPackRewardGoal(); }
    Stops GetStops() const override;
    void ResetProgress() override;
    void BeginTrackRewardClaim(MissionsRewardType type, int amount) override;
    void Initialize();  // checks the targets

protected:
    void OnStart() override { Initialize(); }
    void StoreProgress(int medals) override { rewardProgress.SetValue(medals); }
    int OwePack(MissionsRewardType type) const override;
    void OpenPack(int entry) override;

private:
    const PlayerPrefsInt rewardProgress{"MissionsReward_Progress"};
    const PlayerPrefsInt rewardReset{"MissionsReward_Resets", 1};
};

}  // namespace flumeway
