// What players press: buttons, toggles, sliders, text fields. They share an interactable flag, the graphic
// that shows their state, and how it shows it.
#pragma once

#include "engine/core/Event.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/Image.h"

namespace engine {

class Label;

enum class PressLook { None, Tinted, OtherPicture };
ENUM_NAMES(PressLook, None, Tinted, OtherPicture)

struct StateColors {
    Color normal = Color::White(), highlighted = Color::White(), selected = Color::White();
    Color pressed{0.85f, 0.85f, 0.85f};
    Color disabled{0.75f, 0.75f, 0.75f, 0.7f};
    float multiplier = 1, fadeDuration = 0.1f;
    bool operator==(const StateColors&) const = default;
    static const FieldTable& Fields();
};
struct StateSprites {
    Ref<Sprite> highlighted, pressed, selected, disabled;
    static const FieldTable& Fields();
};

class Selectable : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public SelectHandler {
    COMPONENT_TYPE(Selectable, Component)

public:
    bool Interactable() const { return interactable; }  // its own flag
    void SetInteractable(bool value);
    bool IsInteractable() const;  // with the canvas groups above, and active
    bool IsPressed() const { return isPressed; }
    Ref<Graphic> TargetGraphic() const;  // where none is set: the graphic on its own object

    PressLook transition = PressLook::None;
    StateColors colors;
    StateSprites sprites;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    enum class State { Normal, Highlighted, Pressed, Selected, Disabled };
    State Current() const;
    void Show(bool atOnce);
    bool interactable = true;
    bool isPressed = false, isInside = false, isSelected = false;
    Ref<Graphic> targetGraphic;
    State shown = State::Normal;
    Color from = Color::White(), to = Color::White();
    float fade = 1;
};

class Button final : public Selectable, public PointerClickHandler {
    COMPONENT_TYPE(Button, Selectable)

public:
    Event<> Clicked;
    std::vector<MethodCall> clicks;  // as data binds them; run before Clicked
    void ReplaceClicks();            // forgets what was bound, in code and by data
    void Click();                    // as if pressed; nothing while not interactable
    void OnPointerClick(PointerEvent& event) override;
};

class ToggleGroup;

class Toggle final : public Selectable, public PointerClickHandler {
    COMPONENT_TYPE(Toggle, Selectable)

public:
    Event<bool> Changed;
    std::vector<MethodCall> changes;

    bool IsOn() const { return isOn; }
    void SetIsOn(bool value);         // raises the event, as a press does; in a group the other one goes off first
    void SetIsOnQuietly(bool value);  // without events
    Ref<ToggleGroup> GetGroup() const { return group; }
    void SetGroup(Ref<ToggleGroup> value);
    Ref<Graphic> checkmark;                // shown while it is on
    Ref<SceneObject> onObject, offObject;  // one of them is active

    void OnPointerClick(PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFieldsRead() override;

private:
    friend class ToggleGroup;
    void Set(bool value, bool quietly);
    void SwitchOff(bool quietly);  // whatever the group says
    void ShowValue();
    bool isOn = false;
    Ref<ToggleGroup> group;
};

class ToggleGroup final : public Component {
    COMPONENT_TYPE(ToggleGroup, Component)

public:
    bool allowSwitchOff = false;  // by pressing the one that is on
    Ref<Toggle> ActiveToggle() const;

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

class Slider final : public Selectable, public DragHandler {
    COMPONENT_TYPE(Slider, Selectable)

public:
    Event<float> Changed;
    void SetRange(float min, float max);
    float Value() const { return value; }
    float NormalizedValue() const { return InverseLerp(minValue, maxValue, value); }
    void SetValue(float next);
    void SetNormalizedValue(float share) { SetValue(Lerp(minValue, maxValue, share)); }
    bool wholeNumbers = false;
    Axis direction = Axis::Horizontal;
    Ref<RectTransform> fillRect;  // its anchors follow the value
    Ref<RectTransform> handleRect;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

protected:
    void OnEnable() override;
    void OnFieldsRead() override;

private:
    void Set(float next, bool quietly);
    void ShowValue();
    void Follow(PointerEvent& event);
    float minValue = 0, maxValue = 1, value = 0;
};

class InputField final : public Selectable, public PointerClickHandler {
    COMPONENT_TYPE(InputField, Selectable)

public:
    Event<const std::string&> Changed;
    Event<const std::string&> EndEdit;  // entered, or left
    const std::string& Text() const { return text; }
    void SetText(std::string value);
    void SetTextQuietly(std::string value);
    int characterLimit = 0;   // 0: none
    std::string defaultText;  // nobody's own choice: it gives way when editing begins
    Ref<Label> textLabel;
    Ref<SceneObject> placeholder;  // shown while it is empty
    bool IsFocused() const { return isFocused; }
    void Activate();
    void Deactivate();

    void OnPointerClick(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;

protected:
    void OnFrame() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsRead() override;

private:
    void Set(std::string value, bool quietly);
    void ShowText();
    std::string text;
    bool isFocused = false;
};

}  // namespace engine
