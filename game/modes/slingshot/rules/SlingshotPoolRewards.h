// What each pool gives, as the remote record's text lists it.
#pragma once

#include <vector>

#include "engine/core/Object.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class CardData;

enum class SlingshotPoolRewardType {
    None = 0,
    Coins = 1,
    Gems = 2,
    CardPacks = 3,
    SlingshotTickets = 4,
    SlingCoins = 5
};

struct SlingshotPoolReward {
    std::string RewardType;
    int RewardAmount = 0;
    std::vector<int> owedEntries = {};  // in OwedRewards, once it is won
    static const engine::FieldTable& Fields();
};

struct SlingshotPoolRewardEntry {
    int PoolNumber = 0;  // from 1
    std::vector<SlingshotPoolReward> Rewards;
    static const engine::FieldTable& Fields();
};

struct SlingshotPoolRewardsConfig {
    std::vector<SlingshotPoolRewardEntry> Pools;
    static const engine::FieldTable& Fields();
};

struct SlingshotPoolRewards {
    static SlingshotPoolRewardsConfig Parse(std::string_view json);  // a broken text is logged, and lists nothing
    static std::vector<SlingshotPoolReward> GetRewards(std::string_view json, int poolNumber);
    static SlingshotPoolRewardType ParseType(std::string_view text);
    static CurrencyType GetCurrencyType(const SlingshotPoolReward& reward);  // None for packs

    static void Owe(SlingshotPoolReward& reward);  // when it is won
    static void GrantReward(const SlingshotPoolReward& owed, engine::Ref<engine::SceneObject> origin);  // when claimed

    static engine::Ref<CardData> TryCreateCardData(
        const SlingshotPoolReward& reward);  // to show; the caller destroys it
};

}  // namespace flumeway
