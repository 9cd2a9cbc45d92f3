#include "game/features/powerups/upgrades/PowerUpUIV2Widget.h"

#include "game/features/powertiers/PowerTiersText.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/motion/Vibration.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpUIV2Widget, button, root, iconImage, nameText, levelText, fillBarObject, fillBarFillImage, lockObject,
       lockedIconSprite, baseFrameObject, selectionFrameObject, selectionFinalFrameObject)

void PowerUpUIV2Widget::OnCreate() {
    button->Clicked.AddOwned(this, [this] { clicked(*this); });
    PowerUpsManager::Instance()->PowerUpsV2RandomSelectionStart.AddOwned(
        this, [this] { SetSelectionState(SelectionState::None, true); });
    PowerUpsManager::Instance()->AllPowerUpsV2Reset.Add(this, &PowerUpUIV2Widget::SetLockState);
}

void PowerUpUIV2Widget::Initialize(PowerUpType powerUp, Ref<Sprite> icon,
                                   std::function<void(PowerUpUIV2Widget&)> onClicked) {
    type = powerUp;
    iconSprite = icon;
    clicked = std::move(onClicked);
    Owner().SetName(Format("Slot_{0}", EnumName(type)));
    SetLockState();
    if (!IsRealPowerUp(type) || PowerUpsManager::Instance()->IsPowerUpV2Locked(type)) return;
    UnlockPowerUp();
    RefreshLevelTextAndFillbar(false);
}

void PowerUpUIV2Widget::SetLocked(bool isLocked) {
    button->SetInteractable(!isLocked);
    iconImage->SetSprite(isLocked ? lockedIconSprite : iconSprite);
    lockObject->SetActive(isLocked);
    for (SceneObject* const part : {fillBarObject.Get(), &nameText->Owner(), &levelText->Owner()})
        part->SetActive(!isLocked);
}

void PowerUpUIV2Widget::SetLockState() {
    levelMotions.Kill();
    SetLocked(true);
    levelText->SetText("");
    fillBarFillImage->SetFillAmount(0);
    SetSelectionState(SelectionState::None, true);
}

void PowerUpUIV2Widget::UnlockPowerUp() {
    SetLocked(false);
    nameText->SetText(PowerUpsManager::Instance()->GetPowerUpName(type));
}

void PowerUpUIV2Widget::RefreshLevelTextAndFillbar(bool animate) {
    const int level = PowerUpsManager::Instance()->GetPowerUpV2CurrentLevel(type);
    const int max = PowerUpsManager::Instance()->GetPowerUpV2MaxLevel(type);
    const float fill = level < max ? float(level) / float(max) : 1;
    levelText->SetText(level < max ? PowerTiersText::Fill("POWERUP_LEVEL", "Lvl {0}", level + 1)
                                   : PowerTiersText::Localize("POWERUP_MAX", "Max"));
    levelMotions.Kill();
    if (!animate) return fillBarFillImage->SetFillAmount(fill);
    levelMotions.Track(Vibration::BumpScale(&levelText->Owner(), BUMP_SCALE, 0.2f));
    levelMotions.Track(Tween(fillBarFillImage->FillAmount(), fill, 1,
                             [bar = fillBarFillImage](float amount) { bar->SetFillAmount(amount); })
                           .Ease(Ease::OutCubic)
                           .Link(fillBarFillImage)
                           .Start());
}

void PowerUpUIV2Widget::Bump(float seconds) {
    bump.Cancel();
    bump = Vibration::BumpScale(root, BUMP_SCALE, seconds);
}

void PowerUpUIV2Widget::SetSelectionState(SelectionState state, bool animated) {
    const bool isFinal = state == SelectionState::SelectedFinal;
    baseFrameObject->SetActive(state == SelectionState::None);
    selectionFrameObject->SetActive(state == SelectionState::Selected);
    selectionFinalFrameObject->SetActive(isFinal);
    if (state == SelectionState::None) return;
    if (animated) Bump(isFinal ? 0.3f : 0.1f);
    HapticManager::Apply(HapticEvent::ButtonUI);
    if (isFinal) AudioLibrary::PlaySFX(SFXAudioType::packReveal);
    else SoundEffect::Play_WorldsRouletteClick();
}

void PowerUpUIV2Widget::Blink() {
    constexpr float Seconds = 0.2f;
    Sequence blink;
    for (const SelectionState lit : {SelectionState::Selected, SelectionState::Selected, SelectionState::SelectedFinal})
        blink.Call([this] { SetSelectionState(SelectionState::None, true); })
            .Interval(Seconds)
            .Call([=, this] { SetSelectionState(lit, false); })
            .Interval(Seconds);
    blink.Link(*this).Start();
}

void PowerUpUIV2Widget::Wiggle() {
    constexpr float Strength = 5, Seconds = 1;
    constexpr int Frequency = 40;
    wiggle.Complete();
    wiggle = Vibration::ShakeAnchoredPosition(RectTransform::Of(*root), {Strength, Strength}, Seconds, Frequency);
}

}  // namespace flumeway
