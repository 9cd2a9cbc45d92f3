/*
 * Looks up texts with a fallback and guards the places in translated formats. Localize serves the
 * getters, and IsWellFormed decides for SafeFormat whether a translation may be used. The getters
 * by form, tier, currency and rarity give unlisted values a default text, so an unexpected number
 * still yields a label.
 */
#include "game/features/powertiers/PowerTiersText.h"

#include "game/foundation/texts/Localization.h"

#include <algorithm>
#include <charconv>

namespace flumeway {

bool PowerTiersText::HasKey(std::string_view key) { return Localization::KeyExist(key); }

std::string PowerTiersText::Localize(std::string_view key, std::string_view fallback) {
    return HasKey(key) ? Localization::GetTranslation(key) : std::string(fallback);
}

// Accepts doubled braces and places numbered from 0 to valueCount - 1. With one value "{0}s" and
// "{0:1}" pass, while "{1}", "{}" and a lone "}" fail. What follows the colon isn't checked.
bool PowerTiersText::IsWellFormed(std::string_view format, int valueCount) {
    constexpr size_t Nowhere = std::string_view::npos;
    for (size_t at = format.find_first_of("{}"); at != Nowhere; at = format.find_first_of("{}", at + 1)) {
        if (at + 1 < format.size() && format[at + 1] == format[at]) {  // a brace as such
            ++at;
            continue;
        }
        const size_t end = format.find_first_of("{}", at + 1);
        if (format[at] == '}' || end == Nowhere || format[end] != '}') return false;
        int index = -1;
        // Without digits, or on overflow, index keeps its -1 and the next line rejects the format.
        // Reading *rest stays in bounds because end is a closing brace.
        const char* const rest = std::from_chars(format.data() + at + 1, format.data() + end, index).ptr;
        if (index < 0 || index >= valueCount || (*rest != '}' && *rest != ':')) return false;
        at = end;
    }
    return true;
}

std::string PowerTiersText::GetSharkFormName(SharkForm form) {
    if (form == SharkForm::Speed) return Localize(SharkFormSpeedKey, SharkFormSpeedFallback);
    if (form == SharkForm::Mega) return Localize(SharkFormMegaKey, SharkFormMegaFallback);
    return Localize(SharkLabelKey, SharkLabelFallback);
}

std::string PowerTiersText::BuildRideLabelFormat(std::string_view secondsPattern) {
    constexpr std::string_view Place = "{0}";
    // Only a bare "{0}" can be swapped below, so a pattern with "{0:1}" or a second place gives
    // way to the fallback.
    const bool isUsable = std::ranges::count(secondsPattern, '{') == 1 &&
                          std::ranges::count(secondsPattern, '}') == 1 &&
                          secondsPattern.find(Place) != std::string_view::npos;
    std::string seconds(isUsable ? secondsPattern : SharkSecondsFallback);
    // In the ride label value 0 is the speed, so the seconds move to value 1: "{0}s" becomes
    // "x{0:2}   {1:1}s".
    return std::string(RideSpeedFormat) + seconds.replace(seconds.find(Place), Place.size(), RideSecondsArg);
}

std::string PowerTiersText::GetOfferSubtitle(int unlockedTier) {
    if (unlockedTier == 1) return Localize(UnlocksSpeedKey, UnlocksSpeedFallback);
    if (unlockedTier == 2) return Localize(UnlocksFlyingKey, UnlocksFlyingFallback);
    return Localize(ChooseKey, ChooseFallback);
}

std::string PowerTiersText::GetUnlockedTierLine(int tier) {
    return tier == 2 ? Localize(UnlockedFlyingKey, UnlockedFlyingFallback)
                     : Localize(UnlockedSpeedKey, UnlockedSpeedFallback);
}

std::string PowerTiersText::GetTierLabel(int tier) {
    // Tiers below 1 get the speed label too.
    if (tier > 2) return Localize(SharkLabelKey, SharkLabelFallback);
    return tier == 2 ? Localize(FlyingLabelKey, FlyingLabelFallback) : Localize(SpeedLabelKey, SpeedLabelFallback);
}

std::string PowerTiersText::GetNotEnough(CurrencyType lacking) {
    return lacking == CurrencyType::Gems ? Localize(NotEnoughGemsKey, NotEnoughGemsFallback)
                                         : Localize(NotEnoughCoinsKey, NotEnoughCoinsFallback);
}

std::string PowerTiersText::GetRarityLabel(PowerCardRarity rarity) {
    switch (rarity) {
        case PowerCardRarity::Rare: return Localize(RareKey, RareFallback);
        case PowerCardRarity::Epic: return Localize(EpicKey, EpicFallback);
        case PowerCardRarity::Legendary: return Localize(LegendaryKey, LegendaryFallback);
        default: return Localize(CommonKey, CommonFallback);
    }
}

}  // namespace flumeway
