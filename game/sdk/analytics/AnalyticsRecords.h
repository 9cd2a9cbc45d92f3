// What the game tells the maker's services about races and about things that change hands.
#pragma once

#include "engine/data/Fields.h"
#include "engine/data/Json.h"

#include <optional>

namespace flumeway {

enum class GameProgression { Linear, Event };
enum class GameMode { Race, Slingshot };
ENUM_NAMES(GameProgression, Linear, Event)
ENUM_NAMES(GameMode, Race, Slingshot)

// `eventContextProperties` are objects whose values keep their kinds: 7 and "7" are different to who reads the events.
struct GameStartedParameters {
    std::string level;
    int ordinal = 0;
    int loop = 1;
    std::string levelDefinitionID;
    GameProgression progression = GameProgression::Linear;
    int levelMoves = 0;
    int additionalMovesGranted = 0;
    std::optional<float> numberOfObjectives;
    GameMode gameMode = GameMode::Race;
    std::string seed;
    engine::Json eventContextProperties = engine::Json::Object();
};

struct GameFinishedParameters {
    int gameDuration = 0;
    std::string level;
    bool status = false;  // won
    float score = 0;
    std::string levelDefinitionID = "level";
    std::string gameEndReason;  // the name of the game's own value
    std::optional<int> nbStars, movesUsed, movesLeft, objectivesLeft;
    float softCurrencyUsed = 0, hardCurrencyUsed = 0;
    int egpsUsed = 0, egpsRvUsed = 0;  // second chances, and those of them for a video
    std::optional<int> levelMoves, additionalMovesGranted, egpMoves, nbInGameBoostersUsed;
    engine::Json eventContextProperties = engine::Json::Object();
};

enum class ItemType { soft_currency = 0, hard_currency = 1, consumable = 2, persistent = 3, other = 4, unknown = 5 };
enum class TransactionType { In = 0, Out = 1 };
enum class ResourceType { COINS, GEMS, ENERGY, HEARTS, XP, TOKENS, KEYS, MATERIALS, TICKETS, OTHER };
enum class CurrencyUsed { None, SoftCurrency, HardCurrency, RealMoney };
ENUM_NAMES(ItemType, soft_currency, hard_currency, consumable, persistent, other, unknown)
ENUM_NAMES(TransactionType, In, Out)
ENUM_NAMES(ResourceType, COINS, GEMS, ENERGY, HEARTS, XP, TOKENS, KEYS, MATERIALS, TICKETS, OTHER)
ENUM_NAMES(CurrencyUsed, None, SoftCurrency, HardCurrency, RealMoney)

struct ItemTransactionInfo {
    std::string itemName;
    ItemType itemType = ItemType::unknown;
};

struct ItemTransactionParameters {
    ItemTransactionInfo item;
    double nbUnits = 0;
    TransactionType transactionType = TransactionType::In;
    std::optional<ResourceType> resourceType;
    std::string level;
    std::optional<double> unitCost;
    CurrencyUsed currencyUsed = CurrencyUsed::None;
    std::optional<double> balance;  // after it
    std::string iapLocalCurrency, placement, subPlacement, placementId;
    engine::Json eventContextProperties = engine::Json::Object();
};

}  // namespace flumeway
