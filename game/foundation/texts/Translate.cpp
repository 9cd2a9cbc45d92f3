/*
 * Looks up the text of a key, rewrites its bracketed places into numbered ones and has FormatList
 * put the values in. The two functions share the rewriting and differ in how a place finds its
 * index: by the number in the brackets, or by the name among the given places.
 */
#include "game/foundation/texts/Translate.h"

#include "game/foundation/texts/Localization.h"

#include <algorithm>
#include <charconv>

namespace flumeway {

using namespace engine;

namespace {

// Turns each "{[name]}" into "{index}". The values go in afterwards, in one pass, so what they hold is no place.
template <class IndexOf>
std::string WithNumberedPlaces(std::string text, IndexOf indexOf) {
    for (size_t start = text.find("{["); start != text.npos; start = text.find("{[", start + 1)) {
        // A place that is never closed ends the search, and the rest of the text stays as it is.
        const size_t end = text.find("]}", start);
        if (end == text.npos) break;
        const size_t index = indexOf(std::string_view(text).substr(start + 2, end - start - 2));
        // Replaces from "[" through "]" and keeps the braces: "{[COUNT]}" with index 0 becomes
        // "{0}".
        text.replace(start + 1, end - start, std::to_string(index));
    }
    return text;
}

}  // namespace

std::string TranslateList(std::string_view key, std::span<const FormatValue> values) {
    // Without values the text comes back unformatted, with its places still in it.
    if (values.empty()) return Localization::GetTranslation(key);
    const auto indexOf = [](std::string_view name) {
        // from_chars leaves this 0 when the name does not begin with a digit, which is how
        // "{[PERCENTAGE]}" takes the first value.
        size_t index = 0;
        std::from_chars(name.data(), name.data() + name.size(), index);
        return index;
    };
    return FormatList(WithNumberedPlaces(Localization::GetTranslation(key), indexOf), values);
}

std::string Translate(std::string_view key, std::initializer_list<TextPlace> places) {
    std::vector<FormatValue> values;
    // The values keep the order of the places, so a position in one list is valid in the other.
    for (const TextPlace& place : places) values.push_back(place.value);
    const auto indexOf = [&](std::string_view name) {
        // An unknown name gives the number of places, one past the last value, so it does not take
        // the value of another place.
        return size_t(std::ranges::find(places, name, &TextPlace::name) - places.begin());
    };
    return FormatList(WithNumberedPlaces(Localization::GetTranslation(key), indexOf), values);
}

}  // namespace flumeway
