#include "game/sdk/identity/AndroidLegacyStickyId.h"

#include "game/sdk/core/AppInfo.h"
#include "game/sdk/core/Digests.h"
#include "game/sdk/identity/IdentityLogger.h"
#include "game/sdk/platform/AndroidBridge.h"

namespace flumeway {

namespace {

std::string IdOrNothing(const std::function<std::string()>& read) {
    try {
        const std::string id = read();
        return id == "null" ? "" : id;
    } catch (const std::exception&) { return {}; }
}

AndroidObject ContentResolver() {
    return AndroidValue(AndroidBridge::CurrentActivity()).Object()->Call("getContentResolver").Object();
}

}  // namespace

std::string StickyIdHash::Sha256Hex(std::string_view input) { return ToHex(Sha256(input)); }
std::string AndroidNativeStickyId::ByteArrayToHex(std::span<const uint8_t> bytes) { return ToHex(bytes); }

std::string AndroidNativeStickyId::GetMediaDrmId() {
    return IdOrNothing([] {
        const AndroidValue scheme =
            AndroidBridge::Class("java.util.UUID")->Call("fromString", {"edef8ba9-79d6-4ace-a3c8-27dcd51d21ed"});
        const AndroidObject drm = AndroidBridge::New("android.media.MediaDrm", {scheme});
        const AndroidValue bytes = drm->Call("getPropertyByteArray", {"deviceUniqueId"});
        drm->Call("close");
        return ByteArrayToHex(bytes.ByteArray());
    });
}

std::string AndroidNativeStickyId::GetGsfId() {
    return IdOrNothing([] {
        const AndroidValue uri =
            AndroidBridge::Class("android.net.Uri")->Call("parse", {"content://com.google.android.gsf.gservices"});
        const AndroidObject cursor =
            ContentResolver()->Call("query", {uri, {}, {}, AndroidValue::Texts{"android_id"}, {}}).Object();
        const bool hasValue = cursor->Call("moveToFirst").Truth() && cursor->Call("getColumnCount").Number() >= 2;
        const std::string id = hasValue ? cursor->Call("getString", {1}).Text() : "";
        cursor->Call("close");
        return id;
    });
}

std::string AndroidNativeStickyId::GetAndroidId() {
    return IdOrNothing([] {
        return AndroidBridge::Class("android.provider.Settings$Secure")
            ->Call("getString", {ContentResolver(), "android_id"})
            .Text();
    });
}

AndroidNativeStickyId::Source AndroidNativeStickyId::GetStableStickyId() {
    if (std::string id = GetMediaDrmId(); !id.empty()) return {id, "mediadrm"};
    if (std::string id = GetGsfId(); !id.empty()) return {id, "gsf"};
    if (std::string id = GetAndroidId(); !id.empty()) return {id, "android"};
    return {AppInfo::DeviceUniqueIdentifier(), FallbackLabel};
}

std::string AndroidLegacyStickyIdProvider::ComputeHash(const std::string& bundleId, const std::string& source,
                                                       const std::string& rawId) {
    return StickyIdHash::Sha256Hex(bundleId + ":" + source + ":" + rawId);
}

std::string AndroidLegacyStickyIdProvider::GetStickyId() {
    if (!_cachedId.empty()) return _cachedId;
    const AndroidNativeStickyId::Source source = AndroidNativeStickyId::GetStableStickyId();
    UsedFallbackSource = source.label == AndroidNativeStickyId::FallbackLabel;
    return _cachedId = ComputeHash(AppInfo::BundleId, source.label, source.rawId);
}

void AndroidLegacyStickyIdProvider::Reset() {
    _cachedId.clear();
    UsedFallbackSource = false;
}

AndroidLegacyStickyIdStorage::AndroidLegacyStickyIdStorage(std::shared_ptr<AndroidLegacyStickyIdProvider> provider)
    : _provider(std::move(provider)) {
    if (!_provider) throw std::invalid_argument("provider");
}

bool AndroidLegacyStickyIdStorage::IsReady() { return UnityMainThread::IsCurrent(); }

std::string AndroidLegacyStickyIdStorage::Load() {
    if (!IsReady()) return {};
    if (!_stickyId.empty()) return _stickyId;
    if (std::exchange(_fallbackReturned, false)) _provider->Reset();
    const std::string id = _provider->GetStickyId();
    if (!_provider->UsedFallbackSource) _stickyId = id;
    return _stickyId;
}

bool AndroidLegacyStickyIdStorage::Save(const std::string&) {
    if (!IsReady()) return false;
    _fallbackReturned |= _provider->UsedFallbackSource;
    return !_provider->UsedFallbackSource;
}

bool AndroidLegacyStickyIdStorage::Delete() {
    _stickyId.clear();
    _fallbackReturned = false;
    return true;
}

}  // namespace flumeway
