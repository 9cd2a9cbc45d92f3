// What designers set for the chest room: where its keys lie, how its chests move, and what they hold.
#pragma once

#include "game/foundation/ExportableScripableObject.h"

namespace flumeway {

enum class ChestRoomChestRewardType { Coins = 0, Gems = 1, CardPack = 2 };
ENUM_NAMES(ChestRoomChestRewardType, Coins, Gems, CardPack)

enum class EChestRoomOpenSource { RACE_END = 0, MAIN_MENU = 1, UNKNOWN = 2 };
enum class EChestRoomClosedBy { PROGRAMMATIC = 0, DECLINED_RV = 1, CLAIM = 2, UNKNOWN = 3 };
enum class EChestRoomKeysSource { ENTRY = 0, RV = 1 };

struct ChestroomPrize {
    ChestRoomChestRewardType rewardType = ChestRoomChestRewardType::Coins;
    std::string productId;  // for analytics
    int currencyValue = 0;  // of a pack: the cards that it promises
    float soundRatio = 0;

    bool IsCardPack() const { return rewardType == ChestRoomChestRewardType::CardPack; }
    static const engine::FieldTable& Fields();
};

class ChestRoomChestsConfig : public ExportableScripableObject {
    OBJECT_TYPE(ChestRoomChestsConfig, ExportableScripableObject)
public:
    std::vector<ChestroomPrize> ChestPrizes;
};

class ChestroomConfig : public engine::DataAsset {
    OBJECT_TYPE(ChestroomConfig, engine::DataAsset)
public:
    int KeyFirstSpawn = 2;                                                // level
    int SmallTier = 20, MediumTier = 50, BigTier = 100, GrandTier = 200;  // of prizes, for analytics
    float KeyProbabilityBeforeRace = 0;
    float NoThanksDelay = 3;           // seconds
    float KeyMovementDuration = 0.7f;  // half of its flight
    float ChestOpenMultiplier = 1;     // of all times of an opening
    int KeyPlacementLevelPercentage = 45;
    int RepositionDistancePercentage = 15;  // where its place is taken
    int MaxRepositions = 2;
    int GoldCoinsBeforeKey = 5;
    float KeySpawnInBouncePadChance = 0.5f;

    const char* TierOf(int rewardValue) const;
};

}  // namespace flumeway
