/*
 * Draws the upgrade card of one stat and handles its button. Setup binds the stat and must come
 * before a refresh or a click, since those use _stat unchecked. A level change redraws the whole
 * card, while a change in the coin balance redraws only the button, its icon and the cost. A click
 * requests a video if one is offered and otherwise tries to buy with coins; success on either path
 * ends in ShowUpgraded, which raises onUpgraded.
 */
#include "game/modes/slingshot/views/SlingshotStatsCard.h"

#include "engine/core/FormatCulture.h"
#include "engine/interface/RectTransform.h"
#include "game/foundation/interface/FormatUtils.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/services/AdsController.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotStatsCard, _statIcon, _curretStatValueText, _valuePrefix, _statTitleText, _levelText, _costText,
       _regularCoinIconImage, _slingCoinIconImage, _regularButtonImage, _rvButtonImage, _rvIconImage,
       _upgradeButtonBackground, _currencyIcon, _upgradeButton, _mileStoneFill, _milestoneSeparators)
METHODS(SlingshotStatsCard, OnClick)

namespace {

bool IsNewFlow() { return SlingshotModeManager::RemoteConfig().HasNewSlingshotFtue; }

void PlayNewFlowSfx(SFXAudioType sound) {
    if (IsNewFlow()) AudioLibrary::PlaySFX(sound);
}

}  // namespace

void SlingshotStatsCard::OnEnable() {
    Listen(CurrencyManager::Instance()->CurrencyBalanceChanged, &SlingshotStatsCard::OnBalanceChanged);
    // The card can be enabled before Setup, when there is no stat to draw.
    if (_stat) RefreshAll();
}

void SlingshotStatsCard::OnBalanceChanged(CurrencyType type, int, Ref<SceneObject>) {
    if (_stat && type == SlingshotCurrency::Coins()) RefreshAvailability();
}

void SlingshotStatsCard::Setup(SlingshotStat& stat) {
    // A card may be set up again. Without this the old stat would go on redrawing it, and the same
    // stat would be heard twice.
    if (_stat) _stat->OnLevelChanged.Remove(this, &SlingshotStatsCard::OnLevelChanged);
    _stat = &stat;
    stat.OnLevelChanged.Add(this, &SlingshotStatsCard::OnLevelChanged);
    SetupMilestoneVisuals();
    RefreshAll();
}

void SlingshotStatsCard::SetupMilestoneVisuals() {
    const int levels = _stat->Config().LevelsPerMilestone;
    int number = 0;
    for (const Ref<RectTransform>& separator : _milestoneSeparators) {
        // A milestone of N levels needs N - 1 separators: with 4 levels, the first three stand at
        // 0.25, 0.5 and 0.75 of the parent's width and the rest are hidden.
        ShowPart(separator, ++number < levels);
        if (number >= levels) continue;
        const float share = float(number) / float(levels);
        separator->SetAnchors({share, 0}, {share, 1});
        separator->SetAnchoredPosition({});
        // The anchors already span the parent's height, so a height delta of 0 fits it exactly,
        // while the separator keeps its own width.
        separator->SetSizeDelta({separator->SizeDelta().x, 0});
    }
}

void SlingshotStatsCard::RefreshAll() {
    Refresh();
    RefreshAvailability();
}

void SlingshotStatsCard::Refresh() {
    using enum SlingshotLocalizationKey;
    // Shows at most one decimal, so 2 has none and 1.5 uses the decimal sign of the current
    // culture.
    _curretStatValueText->SetText(FormatFor(Culture::Current(), "{0}{1:0.#}", _valuePrefix, _stat->Value()));
    _statTitleText->SetText(SlingshotLocalization::Localize(_stat->Config().DisplayNameKey));
    _levelText->SetText(Format("{0} {1}", SlingshotLocalization::Localize(LEVEL), _stat->Level()));
    // While the milestone bump is active the bar is held full instead of showing the stat's
    // current progress.
    const bool isFull = milestoneBump.IsActive() || _stat->HasReachedMaxLevel();
    _mileStoneFill->SetFillAmount(isFull ? 1 : _stat->CurrentMilestoneProgress());
    RefreshCostText();
}

