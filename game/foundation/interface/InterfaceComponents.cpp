/*
 * Adapts interface elements to circumstances: their height to the canvas, their look to being
 * unusable, and a button to whether a rewarded video is loaded. Each component remembers the state
 * it found, such as a height, text colours or an icon's rotation, and computes or restores from
 * that. Grayscale works in pairs of Apply and Revert, while RVButton is driven by load
 * notifications and by being shown.
 */
#include "game/foundation/interface/InterfaceComponents.h"

#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/interface/ShineEffect.h"
#include "game/foundation/ABTestLoader.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(AdjustRectTransformHeight, defaultHeight, canvasRectTransform, safeAreaRectTransform)
FIELDS(Grayscale, roots, exceptions, material, TextColor, objectsToEnable, objectsToDisable)
FIELDS(RVButton, _placementId, _rvImage, _rvIcon, _loadingIcon)

bool DeviceHelper::HasSafeArea() {
    const Rect area = Screen::SafeArea();
    return area.width < float(Screen::Width()) || area.height < float(Screen::Height());
}

// References that are already set are kept; only missing ones are looked up among the ancestors.
void AdjustRectTransformHeight::Initialize() {
    const Ref<SceneObject> above = Owner().Parent();
    const auto rectOf = [](const auto& component) {
        return component ? RectTransform::Of(component->Owner()) : nullptr;
    };
    if (!canvasRectTransform) canvasRectTransform = rectOf(FindAbove<Canvas>());
    if (!safeAreaRectTransform && above) safeAreaRectTransform = rectOf(above->FindAbove<SafeArea>());
}
void AdjustRectTransformHeight::OnCreate() {
    Initialize();
    // The height has to be read before the first Apply overwrites it, since later results are
    // scaled from this value.
    rectTransformHeight = RectTransform::Of(Owner())->Height();
    if (canvasRectTransform) screenHeight = canvasRectTransform->Height();
    Apply();
}
void AdjustRectTransformHeight::OnFrame() {
    if (!canvasRectTransform || canvasRectTransform->Height() == screenHeight) return;
    screenHeight = canvasRectTransform->Height();
    Apply();
}
void AdjustRectTransformHeight::Apply() {
    RectTransform& rect = *RectTransform::Of(Owner());
    // An authored height of 300 on a canvas 2400 high becomes 300 * 2400 / 1920 = 375. A safe area
    // 2200 high then takes off half of the missing 200, leaving 275.
    float height = rectTransformHeight * screenHeight / defaultHeight;
    if (safeAreaRectTransform) height -= (screenHeight - safeAreaRectTransform->Height()) / 2;
    rect.SetSizeDelta({rect.SizeDelta().x, height});
}

std::vector<Ref<Graphic>> Grayscale::Graphics() const {
    std::vector<Ref<Graphic>> found;
    for (const Ref<RectTransform>& root : roots)
        if (root) root->Owner().CollectComponents<Graphic>(found, true);
    std::erase_if(found, [&](const Ref<Graphic>& graphic) { return std::ranges::count(exceptions, graphic) > 0; });
    return found;
}

void Grayscale::Apply(bool keepInteractable) {
    // A second Apply must do nothing: it would record the grey as the texts' original colour, and
    // Revert could no longer bring the real one back.
    if (std::exchange(isApplied, true)) return;
    for (const Ref<Graphic>& graphic : Graphics()) {
        // Labels are greyed by colour and keep their own material; all other graphics get the grey
        // material instead.
        if (dynamic_cast<Label*>(graphic.Get())) {
            textColors.insert_or_assign(graphic.GetKey(), graphic->GetColor());
            graphic->SetColor(TextColor);
        }
        if (const Ref<ShineEffect> shine = graphic->GetComponent<ShineEffect>()) shine->SetEnabled(false);
        if (!dynamic_cast<Label*>(graphic.Get())) graphic->SetMaterial(material);
        const Ref<Selectable> control = graphic->GetComponent<Selectable>();
        if (control && !keepInteractable) control->SetInteractable(false);
    }
    Switch(true);
}
void Grayscale::Revert() {
    if (!std::exchange(isApplied, false)) return;
    for (const Ref<Graphic>& graphic : Graphics()) {
        const Ref<ShineEffect> shine = graphic->GetComponent<ShineEffect>();
        // Extracting also removes the entry, so no colour is left over for the next Apply. A label
        // that joined the roots while they were grey has no entry and keeps its colour.
        if (const auto color = textColors.extract(graphic.GetKey())) graphic->SetColor(color.mapped());
        // A graphic with a shine effect gets that effect's material back; the others return to
        // none of their own.
        if (!dynamic_cast<Label*>(graphic.Get())) graphic->SetMaterial(shine ? shine->GetMaterial() : nullptr);
        if (const Ref<Selectable> control = graphic->GetComponent<Selectable>()) control->SetInteractable(true);
        if (shine) shine->SetEnabled(true);
    }
    Switch(false);
}
void Grayscale::Switch(bool isGrey) {
    for (const Ref<SceneObject>& object : objectsToEnable)
        if (object) object->SetActive(isGrey);
    for (const Ref<SceneObject>& object : objectsToDisable)
        if (object) object->SetActive(!isGrey);
}

