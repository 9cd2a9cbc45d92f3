// Questions about ids and keys, whose letters are all Latin.
#pragma once

#include <algorithm>
#include <string_view>

namespace flumeway {

// Trims, tests and compares short texts byte by byte without a locale, so it also works in
// constant expressions. Only "A" to "Z" fold to lower case; an accented letter equals just itself.
struct PlainText {
    static constexpr std::string_view Trim(std::string_view text) {
        constexpr std::string_view Space = " \t\r\n";
        const size_t first = text.find_first_not_of(Space);
        // For a text of nothing but blanks, substr would get npos as its start and throw.
        return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(Space) - first + 1);
    }
    static constexpr bool IsBlank(std::string_view text) { return Trim(text).empty(); }
    static constexpr bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
        const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; };
        return std::ranges::equal(a, b, {}, lower, lower);
    }
};

}  // namespace flumeway
