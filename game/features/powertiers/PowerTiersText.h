// The texts of the power tiers: each by its key, in English where the localization lacks it.
#pragma once

#include "engine/core/Format.h"
#include "game/features/powertiers/cards/PowerCard.h"
#include "game/features/powertiers/progress/SharkUpgradeSettings.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

// Pairs text keys with English fallbacks and builds the finished strings from them. Fill localizes
// a key and passes the result to SafeFormat, which drops to the fallback if the translation's
// places don't suit the number of values. The ride label takes another path: it comes back as a
// format, still to be filled with the speed and the seconds.
struct PowerTiersText {
    // SafeFormat uses a fallback without checking it, so one with places must stay within the
    // values its caller passes.
    static constexpr std::string_view SpeedToastKey = "power_tier_toast_up", SpeedToastFallback = "Up";
    static constexpr std::string_view SharkToastKey = "power_tier_toast_ready", SharkToastFallback = "Ready";
    static constexpr std::string_view SpeedLabelKey = "SPEED", SpeedLabelFallback = "Speed";
    static constexpr std::string_view FlyingLabelKey = "power_tier_flying", FlyingLabelFallback = "Flying speed";
    // Serves twice: as the label above tier 2, and as the name of a form other than Speed and
    // Mega.
    static constexpr std::string_view SharkLabelKey = "SHARK", SharkLabelFallback = "Shark";
    static constexpr std::string_view SharkModeKey = "SHARK_MODE", SharkModeFallback = "SHARK MODE";
    static constexpr std::string_view SharkTutorialTitleKey = "shark_tutorial_title",
                                      SharkTutorialTitleFallback = "Shark ready!";
    static constexpr std::string_view SharkTutorialTextKey = "shark_tutorial_text",
                                      SharkTutorialTextFallback = "Ride a Shark and smash everything!";
    static constexpr std::string_view SharkLevelKey = "shark_level", SharkLevelFallback = "Shark Lvl {0}";
    static constexpr std::string_view SharkFormSpeedKey = "shark_form_speed", SharkFormSpeedFallback = "Speed shark";
    static constexpr std::string_view SharkFormMegaKey = "shark_form_mega", SharkFormMegaFallback = "Mega shark";
    // Value 0 is the form's name and value 1 the level. The fallback leaves out the name, which is
    // allowed, as an unused value doesn't fail the check.
    static constexpr std::string_view SharkNextFormKey = "shark_next_form",
                                      SharkNextFormFallback = "Shark Evolves at Lvl {1}!";
    static constexpr std::string_view SharkSpeedKey = "shark_upgrade_speed", SharkSpeedFallback = "Speed";
    static constexpr std::string_view SharkDurationKey = "shark_upgrade_duration", SharkDurationFallback = "Duration";
    static constexpr std::string_view SharkChargeKey = "shark_upgrade_charge", SharkChargeFallback = "Charging";
    // The localization is asked for exactly this key, so renaming it to match the constant would
    // lose the translation unless the new key exists there too.
    static constexpr std::string_view SharkMaxLevelKey = "SLINGSHOT_MAX_LEVEL", SharkMaxLevelFallback = "Max level";
    static constexpr std::string_view LevelWordKey = "LEVEL", LevelWordFallback = "LEVEL";
    // Keep the bare "{0}" in the fallback: BuildRideLabelFormat searches for it without a further
    // check, and std::string::replace throws when the position isn't found.
    static constexpr std::string_view SharkSecondsKey = "shark_seconds", SharkSecondsFallback = "{0}s";
    static constexpr std::string_view LevelKey = "power_level_label", LevelFallback = "Power Lv. {0}";
    static constexpr std::string_view ChooseKey = "power_level_choose", ChooseFallback = "Choose a new power!";
    static constexpr std::string_view UnlocksSpeedKey = "power_level_unlocks_speed",
                                      UnlocksSpeedFallback = "Unlocks the speed tier!";
    static constexpr std::string_view UnlocksFlyingKey = "power_level_unlocks_flying",
                                      UnlocksFlyingFallback = "Unlocks flying speed!";
    static constexpr std::string_view MaxLevelHintKey = "power_level_max_hint",
                                      MaxLevelHintFallback = "Every power level is learned";
    static constexpr std::string_view BuyKey = "BUY", BuyFallback = "Buy";
    static constexpr std::string_view FreeKey = "power_level_free", FreeFallback = "Free!";
    static constexpr std::string_view LearnedKey = "power_level_learned", LearnedFallback = "Learned powers";
    static constexpr std::string_view LearnedEmptyKey = "power_level_learned_empty",
                                      LearnedEmptyFallback = "No power learned yet";
    static constexpr std::string_view LearnedLevelKey = "power_level_learned_level", LearnedLevelFallback = "Lv. {0}";
    static constexpr std::string_view NotEnoughCoinsKey = "NOT_ENOUGH_COINS",
                                      NotEnoughCoinsFallback = "Not enough coins";
    static constexpr std::string_view NotEnoughGemsKey = "NOT_ENOUGH_GEMS", NotEnoughGemsFallback = "Not enough gems";
    static constexpr std::string_view NoAdKey = "power_level_no_ad", NoAdFallback = "No ad available, try again later";
    static constexpr std::string_view CommonKey = "COMMON", CommonFallback = "Common";
    static constexpr std::string_view RareKey = "RARE", RareFallback = "Rare";
    static constexpr std::string_view EpicKey = "EPIC", EpicFallback = "Epic";
    static constexpr std::string_view LegendaryKey = "power_card_legendary", LegendaryFallback = "Legendary";
    static constexpr std::string_view NewKey = "NEW", NewFallback = "NEW";
    static constexpr std::string_view UnlockedSpeedKey = "power_tier_unlocked_speed",
                                      UnlockedSpeedFallback = "Speed power up";
    static constexpr std::string_view UnlockedFlyingKey = "power_tier_unlocked_flying",
                                      UnlockedFlyingFallback = "Flying speed up";
    static constexpr std::string_view UnlockedKey = "power_tier_unlocked", UnlockedFallback = "Unlocked!";
    // Has no fallback beside it; HasKey can tell beforehand whether there is a text.
    static constexpr std::string_view DoubleTapKey = "power_tier_double_tap";
    // Place 0 takes the speed; the trailing spaces part it from the seconds that are appended.
    static constexpr std::string_view RideSpeedFormat = "x{0:2}   ";  // as labels count decimals
    static constexpr std::string_view RideSecondsArg = "{1:1}";

