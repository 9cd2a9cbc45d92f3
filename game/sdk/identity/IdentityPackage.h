// Builds the identity service when the SDK's packages start, and publishes it in the service registry.
#pragma once

#include "game/sdk/core/PackageRegistry.h"
#include "game/sdk/core/TolvexSettings.h"
#include "game/sdk/identity/IdentityService.h"

namespace flumeway {

struct PackageInfo {
    static constexpr const char* Name = "com.tolvex.identity";
    static constexpr const char* DisplayName = "Tolvex Identity";
    static constexpr const char* VersionRaw = "0.4.5";
};

class IdentitySettingsAsset : public SettingsAsset<IdentitySettingsAsset> {
    OBJECT_TYPE(IdentitySettingsAsset, SettingsAsset<IdentitySettingsAsset>)

public:
    static constexpr int CurrentSchemaVersion = 2;
    int _settingsSchemaVersion = CurrentSchemaVersion;
    bool _googlePlayProfileDialogOnLaunch = true;
    std::string _googleSignInWebClientId;
    GoogleSignInTokenMode _googleSignInTokenMode = GoogleSignInTokenMode::IdToken;
};

class IdentityPackage final : public IPackage {
public:
    static constexpr int BootPriority = -2147483647;

    static void OnSubsystemRegistration();                    // first of all, on the main thread
    static void RegisterPackage();                            // adds it to the package registry, once
    static void RegisterAuthProvider(AuthProvider provider);  // before Initialize
    static IIdentityService* GetIdentityService();            // null until then
    static void SetIdentityService(std::shared_ptr<IIdentityService> service);

    std::string Name() const override { return PackageInfo::Name; }
    std::string DisplayName() const override { return PackageInfo::DisplayName; }
    std::string Version() const override { return PackageInfo::VersionRaw; }
    int Priority() const override { return BootPriority; }
    void Initialize() override;
    void ResetForDomainReload() override;
};

// The sticky id as the SDK's other modules ask for it. What the package throws is reported once for each step.
class IdentityStickyDeviceIdSource {
public:
    std::string Read();  // empty: none this time
    void Reset();        // after the player's data was deleted

private:
    std::array<bool, 3> wasReported{};  // finding the service, asking whether it is ready, reading
};

}  // namespace flumeway
