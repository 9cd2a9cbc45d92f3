#include "game/sdk/identity/IdentityPackage.h"

#include "engine/core/Static.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/identity/IdentityLogger.h"

namespace flumeway {

using namespace engine;

FIELDS(IdentitySettingsAsset, _settingsSchemaVersion, _googlePlayProfileDialogOnLaunch, _googleSignInWebClientId,
       _googleSignInTokenMode)

namespace {

struct Published {
    std::shared_ptr<IIdentityService> _identityService;
    std::vector<AuthProvider> _customProviders;
};
Static<Published> published;

}  // namespace

void IdentityPackage::OnSubsystemRegistration() {
    UnityMainThread::Capture();
    *published = {};
    RegisterPackage();
}

void IdentityPackage::RegisterPackage() {
    IPackageRegistry* const registry = TolvexBrumeServices::TryGet<IPackageRegistry>();
    if (registry && !registry->TryGetPackage<IdentityPackage>())
        registry->AddPackage(std::make_unique<IdentityPackage>());
}

void IdentityPackage::RegisterAuthProvider(AuthProvider provider) {
    if (!provider) throw std::invalid_argument("provider");
    published->_customProviders.push_back(std::move(provider));
}

IIdentityService* IdentityPackage::GetIdentityService() {
    return published->_identityService ? published->_identityService.get()
                                       : TolvexBrumeServices::TryGet<IIdentityService>();
}
void IdentityPackage::SetIdentityService(std::shared_ptr<IIdentityService> service) {
    published->_identityService = std::move(service);
}

void IdentityPackage::Initialize() {
    if (const Ref<IdentitySettingsAsset> settings = IdentitySettingsAsset::Load())
        GoogleSignInAuthConfig::Get() = {settings->_googleSignInWebClientId, settings->_googleSignInTokenMode};
    IKeychainService& keychain = TolvexBrumeServices::Get<IKeychainService>();
    const auto selector = std::make_shared<UserAuthProviderSelector>(published->_customProviders);
    SetIdentityService(std::make_shared<IdentityService>(selector, &keychain));
    TolvexBrumeServices::Add<IIdentityService>(published->_identityService);
}

void IdentityPackage::ResetForDomainReload() { *published = {}; }

std::string IdentityStickyDeviceIdSource::Read() {
    size_t step = 0;
    try {
        if (!TolvexBrumeServices::IsRegistered<IIdentityService>()) return {};
        IIdentityService& service = TolvexBrumeServices::Get<IIdentityService>();
        step = 1;
        if (!service.IsStickyIdReady()) return {};
        step = 2;
        return service.GetStickyId();
    } catch (...) {
        if (!std::exchange(wasReported[step], true)) TolvexBrume::LogException(std::current_exception());
        return {};
    }
}

void IdentityStickyDeviceIdSource::Reset() {
    if (IIdentityService* const service = TolvexBrumeServices::TryGet<IIdentityService>()) service->ResetStickyId();
}

}  // namespace flumeway
