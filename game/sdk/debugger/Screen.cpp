/*
 * Builds a page as a flat list of widgets and brings their contents up to date through optional
 * functions. The methods of Screen append through Add, which also ties the new row to the section
 * open at that time, and return the widget for further setup. Refresh pulls in new text or state,
 * while Copy and the value setters carry out what the user does.
 */
#include "game/sdk/debugger/Screen.h"

#include "game/sdk/core/Extensions.h"

namespace flumeway::debugger {

void DebugTextPair::Refresh() {
    if (_refreshCallback) value = _refreshCallback();
    if (_labelCallback) label = _labelCallback();
    // Fetched anew each time, so Copy gives the text of the last refresh. Without a copy function
    // the value is emptied, and with it goes the copy button.
    _valueToCopy = _refreshCopyCallback ? std::optional(_refreshCopyCallback()) : std::nullopt;
}

void DebugTextPair::Copy() const {
    if (_valueToCopy) StringExtension::CopyToClipboard(*_valueToCopy);
}

void DebugButtonWithInputField::Refresh() {
    if (_refreshCallback) placeholder = _refreshCallback();
}

// The function has the last word: a toggle whose callback does not store the new value falls back
// at the next refresh.
void DebugToggleButton::Refresh() {
    if (_refreshCallback) isOn = _refreshCallback();
}

void DebugCheckboxButton::SetValueAndCallCallback(bool value, bool callsBack) {
    isOn = value;
    if (callsBack && _callback) _callback(value);
}

// Each widget has its own allocation, so the returned reference and the section pointers stay
// valid while the list grows. They end with the screen unless somebody shares the widget.
template <class T>
T& Screen::Add(std::string label) {
    const auto widget = std::make_shared<T>();
    widget->label = std::move(label);
    widget->section = _currentFoldout;
    rows.push_back(widget);
    return *widget;
}

DebugTextPair& Screen::Label(std::string text, std::string value) {
    DebugTextPair& pair = Add<DebugTextPair>(std::move(text));
    pair.value = std::move(value);
    return pair;
}

DebugTextPair& Screen::Label(std::string text, TextFunction refreshFunc) {
    DebugTextPair& pair = Add<DebugTextPair>(std::move(text));
    pair._refreshCallback = std::move(refreshFunc);
    return pair;
}

// Here the function supplies the label and the value stays empty, so the row shows a single text
// without a colon.
DebugTextPair& Screen::Label(TextFunction refreshFunc) {
    DebugTextPair& pair = Add<DebugTextPair>({});
    pair._labelCallback = std::move(refreshFunc);
    return pair;
}

DebugButtonWithInputField& Screen::Button(std::string label, std::function<void()> callback) {
    DebugButtonWithInputField& button = Add<DebugButtonWithInputField>(std::move(label));
    // Adapts a function without arguments to the one that takes the input, which is ignored here.
    // The callback must not be empty, since it is called unchecked.
    button.callback = [callback = std::move(callback)](const std::string&) { callback(); };
    return button;
}

DebugButtonWithInputField& Screen::ButtonWithInput(std::string label, std::string placeholder,
                                                   std::function<void(const std::string&)> callback,
                                                   TextFunction refreshFunc) {
    DebugButtonWithInputField& button = Add<DebugButtonWithInputField>(std::move(label));
    button.hasInput = true;
    button.placeholder = std::move(placeholder);
    button.callback = std::move(callback);
    // Where this is given, the placeholder passed in lasts only until the first refresh.
    button._refreshCallback = std::move(refreshFunc);
    return button;
}

DebugToggleButton& Screen::Toggle(std::string label, bool value, std::function<void(bool)> callback,
                                  std::function<bool()> refreshFunc) {
    DebugToggleButton& toggle = Add<DebugToggleButton>(std::move(label));
    toggle.isOn = value;
    toggle._callback = std::move(callback);
    toggle._refreshCallback = std::move(refreshFunc);
    return toggle;
}

DebugCheckboxButton& Screen::CheckboxButton(std::string label, std::function<void(bool)> callback) {
    DebugCheckboxButton& box = Add<DebugCheckboxButton>(std::move(label));
    box._callback = std::move(callback);
    return box;
}

void Screen::Separator(int height) { Add<DebugSeparator>({}).height = height; }

DebugHideableSection& Screen::OpenFoldout(std::string title, bool opened) {
    // Must come before Add, or the new title would belong to the previous section and vanish when
    // that one is closed.
    CloseFoldout();
    DebugHideableSection& section = Add<DebugHideableSection>(std::move(title));
    section.isOpen = opened;
    _currentFoldout = &section;
    return section;
}

// Covers the rows of closed sections as well, unlike the drawing, which passes over them.
void Screen::Refresh() const {
    for (const std::shared_ptr<Widget>& widget : rows) widget->Refresh();
}

}  // namespace flumeway::debugger