void SlingshotStatsCard::RefreshCostText() {
    ShowPart(_currencyIcon, !_stat->HasReachedMaxLevel());
    if (_stat->HasReachedMaxLevel())
        _costText->SetText(SlingshotLocalization::Localize(SlingshotLocalizationKey::SLINGSHOT_MAX_LEVEL));
    else _costText->SetText(FormatUtils::FormatAmount(_stat->IsRvOffered() ? 1 : _stat->GetCostForNextLevel()));
}

// With coins of the races the new flow lets a grey button be pressed, to say no by its sound.
void SlingshotStatsCard::RefreshAvailability() {
    const bool isVideo = _stat->IsRvOffered(), isAvailable = isVideo || _stat->CanUpgrade();
    const bool hasOwnCoins = SlingshotCurrency::IsNewActive();
    _currencyIcon->SetSprite(isVideo ? _rvIconImage : hasOwnCoins ? _slingCoinIconImage : _regularCoinIconImage);
    // The grey look is set by hand because the button may stay interactable when nothing can be
    // bought, and then it would not look disabled by itself.
    _upgradeButtonBackground->SetSprite(isVideo       ? _rvButtonImage
                                        : isAvailable ? _regularButtonImage
                                                      : _upgradeButton->sprites.disabled);
    _upgradeButton->SetInteractable(isAvailable || (IsNewFlow() && !hasOwnCoins));
    RefreshCostText();
}

void SlingshotStatsCard::OnLevelChanged(bool isMilestone) {
    constexpr float MILESTONE_BUMP_DELAY = 0.45f, MILESTONE_BUMP_SCALE = 0.5f, MILESTONE_BUMP_DURATION = 0.25f;
    constexpr float BarBump = 0.2f;
    if (isMilestone) {
        barBump.Complete();
        milestoneBump.Complete();
        // The third argument is the duration, so the bar's bump lasts 0.45 seconds, the same time
        // that the value's bump below waits before it starts.
        barBump = Vibration::BumpScale(_mileStoneFill->Owner().Parent(), BarBump, MILESTONE_BUMP_DELAY);
        milestoneBump = Vibration::BumpScale(
            &_curretStatValueText->Owner(), MILESTONE_BUMP_SCALE, MILESTONE_BUMP_DURATION, Ease::OutQuad,
            Ease::InOutSine, false,
            [this] {
                // Cleared before the refresh, so that Refresh sees no active bump and draws the
                // real progress again.
                milestoneBump = {};
                RefreshAll();
            },
            MILESTONE_BUMP_DELAY);
    }
    // On a milestone the new bump is already stored here, so this draws the bar full until the
    // callback above redraws it.
    RefreshAll();
}

void SlingshotStatsCard::OnClick() {
    if (_stat->IsRvOffered()) return RequestRvUpgrade();
    if (_stat->TryBuyLevel()) return ShowUpgraded();
    PlayNewFlowSfx(SFXAudioType::slingshotUpgradeInvalid);
    // The purchase failed, so the button is drawn again from what the stat allows now.
    RefreshAvailability();
}

void SlingshotStatsCard::RequestRvUpgrade() {
    // Only one video at a time: the flag is freed by the result, or below when the request is
    // refused at once.
    if (std::exchange(_isRvRequested, true)) return;
    const auto watched = [self = Ref(this)](bool success) {
        // The card may be destroyed before the video ends, so the Ref is tested first.
        if (self) self->OnRvWatched(success);
    };
    if (!AdsController::Instance()->ShowRewarded(watched, "slingshot_stat_upgrade")) _isRvRequested = false;
}

void SlingshotStatsCard::OnRvWatched(bool success) {
    _isRvRequested = false;
    if (!success) return;
    _stat->UpgradeForRv();
    ShowUpgraded();
}

void SlingshotStatsCard::ShowUpgraded() {
    PlayNewFlowSfx(SFXAudioType::slingshotUpgradeSuccess);
    onUpgraded.Raise();
}

}  // namespace flumeway
