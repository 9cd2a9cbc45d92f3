/*
 * Shows one upgrade from a State and plays the answer to a purchase. Show sets texts, price and
 * button; PlayUpgraded adds a sound and, at a milestone, a flash over a full bar. The two share
 * the resting fill: Show works it out, and the end of the flash puts it back.
 */
#include "game/features/powertiers/ui/SharkUpgradeCardView.h"

#include "game/features/powertiers/PowerTiersText.h"
#include "game/foundation/motion/Vibration.h"
#include "game/presentation/audio/AudioLibrary.h"

namespace flumeway {

using namespace engine;

FIELDS(SharkUpgradeCardView, upgrade, _statTitleText, _curretStatValueText, _levelText, _mileStoneFill, _milestoneFlash,
       _button, _costText, _costIconImage, _coinButtonSprite, _rvButtonSprite, _coinIconSprite, _adIconSprite)

float SharkUpgradeCardView::GetMilestoneFill(int level, int maxLevel) {
    return level >= maxLevel ? 1 : float(level % LevelsPerMilestone) / LevelsPerMilestone;
}

void SharkUpgradeCardView::Show(const State& state) {
    constexpr Color UnavailableTint{0.6f, 0.6f, 0.6f};
    const bool isMaxed = state.price.Kind == SharkUpgradePriceKind::Max;
    const bool costsVideo = state.price.Kind == SharkUpgradePriceKind::Rv;
    _statTitleText->SetText(state.title);
    _curretStatValueText->SetText(state.value);
    _levelText->SetText(
        Format("{0} {1}", PowerTiersText::Localize(PowerTiersText::LevelWordKey, PowerTiersText::LevelWordFallback),
               state.level));
    _restingFill = GetMilestoneFill(state.level, state.maxLevel);
    // During a flash the bar stays full; the flash's end applies the new value.
    if (!_milestoneFlash->IsActive()) _mileStoneFill->SetFillAmount(_restingFill);

    Image& button = *_button->GetComponent<Image>();
    button.SetSprite(costsVideo ? _rvButtonSprite : _coinButtonSprite);
    // A price that can't be paid greys the button but leaves it clickable, so that the panel can
    // answer the click.
    button.SetColor(state.isAvailable || isMaxed ? Color::White() : UnavailableTint);
    _button->SetInteractable(!isMaxed);  // and so grey
    _costIconImage->Owner().SetActive(!isMaxed);
    _costIconImage->SetSprite(costsVideo ? _adIconSprite : _coinIconSprite);
    _costText->SetText(
        isMaxed ? PowerTiersText::Localize(PowerTiersText::SharkMaxLevelKey, PowerTiersText::SharkMaxLevelFallback)
                : std::to_string(state.price.Amount));
}

void SharkUpgradeCardView::PlayUpgraded(int newLevel) {
    constexpr float MilestoneBumpDelay = 0.45f, MilestoneBumpScale = 0.5f, MilestoneBumpDuration = 0.25f,
                    MilestoneSeconds = 0.75f;
    AudioLibrary::PlaySFX(SFXAudioType::slingshotUpgradeSuccess);
    if (newLevel < 1 || newLevel % LevelsPerMilestone != 0) return;
    // Ends an earlier flash first, so that its timer can't switch off the new one.
    _motions.Complete();
    _mileStoneFill->SetFillAmount(1);
    _milestoneFlash->SetActive(true);
    _motions.Track(Vibration::BumpScale(&_curretStatValueText->Owner(), MilestoneBumpScale, MilestoneBumpDuration,
                                        Ease::OutQuad, Ease::InOutSine, false, nullptr, MilestoneBumpDelay));
    // Reads the resting fill at the end, not now, so a Show in between counts: on reaching level
    // 10 of 20 the bar drops from full to empty.
    _motions.Track(After(MilestoneSeconds, *this, [this] {
        _milestoneFlash->SetActive(false);
        _mileStoneFill->SetFillAmount(_restingFill);
    }));
}

void SharkUpgradeCardView::PlayRefused() { AudioLibrary::PlaySFX(SFXAudioType::slingshotUpgradeInvalid); }

}  // namespace flumeway
