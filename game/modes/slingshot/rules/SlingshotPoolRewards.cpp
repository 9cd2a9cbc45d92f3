/*
 * Reads from a JSON text what each pool gives, books won rewards as debts and pays them when they
 * are claimed. GetRewards parses the text at each call and hands out copies. Owe books a reward in
 * OwedRewards and keeps the entry numbers in the reward itself, and GrantReward credits just those
 * entries. A reward must therefore go through Owe first, and GrantReward needs that same object or
 * a copy taken afterwards.
 */
#include "game/modes/slingshot/rules/SlingshotPoolRewards.h"

#include <cctype>

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/shop/economy/OwedRewards.h"

namespace flumeway {

using namespace engine;

// The quoted names are those in the JSON text, so the members can be renamed without touching the
// format. owedEntries is left out because it arises only when a reward is won.
FIELDS(SlingshotPoolReward, FIELD_AS(RewardType, "_rewardType"), FIELD_AS(RewardAmount, "_rewardAmount"))
FIELDS(SlingshotPoolRewardEntry, FIELD_AS(PoolNumber, "_poolNumber"), FIELD_AS(Rewards, "_rewards"))
FIELDS(SlingshotPoolRewardsConfig, FIELD_AS(Pools, "SlingshotPoolsRewards"))

SlingshotPoolRewardsConfig SlingshotPoolRewards::Parse(std::string_view json) {
    SlingshotPoolRewardsConfig config;
    try {
        // A blank text is no error: it skips the parser and leaves the list of pools empty.
        if (!PlainText::Trim(json).empty()) OverwriteFromJson(config, json, "SlingshotPoolRewardsJson");
    } catch (const JsonError& error) {
        Log::Error("[SlingshotPoolRewards] Invalid SlingshotPoolRewardsJson: {0}", error.what());
    }
    return config;
}

std::vector<SlingshotPoolReward> SlingshotPoolRewards::GetRewards(std::string_view json, int poolNumber) {
    const SlingshotPoolRewardsConfig config = Parse(json);
    // The first entry with this number that has rewards wins. An empty one before it is passed
    // over, and the lists of duplicates are not joined.
    for (const SlingshotPoolRewardEntry& pool : config.Pools)
        if (pool.PoolNumber == poolNumber && !pool.Rewards.empty()) return pool.Rewards;
    return {};
}

SlingshotPoolRewardType SlingshotPoolRewards::ParseType(std::string_view text) {
    using enum SlingshotPoolRewardType;
    // Case, spaces, underscores and hyphens do not matter: "Card_Packs" becomes "cardpacks" and,
    // once its last s is cut, "cardpack". The cast is needed because tolower is undefined for
    // negative char values.
    std::string name;
    for (const char letter : text)
        if (letter != ' ' && letter != '_' && letter != '-')
            name += char(std::tolower(static_cast<unsigned char>(letter)));
    // These two are matched before the last s is cut, so they count in the plural only; the names
    // further down work in singular and plural.
    if (name == "coins") return Coins;
    if (name == "gems") return Gems;
    if (name.ends_with('s')) name.pop_back();
    return name == "cardpack"          ? CardPacks
           : name == "slingshotticket" ? SlingshotTickets
           : name == "slingcoin"       ? SlingCoins
                                       : None;
}

CurrencyType SlingshotPoolRewards::GetCurrencyType(const SlingshotPoolReward& reward) {
    switch (ParseType(reward.RewardType)) {
        case SlingshotPoolRewardType::Coins: return CurrencyType::Coins;
        case SlingshotPoolRewardType::Gems: return CurrencyType::Gems;
        case SlingshotPoolRewardType::SlingshotTickets: return CurrencyType::SlingshotTicket;
        case SlingshotPoolRewardType::SlingCoins: return CurrencyType::SlingCoin;
        default: return CurrencyType::None;
    }
}

// Call it once for each reward won, since every call adds entries to those already there. An
// amount of zero or less books nothing, and GrantReward then has nothing to pay.
void SlingshotPoolRewards::Owe(SlingshotPoolReward& reward) {
    if (reward.RewardAmount <= 0) return;
    if (ParseType(reward.RewardType) == SlingshotPoolRewardType::CardPacks) {
        // Each pack gets an entry of its own, so 3 packs make 3 entries, while a currency is
        // booked as one entry with the whole amount.
        for (int i = 0; i < reward.RewardAmount; ++i)
            reward.owedEntries.push_back(CardRewards::OwePack(CardRarity::None, {}));
    } else if (const CurrencyType currency = GetCurrencyType(reward); currency != CurrencyType::None) {
        reward.owedEntries.push_back(
            OwedRewards::Owe(currency, reward.RewardAmount, TransactionPlacement::slingshot_pool_reward));
    } else {
        Log::Warning("[SlingshotPoolRewards] Unknown reward type '{0}'", reward.RewardType);
    }
}

void SlingshotPoolRewards::GrantReward(const SlingshotPoolReward& owed, Ref<SceneObject> origin) {
    // Type and amount are not looked at again: what Owe booked is what gets paid.
    for (const int entry : owed.owedEntries) OwedRewards::Credit(entry, origin);
}

// The card whose own heap is nearest in size gives the picture.
Ref<CardData> SlingshotPoolRewards::TryCreateCardData(const SlingshotPoolReward& reward) {
    const CurrencyType currency = GetCurrencyType(reward);
    const Ref<CardManager> cards = CardManager::Registered();
    // Card packs have no currency, so they end here with no card, as do unknown types.
    if (currency == CurrencyType::None || reward.RewardAmount < 1 || !cards) return nullptr;
    // With cards worth 100 and 500 and a reward of 250 the gaps are 150 and 250, so the card of
    // 100 is taken and its clone shows 250.
    const auto gap = [&](const CurrencyCardSettings* card) { return Abs(card->Value() - reward.RewardAmount); };
    const bool isOfThisMode = currency == CurrencyType::SlingCoin || currency == CurrencyType::SlingshotTicket;
    const CurrencyCardSettings* nearest = nullptr;
    for (const Ref<CardData>& card : isOfThisMode ? cards->SlingshotCurrencyCards() : cards->CurrencyCards()) {
        const CurrencyCardSettings* const settings = card->CurrencySettings();
        // The test for nearest must come before gap(nearest), which would read through null on the
        // first match. On equal gaps the earlier card stays.
        if (settings && settings->GetCurrencyType() == currency && (!nearest || gap(settings) < gap(nearest)))
            nearest = settings;
    }
    return nearest ? new CardData(nearest->CloneWithValue(reward.RewardAmount)) : nullptr;
}

}  // namespace flumeway