    static bool HasKey(std::string_view key);
    static std::string Localize(std::string_view key, std::string_view fallback);

    // A translator's braces may be wrong, or ask for a value that there isn't.
    static bool IsWellFormed(std::string_view format, int valueCount);
    template <class... Args>
    static std::string SafeFormat(std::string_view format, std::string_view fallbackFormat, const Args&... args) {
        // The number of arguments is the number of values: a translation with "{1}" and only one
        // value would ask for a missing one, so the fallback format is used instead.
        return engine::Format(IsWellFormed(format, sizeof...(Args)) ? format : fallbackFormat, args...);
    }
    template <class... Args>
    static std::string Fill(std::string_view key, std::string_view fallback, const Args&... args) {
        // The string from Localize is a temporary that lives until SafeFormat returns, so the view
        // taken of it stays valid.
        return SafeFormat(Localize(key, fallback), fallback, args...);
    }

    static std::string GetSharkLevel(int level) { return Fill(SharkLevelKey, SharkLevelFallback, level); }
    static std::string GetSharkFormName(SharkForm form);
    static std::string GetSharkNextForm(SharkForm form, int level) {
        // For level 15 the fallback gives "Shark Evolves at Lvl 15!", while a translation may also
        // name the form with "{0}".
        return Fill(SharkNextFormKey, SharkNextFormFallback, GetSharkFormName(form), level);
    }
    // Takes the number as text, so the caller settles its decimals: "3.5" gives "3.5s" with the
    // fallback.
    static std::string GetSeconds(std::string_view number) {
        return Fill(SharkSecondsKey, SharkSecondsFallback, number);
    }
    static std::string GetRideLabelFormat() {
        // The pattern goes in unfilled, because its "{0}" must survive to be renumbered.
        return BuildRideLabelFormat(Localize(SharkSecondsKey, SharkSecondsFallback));
    }
    static std::string BuildRideLabelFormat(std::string_view secondsPattern);  // takes the speed and the seconds left
    // 1 and 2 name the tier that opens; another number gives the general invitation to choose.
    static std::string GetOfferSubtitle(int unlockedTier);
    static std::string GetUnlockedTierLine(int tier);
    static std::string GetTierLabel(int tier);
    static std::string GetNotEnough(CurrencyType lacking);  // gems, else coins
    static std::string GetRarityLabel(PowerCardRarity rarity);
};

}  // namespace flumeway
