// Pages for testers over the whole game, opened by a small button. Nobody gets that button without `--debugger`.
#pragma once

#include "engine/core/StaticEvent.h"
#include "game/sdk/debugger/Screen.h"

namespace flumeway {

class CustomDebugger {
public:
    virtual ~CustomDebugger() = default;
    virtual bool ReSetupScreenOnShown() const { return false; }  // false: it is built once, when it is first shown
    virtual std::string GetTitle() const = 0;
    virtual int GetOrderIndex() const = 0;  // low ones are listed first
    virtual void SetupScreen(debugger::Screen& screen) = 0;
    virtual bool CanDisplay() const { return true; }
};

struct AccessProcess {
    static constexpr const char* AccessButtonKey = "accessButton";
    static constexpr const char* TrustedUserKey = "trustedUser";
    inline static engine::StaticEvent<> InstantiateAccessButton;
    inline static engine::StaticEvent<> DisposeAccessButton;

    static bool ButtonInstance();  // it is on screen
    static void CheckInstantiateButton();
};

class Debugger {
public:
    static void Start(bool isAllowed);
    static void AddPage(std::shared_ptr<CustomDebugger> page);
    static std::vector<std::string> Titles();

    static bool Open(std::string_view title);  // false: there is no such page, or no right to see it
    static void TryClose();
    static std::shared_ptr<debugger::Screen> ShownPage();  // none while it is closed

private:
    static void Draw();
};

}  // namespace flumeway
