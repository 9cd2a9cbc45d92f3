// The id that older installations used: a hash of the device's most stable identifier. It is never stored; it counts as
// persisted where its source is stable.
#pragma once

#include "game/sdk/identity/StickyIdService.h"

#include <span>

namespace flumeway {

struct StickyIdHash {
    static std::string Sha256Hex(std::string_view input);
};

struct AndroidNativeStickyId {
    struct Source {
        std::string rawId;
        std::string label;
    };
    static constexpr const char* FallbackLabel = "unity";

    static Source GetStableStickyId();
    // Empty where the device has none; these never throw.
    static std::string GetMediaDrmId();
    static std::string GetGsfId();
    static std::string GetAndroidId();
    static std::string ByteArrayToHex(std::span<const uint8_t> bytes);
};

class AndroidLegacyStickyIdProvider final : public IStickyIdProvider {
public:
    static std::string ComputeHash(const std::string& bundleId, const std::string& source, const std::string& rawId);
    std::string GetStickyId() override;
    void Reset() override;
    bool UsedFallbackSource = false;

private:
    std::string _cachedId;
};

class AndroidLegacyStickyIdStorage final : public IStickyIdStorage {
public:
    explicit AndroidLegacyStickyIdStorage(std::shared_ptr<AndroidLegacyStickyIdProvider> provider);
    bool IsReady() override;
    std::string Load() override;
    bool Save(const std::string& stickyId) override;
    bool Delete() override;

private:
    std::shared_ptr<AndroidLegacyStickyIdProvider> _provider;
    std::string _stickyId;
    bool _fallbackReturned = false;  // the next Load asks the device again
};

}  // namespace flumeway
