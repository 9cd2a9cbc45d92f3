/*
 * Keeps the registered pages, decides whether the access button exists, and draws either the open
 * page or that button over the game. Start stores the permission and installs Draw as the overlay;
 * without permission Open refuses every page. Opening builds a page's widgets where needed and
 * makes them the shown screen, which Draw then walks row by row. Presses are posted to the main
 * thread rather than run while drawing, so pages may be rebuilt or closed by them.
 */
#include "game/sdk/debugger/Debugger.h"

#include "engine/async/Task.h"
#include "engine/data/Preferences.h"
#include "engine/picture/DebugPages.h"
#include "engine/picture/Sprite.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/TolvexBrumeServices.h"

#include <imgui/imgui.h>

namespace flumeway {

using namespace engine;

namespace {

struct DebuggerPage {
    std::shared_ptr<CustomDebugger> source;
    std::shared_ptr<debugger::Screen> screen;  // none until it is shown
};
struct DebuggerState {
    bool isAllowed = false;
    bool hasButton = false;
    std::vector<DebuggerPage> pages;
    std::string title;  // of the page that was shown last
    // Shared with the page's own entry, so closing drops only this reference and a page that is
    // built once keeps its widgets.
    std::shared_ptr<debugger::Screen> shown;
};
Static<DebuggerState> debuggerState;

// A press takes effect in the next frame: this one is being drawn.
void DrawButton(const std::shared_ptr<debugger::DebugButtonWithInputField>& button) {
    const float width = ImGui::GetContentRegionAvail().x;
    // With an input field the button takes 68% of the row, 340 of 500 pixels, and the field takes
    // the rest.
    if (ImGui::Button(button->label.c_str(), {button->hasInput ? width * 0.68f : width, 0}))
        PostToMainThread([button] { button->Press(); });
    if (!button->hasInput) return;
    // ImGui edits a plain buffer, so the input goes through a copy of at most 127 characters. The
    // array is filled with zeros, which supplies the end mark that string::copy does not write.
    char text[128] = "";
    button->input.copy(text, sizeof text - 1);
    ImGui::SameLine();
    ImGui::SetNextItemWidth(-1);
    if (ImGui::InputTextWithHint("##input", button->placeholder.c_str(), text, sizeof text)) button->input = text;
}

void DrawWidget(const std::shared_ptr<debugger::Widget>& widget) {
    using namespace debugger;
    // Refresh runs functions that the pages supplied. An exception has to stop here, or the
    // matching PopID and EndChild would be skipped; the widget is then drawn with what it last
    // held.
    try {
        widget->Refresh();
    } catch (...) { Log::CurrentException("a label of the debugger"); }
    if (const auto section = std::dynamic_pointer_cast<DebugHideableSection>(widget)) {
        // Setting the state each frame makes isOpen decide, not ImGui's own memory. The header
        // returns the state after a click, so the rows below follow in the same frame.
        ImGui::SetNextItemOpen(section->isOpen);
        section->isOpen = ImGui::CollapsingHeader(section->label.c_str());
    } else if (const auto button = std::dynamic_pointer_cast<DebugButtonWithInputField>(widget)) {
        DrawButton(button);
    } else if (const auto box = std::dynamic_pointer_cast<DebugCheckboxButton>(widget)) {
        // ImGui flips only this copy. The widget changes when the posted SetValue runs, together
        // with its callback. Toggles come through this branch too, as they derive from the
        // checkbox.
        bool isOn = box->isOn;
        if (ImGui::Checkbox(box->label.c_str(), &isOn)) PostToMainThread([box, isOn] { box->SetValue(isOn); });
    } else if (const auto pair = std::dynamic_pointer_cast<DebugTextPair>(widget)) {
        if (pair->_valueToCopy) {
            if (ImGui::Button("Copy")) PostToMainThread([pair] { pair->Copy(); });
            ImGui::SameLine();
        }
        // The text goes in as arguments and not as the format, so a percent sign in it is printed
        // as it stands.
        ImGui::TextWrapped("%s%s%s", pair->label.c_str(), pair->value.empty() ? "" : ": ", pair->value.c_str());
    } else if (const auto line = std::dynamic_pointer_cast<DebugSeparator>(widget)) {
        ImGui::Dummy({0, float(line->height) / 2});
        ImGui::Separator();
    }
}

void DrawPage(const debugger::Screen& page) {
    // The title serves as the id, which gives each page its own scroll position. EndChild is due
    // whatever BeginChild returns.
    ImGui::BeginChild(debuggerState->title.c_str());
    for (const std::shared_ptr<debugger::Widget>& widget : page.Rows()) {
        // Rows of a closed section are skipped before DrawWidget, so their refresh functions do
        // not run either.
        if (widget->section && !widget->section->isOpen) continue;
        // Labels repeat, "Copy" above all, and ImGui tells controls apart by id. The widget's
        // address keeps them distinct.
        ImGui::PushID(widget.get());
        if (widget->section) ImGui::Indent();
        DrawWidget(widget);
        if (widget->section) ImGui::Unindent();
        ImGui::PopID();
    }
    ImGui::EndChild();
}

void DrawIcon(const Sprite& icon) {
    const Rect uv = icon.UvRect();
    const float size = ImGui::GetFrameHeight();
    // The upper corner takes Top() and the lower one y, because v runs upwards in the sprite's
    // rectangle. The image is drawn square whatever the sprite's proportions.
    ImGui::Image(icon.texture.Get(), {size, size}, {uv.x, uv.Top()}, {uv.x + uv.width, uv.y});
    ImGui::SameLine();
}

void DrawPageList(const debugger::Screen& page) {
    if (ImGui::Button("Close")) PostToMainThread(&Debugger::TryClose);
    ImGui::SameLine();
    if (page.image) DrawIcon(*page.image);
    ImGui::SetNextItemWidth(-1);
    // EndCombo may be called only where BeginCombo returned true, hence the early return while the
    // list is closed.
    if (!ImGui::BeginCombo("##pages", debuggerState->title.c_str())) return;
    for (const std::string& title : Debugger::Titles())
        if (ImGui::Selectable(title.c_str(), title == debuggerState->title))
            PostToMainThread([title] { Debugger::Open(title); });
    ImGui::EndCombo();
}

}  // namespace

bool AccessProcess::ButtonInstance() { return debuggerState->hasButton; }

void AccessProcess::CheckInstantiateButton() {
    // Does nothing once the button is there, so the event is not raised twice. Both stored values
    // must be 1.
    if (ButtonInstance() || Preferences::GetInt(TrustedUserKey) != 1 || Preferences::GetInt(AccessButtonKey) != 1)
        return;
    // Analytics is optional: without the service the button still appears, only the session goes
    // unmarked.
    if (AnalyticsManager* const analytics = TolvexBrumeServices::TryGet<AnalyticsManager>())
        analytics->AddSessionContextParameter("is_debugger_user", true);
    InstantiateAccessButton.Raise();
}

// The stored values alone grant nothing: anybody can write them.
void Debugger::Start(bool isAllowed) {
    debuggerState->isAllowed = isAllowed;
    // Both keys are rewritten at each start, so a run without permission also clears what an
    // earlier run left behind.
    for (const char* const key : {AccessProcess::TrustedUserKey, AccessProcess::AccessButtonKey}) {
        if (isAllowed) Preferences::SetInt(key, 1);
        else Preferences::Delete(key);
    }
    if (!isAllowed) return;
    // The listeners must be added before CheckInstantiateButton raises the event, or hasButton
    // would stay false.
    AccessProcess::InstantiateAccessButton.Add([] { debuggerState->hasButton = true; });
    AccessProcess::DisposeAccessButton.Add([] { debuggerState->hasButton = false; });
    DebugPages::SetOverlay(&Draw);
    AccessProcess::CheckInstantiateButton();
}

void Debugger::AddPage(std::shared_ptr<CustomDebugger> page) {
    debuggerState->pages.push_back({std::move(page), nullptr});
    // The sort is stable, so pages of equal index keep the order in which they were added: indices
    // 2, 1, 2 become 1, then the first 2, then the second. The page must not be null, as it is
    // asked for its index here.
    std::ranges::stable_sort(debuggerState->pages, {},
                             [](const DebuggerPage& one) { return one.source->GetOrderIndex(); });
}

std::vector<std::string> Debugger::Titles() {
    std::vector<std::string> titles;
    for (const DebuggerPage& page : debuggerState->pages)
        if (page.source->CanDisplay()) titles.push_back(page.source->GetTitle());
    return titles;
}

// Pages are found by title, so of two with the same title only the first that can be displayed is
// reached.
bool Debugger::Open(std::string_view title) {
    if (!debuggerState->isAllowed) return false;
    for (DebuggerPage& page : debuggerState->pages) {
        if (page.source->GetTitle() != title || !page.source->CanDisplay()) continue;
        if (!page.screen || page.source->ReSetupScreenOnShown()) {
            // The new screen is filled before it replaces the old one; if SetupScreen throws, the
            // page keeps what it had.
            const auto screen = std::make_shared<debugger::Screen>();
            page.source->SetupScreen(*screen);
            page.screen = screen;
        }
        debuggerState->title = title;
        debuggerState->shown = page.screen;
        return true;
    }
    return false;
}

// The title stays, which lets the access button return to the same page.
void Debugger::TryClose() { debuggerState->shown.reset(); }
std::shared_ptr<debugger::Screen> Debugger::ShownPage() { return debuggerState->shown; }

void Debugger::Draw() {
    constexpr ImGuiWindowFlags Bare = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove;
    const ImVec2 display = ImGui::GetIO().DisplaySize;
    // Sizes follow the font scale: at 2 the padding of 10 by 8 becomes 20 by 16.
    const float unit = ImGui::GetIO().FontGlobalScale;
    ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, {10 * unit, 8 * unit});
    ImGui::PushStyleVar(ImGuiStyleVar_FrameRounding, 5 * unit);
    ImGui::PushStyleColor(ImGuiCol_Header, {0.42f, 0.3f, 0.75f, 0.7f});
    // This copy of the pointer keeps the screen alive until the frame is drawn.
    if (const std::shared_ptr<debugger::Screen> page = ShownPage()) {
        ImGui::SetNextWindowPos({0, 0});
        ImGui::SetNextWindowSize(display);
        ImGui::SetNextWindowBgAlpha(0.9f);
        ImGui::Begin("Debugger", nullptr, Bare);
        DrawPageList(*page);
        ImGui::Separator();
        DrawPage(*page);
        ImGui::End();
    } else if (AccessProcess::ButtonInstance()) {
        // The pivot puts the middle of the window's right edge on this point: on a display of 1000
        // by 2000 that is (1000, 1400).
        ImGui::SetNextWindowPos({display.x, display.y * 0.7f}, ImGuiCond_Always, {1, 0.5f});
        ImGui::Begin("Access", nullptr, Bare | ImGuiWindowFlags_AlwaysAutoResize);
        if (ImGui::Button("Debug"))
            PostToMainThread([] {
                // Tries the last page first. Where none was shown yet, or it can no longer be
                // displayed, the first one listed is opened.
                if (!Open(debuggerState->title) && !Titles().empty()) Open(Titles().front());
            });
        ImGui::End();
    }
    ImGui::PopStyleColor();
    // The counts must match the pushes above: one colour and two variables.
    ImGui::PopStyleVar(2);
}

}  // namespace flumeway
