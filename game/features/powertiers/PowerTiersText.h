// The texts of the power tiers: each by its key, in English where the localization lacks it.
#pragma once

#include "engine/core/Format.h"
#include "game/features/powertiers/cards/PowerCard.h"
#include "game/features/powertiers/progress/SharkUpgradeSettings.h"

namespace flumeway {

struct PowerTiersText {
    struct Entry {
        std::string_view Key;
        std::string_view Fallback;
    };
    static constexpr Entry SpeedToast{"power_tier_toast_up", "Up"};
    static constexpr Entry SharkToast{"power_tier_toast_ready", "Ready"};
    static constexpr Entry SpeedLabel{"SPEED", "Speed"};
    static constexpr Entry FlyingLabel{"power_tier_flying", "Flying speed"};
    static constexpr Entry SharkLabel{"SHARK", "Shark"};
    static constexpr Entry SharkMode{"SHARK_MODE", "SHARK MODE"};
    static constexpr Entry SharkTutorialTitle{"shark_tutorial_title", "Shark ready!"};
    static constexpr Entry SharkTutorialText{"shark_tutorial_text", "Ride a Shark and smash everything!"};
    static constexpr Entry SharkLevel{"shark_level", "Shark Lvl {0}"};
    static constexpr Entry SharkFormSpeed{"shark_form_speed", "Speed shark"};
    static constexpr Entry SharkFormMega{"shark_form_mega", "Mega shark"};
    static constexpr Entry SharkNextForm{"shark_next_form", "Shark Evolves at Lvl {1}!"};
    static constexpr Entry SharkSpeed{"shark_upgrade_speed", "Speed"};
    static constexpr Entry SharkDuration{"shark_upgrade_duration", "Duration"};
    static constexpr Entry SharkCharge{"shark_upgrade_charge", "Charging"};
    static constexpr Entry SharkMaxLevel{"SLINGSHOT_MAX_LEVEL", "Max level"};
    static constexpr Entry LevelWord{"LEVEL", "LEVEL"};
    static constexpr Entry SharkSeconds{"shark_seconds", "{0}s"};
    static constexpr Entry Level{"power_level_label", "Power Lv. {0}"};
    static constexpr Entry Choose{"power_level_choose", "Choose a new power!"};
    static constexpr Entry UnlocksSpeed{"power_level_unlocks_speed", "Unlocks the speed tier!"};
    static constexpr Entry UnlocksFlying{"power_level_unlocks_flying", "Unlocks flying speed!"};
    static constexpr Entry MaxLevelHint{"power_level_max_hint", "Every power level is learned"};
    static constexpr Entry Buy{"BUY", "Buy"};
    static constexpr Entry Free{"power_level_free", "Free!"};
    static constexpr Entry Learned{"power_level_learned", "Learned powers"};
    static constexpr Entry LearnedEmpty{"power_level_learned_empty", "No power learned yet"};
    static constexpr Entry LearnedLevel{"power_level_learned_level", "Lv. {0}"};
    static constexpr Entry NotEnoughCoins{"NOT_ENOUGH_COINS", "Not enough coins"};
    static constexpr Entry NotEnoughGems{"NOT_ENOUGH_GEMS", "Not enough gems"};
    static constexpr Entry NoAd{"power_level_no_ad", "No ad available, try again later"};
    static constexpr Entry Common{"COMMON", "Common"};
    static constexpr Entry Rare{"RARE", "Rare"};
    static constexpr Entry Epic{"EPIC", "Epic"};
    static constexpr Entry Legendary{"power_card_legendary", "Legendary"};
    static constexpr Entry New{"NEW", "NEW"};
    static constexpr Entry UnlockedSpeed{"power_tier_unlocked_speed", "Speed power up"};
    static constexpr Entry UnlockedFlying{"power_tier_unlocked_flying", "Flying speed up"};
    static constexpr Entry Unlocked{"power_tier_unlocked", "Unlocked!"};
    static constexpr std::string_view DoubleTapKey = "power_tier_double_tap";
    static constexpr std::string_view RideSpeedFormat = "x{0:2}   ";  // as labels count decimals
    static constexpr std::string_view RideSecondsArg = "{1:1}";

    static bool HasKey(std::string_view key);
    static std::string Localize(std::string_view key, std::string_view fallback);
    static std::string Localize(Entry entry) { return Localize(entry.Key, entry.Fallback); }

    // A translator's braces may be wrong, or ask for a value that there isn't.
    static bool IsWellFormed(std::string_view format, int valueCount);
    template <class... Args>
    static std::string SafeFormat(std::string_view format, std::string_view fallbackFormat, const Args&... args) {
        return engine::Format(IsWellFormed(format, sizeof...(Args)) ? format : fallbackFormat, args...);
    }
    template <class... Args>
    static std::string Fill(Entry entry, const Args&... args) {
        return SafeFormat(Localize(entry), entry.Fallback, args...);
    }

    static std::string GetSharkLevel(int level) { return Fill(SharkLevel, level); }
    static std::string GetSharkFormName(SharkForm form);
    static std::string GetSharkNextForm(SharkForm form, int level) {
        return Fill(SharkNextForm, GetSharkFormName(form), level);
    }
    static std::string GetSeconds(std::string_view number) { return Fill(SharkSeconds, number); }
    static std::string GetRideLabelFormat() { return BuildRideLabelFormat(Localize(SharkSeconds)); }
    static std::string BuildRideLabelFormat(std::string_view secondsPattern);  // takes the speed and the seconds left
    static std::string GetOfferSubtitle(int unlockedTier);
    static std::string GetUnlockedTierLine(int tier) { return Localize(tier == 2 ? UnlockedFlying : UnlockedSpeed); }
    static std::string GetTierLabel(int tier) {
        return Localize(tier > 2 ? SharkLabel : tier == 2 ? FlyingLabel : SpeedLabel);
    }
    static std::string GetRarityLabel(PowerCardRarity rarity);
};

}  // namespace flumeway
