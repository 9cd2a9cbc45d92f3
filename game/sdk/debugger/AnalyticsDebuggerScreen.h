// The debugger's page of the analytics: whose events these are, where they go, and what became of the last uploads.
#pragma once

#include "game/sdk/debugger/Debugger.h"

namespace flumeway {

class AnalyticsDebuggerScreen final : public CustomDebugger {
public:
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "Analytics"; }
    int GetOrderIndex() const override { return 2; }
    void SetupScreen(debugger::Screen& screen) override;
};

}  // namespace flumeway
