// The text of a key in the chosen language, with its places filled.
//
//     Translate("LOSE_X", 120)                               "You lose {[0]}", or with "{0}" or "{0:N0}"
//     Translate("TOP_PERCENTAGE_OF_PLAYERS", 62)             a named place, "{[PERCENTAGE]}", takes the first value
//     Translate("WINS", {{"COUNT", 3}, {"WORLD", name}})     several named places
#pragma once

#include "engine/core/Format.h"

#include <initializer_list>

namespace flumeway {

struct TextPlace {
    std::string_view name;
    engine::FormatValue value;
};

std::string TranslateList(std::string_view key, std::span<const engine::FormatValue> values);
std::string Translate(std::string_view key, std::initializer_list<TextPlace> places);

template <class... Values>
std::string Translate(std::string_view key, const Values&... values) {
    const std::initializer_list<engine::FormatValue> list{engine::FormatValue(values)...};
    return TranslateList(key, {list.begin(), list.size()});
}

}  // namespace flumeway
