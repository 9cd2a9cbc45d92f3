/*
 * Registers the debugger's pages and lets scripts drive them. Two pages are built here, one for
 * capturing footage and one for power tier switches; the others come from their own classes. The
 * script step "debugger" opens or closes a page, "debug" finds a row of the shown page and acts
 * according to its widget type, and the "debugger" state reports pages and rows as JSON. Both
 * steps end by waiting a frame, so the next step sees their effect.
 */
#include "game/debug/cheats/DebuggerPages.h"

#include "engine/data/Assets.h"
#include "engine/system/Program.h"
#include "engine/system/Script.h"
#include "game/debug/CheatsMenu.h"
#include "game/debug/cheats/CheatInput.h"
#include "game/debug/cheats/UACustomizationManager.h"
#include "game/features/powertiers/PowerTiersSession.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/texts/Localization.h"
#include "game/presentation/effects/SpeedEffects.h"
#include "game/race/riders/PlayerInput.h"
#include "game/race/riders/PlayerInputSettings.h"
#include "game/sdk/debugger/AnalyticsDebuggerScreen.h"
#include "game/sdk/debugger/WylDebuggerScreens.h"

namespace flumeway {

using namespace engine;

namespace {

Ref<TransformSpeedTracker> FindSpeedReadout() { return Scenes::FindComponent<TransformSpeedTracker>(); }

// Removes an existing readout before adding one, so switching on twice does not leave two on
// screen. Switching off stops after the removal.
void ShowSpeed(bool isOn) {
    if (const Ref<TransformSpeedTracker> readout = FindSpeedReadout()) Destroy(&readout->Owner());
    if (isOn) Copy(*Assets::Template("ui/widgets/speed-readout"));
}

class CapturePage final : public CustomDebugger {
public:
    std::string GetTitle() const override { return "Capture"; }
    int GetOrderIndex() const override { return 1; }
    bool CanDisplay() const override { return ABTestLoader::IsLoadingComplete(); }
    void SetupScreen(debugger::Screen& screen) override {
        using Capture = UACustomizationManager;
        screen.image = Capture::Instance()->MenuIcon;
        screen.OpenFoldout("Interface", true);
        // Each button copies its visibility value, because the group is only a reference for the
        // length of the loop.
        for (const UIGroup& group : Capture::Instance()->_uiGroups)
            screen.Button(std::string(EnumName(group.Visibility)),
                          [visibility = group.Visibility] { Capture::Instance()->ApplyUIVisibility(visibility); });
        // Setting the flag alone would leave texts already on screen as they are, so everything is
        // translated again afterwards.
        screen.Toggle("Longest texts", false, [](bool isOn) {
            Scenes::FindComponent<LocalizationDebugger>()->longestStringModeEnabled = isOn;
            Localization::TranslateAll();
        });
        // Building this page needs a PlayerInput in the scene. Its settings object is captured by
        // the toggle below, which therefore keeps changing that same object.
        const Ref<PlayerInputSettings> input = Scenes::FindComponent<PlayerInput>()->inputSettings;
        screen.Toggle("Show the finger", input->visualise, [input](bool isOn) { input->visualise = isOn; });
        // The starting state is taken from the scene: on if a readout is already there.
        screen.Toggle("Show the speed", bool(FindSpeedReadout()), ShowSpeed);
        screen.OpenFoldout("Next race", true);
        CheatInput::IntegerButton(screen, "Override Bots Count", "8", Capture::OverrideBotsCount);
        screen.Button("Reset Bots Count", Capture::ResetBotsCount);
        screen.Button("Next Tube Color", Capture::SetNextTubeColor);
        screen.Button("Previous Tube Color", Capture::SetPreviousTubeColor);
        screen.Button("Reset Tube Color", Capture::ResetTubeColor);
    }
};

class PowerTiersPage final : public CustomDebugger {
public:
    std::string GetTitle() const override { return "Power tiers"; }
    int GetOrderIndex() const override { return 2; }
    bool CanDisplay() const override { return ABTestLoader::IsLoadingComplete(); }
    void SetupScreen(debugger::Screen& screen) override {
        PowerTiersDebug& switches = PowerTiersDebug::Switches();
        // The starting value is read now, while the callback fetches the switches again and
        // captures just the pointer to member, so nothing in it refers to locals of this method.
        const auto toggle = [&](std::string label, bool PowerTiersDebug::*field) {
            screen.Toggle(std::move(label), switches.*field,
                          [field](bool isOn) { PowerTiersDebug::Switches().*field = isOn; });
        };
        screen.OpenFoldout("From the next race on", true);
        toggle("Always on", &PowerTiersDebug::ForceOn);
        toggle("Always off", &PowerTiersDebug::ForceOff);
        // This row says whether a choice is made at all, and the indented row after it holds the
        // value chosen. That way "off" can be told from "not chosen"; the upgrades pair works
        // alike.
        toggle("Choose when the shark comes", &PowerTiersDebug::HasSharkAutoOverride);
        toggle("  it comes by itself", &PowerTiersDebug::SharkAuto);
        toggle("Choose the upgrades", &PowerTiersDebug::HasSharkUpgradesOverride);
        toggle("  those of the shark", &PowerTiersDebug::SharkUpgrades);
        toggle("A rival rides a shark", &PowerTiersDebug::ForceBotShark);
    }
};

// Anything other than text closes the debugger, so true does the same as false. A title that
// cannot be opened fails the step with an exception.
Task<> OpenDebuggerPage(Json step) {
    if (!step["debugger"].IsText()) Debugger::TryClose();
    else if (!Debugger::Open(step["debugger"].AsText()))
        throw std::runtime_error("there is no such page yet, or the game runs without --debugger");
    co_await NextFrame();
}

Task<> PressDebuggerRow(Json step) {
    // Holding the shared pointer keeps the page and its rows alive through the press, even if the
    // pressed button closes the debugger.
    const std::shared_ptr<debugger::Screen> page = Debugger::ShownPage();
    if (!page) throw std::runtime_error("the debugger is closed");
    const auto& rows = page->Rows();
    const auto named = [&](const auto& row) { return row->label == step["debug"].AsText(); };
    // A number is taken as the row index; otherwise the first row with that label is used. With
    // ten rows and no match the search yields 10, which the bounds check below turns into a null
    // row. A negative number becomes a huge index and ends the same way.
    const size_t index = size_t(step["debug"].AsInteger(std::ranges::find_if(rows, named) - rows.begin()));
    debugger::Widget* const row = index < rows.size() ? rows[index].get() : nullptr;
    if (auto* const button = dynamic_cast<debugger::DebugButtonWithInputField*>(row)) {
        // The text has to be in the field before the press, which hands it to the callback.
        button->input = step["text"].AsText();
        button->Press();
    } else if (auto* const box = dynamic_cast<debugger::DebugCheckboxButton*>(row)) {
        // Brings the box up to date before flipping it. If it still showed on while the setting
        // had gone off, flipping without this would set off again instead of on.
        box->Refresh();
        box->SetValue(!box->isOn);
    } else if (auto* const section = dynamic_cast<debugger::DebugHideableSection*>(row)) {
        section->isOpen = !section->isOpen;
    } else if (auto* const pair = dynamic_cast<debugger::DebugTextPair*>(row); pair && pair->_refreshCopyCallback) {
        // Refreshing first makes the copy hold the current value. Text pairs without a refresh
        // callback do not get here and are rejected as nothing to press.
        pair->Refresh();
        pair->Copy();
    } else {
        throw std::runtime_error("that is nothing to press");
    }
    co_await NextFrame();
}

// The label is always present; the other keys depend on the widget type, and "copies" appears only
// when the pair has a value to copy.
Json DescribeDebuggerRow(const debugger::Widget& row) {
    Json described = Json::Object({{"label", row.label}});
    if (const auto* const pair = dynamic_cast<const debugger::DebugTextPair*>(&row)) {
        described.Set("value", pair->value);
        if (pair->_valueToCopy) described.Set("copies", *pair->_valueToCopy);
    }
    if (const auto* const button = dynamic_cast<const debugger::DebugButtonWithInputField*>(&row))
        described.Set("placeholder", button->placeholder);
    if (const auto* const box = dynamic_cast<const debugger::DebugCheckboxButton*>(&row))
        described.Set("on", box->isOn);
    return described;
}

std::string DescribeDebugger() {
    Json pages = Json::Array(), rows = Json::Array();
    for (const std::string& title : Debugger::Titles()) pages.Add(title);
    if (const std::shared_ptr<debugger::Screen> page = Debugger::ShownPage()) {
        // Refreshes the rows before describing them, so a script does not read stale values. With
        // no page open, "rows" is an empty array.
        page->Refresh();
        for (const auto& row : page->Rows()) rows.Add(DescribeDebuggerRow(*row));
    }
    return Json::Object({{"button", AccessProcess::ButtonInstance()}, {"pages", pages}, {"rows", rows}}).ToText();
}

}  // namespace

void DebuggerPages::Start() {
    Debugger::AddPage(std::make_shared<CheatsMenu>());
    Debugger::AddPage(std::make_shared<CapturePage>());
    Debugger::AddPage(std::make_shared<PowerTiersPage>());
    Debugger::AddPage(std::make_shared<WylSdkDebuggerScreen>());
    Debugger::AddPage(std::make_shared<WylContextSDKDebuggerScreen>());
    Debugger::AddPage(std::make_shared<AnalyticsDebuggerScreen>());
    // The program option decides whether the debugger may run. The script steps are registered
    // either way, so a script that opens a page without it gets the error from OpenDebuggerPage.
    Debugger::Start(Program::Options().allowsDebugger);
    Script::AddStep("debugger", OpenDebuggerPage, "text|boolean");
    // The last argument describes the input: the step itself takes a label or a row number, and a
    // separate "text" field carries what to type.
    Script::AddStep("debug", PressDebuggerRow, "text|number text:text");
    Script::AddState("debugger", DescribeDebugger);
}

}  // namespace flumeway
