/*
 * Reads floats and doubles through one template over fast_float, which then turns away words and
 * values that do not fit the type.
 */
#include "engine/core/Numbers.h"

#include <fast_float/fast_float.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

template <class T>
std::from_chars_result ReadFraction(const char* from, const char* to, T& value) {
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    T found = 0;
    const auto [end, error] = fast_float::from_chars(from, to, found);
    // "inf" and "nan" end with something else.
    if (error == std::errc::invalid_argument || !(isDigit(end[-1]) || end[-1] == '.'))
        return {from, std::errc::invalid_argument};
    // Only digits before the exponent tell a true zero from one that came of underflow: "0e5" is
    // zero, "1e-999" is out of range.
    const char* const power = std::find_if(from, end, [](char c) { return c == 'e' || c == 'E'; });
    const bool isTooSmall = found == 0 && std::any_of(from, power, [](char c) { return c >= '1' && c <= '9'; });
    if (isTooSmall || std::isinf(found)) return {end, std::errc::result_out_of_range};
    // Reached on success alone, so a failed read leaves the caller's value as it was.
    value = found;
    return {end, std::errc()};
}

}  // namespace

std::from_chars_result FromChars(const char* from, const char* to, float& value) {
    return ReadFraction(from, to, value);
}
std::from_chars_result FromChars(const char* from, const char* to, double& value) {
    return ReadFraction(from, to, value);
}

}  // namespace engine
