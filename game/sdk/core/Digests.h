// Hashes and signatures, from OpenSSL.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>

namespace flumeway {

using Digest = std::array<uint8_t, 32>;
Digest Sha256(std::string_view text);
Digest HmacSha256(std::string_view key, std::string_view text);
std::string ToHex(std::span<const uint8_t> bytes);  // two lower-case digits a byte

}  // namespace flumeway
