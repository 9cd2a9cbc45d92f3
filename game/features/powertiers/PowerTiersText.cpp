#include "game/features/powertiers/PowerTiersText.h"

#include "game/foundation/texts/Localization.h"

#include <algorithm>
#include <charconv>

namespace flumeway {

bool PowerTiersText::HasKey(std::string_view key) { return Localization::KeyExist(key); }

std::string PowerTiersText::Localize(std::string_view key, std::string_view fallback) {
    return HasKey(key) ? Localization::GetTranslation(key) : std::string(fallback);
}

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
        const char* const rest = std::from_chars(format.data() + at + 1, format.data() + end, index).ptr;
        if (index < 0 || index >= valueCount || (*rest != '}' && *rest != ':')) return false;
        at = end;
    }
    return true;
}

std::string PowerTiersText::GetSharkFormName(SharkForm form) {
    return Localize(form == SharkForm::Speed ? SharkFormSpeed : form == SharkForm::Mega ? SharkFormMega : SharkLabel);
}

std::string PowerTiersText::BuildRideLabelFormat(std::string_view secondsPattern) {
    constexpr std::string_view Place = "{0}";
    const bool isUsable = std::ranges::count(secondsPattern, '{') == 1 &&
                          std::ranges::count(secondsPattern, '}') == 1 &&
                          secondsPattern.find(Place) != std::string_view::npos;
    std::string seconds(isUsable ? secondsPattern : SharkSeconds.Fallback);
    return std::string(RideSpeedFormat) + seconds.replace(seconds.find(Place), Place.size(), RideSecondsArg);
}

std::string PowerTiersText::GetOfferSubtitle(int unlockedTier) {
    return Localize(unlockedTier == 1 ? UnlocksSpeed : unlockedTier == 2 ? UnlocksFlying : Choose);
}

std::string PowerTiersText::GetRarityLabel(PowerCardRarity rarity) {
    switch (rarity) {
        case PowerCardRarity::Rare: return Localize(Rare);
        case PowerCardRarity::Epic: return Localize(Epic);
        case PowerCardRarity::Legendary: return Localize(Legendary);
        default: return Localize(Common);
    }
}

}  // namespace flumeway
