/*
 * Builds the medal track that all daily missions feed: three stops for coins, gems and a card
 * pack, with targets taken from the remote configuration. Medals and a reset counter are kept in
 * player preferences, and that counter multiplies the targets each time a track is finished.
 * Progress arrives and rewards are claimed through MedalTrack, which calls the overrides here.
 */
#include "game/meta/missions/MissionsRewardManager.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/views/MissionsScreen.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsRewardManager)

void MissionsRewardManager::Initialize() {
    // This is a reference to the shared configuration, so the values written below are the ones
    // GetStops and RewardResets read afterwards.
    MissionsRemoteConfiguration& config = MissionsManager::Config();
    // One value below 1 is enough to replace all four: targets of 10, 0 and 30 all go back to the
    // defaults, so the defaults stay together as a set.
    if (std::min({config.FirstRewardTarget, config.SecondRewardTarget, config.ThirdRewardTarget,
                  config.RewardResetCap}) >= 1)
        return;
    Log::Warning("The missions' reward targets and RewardResetCap must be at least 1; the defaults hold.");
    const MissionsRemoteConfiguration defaults;
    config.FirstRewardTarget = defaults.FirstRewardTarget;
    config.SecondRewardTarget = defaults.SecondRewardTarget;
    config.ThirdRewardTarget = defaults.ThirdRewardTarget;
    config.RewardResetCap = defaults.RewardResetCap;
}

int MissionsRewardManager::RewardResets() const {
    // The lower bound is applied last, so the result is at least 1. With a cap of 5, a stored 7
    // reads as 5 and a stored 0 as 1; the stored number itself is left alone.
    return Max(Min(rewardReset.Value(), MissionsManager::Config().RewardResetCap), 1);
}

MedalTrack::Stops MissionsRewardManager::GetStops() const {
    const MissionsRemoteConfiguration& config = MissionsManager::Config();
    const int times = RewardResets();
    // Only the targets grow with the resets, not the amounts: a first target of 10 becomes 30 at
    // three times, for the same coins.
    return {{{MissionsRewardType::Coins, config.FirstRewardTarget * times, config.CoinsRewardAmount},
             {MissionsRewardType::Gems, config.SecondRewardTarget * times, config.GemsRewardAmount},
             {MissionsRewardType::CardPack, config.ThirdRewardTarget * times}}};
}

void MissionsRewardManager::ResetProgress() {
    // Taken before StoreProgress(0), which would lose it: 34 medals on a track of 30 leave 4 for
    // the next one.
    const int surplus = Max(RewardProgress() - GetTotalAmount(), 0);
    rewardReset.SetValue(Min(MissionsManager::Config().RewardResetCap, RewardResets() + 1));
    StoreProgress(0);
    // Listeners run while the new track still holds 0 medals; the surplus is added after them.
    OnResetsUpdate.Raise(RewardResets());
    AddProgress(surplus);
}

void MissionsRewardManager::BeginTrackRewardClaim(MissionsRewardType type, int amount) {
    AnalyticsController::TrackMissionsReward(type, amount);
}

// The type changes nothing, since GetStops has a single stop that gives a pack.
int MissionsRewardManager::OwePack(MissionsRewardType) const {
    return CardRewards::OwePack(CardRarity::None, ScreenPlacement::missions);
}

void MissionsRewardManager::OpenPack(int entry) {
    const Ref<UIManager> views = UIManager::Instance();
    // Away from the missions screen the pack is not opened now; its entry is kept for the main
    // menu instead.
    if (!dynamic_cast<MissionsScreen*>(views->CurrentScreen().Get()))
        return CardPackManager::Instance()->KeepForMainMenu(entry);
    views->ClosePopup(views->CurrentPopup());  // the screen stays until the pack covers it
    NavigationBar::Instance()->Hide(true);
    CardPackManager::Instance()->OpenOwedCardPack(entry, [self = Ref(this)] {
        self->CheckSoftLock();
        NavigationBar::Instance()->OpenTab<MissionsScreen>();
    });
}

}  // namespace flumeway
