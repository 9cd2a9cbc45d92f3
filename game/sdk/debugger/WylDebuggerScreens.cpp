#include "game/sdk/debugger/WylDebuggerScreens.h"

#include "game/sdk/adnetwork/WylContextSDK.h"
#include "game/sdk/adnetwork/WylSdk.h"
#include "game/sdk/core/Extensions.h"

namespace flumeway {

namespace {

std::string YesOrNo(bool value) { return value ? "Yes" : "No"; }

}  // namespace

void WylSdkDebuggerScreen::SetupScreen(debugger::Screen& screen) {
    screen.Label("Status");
    screen.Label("WYL Initialized", YesOrNo(WylSdk::IsSdkInitialized()));
    screen.Label("Debug Settings");
    screen.Toggle("Enable Test Ads", WylPreferences::IsTestAdsEnabled(), [](bool isOn) {
        WylPreferences::SetIsTestAdsEnabled(isOn);
        WylSdk::SetTestAdsEnabled(isOn);
    });
    screen.Toggle("Enable Debug Mode", WylPreferences::IsDebugModeEnabled(), [](bool isOn) {
        WylPreferences::SetIsDebugModeEnabled(isOn);
        WylSdk::SetDebugModeEnabled(isOn);
    });
    screen.Button("Copy SDK Info", [] {
        if (const auto snapshot = WylSdk::LogSdkStateSnapshot()) StringExtension::CopyToClipboard(*snapshot);
    });
}

void WylContextSDKDebuggerScreen::SetupScreen(debugger::Screen& screen) {
    const WylContextSDKConfig config = WylContextSDK::LoadedContextSDKConfig();
    const std::string placement = WylContextSDK::LatestPlacement();
    screen.Label("Status");
    screen.Label("Initialized", YesOrNo(WylContextSDK::IsSdkInitialized()));
    screen.Label("TolvexDial Settings");
    screen.Label("Enabled", YesOrNo(config.enabled));
    screen.Label("Delay", engine::Format("{0} ms", config.delay));
    screen.Label("Infos");
    screen.Label("SDK Version", WylContextSDK::SDKVersion());
    screen.Label("Placement", placement.empty() ? "(none)" : placement);
    screen.Label("Golden Signals", WylContextSDK::LatestSignals().ToText());
    screen.Button("Copy Golden Signals",
                  [] { StringExtension::CopyToClipboard(WylContextSDK::LatestSignals().ToText(true)); });
}

}  // namespace flumeway
