// The debugger's page of cheats, and three switches of it that last for one run.
#pragma once

#include "engine/core/Static.h"
#include "game/sdk/debugger/Debugger.h"

namespace flumeway {

class EnvironmentVisualDebugTool;

class CheatsMenu final : public CustomDebugger {
public:
    inline static engine::Static<bool> AvoidBotsAccidentalJumps;  // bots then never roll over the rim
    inline static engine::Static<bool> HideNormalRaceGameplayUi;  // for recordings, as the next
    inline static engine::Static<bool> HideNormalRaceDeathUi;     // falls without what is offered then

    std::string GetTitle() const override { return "Cheats"; }
    int GetOrderIndex() const override { return 0; }
    bool CanDisplay() const override;  // once the game stands
    void SetupScreen(debugger::Screen& screen) override;

private:
    std::shared_ptr<EnvironmentVisualDebugTool> _environmentVisualTool;
};

}  // namespace flumeway
