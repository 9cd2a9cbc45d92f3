#include "engine/core/Numbers.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <compare>
#include <cstdint>
#include <limits>
#include <vector>

namespace engine {
namespace {

// What stands in the text: digits * 10^exponent.
struct Decimal {
    const char *digits = nullptr, *end = nullptr;  // from the first that is not 0, with the point between them
    int count = 0, exponent = 0;                   // of digits; of the last one
    uint64_t first = 0;                            // the first of them as a number
    bool isNegative = false;
};

constexpr int MostInFirst = 19;        // digits that always fit
constexpr int MostExponent = 100'000;  // far beyond all that a number can hold

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Where the number ends; null when there is none.
const char* Read(const char* at, const char* const to, Decimal& read) {
    read.isNegative = at != to && *at == '-';
    if (read.isNegative) ++at;
    const auto takeDigits = [&] {
        const char* const start = at;
        for (; at != to && IsDigit(*at); ++at) {
            if (read.count == 0 && *at == '0') continue;
            if (read.count == 0) read.digits = at;
            if (++read.count <= MostInFirst) read.first = read.first * 10 + uint64_t(*at - '0');
        }
        return int(at - start);
    };
    int digits = takeDigits();
    if (at != to && *at == '.') {
        ++at;
        const int behind = takeDigits();
        digits += behind;
        read.exponent = -behind;
    }
    if (digits == 0) return nullptr;
    read.end = at;
    if (at == to || (*at != 'e' && *at != 'E')) return at;
    const char* power = at + 1;
    const bool isBelow = power != to && *power == '-';
    if (power != to && (*power == '-' || *power == '+')) ++power;
    if (power == to || !IsDigit(*power)) return at;
    int exponent = 0;
    for (; power != to && IsDigit(*power); ++power) exponent = std::min(exponent * 10 + (*power - '0'), MostExponent);
    read.exponent += isBelow ? -exponent : exponent;
    return power;
}

// A whole number of any size.
class Whole {
public:
    void TimesAdd(uint32_t by, uint32_t more) {
        uint64_t carry = more;
        for (uint32_t& word : words) {
            carry += uint64_t(word) * by;
            word = uint32_t(carry);
            carry >>= 32;
        }
        if (carry) words.push_back(uint32_t(carry));
    }
    void TimesTenTo(int power) {
        for (; power >= 9; power -= 9) TimesAdd(1'000'000'000, 0);
        for (; power > 0; --power) TimesAdd(10, 0);
    }
    void Shift(int bits) {
        if (bits >= 32) words.insert(words.begin(), size_t(bits / 32), 0);
        TimesAdd(1u << bits % 32, 0);
    }
    int Bits() const { return words.empty() ? 0 : int(words.size()) * 32 - std::countl_zero(words.back()); }
    std::strong_ordering operator<=>(const Whole& b) const {
        if (words.size() != b.words.size()) return words.size() <=> b.words.size();
        return std::lexicographical_compare_three_way(words.rbegin(), words.rend(), b.words.rbegin(), b.words.rend());
    }
    void operator-=(const Whole& b) {  // b is not larger
        int64_t carry = 0;
        for (size_t i = 0; i < words.size(); ++i) {
            carry += int64_t(words[i]) - (i < b.words.size() ? int64_t(b.words[i]) : 0);
            words[i] = uint32_t(carry);
            carry >>= 32;
        }
        while (!words.empty() && words.back() == 0) words.pop_back();
    }

private:
    std::vector<uint32_t> words;  // the lowest first; the last is not 0
};

// Divides two whole numbers bit by bit and rounds what is left over, halves to even.
template <class T>
T Exactly(const Decimal& read) {
    using Limits = std::numeric_limits<T>;
    const int size = read.exponent + read.count;  // of the number, in digits before the point
    if (size > Limits::max_exponent10 + 1) return Limits::infinity();
    if (size < Limits::min_exponent10 - Limits::digits10 - 2) return 0;
    constexpr int MostDigits = 800;  // no two numbers lie so near each other; of the rest only counts whether it is 0
    Whole above, below;
    int taken = 0;
    bool hasMore = false;
    for (const char* digit = read.digits; digit != read.end && !hasMore; ++digit) {
        if (*digit == '.') continue;
        if (taken == MostDigits) hasMore = *digit != '0';
        else above.TimesAdd(10, uint32_t(*digit - '0')), ++taken;
    }
    int exponent = read.exponent + read.count - taken;
    if (hasMore) above.TimesAdd(10, 1), --exponent;
    below.TimesAdd(1, 1);
    (exponent > 0 ? above : below).TimesTenTo(std::abs(exponent));
    // The quotient lies from 1 up to 2, times 2^power.
    int power = above.Bits() - below.Bits();
    (power > 0 ? below : above).Shift(std::abs(power));
    if (above < below) {
        above.Shift(1);
        --power;
    }
    const int bits = std::min(Limits::digits, Limits::digits + power - (Limits::min_exponent - 1));
    if (bits < 0) return 0;
    uint64_t quotient = 0;
    for (int i = 0; i < bits; ++i) {
        const bool isOne = above >= below;
        quotient = quotient * 2 + isOne;
        if (isOne) above -= below;
        above.Shift(1);
    }
    const auto left = above <=> below;  // twice what is left, beside one
    if (left > 0 || (left == 0 && quotient % 2 == 1)) ++quotient;
    return std::ldexp(T(quotient), power - bits + 1);
}

// Where both the digits and the power of ten are exact, so is one division or multiplication.
bool TryQuickly(const Decimal& read, double& value) {
    constexpr double Powers[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,  1e10, 1e11,
                                 1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19, 1e20, 1e21, 1e22};
    if (read.count > MostInFirst || read.first > uint64_t(1) << 53 || std::abs(read.exponent) > 22) return false;
    value =
        read.exponent < 0 ? double(read.first) / Powers[-read.exponent] : double(read.first) * Powers[read.exponent];
    return true;
}

// A double that stands half-way between two floats may have been rounded there.
bool TryQuickly(const Decimal& read, float& value) {
    double exact = 0;
    if (!TryQuickly(read, exact) || (std::bit_cast<uint64_t>(exact) & 0x1FFF'FFFF) == 0x1000'0000) return false;
    if (exact != 0 && (exact < double(std::numeric_limits<float>::min()) || exact > 1e38)) return false;
    value = float(exact);
    return true;
}

// Up to 19 digits, most of them behind the point: one division of whole numbers, of which nothing is lost.
template <class T>
bool TryDividing(const Decimal& read, T& value) {
    using Wide = unsigned __int128;
    constexpr int MostBehind = 18;
    if (read.count > MostInFirst || read.exponent >= 0 || read.exponent < -MostBehind) return false;
    uint64_t power = 1;
    for (int i = read.exponent; i < 0; ++i) power *= 10;
    const int shift = 64 + std::countl_zero(read.first);
    const Wide above = Wide(read.first) << shift, quotient = above / power;
    // One bit more than the value has room for says where to round, and what is below it whether that is half-way.
    const int bits = 128 - std::countl_zero(uint64_t(quotient >> 64));  // the power has 60: more than 64 are left
    const int below = bits - std::numeric_limits<T>::digits - 1;
    const uint64_t kept = uint64_t(quotient >> below);
    const bool hasMore = quotient * power != above || Wide(kept) << below != quotient;
    const bool roundsUp = kept % 2 == 1 && (hasMore || kept % 4 == 3);
    value = std::ldexp(T(kept / 2 + roundsUp), below + 1 - shift);
    return true;
}

template <class T>
std::from_chars_result ReadFraction(const char* from, const char* to, T& value) {
    Decimal read;
    const char* const end = Read(from, to, read);
    if (!end) return {from, std::errc::invalid_argument};
    T found = 0;
    if (read.count > 0 && !TryQuickly(read, found) && !TryDividing(read, found)) {
        found = Exactly<T>(read);
        if (found == 0 || std::isinf(found)) return {end, std::errc::result_out_of_range};
    }
    value = read.isNegative ? -found : found;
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
