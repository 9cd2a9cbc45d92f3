/*
 * Fills the places of a pattern with values. FormatList finds the places and hands each value with
 * its form to FormatValue::AppendTo, directly or through a Culture. AppendTo takes a lettered form
 * such as F2 or falls to AppendCustom; both round with Rounded, which works on the decimal text
 * from ShortestText. The helpers look for '-' and '.' in that text, so a culture's own signs may
 * come in only after AppendTo.
 */
#include "engine/core/Format.h"

#include "engine/core/FormatCulture.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

namespace engine {
namespace {

template <class T>
std::string ShortestText(T value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    char buffer[64];
    const T size = std::abs(value);
    // Zero is tested apart, or it would count as tiny and get an exponent. Fixed text is kept to
    // sizes from 0.00001 to below 1e15, so it fits the buffer.
    const auto format =
        size != 0 && (size < T(1e-5) || size >= T(1e15)) ? std::chars_format::scientific : std::chars_format::fixed;
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, format).ptr;
    return {buffer, end};
}

// Digits with so many decimals; ties away from zero, on the decimal text that a person sees.
std::string Rounded(double value, bool single, int decimals) {
    if (!std::isfinite(value)) return ShortestText(value);
    decimals = std::clamp(decimals, 0, 30);
    // A float goes back to float first: 0.1f kept in a double would otherwise read
    // 0.10000000149011612 and be rounded by digits that nobody wrote.
    std::string digits = single ? ShortestText(float(value)) : ShortestText(value);
    // A text with an exponent can't be cut at a decimal, so to_chars rounds the number itself. The
    // largest double has 309 whole digits, which with 30 decimals fit the buffer.
    if (digits.find('e') != std::string::npos) {
        char buffer[512];
        const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals).ptr;
        return {buffer, end};
    }
    size_t point = digits.find('.');
    if (point == std::string::npos) {
        point = digits.size();
        if (decimals > 0) digits += '.';
    }
    // The length to keep: 2.345 with two decimals has its point at 1, so four characters stay, and
    // the 5 behind them rounds up to 2.35. Without decimals the point goes too, and the digit
    // after it decides.
    const size_t wanted = point + (decimals > 0 ? 1 + size_t(decimals) : 0);
    if (digits.size() <= wanted) {
        digits.append(wanted - digits.size(), '0');
        return digits;
    }
    const size_t next = decimals > 0 ? wanted : point + 1;
    const bool up = next < digits.size() && digits[next] >= '5';
    digits.resize(wanted);
    if (up) {
        // Carries leftwards past the point: 9.99 with one decimal is cut to 9.9, turns to 0.0 and
        // gets a 1 in front, 10.0. After a minus the 1 goes in behind the sign.
        size_t i = digits.size();
        while (i > 0) {
            char& digit = digits[--i];
            if (digit == '.') continue;
            if (digit == '-') {
                digits.insert(i + 1, 1, '1');
                return digits;
            }
            if (digit != '9') {
                ++digit;
                return digits;
            }
            digit = '0';
        }
        digits.insert(0, 1, '1');
    }
    return digits;
}

void Group(std::string& digits) {  // 1234567.8 -> 1,234,567.8
    size_t end = std::min(digits.find('.'), digits.size());
    // Starting behind the minus keeps -123456 from becoming -,123,456.
    const size_t start = digits[0] == '-' ? 1 : 0;
    while (end > start + 3) digits.insert(end -= 3, 1, ',');
}

// Has to follow the rounding, which can leave a minus before mere zeros: -0.001 with two decimals
// is -0.00 and becomes 0.00.
void DropMinusZero(std::string& digits) {
    if (digits[0] == '-' && digits.find_first_of("123456789") == std::string::npos) digits.erase(0, 1);
}

// "0.##", "#,##0.0", "00": zeros are always written, hashes only where there is a digit.
void AppendCustom(std::string& out, double value, bool single, std::string_view pattern) {
    const size_t first = pattern.find_first_of("0#");
    if (first == std::string_view::npos) {
        out += pattern;
        return;
    }
    size_t last = pattern.find_last_of("0#");
    const std::string_view core = pattern.substr(first, last - first + 1);
    const size_t point = core.find('.');
    const std::string_view whole = core.substr(0, point);
    const std::string_view fraction = point == std::string_view::npos ? std::string_view{} : core.substr(point + 1);
    const bool percent = pattern.find('%') != std::string_view::npos;
    std::string digits = Rounded(percent ? value * 100 : value, single && !percent, int(fraction.size()));
    const size_t needed = size_t(std::count(fraction.begin(), fraction.end(), '0'));
    // Rounded has filled the decimals of hashes too; zeros beyond the required ones go again. With
    // 0.##, 2.50 becomes 2.5, and 2.00 loses its point as well.
    if (!fraction.empty()) {
        size_t decimals = fraction.size();
        while (decimals > needed && digits.back() == '0') {
            digits.pop_back();
            --decimals;
        }
        if (decimals == 0) digits.pop_back();
    }
    DropMinusZero(digits);
    const size_t sign = digits[0] == '-' ? 1 : 0;
    const size_t wholeZeros = size_t(std::count(whole.begin(), whole.end(), '0'));
    size_t wholeDigits = std::min(digits.find('.'), digits.size()) - sign;
    // Without a zero before the pattern's point the lone 0 goes: #.## writes 0.5 as .5. Where no
    // decimals are left it stays, so zero is still written as 0.
    if (wholeZeros == 0 && wholeDigits == 1 && digits[sign] == '0' && digits.size() > sign + 1)
        digits.erase(sign, 1), wholeDigits = 0;
    if (wholeDigits < wholeZeros) digits.insert(sign, wholeZeros - wholeDigits, '0');
    // Comes after the filling with zeros, so that these are grouped too: 0,000 writes 7 as 0,007.
    if (whole.find(',') != std::string_view::npos) Group(digits);
    out += pattern.substr(0, first);
    out += digits;
    out += pattern.substr(last + 1);
}

