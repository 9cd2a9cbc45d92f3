/*
 * Reads, writes, counts and cuts UTF-8 with the macros of ICU.
 */
#include "engine/core/Utf8.h"

#include <unicode/utf8.h>

namespace engine {

char32_t Utf8::Next(std::string_view text, size_t& at) {
    UChar32 letter = 0;
    U8_NEXT_OR_FFFD(reinterpret_cast<const uint8_t*>(text.data()), at, text.size(), letter);
    return char32_t(letter);
}

void Utf8::Append(std::string& text, char32_t letter) {
    char bytes[U8_MAX_LENGTH];
    size_t length = 0;
    U8_APPEND_UNSAFE(bytes, length, letter);
    text.append(bytes, length);
}

int Utf8::Count(std::string_view text) {
    int count = 0;
    // Next moves on by at least one byte, also over broken ones, so the loop ends.
    for (size_t at = 0; at < text.size(); ++count) Next(text, at);
    return count;
}

// Steps back from trail bytes: "aé" cut at 2 would split the é, so it gives "a".
std::string_view Utf8::Cut(std::string_view text, size_t bytes) {
    while (bytes > 0 && bytes < text.size() && U8_IS_TRAIL(text[bytes])) --bytes;
    return text.substr(0, bytes);
}

}  // namespace engine
