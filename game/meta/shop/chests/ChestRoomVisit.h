// One visit to the chest room. Prizes come in a shuffled order, whichever chest is picked; each stands in OwedRewards
// from the moment that its key is spent.
#pragma once

#include "game/meta/shop/chests/ChestroomConfig.h"

namespace flumeway {

class ChestRoomVisit {
public:
    static constexpr int MIN_CHESTS_FOR_RV = 3;

    struct Pick {
        ChestroomPrize prize;
        int owedEntry = 0;
    };

    ChestRoomVisit(EChestRoomOpenSource source, int chests);

    int CurrentChests() const { return chests - picksSpentEntry - picksSpentRv; }  // still closed
    bool CanPick() const;
    bool OffersRefill() const { return CurrentChests() >= MIN_CHESTS_FOR_RV; }
    Pick SpendKey();
    void Refill();  // a video was watched

    EChestRoomClosedBy GetButtonCloseReason() const;
    std::vector<int> End(EChestRoomClosedBy closedBy) const;  // the entries of the packs that were won

private:
    std::vector<ChestroomPrize> orderedPrizes;
    std::vector<int> packs;
    int chests = 0;
    int picksSpentEntry = 0, picksSpentRv = 0, rvRound = 0;
    bool wasRvWatched = false;
    double startedAt = 0;  // real seconds
};

}  // namespace flumeway
