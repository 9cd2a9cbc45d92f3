// All that the power tiers remember of a player, as one stored text with the one before it as a backup.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

struct PowerLevelSaveData {
    int Level = 0;
    std::vector<std::string> Cards;  // learned, in the order of their purchase
    int RvBank = 0;                  // videos that were watched and not yet spent
    bool TabFtueDone = false;
    int RacesSinceBotShark = 0;
    int BotSharkInterval = 0;  // races; 0 until it is first set
    bool FirstSharkDone = false;
    int SharkSpeedLevel = 0;
    int SharkDurationLevel = 0;
    int SharkChargeLevel = 0;
    bool SharkTutorialDone = false;
    static const engine::FieldTable& Fields();
};

struct PowerLevelStore {
    static constexpr std::string_view Key = "PowerTiers_Progress";
    static constexpr std::string_view PreviousKey = "PowerTiers_Progress_Previous";

    static PowerLevelSaveData Load();  // a new player's where neither text can be read
    static bool TryParse(std::string_view text, PowerLevelSaveData& data);
    static void Save(const PowerLevelSaveData& data);
    static void Clear();
};

}  // namespace flumeway
