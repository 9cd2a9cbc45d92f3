/*
 * Turns typed characters into the text of a field while it has focus, and shows them in a label
 * with a blinking caret. A click brings focus through Activate; a newline, deselection or
 * disabling ends it through Deactivate, which raises EndEdit. Typed and assigned text goes through
 * Set, which keeps the limit and raises Changed unless asked to be quiet.
 */
#include "engine/core/Time.h"
#include "engine/core/Utf8.h"
#include "engine/input/Input.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"

namespace engine {

FIELDS(InputField, text, characterLimit, defaultText, textLabel, placeholder)

namespace {

void RemoveLast(std::string& text) {
    // An empty text is left alone, since size() - 1 would wrap around to a huge number.
    if (!text.empty()) text.resize(Utf8::Cut(text, text.size() - 1).size());
}

bool ShowsCaretAt(double seconds) { return std::fmod(seconds, 1.0) < 0.5; }

}  // namespace

void InputField::ShowText() {
    const bool caret = isFocused && ShowsCaretAt(Time::UnscaledNow());
    if (textLabel) {
        textLabel->SetMarkup(false);
        textLabel->SetText(caret ? text + "|" : text);
    }
    if (placeholder) placeholder->SetActive(text.empty() && !isFocused);
}

void InputField::Set(std::string value, bool quietly) {
    while (characterLimit > 0 && Utf8::Count(value) > characterLimit) RemoveLast(value);
    // Compared after the cut, so that typing into a full field raises nothing.
    if (value == text) return;
    text = std::move(value);
    ShowText();
    if (!quietly) Changed.Raise(text);
}
void InputField::SetText(std::string value) { Set(std::move(value), false); }
void InputField::SetTextQuietly(std::string value) { Set(std::move(value), true); }

void InputField::Activate() {
    if (isFocused || !IsActiveAndEnabled() || !IsInteractable()) return;
    isFocused = true;
    if (text == defaultText) Set({}, true);
    Input::ExpectTyping(true);
    if (const Ref<EventSystem> events = EventSystem::Current()) events->Select(&Owner());
    ShowText();
}
void InputField::Deactivate() {
    if (!isFocused) return;
    // Cleared before the event, so that a handler that deselects the field meets a Deactivate that
    // returns at once.
    isFocused = false;
    Input::ExpectTyping(false);
    ShowText();
    EndEdit.Raise(text);
}

void InputField::OnPointerClick(PointerEvent&) { Activate(); }
void InputField::OnSelect() { Selectable::OnSelect(); }
void InputField::OnDeselect() {
    Selectable::OnDeselect();
    Deactivate();
}

void InputField::OnFrame() {
    if (!isFocused) return;
    // True when the half second turned since the last frame: from 0.49 to 0.51 the caret goes.
    const bool blinks = ShowsCaretAt(Time::UnscaledNow()) != ShowsCaretAt(Time::UnscaledNow() - Time::UnscaledDelta());
    if (blinks) ShowText();
    if (Input::TypedText().empty()) return;
    // Gathered here and set once, so that several keys in one frame raise Changed once.
    std::string next = text;
    bool ended = false;
    for (const char c : Input::TypedText()) {
        if (c == '\n') ended = true;
        else if (c == '\b') RemoveLast(next);
        else next += c;
        if (ended) break;
    }
    Set(std::move(next), false);
    if (ended) Deactivate();
    else ShowText();
}
void InputField::OnEnable() {
    Selectable::OnEnable();
    ShowText();
}
void InputField::OnDisable() {
    Deactivate();
    Selectable::OnDisable();
}
void InputField::OnFieldsRead() { ShowText(); }

}  // namespace engine
