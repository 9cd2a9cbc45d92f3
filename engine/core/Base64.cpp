/*
 * Writes bytes as Base64, three at a time, and reads them back six bits at a time; a letter's
 * position in the one alphabet is its value.
 */
#include "engine/core/Base64.h"

namespace engine {

static constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string ToBase64(std::span<const uint8_t> bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const size_t count = std::min<size_t>(bytes.size() - i, 3);
        uint32_t three = 0;
        for (size_t k = 0; k < 3; ++k) three = three << 8 | (k < count ? bytes[i + k] : 0u);
        // One byte gives two letters and two =, two bytes give three and one: the single byte 77
        // becomes "TQ==".
        for (size_t k = 0; k < 4; ++k) text += k <= count ? Letters[three >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::vector<uint8_t> FromBase64(std::string_view text) {
    std::vector<uint8_t> bytes;
    if (text.size() % 4 != 0) return bytes;
    while (text.ends_with('=')) text.remove_suffix(1);
    bytes.reserve(text.size() * 3 / 4);
    uint32_t waiting = 0;
    int bits = 0;
    for (const char letter : text) {
        const size_t value = Letters.find(letter);
        if (value == Letters.npos) return {};
        waiting = waiting << 6 | uint32_t(value);
        bits += 6;
        if (bits < 8) continue;
        bits -= 8;
        // Bits already used stay above the new byte; the cast drops them.
        bytes.push_back(uint8_t(waiting >> bits));
    }
    return bytes;
}

}  // namespace engine
