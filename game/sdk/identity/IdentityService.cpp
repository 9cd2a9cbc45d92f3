#include "game/sdk/identity/IdentityService.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/identity/IdentityLogger.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* InstallationIdKey = "identity.installationid";
constexpr const char* NonStickyIdKey = "identity.nonstickyid";
constexpr const char* TolvexIdKey = "TOLVEX_ANALYTICS_USER_IDENTIFIER";
constexpr const char* NormalizationFlagKey = "TOLVEX_ANALYTICS_USER_IDENTIFIER_NORMALIZED";

template <class Pointer>
void Require(const Pointer& argument, const char* name) {
    if (!argument) throw std::invalid_argument(name);
}

std::string StoredOrNewId(std::string& cache, const char* key) {
    if (cache.empty()) cache = Preferences::GetText(key);
    if (cache.empty()) Preferences::SetText(key, cache = NewGuid());
    return cache;
}

}  // namespace

IdentityService::IdentityService(std::shared_ptr<UserAuthProviderSelector> selector, IKeychainService* keychainService)
    : _stickyIdWrapper(std::make_shared<StickyIdWrapper>()),
      _selector(std::move(selector)),
      _keychainService(keychainService) {
    Require(_keychainService, "keychainService");
    Require(_selector, "selector");
    _userAuthProvider = _selector->GetPrimaryProvider();
    GetTolvexId();
}

IdentityService::IdentityService(IKeychainService* keychainService)
    : IdentityService(std::make_shared<UserAuthProviderSelector>(), keychainService) {}

IdentityService::IdentityService(AuthProvider userAuthProvider, IKeychainService* keychainService,
                                 std::shared_ptr<StickyIdWrapper> stickyIdWrapper)
    : _stickyIdWrapper(std::move(stickyIdWrapper)),
      _userAuthProvider(std::move(userAuthProvider)),
      _keychainService(keychainService) {
    Require(_stickyIdWrapper, "stickyIdWrapper");
    Require(_userAuthProvider, "userAuthProvider");
    Require(_keychainService, "keychainService");
    GetTolvexId();
}

std::string IdentityService::GetStickyId() {
    if (!_stickyId.empty()) return _stickyId;
    const StickyId sticky = _stickyIdWrapper->Get();
    if (sticky.id.empty()) {
        if (!std::exchange(_stickyIdNotReadyLogged, true))
            IdentityLogger::StickyId().Error(
                "[IdentityService] Sticky id unavailable: the backing store is not ready yet. Wait on "
                "IsStickyIdReady/GetStickyIdAsync before authenticating.");
        return {};
    }
    _stickyIdNotReadyLogged = false;
    if (sticky.persisted) {
        _stickyId = sticky.id;
        _stickyIdUnpersistedLogged = false;
    } else if (!std::exchange(_stickyIdUnpersistedLogged, true)) {
        IdentityLogger::StickyId().Error(
            "[IdentityService] Sticky id could not be persisted; using the in-memory id for this session and retrying "
            "on every call.");
    }
    return sticky.id;
}

Task<std::string> IdentityService::GetStickyIdAsync(int timeout, CancelToken token) {
    if (!_stickyId.empty()) co_return _stickyId;
    for (const double limit = Time::RealNow() + timeout; !token.IsCancelled() && Time::RealNow() < limit;) {
        if (const std::string id = IsStickyIdReady() ? GetStickyId() : ""; !id.empty()) co_return id;
        co_await RealSeconds(0.1);
    }
    throw Cancelled();
}

std::string IdentityService::GetLegacyStickyId() {
    if (!_legacyStickyId.empty()) return _legacyStickyId;
    const StickyId legacy = _stickyIdWrapper->GetLegacy();
    if (legacy.persisted) _legacyStickyId = legacy.id;
    return legacy.id;
}

std::string IdentityService::GetNonStickyId() { return StoredOrNewId(_nonStickyId, NonStickyIdKey); }
std::string IdentityService::GetInstallationId() { return StoredOrNewId(_installationId, InstallationIdKey); }

void IdentityService::ClearInstallationId() {
    _installationId.clear();
    Preferences::Delete(InstallationIdKey);
}

std::string IdentityService::GetTolvexId() {
    if (!_tolvexId.empty()) return _tolvexId;
    _tolvexId = Preferences::GetText(TolvexIdKey);
    if (!_tolvexId.empty() && Preferences::Has(NormalizationFlagKey)) return _tolvexId;
    _tolvexId = _tolvexId.empty() ? NewGuid() : ToLower(_tolvexId);
    Preferences::SetText(TolvexIdKey, _tolvexId);
    Preferences::SetInt(NormalizationFlagKey, 1);
    return _tolvexId;
}

void IdentityService::ResetLocalData() {
    for (const AuthProvider& provider : _selector ? _selector->GetAllProviders() : std::vector{_userAuthProvider})
        provider->ClearCache();
    ClearInstallationId();
    _nonStickyId.clear();
    _tolvexId.clear();
    for (const char* const key : {NonStickyIdKey, TolvexIdKey, NormalizationFlagKey}) Preferences::Delete(key);
    ResetStickyId();
    Preferences::SaveNow();
}

void IdentityService::ResetStickyId() {
    if (!_stickyIdWrapper->Reset())
        IdentityLogger::StickyId().Error(
            "[IdentityService] ResetStickyId: the persisted sticky id could NOT be deleted; the previous id will be "
            "loaded again on the next call.");
    _stickyId.clear();
    _legacyStickyId.clear();
    _stickyIdNotReadyLogged = _stickyIdUnpersistedLogged = false;
}

std::string IdentityService::GetUserIdOrStickyId() {
    return GetCachedUserId().empty() ? GetStickyId() : GetCachedUserId();
}

Task<std::string> IdentityService::GetUserIdOrStickyIdAsync() {
    if (!GetCachedUserId().empty()) co_return GetCachedUserId();
    const AuthResult signingIn = _userAuthProvider->AuthenticateAsync({});
    const UserAuthInfoResult result = co_await signingIn;
    if (result.Success && result.userAuthInfo && !result.userAuthInfo->UserId.empty())
        co_return result.userAuthInfo->UserId;
    const Task<std::string> sticky = GetStickyIdAsync();
    co_return co_await sticky;
}

IUserAuthProvider& IdentityService::ProviderOrPrimary(std::string_view providerId) {
    const AuthProvider provider = GetUserAuthProvider(providerId);
    return provider ? *provider : *_userAuthProvider;
}
IIdentityService::AuthResult IdentityService::GetUserAuthInfoAsync(std::string_view providerId, CancelToken token) {
    return ProviderOrPrimary(providerId).AuthenticateAsync(token);
}
IIdentityService::AuthResult IdentityService::TryRestoreSessionAsync(std::string_view providerId, CancelToken token) {
    return ProviderOrPrimary(providerId).TryRestoreSessionAsync(token);
}
AuthProvider IdentityService::GetUserAuthProvider(std::string_view providerId) {
    return _selector ? _selector->GetProvider(providerId) : nullptr;
}
std::vector<std::string> IdentityService::GetAvailableProviderIds() {
    return _selector ? _selector->GetAvailableProviderIds() : std::vector<std::string>();
}
std::vector<AuthProviderType> IdentityService::GetAvailableProviderTypes() {
    return _selector ? _selector->GetAvailableProviderTypes() : std::vector<AuthProviderType>();
}

}  // namespace flumeway
