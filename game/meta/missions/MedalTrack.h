// A row of rewards that medals reach one after another: that of every day's missions, or the event's. A reward stands
// in OwedRewards from the moment its medal is counted; its bubble only asks for it when the show has got there.
#pragma once

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"

namespace flumeway {

class MedalTrackView;

enum class MissionsRewardType {
    Coins = 0,
    Gems = 1,
    CardPack = 2,
    CommonCardPack = 3,
    RareCardPack = 4,
    FinalCardReward = 5
};
ENUM_NAMES(MissionsRewardType, Coins, Gems, CardPack, CommonCardPack, RareCardPack, FinalCardReward)

struct MedalTrackStop {
    MissionsRewardType type = MissionsRewardType::Coins;
    int goal = 0;    // medals
    int amount = 0;  // of a currency
};

class MedalTrack {
public:
    using Place = engine::Ref<engine::SceneObject>;
    using Stops = std::array<MedalTrackStop, 3>;  // the last one ends the track

    engine::Event<int> OnRewardProgressUpdate;  // the medals

    virtual int RewardProgress() const = 0;
    virtual int GetTotalAmount() const = 0;  // medals that fill its bar
    virtual Stops GetStops() const = 0;
    int CardPackRewardGoal() const { return GetStops().back().goal; }

    void AddProgress(int medals);
    virtual void ResetProgress() = 0;  // the next track, with the medals that were too many
    void CheckSoftLock();              // the same, where it is full
    void HideNavBarBeforeCardReward(int newMedals) const;

    // For its bubbles. Between the two they wait for their turn.
    virtual void BeginTrackRewardClaim(MissionsRewardType type, int amount) = 0;
    virtual void GrantTrackReward(MissionsRewardType type, Place origin);

    void SetRewardView(engine::Ref<MedalTrackView> view) { _rewardView = view; }
    Place GetProgressMedal() const;  // none without a view
    void PlayConfettis() const;

    static bool IsCardPackReward(MissionsRewardType type) {
        return type >= MissionsRewardType::CardPack && type <= MissionsRewardType::RareCardPack;
    }

protected:
    ~MedalTrack() = default;
    virtual void StoreProgress(int medals) = 0;
    virtual int OwePack(MissionsRewardType type) const = 0;  // its entry
    virtual void OpenPack(int entry) = 0;                    // or leaves it for the main menu

    engine::Ref<MedalTrackView> _rewardView;

private:
    int Owe(const MedalTrackStop& stop) const;

    std::map<MissionsRewardType, int> owedEntries;  // that no bubble has asked for yet
};

}  // namespace flumeway
