/*
 * Walks a pattern letter by letter and swaps unit letters for their translations, so that the
 * result is still a pattern whose places can be filled.
 */
#include "game/foundation/texts/TimeTexts.h"

#include "game/foundation/texts/Localization.h"

namespace flumeway {

std::string WithLocalUnits(std::string_view pattern) {
    constexpr std::pair<char, std::string_view> units[] = {
        {'d', "TIME_DAYS"}, {'h', "TIME_HOURS"}, {'m', "TIME_MINUTES"}, {'s', "TIME_SECONDS"}};
    std::string text;
    for (const char letter : pattern) {
        // Looks at the text built so far: in "{0}d" the "d" follows "}" and is a unit, while a "d"
        // at the very start stays a letter.
        const bool followsNumber = text.ends_with('}') || (!text.empty() && text.back() >= '0' && text.back() <= '9');
        const auto unit = std::ranges::find(units, letter, &std::pair<char, std::string_view>::first);
        // A unit whose key does not exist keeps its plain letter.
        if (followsNumber && unit != std::end(units) && Localization::KeyExist(unit->second))
            text += Localization::GetTranslation(unit->second);
        else text += letter;
    }
    return text;
}

}  // namespace flumeway
