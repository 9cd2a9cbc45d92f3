// All texts are UTF-8; this is the one place that takes them apart. A letter here is one code point.
#pragma once

#include <string>
#include <string_view>

namespace engine {

struct Utf8 {
    static constexpr char32_t Broken = 0xFFFD;  // what bytes that are no letter read as

    static char32_t Next(std::string_view text, size_t& at);  // the letter at that byte; moves `at` behind it
    static void Append(std::string& text, char32_t letter);
    static int Count(std::string_view text);
    static std::string_view Cut(std::string_view text, size_t bytes);  // at most that long, never within a letter
};

}  // namespace engine
