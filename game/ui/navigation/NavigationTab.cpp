#include "game/ui/navigation/NavigationTab.h"

#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(NavigationTab, image, notification, title, unlockedState, lockedState, activeState)

void NavigationTab::OnCreate() {
    if (const Ref<Toggle> toggle = GetToggle()) toggle->Changed.Add(this, &NavigationTab::SetTabActive);
    ShowNotification();
    if (title && !isActive) title->Owner().SetActive(false);
}

void NavigationTab::Initialize(const std::string& tabName, bool unlocked) {
    if (title) title->SetText(tabName);
    isUnlocked = !unlocked;  // so that it shows either
    SetUnlockedState(unlocked);
}

void NavigationTab::SetTabActive(bool active) {
    if (std::exchange(isActive, active) == active) return;
    if (active) PlayActive();
    else PlayInactive();
    ShowNotification();
}

void NavigationTab::SetNotificationActive(bool active) {
    isNotificationActive = active;
    ShowNotification();
}
void NavigationTab::ShowNotification() {
    if (notification) notification->Owner().SetActive(isNotificationActive && isUnlocked && !isActive);
}

void NavigationTab::SetUnlockedState(bool unlocked) {
    constexpr float LockedBrightness = 0.45f;
    if (std::exchange(isUnlocked, unlocked) == unlocked) return;
    if (const Ref<Toggle> toggle = GetToggle()) toggle->SetInteractable(unlocked);
    if (unlockedState) unlockedState->SetActive(unlocked);
    if (lockedState) lockedState->SetActive(!unlocked);
    const float light = unlocked ? 1 : LockedBrightness;
    if (image) image->SetTint({light, light, light});
    ShowNotification();
}

void NavigationTab::PlayActive() {
    constexpr float ACTIVE_SCALE_DOWN = 0.9f, ACTIVE_SCALE_UP = 1.25f;
    constexpr float ACTIVE_SCALE_DOWN_DURATION = 0.125f, ACTIVE_SCALE_UP_DURATION = 0.225f;
    constexpr float TITLE_START_SCALE = 0.5f, TITLE_SCALE_DURATION = 0.125f;
    _motions.Kill();
    if (image) {
        SceneObject& icon = image->Owner();
        Sequence jump;
        jump.Append(ScaleTo(icon, ACTIVE_SCALE_DOWN, ACTIVE_SCALE_DOWN_DURATION).Ease(Ease::OutSine))
            .Append(ScaleTo(icon, ACTIVE_SCALE_UP, ACTIVE_SCALE_UP_DURATION).Ease(Ease::OutBack));
        _motions.Track(jump.Link(icon).Start());
    }
    if (title) {
        SceneObject& words = title->Owner();
        words.SetActive(true);
        words.SetLocalScale(Vector3::One() * TITLE_START_SCALE);
        _motions.Track(ScaleTo(words, 1, TITLE_SCALE_DURATION).Start());
    }
    if (activeState) activeState->SetActive(true);
}

void NavigationTab::PlayInactive() {
    constexpr float INACTIVE_SCALE_DURATION = 0.125f;
    _motions.Kill();
    if (image) _motions.Track(ScaleTo(image->Owner(), 1, INACTIVE_SCALE_DURATION).Start());
    if (title) title->Owner().SetActive(false);
    if (activeState) activeState->SetActive(false);
}

}  // namespace flumeway
