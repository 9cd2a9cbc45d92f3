// Numbers from text, always written as in "-12.5e3", exact to the last bit and the same on every platform: not every
// standard library can read fractions without asking for the user's language.
#pragma once

#include <charconv>
#include <concepts>

namespace engine {

// As std::from_chars, but for "inf" and "nan", which are no numbers.
std::from_chars_result FromChars(const char* from, const char* to, float& value);
std::from_chars_result FromChars(const char* from, const char* to, double& value);
std::from_chars_result FromChars(const char* from, const char* to, std::integral auto& value) {
    return std::from_chars(from, to, value);
}

}  // namespace engine
