// The ids of the device, the installation and the player, and the front of those who sign the player in. On the main
// thread only. An empty text means that there is none.
//
//     sticky id         survives a reinstall, where the phone's backup restores it
//     legacy sticky id  derived from the device in each run
//     non-sticky id, installation id, analytics user id   last as long as the stored values
#pragma once

#include "game/sdk/identity/StickyIdService.h"
#include "game/sdk/identity/UserAuthProviders.h"

namespace flumeway {

class IKeychainService;

class IIdentityService {
public:
    using CancelToken = engine::CancelToken;
    using AuthResult = engine::Task<UserAuthInfoResult>;

    virtual ~IIdentityService() = default;
    virtual std::string GetStickyId() = 0;  // none while its storage is not ready
    virtual engine::Task<std::string> GetStickyIdAsync(int timeout = 10,
                                                       CancelToken token = {}) = 0;  // seconds; then cancelled
    virtual bool IsStickyIdReady() = 0;
    virtual std::string GetLegacyStickyId() { return GetStickyId(); }
    virtual std::string GetNonStickyId() = 0;
    virtual std::string GetTolvexId() = 0;
    virtual std::string GetInstallationId() = 0;
    virtual void ClearInstallationId() = 0;
    virtual void ResetLocalData() {}  // every id but the legacy one is made anew
    virtual void ResetStickyId() {}

    virtual std::string GetCachedUserId() = 0;
    virtual std::string GetCachedToken() = 0;
    virtual bool IsUserAuthenticated() = 0;
    virtual std::optional<UserAuthInfo> GetCachedUserAuthInfo() = 0;
    virtual std::string GetUserIdOrStickyId() = 0;
    virtual engine::Task<std::string> GetUserIdOrStickyIdAsync() = 0;

    // Without an id, or with one that is not registered: the primary provider.
    virtual AuthResult GetUserAuthInfoAsync(std::string_view providerId = {}, CancelToken token = {}) = 0;
    virtual AuthResult TryRestoreSessionAsync(std::string_view = {}, CancelToken token = {}) {
        return GetUserAuthInfoAsync("", token);
    }
    virtual AuthProvider GetUserAuthProvider(std::string_view) { return nullptr; }
    virtual std::vector<std::string> GetAvailableProviderIds() { return {}; }
    virtual std::vector<AuthProviderType> GetAvailableProviderTypes() { return {}; }
    AuthResult GetUserAuthInfoAsync(AuthProviderType type, CancelToken token = {}) {
        return GetUserAuthInfoAsync(ProviderIdOf(type), token);
    }
    AuthProvider GetUserAuthProvider(AuthProviderType type) { return GetUserAuthProvider(ProviderIdOf(type)); }
};

class IdentityService final : public IIdentityService {
public:
    using IIdentityService::GetUserAuthInfoAsync;
    using IIdentityService::GetUserAuthProvider;

    // Each throws std::invalid_argument with the name of an argument that is none.
    IdentityService(std::shared_ptr<UserAuthProviderSelector> selector, IKeychainService* keychainService);
    explicit IdentityService(IKeychainService* keychainService);
    IdentityService(AuthProvider userAuthProvider, IKeychainService* keychainService,
                    std::shared_ptr<StickyIdWrapper> stickyIdWrapper = std::make_shared<StickyIdWrapper>());

    std::string GetStickyId() override;
    engine::Task<std::string> GetStickyIdAsync(int timeout = 10, CancelToken token = {}) override;
    bool IsStickyIdReady() override { return _stickyIdWrapper->IsReady(); }
    std::string GetLegacyStickyId() override;
    std::string GetNonStickyId() override;
    std::string GetTolvexId() override;
    std::string GetInstallationId() override;
    void ClearInstallationId() override;
    void ResetLocalData() override;
    void ResetStickyId() override;

    std::string GetCachedUserId() override { return _userAuthProvider->GetCachedUserId(); }
    std::string GetCachedToken() override { return _userAuthProvider->GetCachedToken(); }
    bool IsUserAuthenticated() override { return _userAuthProvider->IsAuthenticated(); }
    std::optional<UserAuthInfo> GetCachedUserAuthInfo() override { return _userAuthProvider->GetCachedUserAuthInfo(); }
    std::string GetUserIdOrStickyId() override;
    engine::Task<std::string> GetUserIdOrStickyIdAsync() override;

    AuthResult GetUserAuthInfoAsync(std::string_view providerId = {}, CancelToken token = {}) override;
    AuthResult TryRestoreSessionAsync(std::string_view providerId = {}, CancelToken token = {}) override;
    AuthProvider GetUserAuthProvider(std::string_view providerId) override;
    std::vector<std::string> GetAvailableProviderIds() override;
    std::vector<AuthProviderType> GetAvailableProviderTypes() override;

private:
    IUserAuthProvider& ProviderOrPrimary(std::string_view providerId);

    std::string _stickyId;  // these two only once they are persisted
    std::string _legacyStickyId;
    bool _stickyIdNotReadyLogged = false;
    bool _stickyIdUnpersistedLogged = false;
    std::string _nonStickyId;
    std::string _installationId;
    std::string _tolvexId;
    std::shared_ptr<StickyIdWrapper> _stickyIdWrapper;
    AuthProvider _userAuthProvider;
    std::shared_ptr<UserAuthProviderSelector> _selector;  // may be none
    IKeychainService* _keychainService;
};

}  // namespace flumeway