void RVButton::OnCreate() {
    _button = GetComponent<Button>();
    // Kept for RestoreIcon, because TurnIcon overwrites the rotation.
    if (_rvImage) _defaultIconRotation = _rvImage->Owner().LocalEuler();
}
void RVButton::OnEnable() {
    // Until the tests are loaded, being shown neither refreshes the button nor reports its
    // placement. OnStart still sets the first state.
    if (!ABTestLoader::IsLoadingComplete()) return;
    Apply(TolvexBrume::IsRewardedVideoAvailable());  // nobody tells when one has been used up
    if (!_placementId.empty()) TolvexBrume::OnRewardedVideoButtonShown(_placementId);
}
void RVButton::OnStart() {
    Apply(TolvexBrume::IsRewardedVideoAvailable());
    // Subscribed until destruction, not just while enabled, so a hidden button also learns that a
    // video has loaded.
    TolvexBrume::SubscribeOnRewardedVideoLoaded(this, &RVButton::Apply);
}
void RVButton::OnDestroy() { TolvexBrume::UnSubscribeOnRewardedVideoLoaded(this, &RVButton::Apply); }

void RVButton::Apply(bool isLoaded) {
    // Set first because TurnIcon reads this flag to decide whether to go on turning.
    _isRVLoaded = isLoaded;
    if (!isLoaded) Lock();
    else if (std::exchange(hasLocked, false)) _button->SetInteractable(true);
    for (const Ref<Graphic>& graphic : Owner().FindAllBelow<Graphic>()) graphic->SetAlpha(isLoaded ? 1 : 0.5f);
    if (!_rvImage) return;
    _rvImage->SetSprite(isLoaded ? _rvIcon : _loadingIcon);
    if (isLoaded) return RestoreIcon();
    // The handle check keeps a repeated "not loaded" from starting a second routine on the same
    // icon.
    if (!turning) turning = UIManager::Instance()->StartRoutine(TurnIcon(this));  // also while the button is hidden
}
// What its page has switched off for a reason of its own is the page's to switch on.
void RVButton::Lock() {
    // A button that is already disabled is not claimed: setting hasLocked here would let Apply
    // enable it against the page's wish.
    if (!_button || !_button->Interactable()) return;
    hasLocked = true;
    _button->SetInteractable(false);
}
void RVButton::RestoreIcon() { _rvImage->Owner().SetLocalEuler(_defaultIconRotation); }

// Runs on the UIManager and can outlive the button, so it holds a Ref and tests it again after
// every frame instead of using `this`.
Routine RVButton::TurnIcon(Ref<RVButton> button) {
    constexpr int steps = 12;  // a second
    for (float time = 0; button && button->_rvImage && !button->_isRVLoaded;) {
        button->Lock();  // its page may have switched it on
        time = Repeat(time + Time::Delta(), 1);
        // Turns in 12 jumps of 30 degrees, like a clock hand: at 0.5 seconds Floor(0.5 * 12) is 6,
        // which gives 180 degrees.
        button->_rvImage->Owner().SetRotation(
            Quaternion::AngleAxis(Floor(time * steps) * (360.0f / steps), Vector3::Back()));
        co_await NextFrame();
    }
    // The loop also ends when the button or its image is gone, so both are checked before the icon
    // is set upright.
    if (button && button->_rvImage) button->RestoreIcon();
}

}  // namespace flumeway
