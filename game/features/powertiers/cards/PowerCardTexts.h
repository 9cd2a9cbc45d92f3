// What cards say: a title and a description for each effect, and how a value becomes the number in it.
#pragma once

#include "game/features/powertiers/cards/PowerCard.h"

namespace flumeway {

enum class PowerCardValueKind { TierShare = 0, Seconds = 1, Share = 2, TierBonusShare = 3, Meters = 4, None = 5 };
ENUM_NAMES(PowerCardValueKind, TierShare, Seconds, Share, TierBonusShare, Meters, None)

struct PowerCardTexts {
    static constexpr std::string_view LocKeyPrefix = "power_card_";

    static std::string GetTitleLocKey(PowerCardEffect effect);
    static std::string GetDescriptionLocKey(PowerCardEffect effect);
    static std::string GetTitle(PowerCardEffect effect);  // in English, as the next
    static std::string_view GetDescriptionFormat(PowerCardEffect effect);
    static PowerCardValueKind GetValueKind(PowerCardEffect effect);
};

struct PowerCardTextFormatter {
    static constexpr float PercentScale = 100;

    // `tierBonus`: the speed of the tier itself, of which a card for it shows its share.
    static std::string FormatValue(PowerCardValueKind kind, float value, float tierBonus);
    static std::string FormatNumber(float number);  // one decimal at most, halves to even
    static std::string FormatDescription(std::string_view format, PowerCardValueKind kind, float value,
                                         float tierBonus);
};

}  // namespace flumeway
