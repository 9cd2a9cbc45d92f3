// Bytes as text: letters, digits, + and /, filled up with =.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

std::string ToBase64(std::span<const uint8_t> bytes);
std::vector<uint8_t> FromBase64(std::string_view text);  // empty for what is no such text

}  // namespace engine
