#include "game/meta/cups/map/MapReward.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/ViewConfiguration.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/shop/economy/OwedRewards.h"

namespace flumeway {

using namespace engine;

std::vector<MapReward> MapReward::Of(const ProgressionMapNodeReward& node) {
    std::vector<MapReward> rewards;
    if (node.HasCoins()) rewards.push_back({node.NodeIndex, node.CumulativeStars, COINS_REWARD_KEY, node.Coins});
    if (node.HasGems()) rewards.push_back({node.NodeIndex, node.CumulativeStars, GEMS_REWARD_KEY, node.Gems});
    if (node.HasSkin()) rewards.push_back({node.NodeIndex, node.CumulativeStars, SKIN_REWARD_KEY, 1, node.CardId});
    return rewards;
}

Ref<Sprite> MapReward::PreviewOfCard(const std::string& cardId) {
    const Ref<CardManager> cards = CardManager::Instance();
    const ViewSettings* const view = cards->GetCardData(cardId) ? cards->GetView(cardId) : nullptr;
    return view ? view->Preview() : nullptr;
}

bool MapReward::IsClaimed() const { return ProgressionMapProgress::IsRewardClaimed(NodeIndex, Key); }

std::string MapReward::SkinName() const {
    const Ref<CardData> card = CardManager::Instance()->GetCardData(CardId);
    return card ? card->Settings->Name() : CardId;
}

bool MapReward::Grant(Ref<SceneObject> origin) const {
    const Ref<CardData> card = IsSkin() ? CardManager::Instance()->GetCardData(CardId) : nullptr;
    if (IsClaimed() || (IsSkin() && !card)) return false;
    ProgressionMapProgress::MarkRewardClaimed(NodeIndex, Key);
    const int entry = card ? CardRewards::OweCard(*card, "progression_map")
                           : OwedRewards::Owe(IsCoins() ? CurrencyType::Coins : CurrencyType::Gems, Amount,
                                              TransactionPlacement::progression_map);
    OwedRewards::Credit(entry, origin);
    return true;
}

}  // namespace flumeway
