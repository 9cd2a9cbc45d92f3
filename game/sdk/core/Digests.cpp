/*
 * Wraps OpenSSL's one-shot SHA-256 and HMAC, and writes bytes as hexadecimal text.
 */
#include "game/sdk/core/Digests.h"

#include <openssl/hmac.h>
#include <openssl/sha.h>

namespace flumeway {

Digest Sha256(std::string_view text) {
    Digest digest;
    SHA256(reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data());
    return digest;
}

Digest HmacSha256(std::string_view key, std::string_view text) {
    Digest digest;
    // HMAC gives null on failure; the throw keeps an unfilled digest from being used as a
    // signature.
    if (!HMAC(EVP_sha256(), key.empty() ? "" : key.data(), int(key.size()),
              reinterpret_cast<const uint8_t*>(text.data()), text.size(), digest.data(), nullptr))
        throw std::runtime_error("nothing can be signed on this machine");
    return digest;
}

// The high four bits come first: 0xAF gives "af", and a digest 64 characters.
std::string ToHex(std::span<const uint8_t> bytes) {
    std::string text;
    for (const uint8_t byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return text;
}

}  // namespace flumeway
