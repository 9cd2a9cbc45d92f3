/*
 * Keeps the account of one stay in the chest room: the order of prizes, the picks made and the
 * refills. The constructor fixes the order, and each SpendKey takes the next prize, uses up a key
 * and records the prize as owed before any animation starts. Keys themselves live in
 * ChestroomController, so questions about picking and closing combine its count with the chests
 * left here. End reports the totals and returns the won packs.
 */
#include "game/meta/shop/chests/ChestRoomVisit.h"

#include "engine/core/Time.h"
#include "game/foundation/Utilities.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPack.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

ChestRoomVisit::ChestRoomVisit(EChestRoomOpenSource source, int chestCount) : startedAt(Time::RealNow()) {
    const ChestroomController& keys = *ChestroomController::Instance();
    const std::vector<ChestroomPrize>& prizes = keys.chestsConfig->ChestPrizes;
    // Whole shuffled lists are appended until there are enough: four prizes for nine chests give
    // 4, 8, then 12. An empty list would loop for ever, hence the test; the visit then has no
    // chests and CanPick is false.
    while (!prizes.empty() && int(orderedPrizes.size()) < chestCount)  // a list that is too short comes round again
        std::ranges::copy(Utilities::ShuffleList(prizes), std::back_inserter(orderedPrizes));
    chests = prizes.empty() ? 0 : chestCount;
    AnalyticsController::TrackChestRoomPanelView(source, keys.KeysCount());
}

bool ChestRoomVisit::CanPick() const { return CurrentChests() > 0 && ChestroomController::Instance()->KeysCount() > 0; }

ChestRoomVisit::Pick ChestRoomVisit::SpendKey() {
    // Both counters together give the next place in the order. Callers must check CanPick first,
    // since `at` throws past the end.
    const size_t index = size_t(picksSpentEntry + picksSpentRv);
    // Until a video is watched, a pack that comes up changes places with the next prize. A lone
    // pack at index 0 moves to 1, 2 and 3 over three picks, and so comes first after the refill.
    if (orderedPrizes.at(index).IsCardPack() && !wasRvWatched && index + 1 < orderedPrizes.size())
        std::swap(orderedPrizes[index], orderedPrizes[index + 1]);
    Pick pick{orderedPrizes[index]};
    const ChestroomPrize& prize = pick.prize;
    ChestroomController& keys = *ChestroomController::Instance();
    keys.ConsumeKey();
    if (prize.IsCardPack()) {
        // The pack's entry goes to `packs` and not to the pick, whose owedEntry stays 0.
        packs.push_back(CardRewards::OwePack(CardRarity::None, ScreenPlacement::chestRoom));
    } else {
        const CurrencyType currency =
            prize.rewardType == ChestRoomChestRewardType::Gems ? CurrencyType::Gems : CurrencyType::Coins;
        pick.owedEntry = OwedRewards::Owe(currency, prize.currencyValue, TransactionPlacement::chestroom);
    }
    ++(rvRound < 1 ? picksSpentEntry : picksSpentRv);
    AnalyticsController::TrackChestRoomChestOpened(
        int(index), prize.rewardType, prize.currencyValue, prize.productId, *keys.Config, keys.KeysCount(),
        wasRvWatched, rvRound > 0 ? EChestRoomKeysSource::RV : EChestRoomKeysSource::ENTRY, rvRound);
    return pick;
}

void ChestRoomVisit::Refill() {
    ChestroomController& keys = *ChestroomController::Instance();
    const int before = keys.KeysCount();
    wasRvWatched = true;
    keys.FillUp();
    const int granted = keys.KeysCount() - before;
    // FillUp adds nothing when the keys are already at the cap, and then the round does not
    // advance.
    if (granted > 0) ++rvRound;
    AnalyticsController::TrackChestRoomKeysRefilled(rvRound, granted, before, CurrentChests());
}

EChestRoomClosedBy ChestRoomVisit::GetButtonCloseReason() const {
    // With no keys left, three or more closed chests mean that the video was declined, and fewer
    // mean a claim.
    if (ChestroomController::Instance()->KeysCount() > 0) return EChestRoomClosedBy::UNKNOWN;
    return OffersRefill() ? EChestRoomClosedBy::DECLINED_RV : EChestRoomClosedBy::CLAIM;
}

std::vector<int> ChestRoomVisit::End(EChestRoomClosedBy closedBy) const {
    const int milliseconds = int(std::nearbyint((Time::RealNow() - startedAt) * 1000));
    AnalyticsController::TrackChestRoomClosed(picksSpentEntry, picksSpentRv, rvRound,
                                              ChestroomController::Instance()->KeysCount(), milliseconds, closedBy);
    return packs;
}

}  // namespace flumeway
