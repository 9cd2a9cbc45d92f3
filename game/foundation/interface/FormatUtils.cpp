/*
 * Turns numbers into short texts for players, with the locale, culture or game language choosing
 * the form.
 */
#include "game/foundation/interface/FormatUtils.h"

#include "engine/core/FormatCulture.h"
#include "game/foundation/texts/Localization.h"
#include "game/sdk/core/Extensions.h"

namespace flumeway {

using namespace engine;

std::string FormatUtils::FormatDistance(float distance) {
    const bool feet = PrivacyUtils::GetLocale() == "US";
    return FormatFor(Culture::Current(), feet ? "{0:N0} ft" : "{0:N0} m", distance);
}

std::string FormatUtils::FormatAmount(int amount) {
    constexpr int FirstGrouped = 10'000;
    // Negative amounts also fall below the limit and stay ungrouped; from 10,000 on, the culture
    // supplies the separator.
    return amount < FirstGrouped ? std::to_string(amount) : FormatFor(Culture::Current(), "{0:N0}", amount);
}

std::string FormatUtils::FormatPosition(int position) {
    if (Localization::LanguageCode() != LocalizationLanguageCode::englishLanguageCode) return std::to_string(position);
    constexpr const char* endings[] = {"th", "st", "nd", "rd"};  // 21 reads "21th"
    // Index 0 serves every place outside 1 to 3, so 11, 12 and 13 rightly get "th".
    return std::to_string(position) + endings[position >= 1 && position <= 3 ? position : 0];
}

}  // namespace flumeway
