// A page of the debugger, as a list of widgets. They hold what is shown and what a press does, and draw nothing: a run
// without a window has them too.
#pragma once

#include "engine/core/Object.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Sprite;
}

namespace flumeway::debugger {

using TextFunction = std::function<std::string()>;

struct DebugHideableSection;

struct Widget {
    virtual ~Widget() = default;
    virtual void Refresh() {}
    std::string label;
    const DebugHideableSection* section = nullptr;  // it hides with that one
};

struct DebugHideableSection final : Widget {
    bool isOpen = false;
};

struct DebugSeparator final : Widget {
    int height = 0;
};

struct DebugTextPair final : Widget {
    void Refresh() override;
    void SetCopyFunction(TextFunction copy) { _refreshCopyCallback = std::move(copy); }  // gives it a copy button
    void Copy() const;                                                                   // to the clipboard
    std::string value;
    std::optional<std::string> _valueToCopy;  // none: no copy button
    TextFunction _labelCallback;
    TextFunction _refreshCallback;
    TextFunction _refreshCopyCallback;
};

struct DebugButtonWithInputField final : Widget {
    void Refresh() override;
    void Press() const { callback(input); }
    bool hasInput = false;
    std::string placeholder;
    std::string input;
    std::function<void(const std::string&)> callback;
    TextFunction _refreshCallback;  // of the placeholder
};

struct DebugCheckboxButton : Widget {
    void SetValue(bool value) { SetValueAndCallCallback(value, true); }  // calls back, also where nothing changes
    void SetValueWithoutCallingCallback(bool value) { SetValueAndCallCallback(value, false); }
    void SetValueAndCallCallback(bool value, bool callsBack);
    bool isOn = false;
    std::function<void(bool)> _callback;
};

struct DebugToggleButton final : DebugCheckboxButton {
    void Refresh() override;
    std::function<bool()> _refreshCallback;
};

class Screen {
public:
    engine::Ref<engine::Sprite> image;  // beside its title; may be none

    DebugTextPair& Label(std::string text, std::string value = {});
    DebugTextPair& Label(std::string text, TextFunction refreshFunc);
    DebugTextPair& Label(TextFunction refreshFunc);
    DebugButtonWithInputField& Button(std::string label, std::function<void()> callback);
    DebugButtonWithInputField& ButtonWithInput(std::string label, std::string placeholder,
                                               std::function<void(const std::string&)> callback,
                                               TextFunction refreshFunc = nullptr);
    DebugToggleButton& Toggle(std::string label, bool value, std::function<void(bool)> callback,
                              std::function<bool()> refreshFunc = nullptr);
    DebugCheckboxButton& CheckboxButton(std::string label, std::function<void(bool)> callback);
    void Separator(int height);
    DebugHideableSection& OpenFoldout(std::string title, bool opened = false);  // ends the one before
    void CloseFoldout() { _currentFoldout = nullptr; }

    const std::vector<std::shared_ptr<Widget>>& Rows() const { return rows; }  // from above, with the sections' titles
    void Refresh() const;

private:
    template <class T>
    T& Add(std::string label);

    std::vector<std::shared_ptr<Widget>> rows;
    const DebugHideableSection* _currentFoldout = nullptr;
};

}  // namespace flumeway::debugger
