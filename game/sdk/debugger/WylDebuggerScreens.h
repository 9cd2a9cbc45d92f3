// The debugger's pages of the ad network. They are built at each showing, and tell how things stood then.
#pragma once

#include "game/sdk/debugger/Debugger.h"

namespace flumeway {

class WylSdkDebuggerScreen final : public CustomDebugger {
public:
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "WYL Debugger"; }
    int GetOrderIndex() const override { return 0; }
    void SetupScreen(debugger::Screen& screen) override;
};

class WylContextSDKDebuggerScreen final : public CustomDebugger {
public:
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "ContextSDK Debugger"; }
    int GetOrderIndex() const override { return 0; }
    void SetupScreen(debugger::Screen& screen) override;
};

}  // namespace flumeway