int Digits(std::string_view text, int otherwise) {
    int value = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return std::clamp(value, 0, 60);
}

}  // namespace

std::string ToText(float value) { return ShortestText(value); }
std::string ToText(double value) { return ShortestText(value); }

void FormatValue::AppendTo(std::string& out, std::string_view pattern) const {
    if (kind == Kind::Text) {
        out += text;
        return;
    }
    if (kind == Kind::Boolean) {
        out += integer ? "True" : "False";
        return;
    }
    const bool single = kind == Kind::Single;
    const bool whole = kind == Kind::Integer || kind == Kind::Unsigned;
    const double value = kind == Kind::Unsigned ? double(uint64_t(integer)) : whole ? double(integer) : number;
    std::string plain = kind == Kind::Unsigned ? std::to_string(uint64_t(integer))
                        : whole                ? std::to_string(integer)
                        : single               ? ShortestText(float(value))
                                               : ShortestText(value);
    const char letter = pattern.empty() ? 'G' : char(pattern[0] & ~0x20);
    // At most two digits behind the first character, as in F2. The pattern 00 passes too, but
    // matches no letter below and ends in AppendCustom.
    const bool standard = pattern.size() <= 3 && pattern.find_first_not_of("0123456789", 1) == std::string_view::npos;
    if (pattern.empty() || (letter == 'G' && standard)) {
        out += plain;
    } else if (standard && (letter == 'F' || letter == 'N' || letter == 'P')) {
        const int decimals = Digits(pattern.substr(1), 2);
        std::string digits;
        // Integers keep their own digits, since beyond 2^53 a double no longer holds each of them
        // exactly.
        if (whole && letter != 'P') {
            digits = plain;
            if (decimals > 0) digits += '.', digits.append(size_t(decimals), '0');
        } else {
            digits = Rounded(letter == 'P' ? value * 100 : value, single && letter != 'P', decimals);
        }
        DropMinusZero(digits);
        if (letter != 'F') Group(digits);
        out += digits;
        if (letter == 'P') out += " %";
    } else if (standard && (letter == 'D' || letter == 'X') && whole) {
        std::string digits = plain;
        if (letter == 'X') {
            char buffer[20];
            // Negative numbers show as 64-bit two's complement, however narrow their type was: -1
            // gives sixteen F.
            const int written =
                std::snprintf(buffer, sizeof buffer, pattern[0] == 'X' ? "%llX" : "%llx", (unsigned long long)integer);
            digits.assign(buffer, size_t(written));
        }
        const size_t sign = digits[0] == '-' ? 1 : 0;
        const size_t wanted = size_t(Digits(pattern.substr(1), 0));
        if (digits.size() - sign < wanted) digits.insert(sign, wanted - (digits.size() - sign), '0');
        out += digits;
    } else {
        AppendCustom(out, value, single, pattern);
    }
}

std::string FormatList(std::string_view pattern, std::span<const FormatValue> values, const Culture* culture) {
    std::string out;
    if (pattern.size() > 32) out.reserve(pattern.size() + values.size() * 8);  // what is short needs no memory
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            out += c;
            ++i;
            continue;
        }
        const size_t end = c == '{' ? pattern.find('}', i) : std::string_view::npos;
        size_t index = 0;
        const char* const start = pattern.data() + i + 1;
        const auto read = end == std::string_view::npos ? std::from_chars_result{start, std::errc::invalid_argument}
                                                        : std::from_chars(start, pattern.data() + end, index);
        // The read stops at the closing brace at the latest, so read.ptr can be looked at. {1:F1}
        // gives index 1 and the form F1; {name} fails at its first letter, and the loop copies it
        // character by character.
        if (read.ec != std::errc{} || (*read.ptr != ':' && *read.ptr != '}')) {
            out += c;  // no place: stands as written
            continue;
        }
        const size_t format = size_t(read.ptr - pattern.data()) + (*read.ptr == ':' ? 1 : 0);
        const std::string_view form = pattern.substr(format, end - format);
        if (index < values.size() && culture) out += culture->Number(values[index], form);
        else if (index < values.size()) values[index].AppendTo(out, form);
        i = end;
    }
    return out;
}

}  // namespace engine
